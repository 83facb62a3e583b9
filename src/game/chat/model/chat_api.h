#pragma once

#include "net/base_api.h"

namespace Pellory {

struct GlobalMessage;
struct GroupChat;
struct GroupTopic;

/// A player's complaint about a chat message or a comment on a wall.
struct MessageReport {
    std::string message;
    int64_t messageTimestamp = 0;
    std::optional<int> authorId;
    std::optional<int> profileWallOwnerId;
    /// This and the next field are the numbers of a `ReportedMessageSource` and a `ReportedMessageReason`.
    int source = 0;
    int reason = 0;
    std::string context;
};

/// The server calls of the chat channels. If a message is sent, the answer contains it, so that the hooks of
/// `ChatStore` receive the message.
class ChatAPI : public BaseAPI {
public:
    /// Sends a message to the channel of the player's city. If the message begins with "/", it is a command to the
    /// server. The server may take minutes to run a command, so the call then has a longer timeout.
    static void SendGlobalMessage(const std::string& message, RemoteSuccessCallback<Ref<GlobalMessage>> success,
                                  RemoteFailureCallback<> failure, bool retry);
    static void SendCrossGlobalChat(const std::string& message, RemoteSuccessCallback<Ref<GlobalMessage>> success,
                                    RemoteFailureCallback<> failure, bool retry);
    static void SendGroupChat(int groupId, const std::string& message, bool shareCoordinate,
                              RemoteSuccessCallback<Ref<GroupChat>> success, RemoteFailureCallback<> failure,
                              bool retry);
    static void SendGroupScoutReport(int groupId, int64_t scoutInstanceId,
                                     RemoteSuccessCallback<Ref<GroupChat>> success, RemoteFailureCallback<> failure,
                                     bool retry);
    static void SendGroupCombatReport(int groupId, int64_t combatInstanceId,
                                      RemoteSuccessCallback<Ref<GroupChat>> success, RemoteFailureCallback<> failure,
                                      bool retry);
    static void UpdateGroupTopic(int groupId, const std::string& topic, RemoteSuccessCallback<Ref<GroupTopic>> success,
                                 RemoteFailureCallback<> failure, bool retry);
    static void ReportPlayer(const MessageReport& report, RemoteSuccessCallback<> success,
                             RemoteFailureCallback<> failure, bool retry);
};

class ChatService {
public:
    /// Requests the new messages and announcements of all channels. Without `force`, this does nothing while the
    /// WebSocket is connected, because pushes then bring the messages.
    static void PollChat(bool force, RemoteSuccessCallback<> success = {}, RemoteFailureCallback<> failure = {});
    /// Sends the message to the channel of the player's crew. If the player is in no crew, nothing is sent, and
    /// neither callback runs.
    static void ShareCoordinate(const std::string& message, RemoteSuccessCallback<Ref<GroupChat>> success,
                                RemoteFailureCallback<> failure);
};

} // namespace Pellory
