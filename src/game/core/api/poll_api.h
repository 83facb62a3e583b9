/*
 * Declares the polling calls, which are static and hold nothing between polls. Callers keep the
 * last ids and dates themselves and pass them again each time. `retry` has no default value, so
 * each caller has to decide whether a failed poll is worth repeating.
 */
#pragma once

#include "net/base_api.h"

namespace Pellory {

/// Asks the server for changes, such as new messages. The parameters say what the client already has. The stores
/// receive the answers through their hooks.
class PollAPI : public BaseAPI {
public:
    // Other classes can refer to this path and to `mailPath` without repeating the text. The other
    // paths are written in the methods themselves.
    static constexpr const char* chatPath = "game/poll/chat/";
    static constexpr const char* mailPath = "game/poll/mail/";

    static void PollNotices(const Dictionary<int, int>& noticesLastIdMap, RemoteSuccessCallback<> success,
                            RemoteFailureCallback<> failure, bool retry);
    static void PollChat(int globalMessagesLastId, int crossGlobalMessagesLastId, int groupChatLastId,
                         const Dictionary<int, int>& groupAnnouncementsLastIds, int globalAnnouncementLastId,
                         int64_t groupCommentLastModifyTime, RemoteSuccessCallback<> success,
                         RemoteFailureCallback<> failure, bool retry);
    // Null means that the client has no date to give, and the request then carries no parameters.
    static void PollStoryQuests(std::optional<int64_t> lastUpdatedDate, RemoteSuccessCallback<> success,
                                RemoteFailureCallback<> failure, bool retry);
    // The request leaves out an empty list, and a date that is null, 0 or negative.
    static void PollCompetitions(const std::vector<int64_t>& existingCompetitionInstanceIds,
                                 std::optional<int64_t> lastUpdatedDate, RemoteSuccessCallback<> success,
                                 RemoteFailureCallback<> failure, bool retry);
    static void PollResearch(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void PollMail(int lastId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void PollEntityActionRecords(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void PollIapSubscriptions(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
