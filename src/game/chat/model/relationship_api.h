#pragma once

#include "net/base_api.h"

namespace Pellory {

struct FriendsCountPacket;

/// Sends the calls about friendships. Two players are friends if they follow each other. The hooks of
/// `RelationshipStore` receive the changes.
class RelationshipAPI : public BaseAPI {
public:
    static void GetOnlineFriends(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void GetFollowers(std::optional<int> limit, std::optional<int> offset, RemoteSuccessCallback<> success,
                             RemoteFailureCallback<> failure, bool retry);
    static void GetFollowed(std::optional<int> limit, std::optional<int> offset, RemoteSuccessCallback<> success,
                            RemoteFailureCallback<> failure, bool retry);
    static void GetFriendsCount(int otherUserId, RemoteSuccessCallback<Ref<FriendsCountPacket>> success,
                                RemoteFailureCallback<> failure, bool retry);
    /// Sends a friend request, or accepts the other player's request.
    static void AddRelationship(int otherUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                bool retry);
    static void AddRelationships(const std::vector<int>& otherUserIds, RemoteSuccessCallback<> success,
                                 RemoteFailureCallback<> failure, bool retry);
    static void RejectRelationship(int otherUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                   bool retry);
    /// Withdraws the player's friend request if `bidirectional` is false. Ends the friendship if it is true.
    static void BreakRelationship(int otherUserId, bool bidirectional, RemoteSuccessCallback<> success,
                                  RemoteFailureCallback<> failure, bool retry);
    static void BreakRelationships(const std::vector<int>& otherUserIds, bool bidirectional,
                                   RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    /// Ends any relationship with this player, in both directions. Also succeeds if there is none.
    static void SafeBreakRelationshipBidirectional(int otherUserId, RemoteSuccessCallback<> success,
                                                   RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
