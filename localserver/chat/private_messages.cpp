#include "localserver/chat/private_messages.h"

#include "localserver/chat/blocks.h"
#include "localserver/chat/chat_text.h"
#include "localserver/core/feature.h"
#include "localserver/players/profiles.h"
#include "runtime/format.h"

#include <algorithm>

// A conversation is saved twice, as one document of the kind "conversations" for each of the two players. Each document
// contains the latest messages, and the number of messages that its player has not read.

namespace LocalServer {
namespace {

constexpr const char* conversationsKind = "conversations";
constexpr const char* totalUnreadKey = "private_message_unread_count";
constexpr const char* historyKey = "private_messages";
constexpr const char* inboxEntriesKey = "private_message_previews";
constexpr int maxMessages = 100;
constexpr int plainText = 1;

DictionaryRef ConversationSavedFor(const Player& player, const Player& other) {
    return player.state.Document(conversationsKind, Format("{0}-{1}", player.Id(), other.Id()));
}

/// Returns the player's own copies of the conversations that contain messages. The one with the latest message comes
/// first. A copy without messages has no "user_id".
std::vector<DictionaryRef> ConversationsOf(const Player& player) {
    std::vector<DictionaryRef> conversations;
    for (const std::string& id : player.state.IdsWhere(conversationsKind, "user_id", player.Id()))
        conversations.push_back(player.state.Document(conversationsKind, id));
    std::ranges::sort(conversations, std::greater(), [](const DictionaryRef& conversation) {
        return conversation.At("messages").AsList().Items().back().Get("timestamp").As<int64_t>();
    });
    return conversations;
}

void SetUnreadAndUpdateTotal(const Player& player, const DictionaryRef& conversation, int unread) {
    Value& totalUnread = player[totalUnreadKey];
    totalUnread = totalUnread.AsOr(0) + unread - conversation.Get("unread").AsOr(0);
    conversation["unread"] = unread;
}

DictionaryRef InboxEntryFor(State& state, const DictionaryRef& conversation) {
    return {{"other_user", ProfileOf({state, conversation.At("other_user_id").As<int>()})},
            {"preview", conversation.At("messages").AsList().Items().back()},
            {"unread_messages_count", conversation.At("unread")}};
}

DictionaryRef RecordWithMessagesAfter(const Player& other, const DictionaryRef& conversation, int lastId) {
    const ListRef messages;
    // This doesn't use `ListAt`, which would save an empty list of messages in a conversation that has not begun.
    for (const Value& message : conversation.Get("messages").AsOrDefault<ListRef>()) {
        if (message.Get("id").As<int>() > lastId)
            messages.Add(message);
    }
    return {{"other_user_id", other.Id()},
            {"unread_messages_count", conversation.Get("unread").AsOr(0)},
            {"messages", messages}};
}

/// Adds a message to this player's copy of the conversation, and sets the number of unread messages. Returns the
/// members to send to the player's client.
DictionaryRef AddMessageToCopyOf(const Player& player, const Player& other, const DictionaryRef& message, int unread) {
    const DictionaryRef conversation = ConversationSavedFor(player, other);
    conversation["user_id"] = player.Id();
    conversation["other_user_id"] = other.Id();
    SetUnreadAndUpdateTotal(player, conversation, unread);
    std::vector<Value>& messages = ListAt(conversation, "messages").Items();
    messages.push_back(message);
    if (messages.size() > maxMessages)
        messages.erase(messages.begin());
    // With the id of the previous message, the record below only contains the new one.
    const int previousId = message.At("id").As<int>() - 1;
    return {{historyKey, RecordWithMessagesAfter(other, conversation, previousId)},
            {inboxEntriesKey, ListRef{InboxEntryFor(player.state, conversation)}}};
}

void Send(Call& call, const Player& player) {
    const Player other(call.state, call.Int("to_user_id"));
    if (other.Id() == player.Id())
        throw Refusal("You can't write to yourself.");
    RequireMayContact(player, other);
    const std::string text = ChatText(call, "global_chat_max_length");
    // The ids in a conversation must have no gaps, or else the client assumes that it has missed messages.
    Value& lastId = ConversationSavedFor(player, other)["last_id"];
    lastId = lastId.AsOr(0) + 1;
    ConversationSavedFor(other, player)["last_id"] = lastId;
    const DictionaryRef message{
        {"id", lastId},    {"from_user_id", player.Id()}, {"to_user_id", other.Id()}, {"timestamp", call.state.Now()},
        {"message", text}, {"message_type", plainText}};
    const int unread = ConversationSavedFor(other, player).Get("unread").AsOr(0);
    const DictionaryRef changesForOther = AddMessageToCopyOf(other, player, message, unread + 1);
    call.state.Push({.userId = other.Id()}, changesForOther);
    call.answer = AddMessageToCopyOf(player, other, message, /*unread=*/0);
}

/// Answers with the messages of a conversation that the client doesn't have yet, and marks the conversation as read.
void GetMessages(Call& call, const Player& player) {
    const Player other(call.state, call.Int("to_user_id"));
    const DictionaryRef conversation = ConversationSavedFor(player, other);
    call.answer["other_user"] = FullProfileOf(other);
    const bool hasBegun = conversation.Contains("other_user_id");
    if (hasBegun) {
        SetUnreadAndUpdateTotal(player, conversation, 0);
        // Tells the client that this conversation has no unread messages.
        call.answer[inboxEntriesKey] = ListRef{InboxEntryFor(call.state, conversation)};
        // Also pushes the numbers of unread messages. If the answer is lost and the player leaves the conversation, the
        // client doesn't repeat the call, and could go on showing the old numbers.
        call.state.Push({.userId = player.Id()},
                        {{totalUnreadKey, player[totalUnreadKey]}, {inboxEntriesKey, call.answer[inboxEntriesKey]}});
    }
    call.answer[historyKey] =
        RecordWithMessagesAfter(other, conversation, call.Has("last_id") ? call.Int("last_id") : 0);
}

void GetInbox(Call& call, const Player& player) {
    const auto optionalNumber = [&](const char* name, int64_t defaultValue) {
        return call.Has(name) ? call.Long(name) : defaultValue;
    };
    const int64_t since = optionalNumber("last_timestamp", 0), limit = optionalNumber("limit", INT64_MAX);
    int64_t leftToSkip = optionalNumber("offset", 0);
    const ListRef entries = ListAt(call.answer, inboxEntriesKey);
    for (const DictionaryRef& conversation : ConversationsOf(player)) {
        const DictionaryRef entry = InboxEntryFor(call.state, conversation);
        const Value& latestMessage = entry.At("preview");
        // `since` is the time of the latest message that the client has. Conversations whose latest message is from the
        // same second are included, because that message may have been sent after the client's last request.
        if (latestMessage.Get("timestamp").As<int64_t>() < since)
            continue;
        if (leftToSkip > 0)
            --leftToSkip;
        else if (entries.Count() < limit)
            entries.Add(entry);
    }
    call.answer[totalUnreadKey] = player.Saved().Get(totalUnreadKey).AsOr(0);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = totalUnreadKey, .isInGameState = false});
    game.AddCall("game/private_message/send_private_message/", Send);
    game.AddCall("game/private_message/get_messages/", GetMessages);
    game.AddCall("game/private_message/get_inbox/", [](Call& call, const Player& player) {
        call.state.UnloadDocumentsAfter([&] { GetInbox(call, player); });
    });
});

} // namespace

void ForgetConversation(const Player& player, const Player& other) {
    for (const auto& [owner, partner] : {std::pair(player, other), std::pair(other, player)}) {
        const DictionaryRef conversation = ConversationSavedFor(owner, partner);
        SetUnreadAndUpdateTotal(owner, conversation, 0);
        // Keeps the "last_id", so that new messages get higher ids. Clients may remember the ids of the old messages.
        for (const char* key : {"user_id", "other_user_id", "unread", "messages"})
            conversation.Remove(key);
    }
}

} // namespace LocalServer
