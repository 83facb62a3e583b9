/*
 * Checks how a badge turns the counts of its sources into text, and when a source reports a
 * change. Most tests build a badge with two sources from XML, let a frame pass so that the
 * controller starts, and then change the observed numbers. The last one uses a source without a
 * controller and starts it by hand.
 */
#include "engine/assets/assets.h"
#include "engine/data/type_registry.h"
#include "engine/text/text.h"
#include "game/boot/game_registration.h"
#include "game/common/badges/abstract_typed_badge_data_source.h"
#include "game/common/badges/badge_controller.h"
#include "observation/observable_object.h"
#include "tests/engine/data_fixture.h"

namespace Pellory {
namespace {

// Forwards an observable number as its count, so a test changes the badge just by setting
// `letters`.
class LetterSource : public AbstractTypedBadgeDataSource {
public:
    ObservableObject<int> letters;

protected:
    void Observe() override { Watch(letters); }
    void UpdateBadgeCount() override { SetCount(letters); }
};

struct Consumer : Object, IBadgeDataConsumer {
    void OnDriverUpdate() override { ++updates; }

    int updates = 0;
};

class BadgeTest : public DataTest {
protected:
    /// Creates a badge that shows the sum of two sources. Only the second source has `capCountAtOne`. The badge starts
    /// in the next frame.
    void Build(std::string_view attributes = "") {
        RegisterGameTypes(TypeRegistry::Instance());
        // The XML below can name LetterSource only once it is registered.
        TypeRegistry::Instance().Add<LetterSource>();
        WriteData("views/badge.xml", Format(R"(<Node name="Badge">
            <Component of="Text"/><BadgeController badgeText="@self" {0}/><LetterSource/><LetterSource another="true" capCountAtOne="true"/>
        </Node>)",
                                            attributes));
        node = Assets::Instantiate("badge");
        plain = node->GetComponents<LetterSource>().at(0);
        capped = node->GetComponents<LetterSource>().at(1);
    }

    std::string Shown() const { return node->IsActiveSelf() ? node->GetComponent<Text>()->GetText() : "hidden"; }

    Handle<SceneNode> node;
    Handle<LetterSource> plain;
    Handle<LetterSource> capped;
};

TEST_F(BadgeTest, ShowsTheSumToWhichACappedSourceAddsAtLeastOne) {
    Build();
    plain->letters.SetVal(2);
    RunFrames();
    EXPECT_EQ(Shown(), "3");

    // The capped source counts 0 as 1 but leaves 7 as it is. So 98 and 0 make 99, while 99 and 0
    // make 100, which is shown as "99+". The last sum does not fit into a 32-bit int and must not
    // turn negative.
    const std::tuple<int, int, const char*> cases[] = {
        {0, 0, "1"}, {0, 7, "7"}, {98, 0, "99"}, {99, 0, "99+"}, {INT32_MAX, 1, "99+"}};
    for (const auto& [plainCount, cappedCount, expected] : cases) {
        plain->letters.SetVal(plainCount);
        capped->letters.SetVal(cappedCount);
        EXPECT_EQ(Shown(), expected);
    }
}

TEST_F(BadgeTest, CanShowAMarkAndAZero) {
    Build(R"(displayAsNumber="false" displayIfZero="true")");
    // This source would add 1 even at 0, so the sum could not be 0 with it.
    capped->DestroyImmediately();
    RunFrames();
    EXPECT_EQ(Shown(), "0");
    plain->letters.SetVal(5);
    EXPECT_EQ(Shown(), "!");
}

TEST_F(BadgeTest, SourcesStopWithTheController) {
    Build();
    RunFrames();
    node->GetComponent<BadgeController>()->DestroyImmediately();
    plain->letters.SetVal(5);
    EXPECT_EQ(plain->GetCount(), 0);
}

TEST_F(BadgeTest, AConsumerHearsOnlyRealChangesOfAStartedSource) {
    Consumer consumer;
    const auto source = SceneNode::Create("Tabs")->AddComponent<LetterSource>();
    source->SetBadgeConsumer(&consumer);
    // The consumer is not told about counts set before the start. Afterwards, the same counts plus
    // a type with 0 are no change, either.
    source->SetTypedCounts({{1, 2}, {2, 3}});
    source->OnBadgeStart();
    source->SetTypedCounts({{1, 2}, {2, 3}, {3, 0}});
    source->SetCount(0);
    EXPECT_EQ(consumer.updates, 0);

    // Leaving out type 2 sets it to 0, which is one real change.
    source->SetTypedCounts({{1, 2}});
    EXPECT_EQ(consumer.updates, 1);
    EXPECT_EQ(source->GetTypedCount(1), 2);
    EXPECT_EQ(source->GetTypedCount(2), 0);
}

} // namespace
} // namespace Pellory
