/*
 * Sends chat messages, battle reports and complaints to the server, and polls the chat channels.
 * The methods of `ChatAPI` each wrap one server call and don't look at any store. `ChatService`
 * builds on them and on `PollAPI`, and decides from the connection and the player's crew whether
 * to call and what to do with the answer.
 */
#include "game/chat/model/chat_api.h"

#include "game/chat/model/chat_store.h"
#include "game/chat/records/chat_message.h"
#include "game/core/api/poll_api.h"
#include "game/core/stores/connectivity_store.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"

namespace Pellory {
namespace {

// Ten minutes. It applies only to messages to the city's channel that begin with "/".
constexpr int commandTimeoutSeconds = 600;

} // namespace

void ChatAPI::SendGlobalMessage(const std::string& message, RemoteSuccessCallback<Ref<GlobalMessage>> success,
                                RemoteFailureCallback<> failure, bool retry) {
    // Posting a message twice would show it twice, so the calls that post something set
    // `mustTakeEffectOnce`, whether or not `retry` is set.
    RemoteCallOptions options = {.retry = retry, .mustTakeEffectOnce = true};
    // Only the very first character counts: "/help" gets the long timeout, while " /help" and an
    // empty message keep the default.
    if (message.starts_with('/'))
        options.overwriteTimeout = commandTimeoutSeconds;
    Call("game/message/v2/send_global_message/", {{"message", message}}, success, failure, options);
}

void ChatAPI::SendCrossGlobalChat(const std::string& message, RemoteSuccessCallback<Ref<GlobalMessage>> success,
                                  RemoteFailureCallback<> failure, bool retry) {
    Call("game/message/v2/send_cross_global_chat/", {{"message", message}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void ChatAPI::SendGroupChat(int groupId, const std::string& message, bool shareCoordinate,
                            RemoteSuccessCallback<Ref<GroupChat>> success, RemoteFailureCallback<> failure,
                            bool retry) {
    Call("game/message/v2/send_group_chat/",
         {{"group_id", groupId}, {"message", message}, {"share_coordinate", shareCoordinate}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void ChatAPI::SendGroupScoutReport(int groupId, int64_t scoutInstanceId, RemoteSuccessCallback<Ref<GroupChat>> success,
                                   RemoteFailureCallback<> failure, bool retry) {
    Call("game/message/send_group_scout_result/",
         {{"group_id", groupId}, {"scout_instance_id", scoutInstanceId}, {"shallow", true}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void ChatAPI::SendGroupCombatReport(int groupId, int64_t combatInstanceId,
                                    RemoteSuccessCallback<Ref<GroupChat>> success, RemoteFailureCallback<> failure,
                                    bool retry) {
    Call("game/message/send_group_combat_result/", {{"group_id", groupId}, {"combat_instance_id", combatInstanceId}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void ChatAPI::UpdateGroupTopic(int groupId, const std::string& topic, RemoteSuccessCallback<Ref<GroupTopic>> success,
                               RemoteFailureCallback<> failure, bool retry) {
    Call("game/message/update_group_topic/", {{"group_id", groupId}, {"topic", topic}}, success, failure,
         OverSocket(retry));
}

void ChatAPI::ReportPlayer(const MessageReport& report, RemoteSuccessCallback<> success,
                           RemoteFailureCallback<> failure, bool retry) {
    const DictionaryRef data{{"message", report.message},
                             {"message_timestamp", report.messageTimestamp},
                             {"source_type", report.source},
                             {"reason", report.reason},
                             {"context", report.context}};
    // An id that is null is left out of the request instead of being sent as null. A report with
    // neither id has five entries, and one with both has seven. `data` can be const because it is
    // a reference to the dictionary.
    if (report.profileWallOwnerId)
        data.Add("targeted_user_id", report.profileWallOwnerId);
    if (report.authorId)
        data.Add("reported_user_id", report.authorId);
    Call("game/message/report_message_with_context/", data, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void ChatService::PollChat(bool force, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) {
    // When the poll is skipped here, neither callback runs, so a caller that waits for one must
    // pass `force`.
    if (!force && ConnectivityStore::Instance().SubscriptionConnected())
        return;
    const auto& activeGroupId = GroupStore::Instance().activeGroupId;
    const bool wasInGroup = activeGroupId.Val().has_value();
    // Remembers the number of transactions instead of the crew's id. If the player leaves crew 5
    // and joins it again before the answer arrives, the id is the same as before, but the count
    // has changed.
    const uint32_t changeCountAtCall = activeGroupId.TransactionCount();
    // The lambda reads the store again instead of using `activeGroupId`, because capturing that
    // reference by value would copy the object as it is now, and a later change of crew would go
    // unnoticed.
    const auto onAnswer = [=](const Value& answer) {
        const bool hasGroupChanged = GroupStore::Instance().activeGroupId.TransactionCount() != changeCountAtCall;
        // If the player was in no crew when the poll was sent, there is no former crew whose
        // messages could be in the answer. It is then accepted even if the player has joined a
        // crew since.
        if (!wasInGroup || !hasGroupChanged)
            return success(answer);
        // The player's crew has changed since this poll was sent, so hooks may have stored messages of the former crew
        // from this answer. Removes all crew chat, and polls again, because the player may be in a new crew.
        ChatStore::Instance().DropGroupChat();
        // Hands the callbacks on to the new poll, so `success` runs only for an answer that is
        // kept. Without `force`, a connected WebSocket would end the new poll at once, and the
        // caller would never hear back.
        PollChat(/*force=*/true, success, failure);
    };
    const ChatStore& store = ChatStore::Instance();
    // "Global" is the channel of the player's city, and "cross global" that of all cities.
    PollAPI::PollChat(store.globalMessages.lastPolledId, store.crossGlobalMessages.lastPolledId,
                      store.groupChats.lastPolledId, store.groupAnnouncementLastIds, store.GlobalAnnouncementLastId(),
                      store.groupCommentLastModifyTime, onAnswer, failure, /*retry=*/true);
}

void ChatService::ShareCoordinate(const std::string& message, RemoteSuccessCallback<Ref<GroupChat>> success,
                                  RemoteFailureCallback<> failure) {
    // The check must come first, because the call dereferences `groupInfo`.
    if (GroupService::IsInGroup())
        ChatAPI::SendGroupChat(GroupStore::Instance().groupInfo.Val()->groupId, message, /*shareCoordinate=*/false,
                               success, failure, /*retry=*/false);
}

} // namespace Pellory
