/*
 * Adds the populators of the manage menu and the mini profile to the registry that the caller
 * passes in.
 */
#include "game/profile/profile_registration.h"

#include "engine/data/type_registry.h"
#include "game/profile/ui/profile_manage_menu_child_populator.h"
#include "game/profile/ui/profile_mini_populator.h"

namespace Pellory {

void RegisterProfileTypes(TypeRegistry& registry) {
    registry.Add<ProfileManageMenuChildPopulator>().Add<ProfileMiniPopulator>();
}

} // namespace Pellory
