#pragma once

#include "game/core/records/other_user.h"
#include "runtime/value.h"

namespace Pellory {

/// What the player could give to another.
class ChooseGiftPopulator {
public:
    static ValueList BuildArgs(const Ref<OtherUser>& targetUser) { return {targetUser}; }

    // TODO(ChooseGiftPopulator): the screen itself.
};

} // namespace Pellory
