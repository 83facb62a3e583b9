#include "engine/scene/component.h"
#include "foundation/logging/console_logger.h"
#include "foundation/logging/debug_utility.h"
#include "foundation/logging/logging.h"
#include "runtime/clock.h"
#include "runtime/unicode.h"
#include "tests/support/log_capture.h"

#include <gmock/gmock.h>

#include <thread>

namespace Nuvo {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct CountingLogger : Object, IAppLogger {
    void Log(LogLevel, const std::string&, const Object*) override { ++lines; }
    void LogException(const std::exception&, const std::string&, const Object*) override {}

    std::atomic<int> lines = 0;
};

TEST(Logging, StampsInUtcAndFormatsOnlyWhenThereAreArguments) {
    const ManualClock clock(DateTime(2026, 3, 1, 17, 4, 5).AddMilliseconds(6), TimeSpan::FromHours(2));
    LogCapture log;
    const Object context;

    Logging::Log("{0}: ");
    Logging::LogWarning("{0}: {1}", Logging::GetLogPrefix(nullptr), 7);
    Logging::LogException(IoError("full"), &context, "saving {0}", "heroes");
    EXPECT_THROW(Logging::LogError("{1}", 7), FormatError);

    EXPECT_THAT(log.TakeMessages(), ElementsAre("17:04:05.006: {0}: "));
    EXPECT_THAT(log.TakeWarnings(), ElementsAre("17:04:05.006: Null (0): 7"));
    EXPECT_THAT(log.TakeErrors(), ElementsAre("17:04:05.006: saving heroes [Engine::Object]", "IoError: full"));
}

TEST(Logging, NamesASenderByItsNodeWhileItHasOne) {
    const Ref<SceneNode> node = SceneNode::CreateTemplate("Hud");
    const Ref<Component> component = node->AddComponent<Component>();
    EXPECT_EQ(Logging::GetLogPrefix(node.Get()), "Engine::SceneNode (Hud)");
    EXPECT_EQ(Logging::GetLogPrefix(component.Get()), "Engine::Component (Hud)");
    component->DestroyImmediately();
    EXPECT_EQ(Logging::GetLogPrefix(component.Get()), Format("Engine::Component ({0})", component->GetHashCode()));
}

TEST(Logging, SinksMayBeAddedWhileOtherThreadsLog) {
    const LogCapture log;
    const Ref<CountingLogger> steady = New<CountingLogger>();
    Logging::AddLogger(steady);
    {
        const std::jthread worker([] {
            for (int i = 0; i < 200; ++i)
                Logging::Log("line");
        });
        for (int i = 0; i < 200; ++i) {
            const Ref<CountingLogger> passing = New<CountingLogger>();
            Logging::AddLogger(passing);
            Logging::RemoveLogger(passing);
        }
    }
    Logging::RemoveLogger(steady);
    Logging::Log("unheard");
    EXPECT_EQ(steady->lines, 200);
}

TEST(ConsoleLogger, DropsLesserLevelsButNeverExceptions) {
    LogCapture log;
    ConsoleLogger logger(LogLevel::ERROR);
    logger.Log(LogLevel::WARNING, "dropped", nullptr);
    logger.Log(LogLevel::ERROR, "kept", nullptr);
    logger.LogException(IoError("full"), "saving", nullptr);
    EXPECT_THAT(log.TakeWarnings(), IsEmpty());
    EXPECT_THAT(log.TakeErrors(), ElementsAre("kept", "saving", "IoError: full"));
}

TEST(ConsoleLogger, CutsLongLinesBetweenCharacters) {
    const auto pieceLengths = [](const std::string& line) {
        LogCapture log;
        ConsoleLogger(LogLevel::DEBUG).Log(LogLevel::DEBUG, line, nullptr);
        std::vector<int> lengths;
        for (const std::string& piece : log.TakeMessages())
            lengths.push_back(Utf16Length(piece));
        return lengths;
    };
    EXPECT_THAT(pieceLengths(std::string(14999, 'a') + "é"), ElementsAre(15000));
    EXPECT_THAT(pieceLengths(std::string(30001, 'a')), ElementsAre(15000, 15000, 1));
    EXPECT_THAT(pieceLengths(std::string(14999, 'a') + "😀"), ElementsAre(14999, 2));
}

TEST(DebugUtility, ListsMissingElementsAsNull) {
    using List = std::vector<std::optional<int>>;
    EXPECT_EQ(DebugUtility::ConvertListToString(List{1, {}, 3}, ", "), "1, null, 3");
    EXPECT_EQ(DebugUtility::ConvertListToString(std::optional<List>(), ", "), "null");
}

} // namespace
} // namespace Nuvo
