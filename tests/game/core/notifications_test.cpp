/*
 * Checks how notification ids are made and when local notifications are scheduled, replaced and
 * cleared. A small producer stands in for those tied to a store, and the nudge producer is driven
 * by pausing the frame loop. The fixture records what is pending.
 */
#include "engine/frame/frame_loop.h"
#include "game/boot/nudge_notification_producer.h"
#include "game/core/notifications/abstract_notification_producer.h"
#include "game/core/stores/user_store.h"
#include "runtime/random.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using Notifications = GameTest;
using Ids = NotificationProducerHelper;

TEST_F(Notifications, IdsAreTheSameInEveryRun) {
    // The exact numbers matter: an implementation with std::hash could pass in one run and give
    // other ids in the next.
    EXPECT_EQ(Ids::IdOf("abc"), 1099313834);
    EXPECT_EQ(Ids::IdOf(""), 371857150);
    EXPECT_EQ(Ids::GetId(NotificationType::MarchArrived, 12), Ids::IdOf("MarchArrived_12"));
    EXPECT_EQ(Ids::GetId(NotificationType::EnergyFull, NotificationType::Generic, 3),
              Ids::IdOf("EnergyFull_Generic_3"));
}

struct TestProducer : AbstractNotificationProducer<UserStore> {
    using AbstractNotificationProducer::AbstractNotificationProducer;
    using AbstractNotificationProducer::ProduceNotificationWithServerTimestamp;

    void OnStoreTeardown() override { ClearNotification(7); }
};

TEST_F(Notifications, ATimersNotificationIsReplacedAndFollowsTheDevicesClock) {
    New<TestProducer>(UserStore::Instance())->OnStoreSetup();
    Deliver(R"({"server_time": 1000})");
    TestProducer::ProduceNotificationWithServerTimestamp(7, "Done", "first", 1030);
    TestProducer::ProduceNotificationWithServerTimestamp(7, "Done", "second", 1060);
    EXPECT_EQ(notifications.Pending().Count(), 1);
    // The date 1060 is 60 seconds after the server's time of 1000, and those 60 seconds are added
    // to the device's own clock.
    EXPECT_EQ(notifications.Pending().At(7).deliveryTime, clock.UtcNow().AddSeconds(60));

    StopApplication();
    EXPECT_TRUE(notifications.Pending().IsEmpty());
}

TEST_F(Notifications, EachDepartureSchedulesOneEnabledSetOfNudgesAfresh) {
    struct Case {
        bool areOthersEnabled;
        double draw;
        int hours;
    };
    // The first set is never enabled. With the other two enabled, a draw of 0.1 picks the one with
    // 2 hours and 0.9 the one with 3; with none enabled, the first set is used.
    for (const Case& each : {Case{true, 0.1, 2}, Case{true, 0.9, 3}, Case{false, 0.9, 1}}) {
        const ScopedRandom random([&] { return each.draw; });
        const Handle<NudgeNotificationProducer> producer =
            SceneNode::Create("Nudges")->AddComponent<NudgeNotificationProducer>();
        for (int hours = 1; hours <= 3; ++hours)
            producer->nudgeSets.push_back({hours > 1 && each.areOthersEnabled, {{.delayInHours = hours}}});
        RunFrames();
        FrameLoop::SetPaused(true);

        EXPECT_EQ(notifications.Pending().Count(), 1);
        EXPECT_EQ(notifications.Pending().At(Ids::IdOf("LoginNudge_0")).deliveryTime,
                  clock.UtcNow().AddHours(each.hours));
        FrameLoop::SetPaused(false);
        // The producer has to go before the next case, or it would also react to the next pause.
        producer->DestroyImmediately();
    }
}

} // namespace
} // namespace Pellory
