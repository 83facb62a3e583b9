#pragma once

#include "game/home/records/user_land_state.h"
#include "runtime/value.h"

namespace Pellory {

/// Offers to move a hero out, or to another room.
class HeroFloorActionMenuChildPopulator {
public:
    static ValueList BuildArgs(int heroType, const Callback<>& onEvict,
                               const Callback<void(const Ref<UserLandState>&)>& onSwapRoom,
                               const Callback<>& onCancel) {
        return {heroType, onEvict, onSwapRoom, onCancel};
    }

    // TODO(HeroFloorActionMenuChildPopulator): the menu itself, whose room picker is "Home/LandSelectionPopup".
};

} // namespace Pellory
