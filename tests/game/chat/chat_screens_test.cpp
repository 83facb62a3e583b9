/*
 * Plays through the chat screens as a player would, and checks both what is sent and what is
 * visible. The tests type and tap through `player`, take the resulting call and answer it, or push
 * news with `Receive`. A call stays open until the test answers it, which leaves room to act while
 * a text is on its way. Taken calls leave the list, so `UntakenCalls` shows whether anything else
 * was sent.
 */
#include "game/chat/model/chat_store.h"
#include "game/core/stores/connectivity_store.h"
#include "tests/game/groups/social_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

using testing::Contains;
using testing::Not;

constexpr const char* sendPath = "game/message/v2/send_global_message/";
constexpr const char* messagesPath = "game/private_message/get_messages/";

class ChatScreensTest : public WithInterface<SocialTest> {
protected:
    void SetUp() override {
        WithInterface::SetUp();
        // With a limit of ten characters, "Hello" can be sent and "Hello everybody", with fifteen,
        // can't.
        ReceiveConfig(R"({"group_chat_max_length": 10, "global_chat_max_length": 10, "cross_global_chat_max_length": 10,
                          "chat_poll_period": 10, "unfolding_overrides": {"GROUP": 1}})");
        ConnectivityStore::Instance().UpdateSubscriptionConnectivity(true);
    }

    void OpenChat(const char* page = "City") {
        Present({"Social/ChatDialog", "dialog"});
        player.Tap(page);
    }

    void Write(const std::string& message) {
        player.Type("Message", message);
        player.Tap("Send");
    }
};

TEST_F(ChatScreensTest, ATextIsSentOnceAndLeavesTheFieldOnceItHasArrived) {
    OpenChat();
    Write("Hello");
    // This second tap comes while the first text is still unanswered, so it must not send
    // anything. The one expected call is taken first, because the check for untaken calls would
    // find it otherwise.
    player.Tap("Send");
    const SentCall hello = ExpectCall(sendPath, {{"message", "Hello"}});
    EXPECT_THAT(UntakenCalls(), Not(Contains(sendPath)));
    hello.Refuse("Not so loud");
    player.WaitFor("Not so loud");
    player.Tap("Okay");
    EXPECT_TRUE(player.Sees("Hello"));

    player.Tap("Send");
    // The field changes before the answer to "Hello" arrives. That answer may clear only the text
    // it belongs to, so "And bye" has to stay until its own answer.
    player.Type("Message", "And bye");
    TakeCall(sendPath).Answer();
    RunSeconds(0.1);
    EXPECT_TRUE(player.Sees("And bye"));
    player.Tap("Send");
    TakeCall(sendPath).Answer();
    RunSeconds(0.1);
    EXPECT_FALSE(player.Sees("And bye"));
}

TEST_F(ChatScreensTest, TheFieldKeepsTheFocusFromOneMessageToTheNext) {
    OpenChat();
    player.Type("Message", "One");
    player.PressEnter();
    TakeCall(sendPath).Answer();
    // This types at whatever has the focus, without naming a field. The text arrives only if the
    // field kept the focus after sending, which is checked for both Enter and the button.
    player.input.Type("Two");
    player.Tap("Send");
    ExpectCall(sendPath, {{"message", "Two"}}).Answer();
    player.input.Type("Three");
    player.PressEnter();
    player.input.Type("Four");
    ExpectCall(sendPath, {{"message", "Three"}}).Answer();
    EXPECT_TRUE(player.Sees("Four")) << "what is typed takes the place of what is on its way";
}

TEST_F(ChatScreensTest, OnlyACommandToTheCityMayBeTooLong) {
    OpenChat();
    Write("Hello everybody");
    player.WaitFor("The text is too long, try to make it shorter!");
    EXPECT_THAT(UntakenCalls(), Not(Contains(sendPath)));
    // The command has 24 characters, well over the limit of ten. It is sent to the city, but the
    // same text is held back on the world page.
    Write("/give! 100 of everything");
    // Taking the call proves that it was sent, and also clears it from the list before the next
    // check.
    TakeCall(sendPath);
    player.Tap("World");
    Write("/give! 100 of everything");
    EXPECT_THAT(UntakenCalls(), Not(Contains("game/message/v2/send_cross_global_chat/")));
}

TEST_F(ChatScreensTest, AnythingMayBeSaidWhereTheServerNamesNoLimit) {
    // This configuration lacks the three length settings, so the limits from `SetUp` no longer
    // apply.
    ReceiveConfig(R"({"chat_poll_period": 10})");
    OpenChat();
    Write("Hello everybody");
    ExpectCall(sendPath, {{"message", "Hello everybody"}});
}

TEST_F(ChatScreensTest, APlayerWhoJoinsACrewCanWriteToItAtOnceAndNobodyElsesNameIsMarkup) {
    // The name contains markup and a line break. The second message looks like a link, but a lone
    // brace follows its "#", so it has to appear as plain text.
    Receive(R"({"private_message_unread_count": 3, "global_messages": [
        {"id": 1, "user_id": 8, "username": "<b>Al\n", "message": "<size=90>Hi", "timestamp": 1},
        {"id": 2, "message": "view://RaidAnnouncement#{", "timestamp": 2}]})");
    OpenChat();
    EXPECT_TRUE(player.Sees("view://RaidAnnouncement#{"));
    player.Tap("Crew");
    player.WaitFor("Find a Crew");
    // The crew is joined and later left while its page is open. The page must switch both ways
    // without being opened again.
    Join(5, member);
    player.WaitFor("Chat");
    player.Type("Message", "Hi");
    EXPECT_TRUE(player.Sees("3")) << "typing leaves the badge alone";
    player.Tap("Send");
    ExpectCall("game/message/v2/send_group_chat/", {{"group_id", 5}, {"message", "Hi"}, {"share_coordinate", false}});
    Leave();
    player.WaitFor("Find a Crew");
}

TEST_F(ChatScreensTest, ACrewCanBeLeftWhileTheChatClosesAndItsListStillCoasts) {
    Join(5, member);
    const ListRef messages;
    // These 49 messages make the list long enough to scroll.
    for (int id = 1; id < 50; ++id)
        messages.Add(DictionaryRef{{"id", id}});
    Receive({{"group_chat", messages}});
    OpenChat("Crew");
    // The fling leaves the list moving, and the tap on "Close" follows at once. The crew is then
    // left while both are still under way. There is no expectation at the end, because the test is
    // passed if everything settles without an error.
    player.input.Fling({375, 500}, {375, 900});
    player.input.Tap(player.Find("Close"));
    Leave();
    player.Settle();
}

TEST_F(ChatScreensTest, AConversationIsPolledFromItsGapAndMarkedReadWhileItIsOpen) {
    Receive(R"({"followed": {"8": {"user_id": 8, "username": "Al", "is_followed": true, "is_follower": true}}})");
    Present({"Social/PrivateChatDialog", "dialog"}, {8});
    const SentCall first = TakeCall(messagesPath);
    // No message is known yet, so the first call names no last id.
    EXPECT_EQ(first.Field("last_id"), std::nullopt);
    first.Answer(R"({"private_messages": {"other_user_id": 8, "unread_messages_count": 0, "messages": [
        {"id": 3, "from_user_id": 8, "message": "Psst"}, {"id": 5, "from_user_id": 1, "message": "Yes?"}]}})");
    player.WaitFor("Psst");
    Receive(R"({"private_messages": {"other_user_id": 8, "unread_messages_count": 1, "messages": [
        {"id": 6, "from_user_id": 8, "message": "Nothing"}]}})");
    player.WaitFor("Nothing");
    const SentCall second = TakeCall(messagesPath);
    // By now, 3, 5 and 6 are known and 4 is missing. The client asks from 3, the last id before
    // the gap, and not from 6, or it would never get 4.
    EXPECT_EQ(second.Field("last_id"), "3");
    second.Answer();

    // The answer to a sent text doesn't update the list of messages. So the client polls in order to show the new one.
    player.Type("Message", "Well?");
    player.Tap("Send");
    TakeCall("game/private_message/send_private_message/")
        .Answer(R"({"id": 7, "from_user_id": 1, "message": "Well?"})");
    TakeCall(messagesPath).Answer();

    // Without the subscription, the open conversation is polled by time: once within 5 seconds,
    // and again within the next 10, which is the configured period.
    ConnectivityStore::Instance().UpdateSubscriptionConnectivity(false);
    for (const double wait : {5, 10}) {
        RunSeconds(wait);
        TakeCall(messagesPath).Answer();
    }
    CloseAllViews();
    // Fifteen seconds are longer than the period of ten, so a poll that went on after closing
    // would show up here.
    RunSeconds(15);
    EXPECT_THAT(UntakenCalls(), Not(Contains(messagesPath)));
}

TEST_F(ChatScreensTest, AMessageIsSelectedOnlyInItsOwnChannel) {
    // Both messages have the id 1. A selection that went by the id alone would carry over to the
    // other page.
    Receive(R"({"global_messages": [{"id": 1, "user_id": 8, "username": "Al", "message": "Hello city"}],
                "cross_global_messages": [{"id": 1, "user_id": 9, "message": "Hello world", "region": -2}]})");
    Present({"Social/ChatDialog", "dialog"});
    player.Tap("City");
    player.Tap("Hello city");
    player.Settle();
    EXPECT_TRUE(player.Sees("Report"));
    player.Tap("World");
    player.Settle();
    EXPECT_FALSE(player.Sees("Report"));
}

TEST_F(ChatScreensTest, OnlyTheAnswerToTheLastNameCounts) {
    constexpr const char* searchPath = "game/user/search_by_name/";
    Present({"Social/CreatePrivateChatDialog", "dialog"});
    player.Type("Player's Name", "al");
    player.PressEnter();
    const SentCall older = TakeCall(searchPath);
    player.Type("Player's Name", "bo");
    player.PressEnter();
    TakeCall(searchPath).Answer(R"({"other_users": {"9": {"user": {"user_id": 9, "username": "Bo"}}}})");
    // The answers come in reverse order: "bo" first, and then the outdated "al". The short wait
    // gives the late answer time to show up if it were used.
    older.Answer(R"({"other_users": {"8": {"user": {"user_id": 8, "username": "Al"}}}})");
    player.WaitFor("Bo");
    RunSeconds(0.1);
    EXPECT_FALSE(player.Sees("Al"));
}

TEST_F(ChatScreensTest, ThePrivatePageFollowsWhatIsToldOfAConversationInAnyOrder) {
    Receive(R"({"followed": {"7": {"user_id": 7, "username": "Fern", "is_followed": true, "is_follower": true}}})");
    Present({"Social/ChatDialog", "dialog"});
    player.Tap("City");
    Receive(R"({"private_messages": {"other_user_id": 7, "unread_messages_count": 3, "messages": [
        {"id": 3, "from_user_id": 7, "message": "Psst"}]}})");
    Receive(R"({"private_message_unread_count": 3})");
    player.Settle();
    EXPECT_TRUE(player.Sees("3"));
    player.Tap("Private");
    // The preview repeats message 3, which is already known, and adds the tag "OWL", which nothing
    // before it contained. Seeing the tag proves that a late preview still updates a known
    // conversation.
    Receive(R"({"private_message_previews": [{"other_user": {"user_id": 7, "username": "Fern", "group_tag": "OWL"},
        "preview": {"id": 3, "from_user_id": 7, "message": "Psst"}, "unread_messages_count": 3}]})");
    player.Settle();
    EXPECT_TRUE(player.Sees("OWL"));
}

TEST_F(ChatScreensTest, WhatWasSaidLongAgoIsNoNewsWheneverItComes) {
    // The time follows from the id, so message 5 gets 1005, just as in the inbox below, and
    // message 6 gets 1006.
    const auto history = [](int id) {
        const DictionaryRef message{{"id", id}, {"from_user_id", 8}, {"timestamp", 1000 + id}, {"message", "Hello"}};
        return ToJson(
            DictionaryRef{{"private_messages", DictionaryRef{{"other_user_id", 8}, {"messages", ListRef{message}}}}});
    };
    StartToasts(ToastType::PrivateMessageReceived);
    OpenChat("Private");
    TakeCall("game/private_message/get_inbox/")
        .Answer(R"({"private_message_previews": [{"other_user": {"user_id": 8, "username": "Al"},
                                                  "preview": {"id": 5, "from_user_id": 8, "timestamp": 1005}}]})");
    Present({"Social/PrivateChatDialog", "dialog"}, {8});
    const SentCall slow = TakeCall(messagesPath);
    // The conversation is closed before its answer arrives. Message 5 is no newer than the preview
    // in the inbox, so it must not raise a toast, while message 6 is newer and raises exactly one.
    CloseAllViews();
    slow.Answer(history(5));
    player.Settle();
    EXPECT_THAT(TakeToasts(), testing::IsEmpty());
    Receive(history(6));
    EXPECT_THAT(TakeToasts(), testing::SizeIs(1));
}

} // namespace
} // namespace Pellory
