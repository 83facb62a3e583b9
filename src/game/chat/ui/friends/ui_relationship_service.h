#pragma once

#include "runtime/callback.h"

namespace Pellory {

/// The actions on another player that several screens offer. If a call fails, the player is told why.
class UIRelationshipService {
public:
    /// Sends a friend request, or accepts the other player's request.
    static void AddFriend(int userId);
    static void CancelRequest(int userId);
    /// Blocks the other player. May first ask for confirmation.
    static void Block(int userId, const Callback<>& onSuccess = {});
    static void Unblock(int userId);
};

} // namespace Pellory
