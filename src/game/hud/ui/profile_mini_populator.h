#pragma once

#include "game/core/records/user.h"
#include "runtime/value.h"

namespace Pellory {

/// A player's profile.
class ProfileMiniPopulator {
public:
    static ValueList BuildArgs(const Ref<User>& user) { return {user->userId, user}; }

    // TODO(ProfileMiniPopulator): the screen itself, and its other arguments.
};

} // namespace Pellory
