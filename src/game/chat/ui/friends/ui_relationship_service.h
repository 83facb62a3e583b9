#pragma once

#include "runtime/callback.h"

namespace Pellory {

/// What several screens offer to do about another player. A refusal is shown to the player.
class UIRelationshipService {
public:
    /// Also accepts their request.
    static void AddFriend(int userId);
    static void CancelRequest(int userId);
    /// May ask first.
    static void Block(int userId, const Callback<>& onSuccess = {});
    static void Unblock(int userId);
};

} // namespace Pellory
