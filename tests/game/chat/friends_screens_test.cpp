/*
 * Plays through the friends screens as a user would: data is received, a dialog is presented, and
 * the test taps, types and checks which texts are visible. Calls sent by the screens are taken and
 * answered or refused by hand, so a test decides the order of answers. Open dialogs are expected
 * to follow data that arrives later, without being reopened.
 */
#include "game/chat/model/relationship_store.h"
#include "tests/journeys/journey_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

class FriendsScreensTest : public JourneyTest {
protected:
    // The two flags are seen from the player's side: isFollowed means the player follows this
    // person, isFollower that the person follows the player. Both together make a friend,
    // isFollower alone a request received, and isFollowed alone a request sent.
    static DictionaryRef Person(int id, const std::string& name, bool isFollowed, bool isFollower) {
        return {{"user_id", id}, {"username", name}, {"is_followed", isFollowed}, {"is_follower", isFollower}};
    }

    void OpenFriends() { Present({"Social/FriendsDialog", "dialog"}); }

    // The name goes into the JSON unescaped, so it must contain no quotes or backslashes.
    static std::string Found(int id, const std::string& name) {
        return Format(R"({{"other_users": {{"{0}": {{"user": {{"user_id": {0}, "username": "{1}"}}}}}}}})", id, name);
    }
};

TEST_F(FriendsScreensTest, AHundredFriendsAreShownAtATime) {
    const DictionaryRef friends;
    // The ids run from 100 to 219, which makes 120 friends; the header shows the full number
    // although the list is shown in parts.
    for (int id = 100; id < 220; ++id)
        friends[ToText(id)] = Person(id, Format("Friend {0}", id), true, true);
    Receive({{"followed", friends}, {"followers", friends}});
    OpenFriends();
    EXPECT_TRUE(player.Sees("120"));
    // Previews are fetched for fewer people than are listed: the first request ends with id 149,
    // the fiftieth friend.
    EXPECT_TRUE(TakeCall("game/user/get_user_previews/").Field("other_user_ids")->ends_with(",149"));
    // The first hundred friends end with id 199. The remaining 20 follow after Load More, and the
    // button then goes away because nothing is left.
    player.Scroll("Friend List", 20000);
    EXPECT_TRUE(player.Sees("Friend 199"));
    player.Tap("Load More");
    player.Scroll("Friend List", 20000);
    EXPECT_TRUE(player.Sees("Friend 219"));
    EXPECT_FALSE(player.Sees("Load More"));
    player.Tap("Requests");
    EXPECT_TRUE(player.Sees("You don't have any friend requests."));
}

TEST_F(FriendsScreensTest, PresentsAreSpokenOfOnceTheyCanBeGiven) {
    const DictionaryRef friends{{"4", Person(4, "Willow", true, true)}};
    Receive({{"followed", friends}, {"followers", friends}});
    for (const bool isOpen : {false, true}) {
        // The dialog is opened anew in each round, after the setting has changed, so the text is
        // chosen with the current value.
        ReceiveConfig(Format(R"({{"unfolding_overrides": {{"GIFTING_VISIBLE": {0}}}}})", isOpen ? 1 : 0));
        OpenFriends();
        EXPECT_EQ(player.Sees("Tap a player to visit them or give them a gift."), isOpen);
        EXPECT_EQ(player.Sees("Tap a player to visit them."), !isOpen);
        player.PressBack();
    }
}

TEST_F(FriendsScreensTest, OnlyTheAnswerToTheLastSearchCounts) {
    OpenFriends();
    // Both searches are sent before either is answered.
    for (const char* name : {"Will", "Haz"}) {
        player.Type("Player Name", name);
        player.PressEnter();
    }
    // Calls are taken in the order they were sent, so first is the search for "Will" and second
    // the one for "Haz".
    SentCall first = TakeCall("game/user/search_by_name/");
    SentCall second = TakeCall("game/user/search_by_name/");
    // The answers come in reverse order. The late one for "Will" must not overwrite the result of
    // the newer search. The tags in the name are shown as typed.
    second.Answer(Found(8, "<b>Hazel</b>"));
    first.Answer(Found(7, "Willow"));
    player.Settle();
    EXPECT_TRUE(player.Sees("<b>Hazel</b>"));
    EXPECT_FALSE(player.Sees("Willow"));

    Receive(R"({"blocked_users": {"8": {"user_id": 8}}})");
    player.Tap("Unblock");
    ExpectCall("game/message/v2/set_blocked_user/", {{"blocked_user_id", 8}, {"blocked", false}}).Answer();
}

TEST_F(FriendsScreensTest, NobodyIsMissedBeforeTheNameIsWritten) {
    OpenFriends();
    // Enter is pressed on an empty field and then on a blank one. An answer without players to
    // such a search says nothing about a name, so no notice may appear.
    player.PressEnter();
    player.Type("Player Name", " ");
    player.PressEnter();
    TakeCall("game/user/search_by_name/").Answer();
    EXPECT_FALSE(player.Sees("No other player has this name."));

    player.Type("Player Name", "Haz");
    player.PressEnter();
    TakeCall("game/user/search_by_name/").Answer();
    player.WaitFor("No other player has this name.");
    // The notice refers to the name that was searched, so it has to go as soon as the text
    // changes.
    player.Type("Player Name", "Hazel");
    EXPECT_FALSE(player.Sees("No other player has this name."));
}

TEST_F(FriendsScreensTest, RequestsAreAcceptedAndFriendsChosenApartFromEachOther) {
    // The four people cover the possible states: 2 has sent a request, 3 has too but is blocked, 4
    // is a friend, and 5 has not answered the player's request.
    Receive(
        {{"followers", DictionaryRef{{"2", Person(2, "Asking", false, true)},
                                     {"3", Person(3, "Blocked", false, true)},
                                     {"4", Person(4, "Friend", true, true)}}},
         {"followed", DictionaryRef{{"4", Person(4, "Friend", true, true)}, {"5", Person(5, "Asked", true, false)}}},
         {"blocked_users", DictionaryRef{{"3", DictionaryRef{{"user_id", 3}}}}}});
    OpenFriends();
    EXPECT_TRUE(player.Sees("Asking")) << "who waits for an answer";
    player.Tap("Friends");
    player.Tap("Select");
    // Selecting all reaches only the friends, so the button counts 1 and the call carries just id
    // 4.
    player.Tap("Select All");
    EXPECT_TRUE(player.Sees("Deselect All"));
    player.Tap("Unfriend (1)");
    EXPECT_TRUE(player.Sees("Are you sure you want to unfriend 1 friend?"));
    player.Tap("Yes");
    ExpectCall("game/relationship/break_relationships/", {{"other_user_ids", ListRef{4}}, {"bidirectional", true}})
        .Refuse("Not today");
    player.WaitFor("Not today");
    player.Tap("Okay");
    // The refusal leaves the selection as it was, so the player can try again without choosing
    // anew.
    EXPECT_TRUE(player.Sees("Unfriend (1)"));

    player.Tap("Requests");
    // Only id 2 is accepted. The blocked user 3 is neither shown nor included in the call.
    player.Tap("Accept All");
    EXPECT_FALSE(player.Sees("Blocked"));
    ExpectCall("game/relationship/add_relationships/", {{"other_user_ids", ListRef{2}}})
        .Answer(Json::Write(DictionaryRef{{"followed", DictionaryRef{{"2", Person(2, "Asking", true, true)}}}}));
    EXPECT_TRUE(player.Sees("You don't have any friend requests."));
    player.Tap("Requests Sent");
    EXPECT_TRUE(player.Sees("Asked"));
    // Person 5 now follows the player as well, which turns the open request into a friendship and
    // empties the list on the open screen.
    Receive({{"followers", DictionaryRef{{"5", Person(5, "Asked", true, true)}}}});
    EXPECT_TRUE(player.Sees("Here you'll see players who haven't answered your friend request yet."));
}

TEST_F(FriendsScreensTest, TypingFiltersTheFriendsToWriteToWhateverTheCase) {
    // Wilma does not follow back, so she is no friend. Her name matches both filters and must
    // still not appear.
    Receive({{"followed", DictionaryRef{{"2", Person(2, "Willow", true, true)},
                                        {"3", Person(3, "Hazel", true, true)},
                                        {"4", Person(4, "Wilma", true, false)}}}});
    Present({"Social/SelectFriendDialog", "dialog"});
    player.SaveScreenshot("select_friend");
    player.Type("Friend's Name", "WIL");
    EXPECT_TRUE(player.Sees("Willow"));
    EXPECT_FALSE(player.Sees("Hazel"));
    EXPECT_FALSE(player.Sees("Wilma"));
    player.Type("Friend's Name", "Wilma");
    EXPECT_TRUE(player.Sees("None of your friends has this name."));
    player.SaveScreenshot("select_friend_nobody");
    player.Tap("Clear");
    EXPECT_TRUE(player.Sees("Hazel"));
    player.TapInCell("Willow", "Chat");
    player.WaitForView("Social/PrivateChatDialog");
}

TEST_F(FriendsScreensTest, BlockedPlayersAreListedByNameEvenWhenTheyCannotBeFetched) {
    Receive(R"({"blocked_users": {"2": {"user_id": 2, "username": "Bob"}, "3": {"user_id": 3, "username": "alice"}}})");
    OpenFriends();
    player.Tap("Blocked Players");
    // The refused call leaves the names that came with blocked_users, and the list is built from
    // those.
    TakeCall("game/message/v2/get_blocked_users/").Refuse("Try later");
    player.SaveScreenshot("blocked_players");
    const std::vector<std::string> texts = player.ShownTexts();
    // The order ignores case; by character codes "Bob" would come before "alice". If "alice" were
    // not shown at all, find would return the end and the check would fail.
    EXPECT_LT(std::ranges::find(texts, "alice"), std::ranges::find(texts, "Bob"));
    player.TapInCell("Bob", "Unblock");
    ExpectCall("game/message/v2/set_blocked_user/", {{"blocked_user_id", 2}, {"blocked", false}})
        .Answer(R"({"blocked_users": {"2": null}})");
    EXPECT_FALSE(player.Sees("Bob"));
}

} // namespace
} // namespace Pellory
