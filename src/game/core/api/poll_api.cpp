#include "game/core/api/poll_api.h"

namespace Pellory {

void PollAPI::PollNotices(const Dictionary<int, int>& noticesLastIdMap, RemoteSuccessCallback<> success,
                          RemoteFailureCallback<> failure, bool retry) {
    Call("game/poll/notices/", {{"notices_last_id_map", ToJson(noticesLastIdMap)}}, success, failure, {.retry = retry});
}

void PollAPI::PollChat(int globalMessagesLastId, int crossGlobalMessagesLastId, int groupChatLastId,
                       const Dictionary<int, int>& groupAnnouncementsLastIds, int globalAnnouncementLastId,
                       int groupCommentLastModifyTime, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                       bool retry) {
    Call("game/poll/chat/",
         {{"global_messages_last_id", globalMessagesLastId},
          {"cross_global_messages_last_id", crossGlobalMessagesLastId},
          {"group_chat_last_id", groupChatLastId},
          {"group_comment_last_modify_time", groupCommentLastModifyTime},
          {"group_announcements_last_ids", ToJson(groupAnnouncementsLastIds)},
          {"global_announcement_last_id", globalAnnouncementLastId}},
         success, failure, {.retry = retry});
}

} // namespace Pellory
