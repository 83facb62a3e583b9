#include "game/account/model/helpshift_manager.h"
#include "game/account/model/helpshift_push_notification_event_hook.h"
#include "game/boot/pellory_push_notification_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/store/model/catalogue/store_store.h"
#include "platform/device/help_desk.h"
#include "platform/device/push_service.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

constexpr const char* enablePath = "game/push_notification/gcm/enable/";

class HelpAndPush : public GameTest {
protected:
    template <class T>
    static Handle<T> Add() {
        return SceneNode::Create("Service")->AddComponent<T>();
    }

    /// Counts the toasts of this type instead of showing them.
    void CountToasts(ToastType type) {
        if (!PelloryToastManager::TryInstance())
            Add<PelloryToastManager>();
        // The handler returns true, since a count just raised is above zero. It captures the
        // fixture, so it must not be called after the test.
        PelloryToastManager::Instance().DisableToastType(type, [this](const auto&) { return ++toasts > 0; });
    }

    HelpDesk desk;
    PushService push;
    int toasts = 0;
};

TEST_F(HelpAndPush, RegistersOnceAndTheHelpDeskGetsTheTokenWhenItIsReady) {
    const auto controller = Add<PelloryPushNotificationController>();
    // The receivers have to be in place before the first frame, which starts the registration.
    controller->tokenReceivers = {Add<HelpshiftPushNotificationEventHook>()};
    RunFrames();
    // The controller has already started by itself, so this second start must not send another
    // call.
    controller->Initialize();
    ExpectCall(enablePath,
               {{"bundle_id", "local.nuvo.pellory"}, {"token", controller->Token()}, {"fcm_project", "local"}})
        .Answer();
    EXPECT_THAT(UntakenCalls(), IsEmpty());

    const auto help = Add<HelpshiftManager>();
    // The token is there before the help desk is initialised, so it has to be kept through this
    // wait.
    RunSeconds(6);
    help->Initialize(playerId);
    EXPECT_EQ(desk.pushToken, controller->Token());
}

TEST_F(HelpAndPush, ARefusedPermissionMattersOnlyWhereOneIsNeeded) {
    push.playerGrantsPermission = false;
    // Android asks for the notification permission at run time from API level 33 on. On 32 a
    // refusal has no effect and the call is sent.
    for (const auto& [sdkLevel, calls] : {std::pair{33, 0u}, std::pair{32, 1u}}) {
        push.sdkLevel = sdkLevel;
        Add<PelloryPushNotificationController>();
        RunFrames();
        EXPECT_THAT(UntakenCalls(), SizeIs(calls)) << sdkLevel;
    }
}

TEST_F(HelpAndPush, RegistrationWaitsForThePromptToUnfold) {
    // An override of 0 keeps the feature folded, whatever the player's own unfoldings say.
    ReceiveConfig(R"({"unfolding_overrides": {"NOTIFICATION_PROMPT": 0}})");
    Add<PelloryPushNotificationController>()->initializeOnStart = false;
    RunFrames(2);
    EXPECT_THAT(UntakenCalls(), IsEmpty());

    ReceiveConfig("{}");
    // With the override gone, the player's own entry counts. Registration follows although
    // starting by itself was switched off.
    UnfoldingStore::Instance().userUnfoldings.Put("NOTIFICATION_PROMPT", 1);
    RunFrames();
    EXPECT_THAT(UntakenCalls(), ElementsAre(enablePath));
}

TEST_F(HelpAndPush, OnlyARisingCountToastsAndTheBadgeFollowsEveryCount) {
    CountToasts(ToastType::HelpshiftSupport);
    const auto help = Add<HelpshiftManager>();
    desk.unreadMessageCount = 2;
    help->Initialize(playerId);
    // The count of 2 was already known at initialisation, so it raises no toast. The rise to 3
    // raises one, and the fall to 1 changes the badge only.
    for (const auto& [count, toastsSoFar] : {std::pair{2, 0}, std::pair{3, 1}, std::pair{1, 1}}) {
        desk.unreadMessageCount = count;
        RunSeconds(61);
        EXPECT_EQ(help->observableUnreadMessageCount.Val(), count);
        EXPECT_EQ(toasts, toastsSoFar);
    }

    // With a message unread, help opens the conversation. After a frame, the same call leads to
    // the FAQ.
    help->ShowHelp();
    EXPECT_EQ(desk.shownPage, HelpDeskPage::Conversation);
    RunFrames();
    help->ShowHelp();
    EXPECT_EQ(desk.shownPage, HelpDeskPage::Faq);
}

TEST_F(HelpAndPush, AnIssueCarriesWhatWasSpentSinceTheLastContext) {
    CountToasts(ToastType::Generic);
    const auto help = Add<HelpshiftManager>();
    // Before initialisation, asking for help gives a toast and opens no page.
    help->ShowHelp();
    EXPECT_EQ(toasts, 1);
    EXPECT_EQ(desk.shownPage, HelpDeskPage::None);

    desk.hasScreens = true;
    help->Initialize(playerId);
    // Opens the FAQ anew at each call, so that the field is read from a configuration built at
    // that moment.
    const auto field = [&](std::string_view name) {
        help->ShowFAQ();
        return desk.shownConfiguration.Get("customIssueFields").Get(name).Get("value");
    };
    // Without a context from the server, the recent spend is unknown and is written as -1.
    EXPECT_EQ(field("recent_spend"), "-1.00");
    Receive(R"({"helpshift_context": {"recent_spend": 2.5, "days_since_user_creation": 9}})");
    // The first total is only the base. The second adds 11.99 - 10.00 = 1.99 to the 2.50 of the
    // context, which gives 4.49. The frames in between let each total be noticed.
    for (const int cents : {1000, 1199}) {
        StoreStore::Instance().lifetimeSpend.SetVal(cents);
        RunFrames();
    }
    EXPECT_EQ(field("recent_spend"), "4.49");
    EXPECT_EQ(field("total_value"), "11.99");
    EXPECT_EQ(field("days_since_user_creation"), "9");
    EXPECT_EQ(toasts, 1);
}

} // namespace
} // namespace Pellory
