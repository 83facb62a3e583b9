/*
 * Puts awkward texts into names, crews, chats and wall comments, and checks that the screen shows
 * them as text and doesn't interpret them. Both tests draw on `allWords`: the first looks for the
 * written form in lists of people and crews, the second for the form a text has as a message. The
 * server's state is filled first, then a view is opened by its address, and its visible texts are
 * joined and searched for the expected words.
 */
#include "runtime/format.h"
#include "runtime/text.h"
#include "tests/launch/launch_fixture.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

// The second member takes its default from the first, so `written` must stay declared before it.
// An entry with one string, such as "<hello>", is expected to look the same in both places.
struct Words {
    std::string written;
    /// How the text looks after it was sent as a chat message: without line breaks, and without tags that a label would
    /// interpret.
    std::string asMessage = written;
};

/// Texts that players may choose as their name or as the name of their crew, or may write in the chat.
const std::vector<Words> allWords{
    {"<b>Bold</b>", "Bold"},
    {"<hello>"},
    {"5 < 6 and 7 > 2"},
    {"{0} <sprite name=\"1f600\">&amp;", "{0} &amp;"},
    {"</color></b>"},
    {std::string(150, 'W')},
    {"שלום לכולם"},
    // If a label has markup, its text contains one placeholder character for each emoji.
    {"🦊👩‍👩‍👧🏳️‍🌈", "\uFFFC\uFFFC\uFFFC"},
    {"one\ntwo\n\nthree", "one two three"},
    {" "},
};

constexpr int hazel = 900001, basil = 900005, olive = 900006, greenThumbs = 2;

// Neighbours take the texts in turn, starting with Hazel. With ten texts, 900005 gets the fifth,
// "</color></b>", and 900011 gets the first again.
const Words& WordsOf(int neighbour) {
    return allWords.at((neighbour - hazel) % allWords.size());
}

class PlayerTextsLaunch : public LaunchTest {
protected:
    /// Starts a game in which the player leads Basil's crew, and the neighbours and crews have names from `allWords`.
    void Start() {
        StartNewGame({.livingRoom = 3, .crew = greenThumbs});
        server.ChangePlayer(R"({"group_info": {"role": 1}})");
        server.WithState([](LocalServer::State& state) {
            // Crew 1 gets the same words as neighbour 900002, crew 2 those of 900003 and crew 3
            // those of 900004. The lists of crews are checked with these neighbour ids.
            for (int crew = 1; crew <= 3; ++crew) {
                const DictionaryRef card = state.Document("crews", crew).At("group").AsDictionary();
                for (const char* key : {"name", "tag", "description"})
                    card[key] = WordsOf(hazel + crew).written;
            }
            for (int id = hazel; id < hazel + 12; ++id)
                LocalServer::Player(state, id).Rows("user")["username"] = WordsOf(id).written;
        });
    }

    void Open(const char* address, const char* layer = "dialog", const ListRef& args = {}) {
        // Closes what is open and lets the screen settle, so that `Read` doesn't find words left
        // over from the previous view.
        ViewManager::Instance().DismissAllNavigableViews();
        player.Settle();
        ViewManager::Instance().PresentView({address, layer}, args);
        player.WaitForView(address);
    }

    /// Returns all texts on the screen, including those that appear when the list is scrolled. The zero-width spaces
    /// that disable markup are left out.
    std::string Read(const char* list = nullptr) {
        std::string text = Join(player.ShownTexts(), "\n");
        // Without a list, only what is visible now is read. With one, five scrolls follow, and
        // rows seen twice are simply repeated in the text, which doesn't matter to a search. Rows
        // beyond the fifth scroll aren't read.
        for (int page = 0; list && page < 5; ++page) {
            player.Scroll(list, 500);
            text += "\n" + Join(player.ShownTexts(), "\n");
        }
        return ReplaceAll(text, "\u200B", "");
    }

    void AwaitWords(const std::string& words) {
        SCOPED_TRACE(words);
        Await([&] { return Read().find(words) != std::string::npos; });
    }

    // Waits only for the first name, then reads the list once and looks for the others in that
    // text. At least one neighbour must be given.
    void ExpectNames(const char* list, std::initializer_list<int> neighbours) {
        AwaitWords(WordsOf(*neighbours.begin()).written);
        const std::string text = Read(list);
        for (const int neighbour : neighbours)
            EXPECT_NE(text.find(WordsOf(neighbour).written), std::string::npos) << list << ": " << neighbour;
    }
};

TEST_F(PlayerTextsLaunch, NameEverybodyInEveryList) {
    Start();
    // All ten neighbours ask for friendship, but the player answers only those up to Basil. This
    // leaves five friends and five open requests.
    for (int id = hazel; id < hazel + 10; ++id) {
        server.Perform(id, "game/relationship/add_relationship/", {{"other_user_id", 1}});
        if (id <= basil)
            server.Perform(1, "game/relationship/add_relationship/", {{"other_user_id", id}});
    }
    server.Perform(hazel, "game/group/send_invite/", {{"group_id", 1}, {"to_user_id", 1}});
    player.Settle();
    player.SaveScreenshot("words_toast");

    Open("Social/FriendsDialog");
    player.Tap("Friends");
    ExpectNames("Friend List", {900001, 900002, 900003, 900004, 900005});
    player.SaveScreenshot("words_friends");
    player.Tap("Requests");
    // Neighbour 900010 has also asked, but has the blank name, which a search would find in any
    // text with a space. So the lists are checked without that neighbour.
    ExpectNames("Accept", {900006, 900007, 900008, 900009});
    player.SaveScreenshot("words_requests");
    Open("Social/SelectFriendDialog");
    ExpectNames("Friend List", {900001, 900002, 900003, 900004, 900005});
    for (int id = hazel; id < hazel + 10; ++id)
        server.Perform(1, "game/message/v2/set_blocked_user/", {{"blocked_user_id", id}, {"blocked", true}});
    Open("Social/BlockListDialog");
    ExpectNames("Blocked Players", {900001, 900002, 900003, 900004, 900005, 900006, 900007, 900008, 900009});

    Open("Social/GroupListDialog");
    ExpectNames("Crews", {900002, 900003, 900004});
    player.SaveScreenshot("words_crews");
    Open("Social/GroupInboxDialog");
    AwaitWords("from " + WordsOf(hazel).written);
    // The view takes the id of the crew as its argument. Crew 2 has the words of 900003, "5 < 6
    // and 7 > 2".
    Open("Social/GroupInfoDialog", "dialog", {greenThumbs});
    AwaitWords(WordsOf(hazel + greenThumbs).written);
    player.SaveScreenshot("words_crew");
    player.Tap("Members");
    ExpectNames("Members", {900005, 900006, 900007});
    Open("Social/AllyDialog");
    AwaitWords("From ");
    player.SaveScreenshot("words_allies");
    Open("Events/StatusLeaderboardDialog");
    AwaitWords(WordsOf(basil).written);
    player.SaveScreenshot("words_leaderboard");
}

TEST_F(PlayerTextsLaunch, ArriveInEveryChatAndOnEveryWall) {
    Start();
    // A friendship needs a request from both sides. Basil needs it to write to the player
    // privately, and Olive writes on the wall later.
    for (const int friendId : {basil, olive}) {
        server.Perform(friendId, "game/relationship/add_relationship/", {{"other_user_id", 1}});
        server.Perform(1, "game/relationship/add_relationship/", {{"other_user_id", friendId}});
    }
    // One tab of the chat, with the server call that sends a message to it. The path lacks the
    // leading "game/", and the parameters lack the message, which changes with each text.
    struct Place {
        const char* name;
        const char* tab;
        const char* call;
        DictionaryRef parameters;
    };
    const Place places[] = {
        {"Social/ChatDialog", "World", "message/v2/send_cross_global_chat/", {}},
        {"Social/ChatDialog", "City", "message/v2/send_global_message/", {}},
        {"Social/ChatDialog", "Crew", "message/v2/send_group_chat/", {{"group_id", greenThumbs}}},
        {"Social/ChatDialog", "Private", "private_message/send_private_message/", {{"to_user_id", 1}}}};
    for (const Place& place : places) {
        SCOPED_TRACE(place.tab);
        Open(place.name);
        player.Tap(place.tab);
        for (const Words& words : allWords) {
            // Waiting for a blank text would prove nothing, since nearly any screen contains a
            // space.
            if (IsBlank(words.written))
                continue;
            // A `DictionaryRef` refers to shared contents, so without the copy each message would
            // be written into the entry of `places`.
            const DictionaryRef parameters = place.parameters.Clone();
            parameters["message"] = words.written;
            server.Perform(basil, "game/" + std::string(place.call), parameters);
            // Each message must appear before the next is sent. It is thus looked for while it is
            // the newest, and no scrolling is needed.
            AwaitWords(words.asMessage);
        }
        player.SaveScreenshot(Format("words_{0}", ToLower(place.tab)));
    }
    ViewManager::Instance().DismissAllNavigableViews();
    player.Settle();
    player.SaveScreenshot("words_strip");

    Open("Hud/ProfileMiniPopup", "sub_dialog", {1});
    player.Tap("Wall");
    for (const Words& words : allWords) {
        if (!IsBlank(words.written))
            server.Perform(olive, "game/message/post_user_comment/", {{"to_user_id", 1}, {"comment", words.written}});
    }
    Open("Hud/ProfileMiniPopup", "sub_dialog", {1});
    player.Tap("Wall");
    // "one two three" is the last text posted, as the blank one after it is skipped. Once it
    // shows, the whole wall can be read.
    AwaitWords("one two");
    const std::string wall = Read("Comments");
    for (const Words& words : allWords)
        EXPECT_NE(wall.find(words.asMessage), std::string::npos) << words.written;
    player.SaveScreenshot("words_wall");
}

} // namespace
} // namespace Pellory
