#pragma once

#include "net/base_api.h"

namespace Pellory {

/// Asks the server for what has happened since the given ids. The answers reach the stores through their hooks.
class PollAPI : public BaseAPI {
public:
    static void PollNotices(const Dictionary<int, int>& noticesLastIdMap, RemoteSuccessCallback<> success,
                            RemoteFailureCallback<> failure, bool retry);
    static void PollChat(int globalMessagesLastId, int crossGlobalMessagesLastId, int groupChatLastId,
                         const Dictionary<int, int>& groupAnnouncementsLastIds, int globalAnnouncementLastId,
                         int groupCommentLastModifyTime, RemoteSuccessCallback<> success,
                         RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
