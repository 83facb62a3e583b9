/*
 * Turns each request about friends and followers into one `Call` with a server path and its
 * parameters. No state is kept or changed here, so a caller sees a new relationship only once the
 * hooks of `RelationshipStore` have handled the server's data. Both paged lists share one helper
 * for their parameters, and every call passes `retry` on through `OverSocket`.
 */
#include "game/chat/model/relationship_api.h"

#include "game/chat/records/relationship.h"

namespace Pellory {
namespace {

// Builds the parameters of one page and leaves out the keys of unset values. A limit of 20 with an
// offset of 0 gives both keys, because 0 counts as set. A limit of 20 alone gives only `limit`,
// and two unset values give an empty dictionary.
DictionaryRef PageParameters(std::optional<int> limit, std::optional<int> offset) {
    const DictionaryRef data;
    if (limit)
        data.Add("limit", limit);
    if (offset)
        data.Add("offset", offset);
    return data;
}

} // namespace

void RelationshipAPI::GetOnlineFriends(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/relationship/get_online_friends/", DictionaryRef(), success, failure, OverSocket(retry));
}

void RelationshipAPI::GetFollowers(std::optional<int> limit, std::optional<int> offset, RemoteSuccessCallback<> success,
                                   RemoteFailureCallback<> failure, bool retry) {
    Call("game/relationship/get_followers/", PageParameters(limit, offset), success, failure, OverSocket(retry));
}

void RelationshipAPI::GetFollowed(std::optional<int> limit, std::optional<int> offset, RemoteSuccessCallback<> success,
                                  RemoteFailureCallback<> failure, bool retry) {
    Call("game/relationship/get_followed/", PageParameters(limit, offset), success, failure, OverSocket(retry));
}

// The only call here whose success callback receives a packet. The others just report success.
void RelationshipAPI::GetFriendsCount(int otherUserId, RemoteSuccessCallback<Ref<FriendsCountPacket>> success,
                                      RemoteFailureCallback<> failure, bool retry) {
    Call("game/relationship/get_other_user_friends_count/", {{"other_user_id", otherUserId}}, success, failure,
         OverSocket(retry));
}

// Requesting and accepting need no separate calls: a friendship exists once both players follow
// each other, so the same call does either, depending on whether the other player already follows
// this one.
void RelationshipAPI::AddRelationship(int otherUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                      bool retry) {
    Call("game/relationship/add_relationship/", {{"other_user_id", otherUserId}}, success, failure, OverSocket(retry));
}

// Sends all ids in a single call, so there is one success or failure for the whole list. An empty
// list is sent too.
void RelationshipAPI::AddRelationships(const std::vector<int>& otherUserIds, RemoteSuccessCallback<> success,
                                       RemoteFailureCallback<> failure, bool retry) {
    Call("game/relationship/add_relationships/", {{"other_user_ids", otherUserIds}}, success, failure,
         OverSocket(retry));
}

void RelationshipAPI::RejectRelationship(int otherUserId, RemoteSuccessCallback<> success,
                                         RemoteFailureCallback<> failure, bool retry) {
    Call("game/relationship/reject_relationship/", {{"other_user_id", otherUserId}}, success, failure,
         OverSocket(retry));
}

void RelationshipAPI::BreakRelationship(int otherUserId, bool bidirectional, RemoteSuccessCallback<> success,
                                        RemoteFailureCallback<> failure, bool retry) {
    Call("game/relationship/break_relationship/", {{"other_user_id", otherUserId}, {"bidirectional", bidirectional}},
         success, failure, OverSocket(retry));
}

// The one `bidirectional` value applies to every id in the list. To withdraw some requests and end
// other friendships, a caller needs two calls.
void RelationshipAPI::BreakRelationships(const std::vector<int>& otherUserIds, bool bidirectional,
                                         RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/relationship/break_relationships/", {{"other_user_ids", otherUserIds}, {"bidirectional", bidirectional}},
         success, failure, OverSocket(retry));
}

// Takes no `bidirectional` flag, because this path covers both directions. It suits callers that
// don't know which side follows the other.
void RelationshipAPI::SafeBreakRelationshipBidirectional(int otherUserId, RemoteSuccessCallback<> success,
                                                         RemoteFailureCallback<> failure, bool retry) {
    Call("game/relationship/safe_break_relationship_bidirectional/", {{"other_user_id", otherUserId}}, success, failure,
         OverSocket(retry));
}

} // namespace Pellory
