/*
 * Checks how dialogs that load something from the server behave while they wait, after a refusal
 * and after an empty answer. The tests play the server: they take a call by its path, refuse or
 * answer it, and move the clock with Advance. A refused list is requested again by itself after a
 * while, but a refused search waits for the player. The last test covers the retry helper alone,
 * without a dialog.
 */
#include "game/common/player_facing_errors.h"
#include "game/groups/records/group_role.h"
#include "net/remote_client_utility.h"
#include "tests/game/groups/social_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

class AwaitedListTest : public WithInterface<SocialTest> {};

TEST_F(AwaitedListTest, AnEmptyListSaysWhyAndARefusedOneCanBeAskedForAgain) {
    constexpr const char* hasFailed = "Loading failed. Tap “Retry” to try again.";
    struct Case {
        const char *view, *path, *empty;
    };
    LogCapture log;
    Join(5, leader);
    // Each case names a view, the call it sends on opening and its text for an empty list. All
    // cases take the same steps: refuse, tap Retry, refuse again, let time pass, answer with
    // nothing.
    for (const auto& [view, path, empty] :
         {Case{"Social/GroupInboxDialog", "game/group/get_invites_for_user/", "You don't have any invitations."},
          Case{"Social/GroupInvitationDialog", "game/group/get_group_invitations/",
               "Here you'll see players who haven't answered your Crew's invitation yet."},
          Case{"Social/JoinRequestsDialog", "game/group/get_join_requests/", "Nobody is waiting to join your Crew."},
          Case{"Social/GroupListDialog", "game/group/get_recommended_groups/",
               "There's no Crew to join right now. Create your own Crew!"},
          Case{"Social/BlockListDialog", "game/message/v2/get_blocked_users/", "You haven't blocked anybody."},
          Case{"Social/MailDialog", "game/poll/mail/", "No mail right now."},
          Case{"Social/TimerHelpDialog", "game/timer/get_timer_help_requests/",
               "Nobody in your Crew needs help right now."},
          Case{"Events/CompetitionListDialog", "game/poll/competitions/",
               "There's no contest right now. The next contest starts soon."},
          Case{"Store/StoreDialog", "game/android/get_products/", "There's nothing to buy right now. Come back soon!"},
          Case{"Store/CrossPromoDialog", "game/cross_promo/get_cross_promos/", "There are no new games right now."},
          Case{"Realm/ViewCitiesDialog", "game/shard/get_transferable_shards/",
               "There's no other city to move to right now."},
          Case{"Events/DurationQuestListDialog", "game/duration_quests/get_quests/", "There are no errands right now."},
          Case{"Events/StatusLeaderboardDialog", "game/leaderboard/get_user_status_leaderboard/",
               "Nobody is on this leaderboard yet."}}) {
        SCOPED_TRACE(view);
        Present({view, "dialog"});
        const SentCall first = TakeCall(path);
        EXPECT_FALSE(player.Sees(empty)) << "before the server has answered";
        EXPECT_FALSE(player.Sees(hasFailed));
        // Skips the folder by pointer arithmetic. In "Social/MailDialog" the slash is at index 6,
        // so the name starts at 7 and is "MailDialog".
        const std::string name = view + std::string_view(view).find('/') + 1;
        player.SaveScreenshot("awaited_" + name + "_waiting");
        first.Refuse("Not now");
        player.Settle();
        EXPECT_FALSE(player.Sees("Okay")) << "a box is for what the player does";
        EXPECT_TRUE(player.Sees(hasFailed));
        player.SaveScreenshot("awaited_" + name + "_failed");
        player.Tap("Retry");
        EXPECT_FALSE(player.Sees("Retry")) << "while the call is under way";
        // Nobody taps Retry after this second refusal. The next TakeCall finds a call only because
        // the dialog repeats it by itself in the meantime.
        TakeCall(path).Refuse("Not yet");
        player.Advance(11);
        TakeCall(path).Answer();
        player.WaitFor(empty);
        CloseAllViews();
        // Discards leftover calls, so that the next case takes only its own.
        UntakenCalls();
    }
    log.TakeErrors();
}

TEST_F(AwaitedListTest, OnlyThePlayerRepeatsASearch) {
    Present({"Social/GroupSearchDialog", "dialog"});
    player.Type("Crew Name", "ow");
    player.PressEnter();
    TakeCall("game/group/search_groups/").Refuse("Too short");
    player.WaitFor("Too short");
    player.Tap("Okay");
    player.Advance(11);
    // A refused list would have been requested again by now.
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    player.Tap("Retry");
    ExpectCall("game/group/search_groups/", {{"name", "ow"}});
}

TEST_F(AwaitedListTest, WhatAScreenAsksForIsAskedOnceAWhileUntilItIsRefusedForGood) {
    struct Screen : Object {
        void Ask() { ++askCount; }
        // RetryLater returns a handler for the server's answer and an error text. The answer
        // decides whether Ask is called later.
        void Refuse(const Value& answer) { RetryLater({this, &Screen::Ask})(answer, "Not now"); }

        int askCount = 0;
    };
    const auto screen = New<Screen>();
    // Two refusals in a row lead to a single new request. The second round shows that another
    // retry can be scheduled once the first has run.
    for (int round = 1; round <= 2; ++round) {
        screen->Refuse({});
        screen->Refuse({});
        player.Advance(11);
        EXPECT_EQ(screen->askCount, round);
    }
    // A 404 is final, so the count stays at the 2 reached in the loop.
    screen->Refuse(DictionaryRef{{RemoteClientUtility::STATUS_KEY, 404}});
    player.Advance(11);
    EXPECT_EQ(screen->askCount, 2);
}

} // namespace
} // namespace Pellory
