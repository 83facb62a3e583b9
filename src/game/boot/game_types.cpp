/*
 * Builds up one registry by passing it to the registration function of each area in turn,
 * beginning with the UI and the core. No type is named here directly.
 */
#include "game/boot/game_types.h"

#include "game/boot/core_types.h"
#include "game/boot/samples/samples.h"
#include "game/boot/services_types.h"
#include "game/chat/social_types.h"
#include "game/equipment/equipment_types.h"
#include "game/events/events_types.h"
#include "game/heroes/heroes_types.h"
#include "game/home/home_types.h"
#include "game/hud/hud_types.h"
#include "game/inventory/inventory_types.h"
#include "game/realm/realm_types.h"
#include "game/research/research_types.h"
#include "game/store/store_types.h"
#include "ui/ui_types.h"

namespace Pellory {

// A new area needs its call in this list unless another function brings it in, as
// RegisterCoreTypes does with the start-up types.
void RegisterGameTypes(TypeRegistry& registry) {
    RegisterUiTypes(registry);
    RegisterCoreTypes(registry);
    RegisterServicesTypes(registry);
    RegisterSampleTypes(registry);
    RegisterEquipmentTypes(registry);
    RegisterEventsTypes(registry);
    RegisterHeroesTypes(registry);
    RegisterHomeTypes(registry);
    RegisterRealmTypes(registry);
    RegisterInventoryTypes(registry);
    RegisterResearchTypes(registry);
    RegisterStoreTypes(registry);
    RegisterSocialTypes(registry);
    RegisterHudTypes(registry);
}

} // namespace Pellory
