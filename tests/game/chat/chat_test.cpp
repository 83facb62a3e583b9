/*
 * Feeds server answers, as JSON text or built dictionaries, into the chat, private chat and mail
 * stores, then checks what the utilities, badges and toasts make of them. The stores are
 * singletons, so successive answers within a test build on one another and their order is part of
 * what is tested. Where the code itself sends a call, the test takes that call and answers it by
 * hand, which lets an answer arrive late or after the player's group has changed. Toasts and
 * badges are started before the answers that should reach them.
 */
#include "app/storage/base_user_key_value_storage.h"
#include "engine/text/markup.h"
#include "game/chat/model/chat_api.h"
#include "game/chat/model/chat_badges.h"
#include "game/chat/model/chat_store.h"
#include "game/chat/model/chat_store_utils.h"
#include "game/chat/model/mail_store.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/private_chat_store_utils.h"
#include "game/chat/records/chat_message.h"
#include "game/chat/ui/friends/block_api.h"
#include "game/core/api/poll_api.h"
#include "game/core/records/user.h"
#include "game/core/stores/connectivity_store.h"
#include "runtime/unicode.h"
#include "tests/game/groups/social_fixture.h"

namespace Pellory {
namespace {

class ChatTest : public SocialTest {
protected:
    // Each id also serves as the timestamp, so a higher id is also a later message. The sender is
    // always otherUserId; passing the player's own id therefore yields messages the player wrote.
    void ReceiveHistory(int otherUserId, const std::vector<int>& ids, int unread, const std::string& text = "Hi") {
        // The list begins with a null entry, so each history sent this way also requires the
        // reader to skip nulls.
        const ListRef messages{nullptr};
        for (const int id : ids)
            messages.Add(
                DictionaryRef{{"id", id}, {"from_user_id", otherUserId}, {"timestamp", id}, {"message", text}});
        Receive({{"private_messages", DictionaryRef{{"other_user_id", otherUserId},
                                                    {"unread_messages_count", unread},
                                                    {"messages", messages}}}});
    }
};

// Keeps the order and any repeats of its input, so a comparison with ElementsAre checks sorting
// and uniqueness at once.
std::vector<int> Ids(const ChatStoreUtils::Messages& messages) {
    std::vector<int> ids;
    for (const Ref<ChatMessage>& message : messages)
        ids.push_back(message->id);
    return ids;
}

// Builds a message that goes through no store. Only the text is set, which is enough for
// ObjectType and ConvertedMessage.
Ref<ChatMessage> MessageOf(std::string text) {
    const Ref<ChatMessage> message = New<ChatMessage>();
    message->message = std::move(text);
    return message;
}

TEST_F(ChatTest, AnObjectThatCannotBeReadIsAPlainMessage) {
    // The variants are: no payload, an empty one, null, a cut-off object, an array, a message of
    // the wrong type, and a million nested brackets. The last one would exhaust the stack of a
    // parser that recurses without a limit. The failure output is cut to 50 characters because
    // that text is a megabyte long.
    const std::string raid = "view://RaidAnnouncement";
    for (const std::string& text : {raid, raid + "#", raid + "#null", raid + "#{", raid + "#[1]",
                                    raid + R"(#{"message": {}})", raid + R"(#{"x":)" + std::string(1'000'000, '[')})
        EXPECT_EQ(MessageOf(text)->ObjectType(), ChatObjectType::NONE) << text.substr(0, 50);

    // The braces in the type name look like a format placeholder. They have to come through as
    // written, both in the converted text and in the logged error.
    const Ref<ChatMessage> unknown = MessageOf("view://{0}#{}");
    EXPECT_EQ(unknown->ObjectType(), ChatObjectType::NONE);
    EXPECT_EQ(unknown->ConvertedMessage(), "view://{0}#{}");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(testing::HasSubstr("Cannot find objectType 'Pellory.Chat.{0}'")));
}

TEST_F(ChatTest, ARallyConcernsOneOfItsSides) {
    // The JSON after '#' is the announcement's payload. Its message_type selects the name: 1 gives
    // the initiator "Al", 2 gives the target "Bo".
    const auto rally = [](int side) {
        return MessageOf(
            "view://RallyAnnouncement#" +
            Json::Write(DictionaryRef{
                {"message", "<b>Go</b>"}, {"message_type", side}, {"initiator_name", "Al"}, {"target_name", "Bo"}}));
    };
    EXPECT_EQ(AnnouncementExtension::GetAnnouncementUsername(*rally(1)), "Al");
    EXPECT_EQ(AnnouncementExtension::GetAnnouncementUsername(*rally(2)), "Bo");
    // An announcement keeps its tags, unlike text typed by a player, whose tags are removed or
    // made inert.
    EXPECT_EQ(rally(1)->ConvertedMessage(), "<b>Go</b>");
}

TEST_F(ChatTest, APlayersTextIsShownAsItWasWrittenAndNeverActsAsMarkup) {
    // Known tags such as b, color and sprite vanish, while an unknown one such as <hello> stays
    // visible. In the last pair, removing the tags would leave only a blank, so the text is shown
    // as written.
    for (const auto& [written, shown] : {std::pair("5 < 6 and 7 > 2", "5 < 6 and 7 > 2"),
                                         {"<hello>", "<hello>"},
                                         {"a <b>bold</b> word > none", "a bold word > none"},
                                         {"<color=red><sprite name=\"1f600\">x", "x"},
                                         {"<b> </b>", "<b> </b>"}}) {
        const std::string converted = MessageOf(written)->ConvertedMessage();
        // Zero-width spaces are taken out before comparing, which leaves the conversion free to
        // insert them where a '<' must not open a tag.
        EXPECT_EQ(ReplaceAll(FromUtf16(Markup::Parse(converted).units), "\u200B", ""), shown);
    }
    // In the first text, removing the inner <b> joins the rest into a new "<b>", so a single pass
    // of removal is not enough. The others are a line break inside an attribute, bytes that are
    // not UTF-8, and a million opening brackets.
    for (const std::string& text :
         std::vector<std::string>{"<<b>b>x", "<link=\"a\n\">x", "\xFF\xC3", std::string(1'000'000, '<')}) {
        const std::string shown = MessageOf(text)->ConvertedMessage();
        EXPECT_TRUE(IsValidUtf8(shown));
        // The million-character text must come out shortened; the other three are far below this
        // limit anyway.
        EXPECT_LT(shown.size(), 300'000u);
        // Parsing the result as markup and taking it as plain text must give the same units, which
        // proves that no working tag is left.
        EXPECT_EQ(Markup::Parse(shown).units, Markup::Plain(shown).units);
    }
}

TEST_F(ChatTest, AChannelIsInOrderWithoutRepeatsAnnouncementsAndWhatIsNotToBeRead) {
    // The ids arrive unsorted, and the entry with "active": false must not be listed.
    Receive(R"({"global_messages": [{"id": 2, "user_id": 8}, {"id": 1, "user_id": 9}, {"id": 3, "active": true},
                                    {"id": 0, "active": false}]})");
    // Message 2 comes a second time and must not be doubled. Message 4 is an announcement, so the
    // filtered channel leaves it out.
    Receive(R"({"global_messages": [{"id": 2, "user_id": 8}, {"id": 4, "message": "view://TitanAnnouncement#{}"}]})");
    EXPECT_THAT(Ids(ChatStoreUtils::FilteredGlobalMessages()), ElementsAre(1, 2, 3));
    // The expected value is not the highest id in the channel, which is 3. It is the id of the
    // only entry in the second answer that is not an announcement.
    EXPECT_EQ(ChatStore::Instance().globalMessages.lastArrivedId, 2);

    // Blocking user 9 hides message 1 without deleting it: once a null removes the block, the
    // message is back although the server has not sent it again.
    Receive(R"({"blocked_users": {"9": {"user_id": 9}}})");
    EXPECT_THAT(Ids(ChatStoreUtils::FilteredGlobalMessages()), ElementsAre(2, 3));
    Receive(R"({"blocked_users": {"9": null}})");
    EXPECT_THAT(Ids(ChatStoreUtils::FilteredGlobalMessages()), ElementsAre(1, 2, 3));
}

TEST_F(ChatTest, TenThousandMessagesLeaveTheNewestHundredAndTheirAvatars) {
    // Four batches of 2,500 go to all three channels. Ids up to 9,900 come from user 8 and the
    // last hundred from user 9, so after trimming no message of user 8 remains.
    for (int first = 1; first <= 10'000; first += 2'500) {
        const ListRef batch;
        for (int id = first; id < first + 2'500; ++id)
            batch.Add(DictionaryRef{{"id", id},
                                    {"timestamp", id},
                                    {"user_id", id <= 9'900 ? 8 : 9},
                                    {"user_avatar_type", 1},
                                    {"user_avatar_id", id}});
        Receive({{"global_messages", batch}, {"cross_global_messages", batch}, {"group_chat", batch}});
    }
    const ChatStore& store = ChatStore::Instance();
    for (const ChatChannel* channel : {&store.globalMessages, &store.crossGlobalMessages, &store.groupChats}) {
        EXPECT_EQ(channel->idList.Count(), 100);
        // The oldest id kept is 10,000 - 100 + 1 = 9,901.
        EXPECT_EQ(channel->idList[0], 9'901);
        EXPECT_EQ(Ids(channel->Messages()), channel->idList.Items());
    }
    // The avatar cache is trimmed along with the messages; otherwise it would grow with each user
    // who ever wrote.
    EXPECT_EQ(ChatStoreUtils::GetCachedUserAvatarId(8), std::nullopt);
    // Message 9,901 was sent with avatar 9,901, but the newest avatar known for its sender wins,
    // which is 10,000.
    EXPECT_EQ(ChatMessageExtension::GetUserAvatarId(*store.groupChats.Get(9'901)), 10'000);
}

TEST_F(ChatTest, AChangeOfGroupDropsTheOldGroupsChatAndAnnouncements) {
    Join(5, member);
    Receive(R"({"group_chat": [{"id": 70}], "group_topic": {"id": 7, "topic": "Newer"},
                "group_chat_announcements": [{"id": 71, "message": "view://TitanAnnouncement#{}"}],
                "global_chat_announcements": [{"id": 72, "message": "view://TitanAnnouncement#{}"}]})");
    // The group is still 5 and only the role differs, so nothing may be dropped. The topic with id
    // 5 is older than the one with id 7 and must not replace it.
    Receive(R"({"group_info": {"group_id": 5, "role": 2}, "group_topic": {"id": 5, "topic": "Older"}})");
    EXPECT_EQ(ChatStore::Instance().groupTopic.Val()->topic, "Newer");
    // With false as argument, the global announcement 72 is not among the results.
    EXPECT_THAT(Ids(ChatStoreUtils::CombineAnnouncements(false)), ElementsAre(71));

    // The chat and the change of group come in one answer, the chat first. Message 3 belongs to
    // the new group, so clearing the old group's data must happen before it is stored, or it would
    // be lost with message 70.
    Receive(R"({"group_chat": [{"id": 3}], "group_info": {"group_id": 6, "role": 3}})");
    EXPECT_THAT(Ids(ChatStoreUtils::FilteredGroupChats()), ElementsAre(3));
    EXPECT_THAT(ChatStoreUtils::CombineAnnouncements(false), IsEmpty());
    EXPECT_FALSE(ChatStore::Instance().groupTopic.Val());

    // With the subscription up, messages are pushed, so a poll that is not forced sends no call.
    ConnectivityStore::Instance().UpdateSubscriptionConnectivity(true);
    ChatService::PollChat(false);
    EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains("game/poll/chat/")));
    // The expected group_chat_last_id is 0 although message 3 is already stored, so the poll asks
    // for the group's chat from its beginning.
    ChatService::PollChat(true);
    // A forced poll is made even while the WebSocket is open, because pushes may have been lost.
    ExpectCall("game/poll/chat/", {{"global_messages_last_id", 0},
                                   {"cross_global_messages_last_id", 0},
                                   {"group_chat_last_id", 0},
                                   {"group_comment_last_modify_time", 0},
                                   {"group_announcements_last_ids", R"({"0":0,"1":0,"3":0,"4":0,"5":0,"6":0,"7":0})"},
                                   {"global_announcement_last_id", 0}});
}

TEST_F(ChatTest, WhatWasSaidInAFormerGroupGoesAlsoWhenItComesLate) {
    Join(5, member);
    Leave();
    const char* late = R"({"group_chat": [{"id": 3, "message": "Does anybody hear me?"}]})";
    // This message arrives when the player is in no group. The second Leave repeats the state
    // without a group, after which nothing of it may be visible.
    Receive(late);
    Leave();
    EXPECT_THAT(ChatStoreUtils::FilteredGroupChats(), IsEmpty());

    Receive(late);
    // The new group's message has the same id 3 as the late one. If the late one were still
    // stored, the new one could be taken for a repeat and the former group's text would stay.
    Receive(R"({"group_info": {"group_id": 6, "role": 3}, "group_chat": [{"id": 3, "message": "Hello!"}]})");
    ASSERT_EQ(ChatStoreUtils::FilteredGroupChats().size(), 1);
    EXPECT_EQ(ChatStoreUtils::FilteredGroupChats()[0]->message, "Hello!");
}

TEST_F(ChatTest, APollDuringWhichTheGroupWasLeftIsAskedAgain) {
    Join(5, member);
    // The first round rejoins the same group, the second joins another. Comparing group ids before
    // and after the poll would miss the first case.
    for (const int nextGroup : {5, 6}) {
        Outcome<> outcome;
        ChatService::PollChat(true, outcome.Success(), outcome.Failure());
        const SentCall late = TakeCall("game/poll/chat/");
        Leave();
        Join(nextGroup, member);
        // The group was left after this call had been sent, so the group parts of its answer are
        // out of date. The success callback has to wait for the repeated poll.
        late.Answer(R"({"group_chat": [{"id": 1}, {"id": 4}], "global_messages": [{"id": 5}],
                        "group_chat_announcements": [{"id": 6, "message": "view://TitanAnnouncement#{}"}]})");
        EXPECT_EQ(outcome.successes, 0);

        const SentCall next = TakeCall("game/poll/chat/");
        // The discarded answer must not move the marker: with 4 as the last id, the new group's
        // message 1 would be skipped.
        EXPECT_EQ(next.Field("group_chat_last_id"), "0");
        next.Answer(R"({"group_chat": [{"id": 1, "message": "Hello!"}]})");
        EXPECT_EQ(outcome.successes, 1);
        ASSERT_THAT(Ids(ChatStoreUtils::FilteredGroupChats()), ElementsAre(1));
        EXPECT_EQ(ChatStoreUtils::FilteredGroupChats()[0]->message, "Hello!");
        EXPECT_THAT(ChatStoreUtils::CombineAnnouncements(false), IsEmpty());
        // Global messages do not depend on the group, so message 5 is kept from the discarded
        // answer.
        EXPECT_THAT(Ids(ChatStoreUtils::FilteredGlobalMessages()), ElementsAre(5));
    }
}

TEST_F(ChatTest, AChangeOfGroupResetsOnlyTheGroupsReadMarker) {
    ChatStore& store = ChatStore::Instance();
    store.PostLogin();
    Join(5, member);
    Receive(R"({"group_chat": [{"id": 70}], "global_messages": [{"id": 8}]})");
    // Clearing the unread count stores the channel's newest id as its read marker, here 70 for the
    // group and 8 for the global channel.
    store.ClearUnreadCount(store.groupChats);
    store.ClearUnreadCount(store.globalMessages);
    BaseUserKeyValueStorage& storage = BaseUserKeyValueStorage::Instance();
    EXPECT_EQ(storage.GetInt("last_read_group_chat_id", -1), 70);

    Leave();
    // The fallback of -1 tells a marker that was reset to 0 from one that was never written. A
    // marker left at 70 would make a new group's messages with lower ids count as read.
    EXPECT_EQ(storage.GetInt("last_read_group_chat_id", -1), 0);
    EXPECT_EQ(storage.GetInt("last_read_global_message_id", -1), 8);
}

TEST_F(ChatTest, ChannelsAndPreviewsMergeByTime) {
    Receive(R"({"global_messages": [{"id": 1, "timestamp": 20, "message": "world"}],
                "cross_global_messages": [{"id": 1, "timestamp": 20, "message": "cross"}],
                "group_chat": [{"id": 1, "timestamp": 20, "message": "group"},
                               {"id": 2, "timestamp": 30, "message": "last"}]})");
    // Timestamp 20 now occurs in four places. Such ties are resolved in a fixed order: private,
    // group, cross, then global.
    ReceiveHistory(8, {20}, 0, "private");
    ReceiveHistory(9, {10}, 0, "first");

    std::vector<std::string> texts;
    // The combined list holds two message types, channel messages and the private previews, so
    // each item's type is tested before it is read.
    for (const Ref<Object>& item : ChatStoreUtils::CombineChatMessages())
        texts.push_back(item.Is<ChatMessage>() ? item.As<ChatMessage>()->message : item.As<PrivateMessage>()->message);
    EXPECT_THAT(texts, ElementsAre("first", "private", "group", "cross", "world", "last"));

    // This message arrives last but carries time 25, before the 30 of "last", so it must not
    // become the end of the list.
    Receive(R"({"cross_global_messages": [{"id": 2, "timestamp": 25, "message": "older than the last"}]})");
    EXPECT_EQ(ChatStoreUtils::CombineChatMessages().back().As<ChatMessage>()->message, "last");
}

TEST_F(ChatTest, PrivateMessagesAreOrderedOnceEachAndTheirGapIsPolled) {
    const PrivateChatStore& store = PrivateChatStore::Instance();
    // A user without any conversation has no id to poll from, which is different from 0.
    EXPECT_EQ(PrivateChatStoreUtils::GetLastIdForPolling(8), std::nullopt);
    ReceiveHistory(8, {6, 3}, 2);
    ReceiveHistory(8, {4, 6}, 3);
    EXPECT_THAT(store.privateMessageIdListByUser.At(8)->Items(), ElementsAre(3, 4, 6));
    EXPECT_EQ(store.privateMessageIdList.Count(), 3);
    // The list is 3, 4, 6. Polling starts from the last id before the gap, 4, so that 5 is
    // fetched; once 5 has come, the run reaches 6.
    EXPECT_EQ(PrivateChatStoreUtils::GetLastIdForPolling(8), 4);
    ReceiveHistory(8, {5}, 4);
    EXPECT_EQ(PrivateChatStoreUtils::GetLastIdForPolling(8), 6);

    // A user who arrives without a message is not added to the store's users.
    Receive(R"({"other_user": {"user": {"user_id": 9}}})");
    // This preview is older than the newest stored message, 5 against 6, so neither it nor its
    // unread count of 1 may replace what is known.
    Receive(R"({"private_message_previews": [
        {"other_user": {"user_id": 8}, "preview": {"id": 5}, "unread_messages_count": 1}]})");
    EXPECT_EQ(store.previewsByUser.At(8)->id, 6);
    EXPECT_EQ(store.unreadCountsByUser.At(8), 4);
    EXPECT_THAT(store.users.Keys(), ElementsAre(8));
}

TEST_F(ChatTest, OnlyFriendsWhoAreNotBlockedCountAsUnread) {
    ReceiveHistory(8, {1}, 2);
    ReceiveHistory(9, {2}, 3);
    Receive(R"({"private_message_unread_count": 5,
                "followed": {"8": {"user_id": 8, "is_followed": true, "is_follower": true}}})");
    // The server's total of 5 includes 3 messages from user 9, who is not a friend, leaving 2. The
    // list of previews does include user 9, first because their message is newer.
    EXPECT_EQ(PrivateChatStoreUtils::GetAggregateBadgeCount(), 2);
    EXPECT_THAT(PrivateChatStoreUtils::SortedPreviewUserIds(), ElementsAre(9, 8));

    Receive(R"({"blocked_users": {"8": {"user_id": 8}}})");
    EXPECT_EQ(PrivateChatStoreUtils::GetAggregateBadgeCount(), 0);
    EXPECT_THAT(PrivateChatStoreUtils::SortedPreviewUserIds(), ElementsAre(9));
}

TEST_F(ChatTest, OnlyNewPrivateMessagesToastAndNeverAsMarkup) {
    StartToasts(ToastType::PrivateMessageReceived);
    ReceiveHistory(8, {5}, 1, "The first ever");
    // Even the first message of a conversation raises a toast, while id 4 afterwards is older than
    // the known 5 and a message by the player stays silent.
    EXPECT_THAT(TakeToasts(), ElementsAre("The first ever"));
    ReceiveHistory(8, {4}, 1, "Older");
    ReceiveHistory(playerId, {9}, 0, "Mine");
    EXPECT_THAT(TakeToasts(), IsEmpty());

    // Message 5 is already known, so only 6 and 7 raise toasts. The tag is removed and {1} stays
    // literal, because the text must not be used as a format.
    ReceiveHistory(8, {7, 5, 6}, 3, "<b>{1}");
    EXPECT_THAT(TakeToasts(), ElementsAre("{1}", "{1}"));

    Receive(R"({"blocked_users": {"8": {"user_id": 8}}})");
    ReceiveHistory(8, {8}, 1, "On its way while the player blocked its sender");
    EXPECT_THAT(TakeToasts(), IsEmpty());
}

TEST_F(ChatTest, AConversationShowsTheFriendAsTheyAreByNow) {
    Receive(R"({"private_message_previews": [{"other_user": {"user_id": 8, "username": "Al", "group_tag": "OWL"},
                                              "preview": {"id": 1}, "unread_messages_count": 1}]})");
    // The newer record carries a name but no group tag. The name is updated and the tag from the
    // preview is kept.
    Receive(R"({"followed": {"8": {"user_id": 8, "username": "Alba", "is_follower": true, "is_followed": true}}})");
    EXPECT_EQ(UserExtension::GetFormattedUsername(*PrivateChatStoreUtils::GetUser(8)), "[OWL] Alba");
}

TEST_F(ChatTest, AConversationEndsWithTheFriendshipAndBeginsAnewWithTheNextOne) {
    const PrivateChatStore& store = PrivateChatStore::Instance();
    // Sending null for the user removes them from the followed list, and that ends the friendship.
    const auto befriend = [&](int userId, bool isFriend) {
        const DictionaryRef other{{"user_id", userId}, {"is_follower", true}, {"is_followed", true}};
        Receive({{"followed", DictionaryRef{{ToText(userId), isFriend ? Value(other) : Value()}}}});
    };
    StartToasts(ToastType::PrivateMessageReceived);
    befriend(8, true);
    befriend(9, true);
    ReceiveHistory(8, {4, 5}, 2, "Hi");
    ReceiveHistory(9, {1}, 1, "Hi");
    Receive(R"({"private_message_unread_count": 3})");
    TakeToasts();

    befriend(8, false);
    EXPECT_FALSE(store.previewsByUser.Contains(8));
    // The id list is emptied but stays in the map, so At(8) still finds it.
    EXPECT_TRUE(store.privateMessageIdListByUser.At(8)->IsEmpty());
    // The server's total of 3 still includes the 2 unread messages of the ended conversation, so 1
    // is expected. When the server then reports 1 itself, those 2 must not be subtracted a second
    // time.
    EXPECT_EQ(PrivateChatStoreUtils::GetAggregateBadgeCount(), 1) << "the server still counts them";
    Receive(R"({"private_message_unread_count": 1})");
    EXPECT_EQ(PrivateChatStoreUtils::GetAggregateBadgeCount(), 1) << "or no longer does";

    befriend(8, true);
    // Both ids are lower than the old conversation's 4 and 5, so they would look outdated if
    // anything of it were remembered. Message 1 comes after 2: it changes the unread count but not
    // the preview, and raises no toast.
    for (const int id : {2, 1}) {
        EXPECT_EQ(PrivateChatStoreUtils::GetLastIdForPolling(8), id == 2 ? 0 : 2);
        ReceiveHistory(8, {id}, id, "Hi again");
        EXPECT_EQ(store.previewsByUser.At(8)->id, 2);
        EXPECT_EQ(store.unreadCountsByUser.At(8), id) << "as the last answer says";
    }
    EXPECT_THAT(TakeToasts(), ElementsAre("Hi again"));
}

TEST_F(ChatTest, OfOneFrameAConversationKeepsWhatFollowsTheEndOfAFriendship) {
    const char* friendship = R"({"followed": {"8": {"user_id": 8, "is_follower": true, "is_followed": true}}})";
    // Deliver leaves the answer waiting until RunFrames, so several answers can fall into one
    // frame. The doubled braces are Format's escape for single ones.
    const auto write = [&](int id) {
        Deliver(Format(R"({{"private_messages": {{"other_user_id": 8, "messages": [{{"id": {0}}}]}}}})", id));
    };
    Receive(friendship);
    write(1);
    RunFrames();
    // At the end of this frame the friendship looks just as before. The break in between must
    // still be noticed, or message 1 would survive it.
    Deliver(R"({"followed": {"8": null}})");
    Deliver(friendship);
    RunFrames();
    EXPECT_TRUE(PrivateChatStore::Instance().previewsByUser.IsEmpty());
    write(2);
    Deliver(R"({"followed": {"8": null}})");
    // Messages 2 and 3 share a frame with the end of the friendship. Only what was delivered
    // before the end, message 2, is dropped.
    write(3);
    RunFrames();
    EXPECT_THAT(PrivateChatStore::Instance().privateMessageIdListByUser.At(8)->Items(), ElementsAre(3));
}

TEST_F(ChatTest, ALateListOfFollowersEndsNoConversation) {
    const DictionaryRef friends{{"8", DictionaryRef{{"user_id", 8}, {"is_follower", true}, {"is_followed", true}}}};
    Receive({{"followers", friends}, {"followed", friends}});
    ReceiveHistory(8, {1}, 0);
    // This list says nothing of is_followed. Reading the absent field as false would end a
    // friendship that the followed list still confirms.
    Receive(R"({"followers_full": {"8": {"user_id": 8, "is_follower": true}}})");
    EXPECT_TRUE(PrivateChatStore::Instance().previewsByUser.Contains(8));
}

TEST_F(ChatTest, FriendRequestsToastAndAreCountedUnlessBlocked) {
    const auto badge = StartBadge<IncomingFriendRequestBadgeDataSource>();
    StartToasts(ToastType::RelationshipAdded);
    // User 9 is blocked in the same answer, so their request neither raises a toast nor counts.
    Receive(R"({"blocked_users": {"9": {"user_id": 9}},
                "followers": {"8": {"user_id": 8, "is_follower": true}, "9": {"user_id": 9, "is_follower": true}}})");
    EXPECT_THAT(TakeToasts(), ElementsAre("has sent you a friend request."));
    EXPECT_EQ(badge->GetCount(), 1);
    // The callback of this toast is kept, to be asked again once the request has been answered.
    const Callback<bool()> isAnswered = isOutdated;
    EXPECT_FALSE(isAnswered());

    const DictionaryRef friends{{"8", DictionaryRef{{"user_id", 8}, {"is_follower", true}, {"is_followed", true}}}};
    Receive({{"followers", friends}, {"followed", friends}});
    // User 8 is a friend by now and user 9 is unblocked, so the count of 1 now stands for user 9.
    // A null full list must not empty the followers.
    Receive(R"({"blocked_users": {"9": null}, "followers_full": null})");
    EXPECT_EQ(badge->GetCount(), 1);
    // A full list replaces the earlier one, so user 9 disappears from the requests. The friendship
    // with user 8 is repeated here but has raised just one toast.
    Receive({{"followers_full", friends}, {"followed_full", friends}});
    EXPECT_THAT(TakeToasts(), ElementsAre("is now your friend!"));
    EXPECT_EQ(badge->GetCount(), 0);
    EXPECT_TRUE(isAnswered());

    // When somebody accepts the player's friend request, a toast reports the new friend. No toast may report a friend
    // request, because the other player has not sent one.
    Receive(R"({"followed": {"7": {"user_id": 7, "is_followed": true}}})");
    const DictionaryRef accepted{{"7", DictionaryRef{{"user_id", 7}, {"is_follower", true}, {"is_followed", true}}}};
    Receive({{"followers", accepted}, {"followed", accepted}});
    EXPECT_THAT(TakeToasts(), ElementsAre("is now your friend!"));
}

TEST_F(ChatTest, BlockingEndsTheFriendshipFirst) {
    BlockAPI::SetBlockedUser(8, true, {}, {}, false);
    // Neither call has been answered, so the second is sent without waiting for the first.
    EXPECT_THAT(UntakenCalls(), ElementsAre("game/relationship/safe_break_relationship_bidirectional/",
                                            "game/message/v2/set_blocked_user/"));
}

TEST_F(ChatTest, AMailIsCountedUntilItIsReadAndOnlyOnce) {
    const auto badge = StartBadge<AnnouncementBadgeDataSource>();
    MailStore& store = MailStore::Instance();
    PollAPI::PollMail(0, {}, {}, false);
    TakeCall("game/poll/mail/")
        .Answer(R"({"mails": [null, {"id": 4, "data": {"message": " <b>Hi</b> "}}, {"id": 2, "data": {}}]})");
    // Mail 6 arrives outside the poll and has no data. It is expected neither to count as unread
    // nor to raise lastId.
    Receive(R"({"mails": [{"id": 6}]})");
    EXPECT_EQ(badge->GetCount(), 2);
    EXPECT_EQ(store.lastId, 4);

    // This reference is taken before the next answer updates mail 4. Marking it as read later must
    // not lower the count again, since the server has already reported it read.
    const Ref<Mail> opened = store.mails.At(4);
    EXPECT_EQ(opened->data->MessagePreview(), "Hi");
    Receive(R"({"mails": [{"id": 4, "data": {"read": true}}]})");
    store.OnMarkMailRead(opened);
    EXPECT_EQ(badge->GetCount(), 1);
    store.OnMarkMailRead(store.mails.At(2));
    EXPECT_EQ(badge->GetCount(), 0);
}

} // namespace
} // namespace Pellory
