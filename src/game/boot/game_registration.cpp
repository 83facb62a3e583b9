#include "game/boot/game_registration.h"

#include "game/account/account_registration.h"
#include "game/boot/boot_registration.h"
#include "game/chat/chat_registration.h"
#include "game/common/common_registration.h"
#include "game/core/core_registration.h"
#include "game/equipment/equipment_registration.h"
#include "game/events/events_registration.h"
#include "game/groups/groups_registration.h"
#include "game/heroes/heroes_registration.h"
#include "game/home/home_registration.h"
#include "game/hud/hud_registration.h"
#include "game/inventory/inventory_registration.h"
#include "game/minigame/minigame_registration.h"
#include "game/profile/profile_registration.h"
#include "game/realm/realm_registration.h"
#include "game/reports/reports_registration.h"
#include "game/research/research_registration.h"
#include "game/store/store_registration.h"
#include "game/story/story_registration.h"
#include "ui/ui_registration.h"

namespace Pellory {

void RegisterGameTypes(TypeRegistry& registry) {
    RegisterUiTypes(registry);
    RegisterCoreTypes(registry);
    RegisterCommonTypes(registry);
    RegisterAccountTypes(registry);
    RegisterChatTypes(registry);
    RegisterEquipmentTypes(registry);
    RegisterEventsTypes(registry);
    RegisterGroupsTypes(registry);
    RegisterHeroesTypes(registry);
    RegisterHomeTypes(registry);
    RegisterHudTypes(registry);
    RegisterInventoryTypes(registry);
    RegisterMinigameTypes(registry);
    RegisterProfileTypes(registry);
    RegisterRealmTypes(registry);
    RegisterReportsTypes(registry);
    RegisterResearchTypes(registry);
    RegisterStoreTypes(registry);
    RegisterStoryTypes(registry);
    RegisterBootTypes(registry);
}

} // namespace Pellory
