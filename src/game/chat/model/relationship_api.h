#pragma once

#include "net/base_api.h"

namespace Pellory {

struct FriendsCountPacket;

/// The calls of following and friendship. Changes arrive through the hooks of `RelationshipStore`.
class RelationshipAPI : public BaseAPI {
public:
    static void GetOnlineFriends(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void GetFollowers(std::optional<int> limit, std::optional<int> offset, RemoteSuccessCallback<> success,
                             RemoteFailureCallback<> failure, bool retry);
    static void GetFollowed(std::optional<int> limit, std::optional<int> offset, RemoteSuccessCallback<> success,
                            RemoteFailureCallback<> failure, bool retry);
    static void GetFriendsCount(int otherUserId, RemoteSuccessCallback<Ref<FriendsCountPacket>> success,
                                RemoteFailureCallback<> failure, bool retry);
    /// Sends a friend request, or accepts one.
    static void AddRelationship(int otherUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                bool retry);
    static void AddRelationships(const std::vector<int>& otherUserIds, RemoteSuccessCallback<> success,
                                 RemoteFailureCallback<> failure, bool retry);
    static void RejectRelationship(int otherUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                   bool retry);
    /// One way it withdraws a request; both ways it ends a friendship.
    static void BreakRelationship(int otherUserId, bool bidirectional, RemoteSuccessCallback<> success,
                                  RemoteFailureCallback<> failure, bool retry);
    static void BreakRelationships(const std::vector<int>& otherUserIds, bool bidirectional,
                                   RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    /// For when there may be no relationship to end.
    static void SafeBreakRelationshipBidirectional(int otherUserId, RemoteSuccessCallback<> success,
                                                   RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
