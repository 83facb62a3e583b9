/*
 * Checks that reports made through the static methods of SharedMetricsManager reach the drivers in
 * order, and that a driver that throws cuts only that report short. The drivers write into the
 * fixture's Journal, so what a test takes from it tells who was called and in what order.
 */
#include "app/metrics/shared_metrics_manager.h"
#include "platform/build_info.h"
#include "tests/app/application_fixture.h"
#include "tests/observation/journal.h"
#include "tests/support/log_capture.h"

namespace Nuvo {
namespace {

using testing::HasSubstr;

struct Driver : CorlexTutorialMetricsDriver {
    Driver(Journal& journal, std::string name) : journal(journal), name(std::move(name)) {}

    void SetUserId(int userId) override { journal.Write(Format("{0} {1}", name, userId)); }

    void LogScreen(const std::string& screenName, const MetricParameters&) override {
        // Throws before it writes, so a report for screen "b" leaves "a" in the journal and
        // neither "b" nor "c".
        if (screenName == name)
            throw Error("allergic");
        journal.Write(name);
    }

    Journal& journal;
    std::string name;
};

class Metrics : public ApplicationTest {
protected:
    Metrics() {
        SharedMetricsManager::RegisterDriver("first", New<Driver>(journal, "replaced"));
        SharedMetricsManager::RegisterDriver("second", New<Driver>(journal, "b"));
        SharedMetricsManager::RegisterDriver("third", New<Driver>(journal, "c"));
        // Registering "first" again replaces its driver but keeps its place, so "a" comes ahead of
        // "b" and "replaced" is not heard.
        SharedMetricsManager::RegisterDriver("first", New<Driver>(journal, "a"));
    }

    Journal journal;
};

TEST_F(Metrics, EveryUserThatTheServerSendsReachesTheDriversInOrder) {
    StartApplication();
    const SharedMetricsManager manager;
    Receive(R"({"user": {"user_id": 7}})");
    EXPECT_EQ(journal.Take(), "a 7; b 7; c 7");
}

TEST_F(Metrics, ADriverThatThrowsEndsTheReportButNotTheReporter) {
    LogCapture log;
    SharedMetricsManager::LogScreen("b", {{"tab", 2}});
    EXPECT_EQ(journal.Take(), "a");
    EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("Exception logging screen event b")));
    if (IsDebugBuild())
        EXPECT_THAT(log.TakeMessages(), testing::Contains(HasSubstr("type: Screen args: b parameters: tab : 2")));
}

} // namespace
} // namespace Nuvo
