/*
 * Orders the comments of a wall, ties them to their server keys, and sends the calls on them. All
 * three calls deliver a `WallPacket`, so a caller can handle their answers with one type.
 */
#include "game/chat/model/wall.h"

#include "game/core/records/user.h"
#include "runtime/sort.h"

namespace Pellory {

int WallComment::CompareTo(const WallComment& other) const {
    // The pair compares ids only when the timestamps are equal: (100, 7) comes before (100, 9),
    // and (90, 12) before both. Without the id, comments of the same time would have no fixed
    // order.
    return Compare(std::pair(timestamp, id), std::pair(other.timestamp, other.id));
}

void WallComment::Describe(Fields<WallComment>& fields) {
    fields.Add("id", &WallComment::id)
        .Add("user", &WallComment::user)
        .Add("comment", &WallComment::comment)
        .Add("timestamp", &WallComment::timestamp)
        .Add("active", &WallComment::active);
}

void WallPacket::Describe(Fields<WallPacket>& fields) {
    fields.Add("comments", &WallPacket::comments);
}

void WallAPI::GetWallComments(int otherUserId, RemoteSuccessCallback<Ref<WallPacket>> success,
                              RemoteFailureCallback<> failure, bool retry) {
    Call("game/message/get_user_comments/", {{"other_user_id", otherUserId}}, success, failure, {.retry = retry});
}

void WallAPI::PostWallComment(int toUserId, const std::string& comment, RemoteSuccessCallback<Ref<WallPacket>> success,
                              RemoteFailureCallback<> failure, bool retry) {
    // Unlike a read, or a delete of the same ids, a repeated post would put the same comment on
    // the wall twice.
    Call("game/message/post_user_comment/", {{"to_user_id", toUserId}, {"comment", comment}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void WallAPI::DeleteWallComments(const std::vector<int>& commentIds, RemoteSuccessCallback<Ref<WallPacket>> success,
                                 RemoteFailureCallback<> failure, bool retry) {
    Call("game/message/delete_user_comments/", {{"comment_id_list", commentIds}}, success, failure, {.retry = retry});
}

} // namespace Pellory
