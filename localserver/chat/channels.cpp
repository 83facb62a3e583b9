#include "localserver/chat/channels.h"

#include "localserver/chat/chat_text.h"
#include "localserver/core/feature.h"
#include "localserver/groups/crews.h"
#include "localserver/players/profiles.h"
#include "localserver/realm/city.h"
#include "runtime/format.h"
#include "runtime/json.h"

// Each crew and each city has a chat, and there is one for all cities. A chat is a document of the kind "chats". The
// list of its messages has the same key as in answers, such as "group_chat".

namespace LocalServer {
namespace {

constexpr const char* chatsKind = "chats";
/// When a list of a chat has this many messages, each new one replaces the oldest. Clients keep as many.
constexpr int historyLength = 100;
constexpr int crossGlobalRegion = -2;

constexpr const char* cityMessagesKey = "global_messages";
constexpr const char* allCitiesMessagesKey = "cross_global_messages";
constexpr const char* allCitiesChatId = "cross_global_messages";
constexpr const char* crewMessagesKey = "group_chat";
constexpr const char* announcementsKey = "group_chat_announcements";

std::string ChatIdOfCrew(int crewId) {
    return Format("crew-{0}", crewId);
}

std::string ChatIdOfCity(int worldId) {
    return Format("city-{0}", worldId);
}

std::vector<Value>& HistoryOf(State& state, const std::string& chatId, const char* messagesKey) {
    return ListAt(state.Document(chatsKind, chatId), messagesKey).Items();
}

/// Adds a message to a list of the chat, and gives it an id and the current time. If the list is full, removes its
/// oldest message.
void AddToHistory(State& state, const std::string& chatId, const char* messagesKey, const DictionaryRef& message) {
    std::vector<Value>& history = HistoryOf(state, chatId, messagesKey);
    message["id"] = history.empty() ? 1 : history.back().Get("id").As<int>() + 1;
    message["timestamp"] = state.Now();
    history.push_back(message);
    if (history.size() > historyLength)
        history.erase(history.begin());
}

DictionaryRef MessageOf(const Player& sender, const std::string& text) {
    const DictionaryRef profile = ProfileOf(sender);
    const std::string tag = profile.At("group_tag").ToString(), name = profile.At("username").ToString();
    return {{"user_id", sender.Id()},
            {"username", tag.empty() ? name : Format("[{0}] {1}", tag, name)},
            {"message", text},
            {"active", true},
            {"user_avatar_id", profile.At("avatar_id")},
            {"user_avatar_type", profile.At("avatar_type")},
            {"user_world_id", WorldIdOf(sender)}};
}

void SendToListeners(const std::set<int>& listeners, Call& call, const std::string& chatId, const char* messagesKey,
                     const DictionaryRef& message) {
    AddToHistory(call.state, chatId, messagesKey, message);
    const DictionaryRef payload{{messagesKey, ListRef{message}}};
    for (const int listener : listeners) {
        if (listener != call.UserId())
            call.state.Push({.channel = "game/subscribe/global_message/", .userId = listener}, payload);
    }
    call.answer[messagesKey] = payload.At(messagesKey);
}

void SendToCity(Call& call, const Player& player) {
    const int worldId = WorldIdOf(player);
    std::set<int> listeners = call.state.ConnectedUsers();
    const auto livesElsewhere = [&](int userId) { return WorldIdOf({call.state, userId}) != worldId; };
    // Loads the listeners' homes only for a moment, to save memory.
    call.state.UnloadDocumentsAfter([&] { std::erase_if(listeners, livesElsewhere); });
    SendToListeners(listeners, call, ChatIdOfCity(worldId), cityMessagesKey,
                    MessageOf(player, ChatText(call, "global_chat_max_length")));
}

void SendToAllCities(Call& call, const Player& player) {
    const DictionaryRef message = MessageOf(player, ChatText(call, "cross_global_chat_max_length"));
    message["region"] = crossGlobalRegion;
    SendToListeners(call.state.ConnectedUsers(), call, allCitiesChatId, allCitiesMessagesKey, message);
}

void PushCrewChatTo(const Player& member, int crewId, const DictionaryRef& payload) {
    member.state.Push({.channel = "game/subscribe/group_chat/", .where = {{"group_id", crewId}}, .userId = member.Id()},
                      payload);
}

void SendToCrew(Call& call, const Player& player) {
    const int crewId = RequireOwnCrew(call, player);
    const DictionaryRef message = MessageOf(player, ChatText(call, "group_chat_max_length"));
    AddToHistory(call.state, ChatIdOfCrew(crewId), crewMessagesKey, message);
    const DictionaryRef payload{{crewMessagesKey, ListRef{message}}};
    for (const Player& mate : CrewmatesOf(player))
        PushCrewChatTo(mate, crewId, payload);
    call.answer[crewMessagesKey] = payload.At(crewMessagesKey);
}

void Announce(const Player& player, int crewId, const char* text, bool hasJoined, bool wasKicked) {
    const Value& user = player.Saved().Get("user");
    // The "message" doesn't contain the player's name, which has a member of its own.
    const DictionaryRef content{{"message", text},
                                {"user_id", player.Id()},
                                {"username", user.Get("username")},
                                {"avatar_type", user.Get("avatar_type")},
                                {"avatar_id", user.Get("avatar_id")},
                                {"joined", hasJoined},
                                {"kicked", wasKicked}};
    // Clients take a message of this form for an announcement.
    const DictionaryRef message{{"message", "view://GroupMemberChangeAnnouncement#" + Json::Write(content)},
                                {"active", true}};
    AddToHistory(player.state, ChatIdOfCrew(crewId), announcementsKey, message);
    for (const Player& member : MembersOf(player.state, crewId))
        PushCrewChatTo(member, crewId, {{announcementsKey, ListRef{message}}});
}

ListRef MessagesAfter(State& state, const std::string& chatId, const char* messagesKey, int lastId) {
    const ListRef messages;
    for (const Value& message : ListAt(state.Document(chatsKind, chatId), messagesKey)) {
        if (message.Get("id").As<int>() > lastId)
            messages.Add(message);
    }
    return messages;
}

/// Returns the id of the latest announcement that the client has. The client sends an id for each category of
/// announcements, but the server has only one category.
int LastAnnouncementId(const Call& call) {
    int lastId = 0;
    for (const auto& [category, id] : call.Parsed<DictionaryRef>("group_announcements_last_ids"))
        lastId = std::max(lastId, id.AsOr(0));
    return lastId;
}

void Poll(Call& call, const Player& player) {
    const auto answerWithNewMessages = [&](const std::string& chatId, const char* messagesKey, int lastId) {
        call.answer[messagesKey] = MessagesAfter(call.state, chatId, messagesKey, lastId);
    };
    answerWithNewMessages(ChatIdOfCity(WorldIdOf(player)), cityMessagesKey, call.Int("global_messages_last_id"));
    answerWithNewMessages(allCitiesChatId, allCitiesMessagesKey, call.Int("cross_global_messages_last_id"));
    if (const auto crewId = CrewIdOf(player)) {
        answerWithNewMessages(ChatIdOfCrew(*crewId), crewMessagesKey, call.Int("group_chat_last_id"));
        answerWithNewMessages(ChatIdOfCrew(*crewId), announcementsKey, LastAnnouncementId(call));
    }
}

/// Moves the messages of an older save to the chat of the first city. In such a save, all cities share one chat.
void MoveOldChatToFirstCity(State& state) {
    constexpr const char* oldChatId = "global_messages";
    const auto oldChat = state.Find(chatsKind, oldChatId);
    if (!oldChat)
        return;
    const ListRef oldMessages = ListAt(*oldChat, cityMessagesKey);
    std::vector<Value>& history =
        HistoryOf(state, ChatIdOfCity(FirstWorld().Get("world_id").As<int>()), cityMessagesKey);
    history.insert(history.begin(), oldMessages.begin(), oldMessages.end());
    state.Remove(chatsKind, oldChatId);
    // Each of the two lists has begun with the id 1, but the ids in a chat must rise.
    for (int id = 1; const Value& message : history)
        message.AsDictionary().Set("id", id++);
}

const Feature feature([](Game& game) {
    game.OnStart(MoveOldChatToFirstCity);
    game.AddChannel("game/subscribe/global_message/");
    game.AddChannel("game/subscribe/group_chat/");
    game.AddCall("game/message/v2/send_global_message/", SendToCity);
    game.AddCall("game/message/v2/send_cross_global_chat/", SendToAllCities);
    game.AddCall("game/message/v2/send_group_chat/", SendToCrew);
    game.AddCall("game/poll/chat/", Poll);
});

} // namespace

void AnnounceJoin(const Player& member) {
    Announce(member, *CrewIdOf(member), "has joined the Crew.", /*hasJoined=*/true, /*wasKicked=*/false);
}

void AnnounceDeparture(const Player& player, int crewId, Departure departure) {
    const bool wasKicked = departure == Departure::Kicked;
    const char* text = wasKicked ? "was removed from the Crew." : "has left the Crew.";
    Announce(player, crewId, text, /*hasJoined=*/false, wasKicked);
}

void ForgetCrewChat(State& state, int crewId) {
    state.Remove(chatsKind, ChatIdOfCrew(crewId));
}

} // namespace LocalServer
