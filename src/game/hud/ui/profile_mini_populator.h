#pragma once

#include "game/core/records/user.h"
#include "game/realm/records/realm_coordinate.h"
#include "runtime/value.h"

namespace Pellory {

struct ChatMessage;
struct March;

/// A player's profile.
class ProfileMiniPopulator {
public:
    static ValueList BuildArgs(int userId) { return {userId}; }
    static ValueList BuildArgs(const Ref<User>& user) { return {user->userId, user}; }
    /// Offers the way to a place in the city, too.
    static ValueList BuildArgs(const Ref<User>& user, RealmCoordinate coordinate);
    // These two say enough about the player to begin with.
    /// Of the march's owner.
    static ValueList BuildArgs(const March& march);
    /// Of the sender, or of whom an announcement concerns.
    static ValueList BuildArgs(const ChatMessage& message);

    // TODO(ProfileMiniPopulator): the screen itself, and its other arguments.
};

} // namespace Pellory
