/*
 * Adds the types that belong to heroes to the registry it is given: a cheat provider, settings,
 * scene content, populators and badge data sources. Unlike a `Registration` object, which stands
 * beside its type, this is one function for many types, and it has an effect only when it is
 * called. That is why the file includes the headers of so many otherwise unrelated types.
 */
#include "game/heroes/heroes_registration.h"

#include "engine/data/type_registry.h"
#include "game/heroes/scene/razeze_detail_content.h"
#include "game/heroes/ui/hero_ability_detail_populator.h"
#include "game/heroes/ui/hero_badges.h"
#include "game/heroes/ui/hero_cheat_provider.h"
#include "game/heroes/ui/hero_floor_action_menu_child_populator.h"
#include "game/heroes/ui/hero_heal_populator.h"
#include "game/heroes/ui/hero_heal_prompt_populator.h"
#include "game/heroes/ui/hero_selection_dialog_populator.h"
#include "game/heroes/ui/hero_selection_popup_populator.h"
#include "game/heroes/ui/hero_skill_detail_populator.h"
#include "game/heroes/ui/hero_stats_display_setting.h"
#include "game/heroes/ui/hero_tap_preview_child_populator.h"
#include "game/heroes/ui/hero_tier_upgrade_info_populator.h"
#include "game/heroes/ui/hero_tier_upgrade_results_populator.h"
#include "game/heroes/ui/hero_unlock_popup_populator.h"
#include "game/heroes/ui/hero_upgrade_rank_view_populator.h"
#include "game/heroes/ui/razeze_bio_populator.h"
#include "game/heroes/ui/razeze_choice_dialog_populator.h"
#include "game/heroes/ui/razeze_detail_cell_populator.h"
#include "game/heroes/ui/razeze_detail_list_populator.h"
#include "game/heroes/ui/razeze_detail_populator.h"
#include "game/heroes/ui/razeze_help_populator.h"
#include "game/heroes/ui/razeze_inventory_scrollbar_populator.h"
#include "game/heroes/ui/razeze_main_level_up_populator.h"
#include "game/heroes/ui/razeze_power_breakdown_populator.h"
#include "game/heroes/ui/razeze_upgrade_level_populator.h"
#include "game/heroes/ui/razeze_upgrade_level_view_populator.h"
#include "game/heroes/ui/razeze_upgrade_rank_populator.h"
#include "game/heroes/ui/razeze_upgrade_tier_populator.h"
#include "game/heroes/ui/razeze_upgrade_tier_view_populator.h"

namespace Pellory {

// Each `Add` names its type as a template argument, so a type that is renamed or removed has to be
// changed here too. The four statements fill the same registry; the split only groups the types.
void RegisterHeroesTypes(TypeRegistry& registry) {
    registry.Add<HeroCheatProvider>().Add<HeroStatsDisplaySetting>();
    // Some types, such as `RazezeDetailData` and `RazezeMaxedAttributePopulator`, have no include
    // that matches their name. They reach this file through another header, so check for such
    // types before removing an include that looks unnecessary. This chain also holds one type with
    // another prefix, `HeroSelectionDialogPopulator`.
    registry.Add<RazezeDetailContent>()
        .Add<RazezeDetailData>()
        .Add<RazezeBioPopulator>()
        .Add<RazezeChoiceDialogPopulator>()
        .Add<RazezeDetailCellPopulator>()
        .Add<RazezeDetailListPopulator>()
        .Add<RazezeDetailPopulator>()
        .Add<RazezeHelpPopulator>()
        .Add<RazezeInventoryDialogPopulator>()
        .Add<RazezeInventoryScrollbarPopulator>()
        .Add<RazezeMainLevelUpPopulator>()
        .Add<RazezeMaxedAttributePopulator>()
        .Add<RazezePowerBreakdownPopulator>()
        .Add<RazezeUpgradeLevelPopulator>()
        .Add<RazezeUpgradeLevelViewPopulator>()
        .Add<RazezeUpgradeRankPopulator>()
        .Add<RazezeUpgradeTierPopulator>()
        .Add<RazezeUpgradeTierViewPopulator>()
        .Add<HeroSelectionDialogPopulator>();
    // `HeroSelectionPopupPopulator` is a different type from the `HeroSelectionDialogPopulator`
    // above, so both need their own entry.
    registry.Add<HeroAbilityDetailPopulator>()
        .Add<HeroFloorActionMenuChildPopulator>()
        .Add<HeroHealPopulator>()
        .Add<HeroHealPromptPopulator>()
        .Add<HeroSelectionPopupPopulator>()
        .Add<HeroSkillDetailPopulator>()
        .Add<HeroTapPreviewChildPopulator>()
        .Add<HeroTierUpgradeInfoPopulator>()
        .Add<HeroTierUpgradeResultsPopulator>()
        .Add<HeroUnlockPopupPopulator>()
        .Add<HeroUpgradeRankViewPopulator>();
    // These are the data sources for badges, and no include is named after any single one of them.
    registry.Add<AwayHeroBadgeDataSource>()
        .Add<HeroHealTimerMenuButtonBadgeDataSource>()
        .Add<RoomyHealBadgeDataSource>()
        .Add<UnassignedHeroBadgeDataSource>()
        .Add<UnassignedRoomyFloorBadgeDataSource>()
        .Add<UpgradableHeroBadgeDataSource>();
}

} // namespace Pellory
