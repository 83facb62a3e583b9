#pragma once

#include "net/base_api.h"

namespace Pellory {

struct GlobalMessage;
struct GroupChat;
struct GroupTopic;

/// A player's complaint about a message.
struct MessageReport {
    std::string message;
    int64_t messageTimestamp = 0;
    std::optional<int> reportedUserId;
    std::optional<int> targetedUserId;
    /// The server's numbers for where the message stood, and for what is wrong with it.
    int source = 0;
    int reason = 0;
    std::string context;
};

/// The chat calls. What was sent comes back through the hooks of `ChatStore`.
class ChatAPI : public BaseAPI {
public:
    /// One that begins with "/" is a command to the server, which may take minutes.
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
    /// Unless forced, it does nothing while the subscription delivers the chat.
    static void PollChat(bool force, RemoteSuccessCallback<> success = {}, RemoteFailureCallback<> failure = {});
    /// To the group's channel. Outside a group nothing is sent and neither callback runs.
    static void ShareCoordinate(const std::string& message, RemoteSuccessCallback<Ref<GroupChat>> success,
                                RemoteFailureCallback<> failure);
};

} // namespace Pellory
