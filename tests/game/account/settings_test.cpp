/*
 * Drives the account dialogs as a player would, by tapping labels and answering the calls that
 * result, and checks the rule for asking for a store review. Several tests hold an answer back
 * while the view that asked for it closes, or refuse a request, because the interface must stay in
 * step with what the server has accepted. Open leaves the settings dialog on screen with consent
 * given, which the consent test builds on.
 */
#include "game/account/ui/account_deletion_populator.h"
#include "game/account/ui/status_change_popup_populator.h"
#include "game/account/ui/store_review_controller.h"
#include "game/core/stores/preference_store.h"
#include "game/core/stores/time_sync_store.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

class SettingsTest : public JourneyTest {
protected:
    void Open() {
        Present({"Hud/SettingsDialog", "dialog"});
        player.WaitFor("Nuvo Account");
        // The dialog opens before its data has arrived, and must not claim a link in the meantime.
        EXPECT_FALSE(player.Sees("Linked")) << "before anybody knows";
        player.SaveScreenshot("settings_before_the_answer");
        TakeCall("game/link/get_link_display_info/")
            .Answer(R"({"user_link_info": {"20": "fox@example.org", "PIGEON_POST": "Fox"},
                        "email_meta": {"email": "fox@example.org", "consented": true, "verified": true}})");
        player.WaitFor("fox@example.org");
    }
};

TEST_F(SettingsTest, ARefusedConsentPutsTheSwitchBack) {
    Open();
    player.Tap("Send me news and offers");
    ExpectCall("game/link/update_marketing_consent/", {{"consented", false}}).Refuse("Not today");
    player.WaitFor("Not today");
    player.Tap("Okay");
    // The refusal has put the switch back to on, so this tap asks for false again. Had it stayed
    // off, the call would carry true.
    player.Tap("Send me news and offers");
    ExpectCall("game/link/update_marketing_consent/", {{"consented", false}}).Answer();
    player.WaitFor("Successfully opted out of email communications.");
    // An unrelated update arrives after the change. The switch must keep the accepted state, so
    // that the next tap asks for true.
    Receive(R"({"blocked_users": {"900002": {"user_id": 900002}}})");
    player.Tap("Send me news and offers");
    ExpectCall("game/link/update_marketing_consent/", {{"consented", true}}).Answer();
}

TEST_F(SettingsTest, ADeletedPlayerHearsOfItWhateverHasBecomeOfTheView) {
    Present({"Account/AccountDeletionDialog", "sub_dialog"}, AccountDeletionPopulator::BuildArgs(true));
    player.Tap("Delete My Account");
    player.Tap("I'm sure");
    const SentCall deletion = TakeCall("game/account_deletion/request_user_account_deletion/");
    // The dialog goes while its request is under way, so the message below cannot depend on that
    // dialog.
    CloseAllViews();
    deletion.Answer();
    player.WaitFor("Deletion Requested");
}

TEST_F(SettingsTest, AnAnswerMayComeAfterItsPopupHasClosed) {
    Present({"Hud/StatusChangePopup", "modal"}, StatusChangePopupPopulator::BuildArgs("Dusting", {}));
    player.Tap("Save");
    const SentCall status = TakeCall("game/message/set_status_message/");
    CloseAllViews();
    status.Answer(R"({"message": "Dusting"})");
    // Nothing is compared here: the test is that the late answer is handled without the popup it
    // was meant for.
    player.Settle();
}

TEST_F(SettingsTest, AReviewIsAskedForAtMostOnceADayAMonthAndAYear) {
    constexpr int day = 86400;
    const auto now = static_cast<int>(TimeSyncStore::Instance().CurrentServerTimestamp());
    PreferenceStore& preferences = PreferenceStore::Instance();
    struct Case {
        int sinceAsked, sinceReview, sinceSlot;
        bool isFree;
    };
    // The first case meets each limit exactly, and each of the others misses one by a second. A
    // day and 30 days are enough when just reached, but a slot must be older than 366 days.
    constexpr Case cases[] = {{day, 30 * day, 366 * day + 1, true},
                              {day - 1, 30 * day, 366 * day + 1, false},
                              {day, 30 * day - 1, 366 * day + 1, false},
                              {day, 30 * day, 366 * day, false}};
    for (const auto& [sinceAsked, sinceReview, sinceSlot, isFree] : cases) {
        preferences.SetLastReviewAskDate(now - sinceAsked);
        preferences.SetLastReviewDate(now - sinceReview);
        // The other two slots were used just now, so only Slot_1 can be free.
        preferences.SetReviewSlots({{"Slot_0", now}, {"Slot_1", now - sinceSlot}, {"Slot_2", now}});
        EXPECT_EQ(StoreReviewController::GetAvailableReviewSlot(), isFree ? std::optional("Slot_1") : std::nullopt);
    }
}

} // namespace
} // namespace Pellory
