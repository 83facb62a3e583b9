/*
 * Lets the player talk with neighbours in the public channels, in the crew and in private, and
 * also report a message and read mail. The player types and taps in the client, while the
 * neighbours write through Say, which calls the local server in their name. A test mostly waits
 * for a text to be shown, so it covers the way from the server to the screen. The tests for
 * private messages and reports depend on their order, because later steps use the conversations
 * and requests of earlier ones.
 */
#include "game/core/stores/connectivity_store.h"
#include "tests/launch/launch_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using LocalServer::Fault;

constexpr int hazel = 900001, willow = 900002;
constexpr const char* reportPath = "game/message/report_message_with_context/";

/// Returns the text that comes before `label` in the list of all shown texts. If `label` is the name of a tile in the
/// menu, this is the text of the tile's badge, if it has one.
std::string TextBefore(std::string_view label) {
    const std::vector<std::string> texts = JourneyDriver::ShownTexts();
    const auto found = std::ranges::find(texts, label);
    // The first condition excludes a label without a text before it, the second one a label that
    // isn't shown. {"2", "Mail"} gives "2" for "Mail", while {"Mail"} and {} give an empty string.
    // If the label is shown twice, its first place counts.
    return found > texts.begin() && found < texts.end() ? *std::prev(found) : "";
}

class ChatLaunch : public LaunchTest {
protected:
    // `call` is the path without "game/", and `more` holds what this call needs besides the
    // message.
    void Say(int userId, const char* call, const std::string& message, const DictionaryRef& more = {}) {
        // A DictionaryRef shares its contents, so adding the message to `more` itself would change
        // the dictionary of the caller.
        const DictionaryRef parameters = more.Clone();
        parameters["message"] = message;
        server.Perform(userId, "game/" + std::string(call), parameters);
    }

    // Needs an open channel that has a text field. Doesn't wait until the message is shown.
    void Write(const std::string& message) {
        player.Type("Message", message);
        player.Tap("Send");
    }
};

TEST_F(ChatLaunch, TheCityTheWorldAndTheCrewTalk) {
    StartNewGame({.livingRoom = 2, .crew = 1});
    Say(hazel, "message/v2/send_global_message/", "Who would like some soup?");
    AwaitText("Who would like some soup?");
    player.SaveScreenshot("chat_preview");
    player.Tap("Hide Chat");
    EXPECT_FALSE(player.Sees("Chat Lines"));
    player.Tap("Show Chat");
    player.Tap("Chat Lines");

    // A tap on the latest message in the HUD has opened the chat. The chat must show the channel of this message.
    player.WaitFor("Who would like some soup?");
    // The tags must not appear as text: the next line expects "With" without them.
    Write("Me! <b>With</b> carrots 🥕");
    AwaitText("Me! With carrots");
    // The long word has no place for a line break, and the second line contains a position. The
    // wait looks only for the words before the position.
    Say(willow, "message/v2/send_global_message/",
        "Sooooooooooooooooooooooooooooooooooooooooooooooooooooooooooooooooooooooooo do I!\nMeet you at X:12 Y:34?");
    AwaitText("Meet you at");
    player.SaveScreenshot("chat_city");

    player.Tap("World");
    Say(hazel, "message/v2/send_cross_global_chat/", "Good evening, world!");
    AwaitText("Good evening, world!");
    Write("Good evening, Hazel!");
    AwaitText("Good evening, Hazel!");
    player.Tap("Crew");
    Write("Is anybody home?");
    // Group 1 is the crew that StartNewGame has put the player into.
    Say(willow, "message/v2/send_group_chat/", "The whole Crew is!", {{"group_id", 1}});
    AwaitText("The whole Crew is!");
    player.SaveScreenshot("chat_crew");
    // Comes after Willow's message to the crew, because she is no longer a member afterwards.
    server.Perform(willow, "game/group/leave_group/", {{"group_id", 1}});
    player.Tap("News");
    AwaitText("Willow has left the Crew.");
    player.SaveScreenshot("chat_crew_news");
    EXPECT_FALSE(player.Sees("Message")) << "who writes there would not see their message";

    // Cuts off the WebSocket. The client must then get the messages of others by polling.
    server.Inject(LocalServer::Request::handshake, Fault::Drop(), LocalServer::Server::always);
    // The fault is set before the sockets are dropped, or the client could connect again at once.
    // With `always`, later attempts fail as well.
    server.DropSockets();
    Await([] { return !ConnectivityStore::Instance().SubscriptionConnected(); });
    player.Tap("City");
    Write("Is this thing on?");
    AwaitText("Is this thing on?");
    Say(hazel, "message/v2/send_global_message/", "We hear you!");
    AwaitText("We hear you!");
    // The failed connections may log errors, but nothing else may. An empty list passes, too.
    EXPECT_THAT(log.TakeErrors(), testing::Each(testing::HasSubstr("WebSocket")));
}

TEST_F(ChatLaunch, ANastyMessageIsReported) {
    StartNewGame();
    Say(hazel, "message/v2/send_global_message/", "Your cat is silly");
    AwaitText("Your cat is silly");
    player.Tap("Chat");
    player.Tap("City");
    player.Tap("Your cat is silly");
    player.SaveScreenshot("chat_selected");
    player.Tap("Report");
    player.SaveScreenshot("report_reason");
    player.Tap("Harassment/Bullying");
    // Too short a text must be turned down before anything is sent, so it doesn't count among the
    // requests at the end.
    player.Type("What Happened", "My cat");
    player.Tap("Send Report");
    AwaitText("Please provide us more context.");
    player.Type("What Happened", "My cat is the cleverest of all.");
    player.SaveScreenshot("report_context");
    // Refuses one request. The second report, with the same text, must then get through.
    server.Inject(reportPath, Fault::Refuse("Not now"));
    player.Tap("Send Report");
    player.Tap("OK");
    AwaitText("Failed to report the message!");

    player.Tap("Your cat is silly");
    player.Tap("Report");
    player.Tap("Harassment/Bullying");
    player.Type("What Happened", "My cat is the cleverest of all.");
    player.Tap("Send Report");
    player.Tap("OK");
    AwaitText("The message has been reported!");
    // Once the message is reported, it is no longer selected, and its button is gone.
    EXPECT_FALSE(player.Sees("Report"));

    player.Tap("Your cat is silly");
    player.Tap("Report");
    player.WaitFor("Not so fast");
    // The two requests are the refused report and the accepted one. The third attempt is stopped
    // in the client.
    EXPECT_EQ(CountRequests(reportPath), 2);
}

TEST_F(ChatLaunch, FriendsWriteToEachOtherUntilOneIsBlocked) {
    StartNewGame({.livingRoom = 2});
    player.Tap("Chat");
    player.Tap("Crew");
    player.Tap("Find a Crew");
    player.WaitFor("Night Owls");
    player.PressBack();
    player.Tap("Private");
    player.SaveScreenshot("private_none");
    player.Tap("Friends");
    player.Tap("Find Friends");
    player.WaitForView("Social/ChatDialog");
    EXPECT_FALSE(player.Sees("Find Players")) << "nobody is to be met in private";
    // A friendship needs a request from both sides, so this runs once as {1, hazel} and once as
    // {hazel, 1}.
    for (const auto& [from, to] : {std::pair(1, hazel), {hazel, 1}})
        server.Perform(from, "game/relationship/add_relationship/", {{"other_user_id", to}});
    player.Tap("Private");
    player.Tap("Friends");
    player.TapInCell("Hazel", "Chat");
    player.WaitForView("Social/PrivateChatDialog");
    Write("Are you in?");
    AwaitText("Are you in?");
    Say(hazel, "private_message/send_private_message/", "Always, for you!", {{"to_user_id", 1}});
    AwaitText("Always, for you!");
    player.SaveScreenshot("private_chat");
    player.TapInCell("Always, for you!", "Avatar");
    player.WaitFor("Soup at six. Bring a spoon!");
    player.PressBack();
    // The open conversation tells the server that its messages are read. The test waits for this
    // before it leaves the view.
    Await([&] { return server.Saved("private_message_unread_count") == Value(0); });
    player.PressBack();
    player.PressBack();
    player.WaitFor("Always, for you!");
    player.SaveScreenshot("private_inbox");

    player.Tap("Find Players");
    player.Type("Player's Name", "will");
    player.PressEnter();
    player.WaitFor("Willow");
    player.SaveScreenshot("private_search");
    // Clearing must bring back the hint instead of the old results.
    player.Tap("Clear");
    player.WaitFor("Enter a player's name to search.");
    player.Type("Player's Name", "will");
    player.PressEnter();
    player.WaitFor("Write");
    player.Tap("Person");
    player.WaitFor("Talking to my tomatoes 🍅");
    player.PressBack();
    // Opens a conversation with somebody who isn't a friend, which the toast below depends on.
    player.Tap("Write");
    player.WaitForView("Social/PrivateChatDialog");
    Write("Nice hedge!");
    AwaitText("Nice hedge!");
    // The first press only takes the focus from the text field.
    player.PressBack();
    player.PressBack();
    player.PressBack();
    // Willow writes back, and the player opens the conversation by tapping the toast. This must work while another
    // player's profile is open. The list of conversations doesn't contain Willow, because she isn't a friend.
    player.TapInCell("Always, for you!", "Avatar");
    player.WaitForView("Hud/ProfileMiniPopup");
    Say(willow, "private_message/send_private_message/", "Thank you, I grew it!", {{"to_user_id", 1}});
    player.WaitFor("Open");
    player.Tap("Open");
    player.WaitFor("Nice hedge!");
    EXPECT_FALSE(player.SeesView("Hud/ProfileMiniPopup")) << "which would cover the conversation";
    player.PressBack();
    player.PressBack();
    // The latest line in the HUD is now from the conversation with Willow, so a tap on it must
    // open this one and not a public channel.
    player.Tap("Chat Lines");
    player.WaitFor("Nice hedge!");
    player.PressBack();
    player.Tap("Chat");

    player.Tap("Always, for you!");
    player.WaitForView("Social/PrivateChatDialog");
    player.Tap("Manage");
    // Closes the menu and opens it again, to show that it works more than once.
    player.Tap("Close");
    player.Tap("Manage");
    player.SaveScreenshot("private_manage");
    player.Tap("Block");
    player.Tap("OK");
    Await([&] { return !player.SeesView("Social/PrivateChatDialog"); });
    // Blocking must also remove the conversation from the inbox to which the client returns.
    EXPECT_FALSE(player.Sees("Always, for you!"));
}

TEST_F(ChatLaunch, AMailIsReadAndItsBadgeFalls) {
    StartNewGame();
    player.Tap("Menu");
    // The badge comes with the mail from the server, some time after the menu has opened. It
    // counts two unread mails, which are both opened below.
    Await([] { return TextBefore("Mail") == "2"; });
    player.SaveScreenshot("menu_with_mail");
    player.Tap("Mail");
    player.SaveScreenshot("mail");
    player.Tap("Welcome to Pellory!");
    player.SaveScreenshot("mail_opened");
    AwaitText("The keys are yours.");
    player.PressBack();
    player.Tap("Hello from across town");
    player.SaveScreenshot("mail_plain");
    // The first press closes the mail, the second one the list, which leads back to the menu.
    player.PressBack();
    player.PressBack();
    // Without a badge, the text before "Mail" is the label of the tile before it.
    EXPECT_EQ(TextBefore("Mail"), "Friends");
}

} // namespace
} // namespace Pellory
