/*
 * Adds the inventory's types to a type registry that the caller passes in: its managers, view
 * populators, widgets and scene controllers. Most need nothing but their type. A few also hand
 * over methods under a name, or a `Wire` function. Nothing here runs by itself, so the function
 * has to be called before anything looks up one of these types in that registry.
 */
#include "game/inventory/inventory_registration.h"

#include "engine/data/type_registry.h"
#include "game/inventory/model/counter_unit_consumption.h"
#include "game/inventory/model/resource_update_controller.h"
#include "game/inventory/scene/multi_reward_card_animator.h"
#include "game/inventory/scene/reward_box_controller.h"
#include "game/inventory/scene/reward_flipping_card_controller.h"
#include "game/inventory/ui/buy_multiple_item_view_populator.h"
#include "game/inventory/ui/choose_recycle_view_populator.h"
#include "game/inventory/ui/contextual_inventory_view_populator.h"
#include "game/inventory/ui/energy_widgets.h"
#include "game/inventory/ui/equipment_listing_populator.h"
#include "game/inventory/ui/equipment_listing_widget.h"
#include "game/inventory/ui/inventory_cheat_provider.h"
#include "game/inventory/ui/inventory_view_populator.h"
#include "game/inventory/ui/item_description_view_widget_populator.h"
#include "game/inventory/ui/mass_recycle_confirmation_populator.h"
#include "game/inventory/ui/reward_cap_detail_bubble_populator.h"
#include "game/inventory/ui/reward_with_cap_detail_populator.h"
#include "game/inventory/ui/rewards/cost_detail_view_populator.h"
#include "game/inventory/ui/rewards/floating_reward_reveal_view_populator.h"
#include "game/inventory/ui/rewards/hero_reward_reveal_view_populator.h"
#include "game/inventory/ui/rewards/hero_reward_shard_animator.h"
#include "game/inventory/ui/rewards/multi_reward_reveal_view_populator.h"
#include "game/inventory/ui/rewards/reward_card_widget.h"
#include "game/inventory/ui/rewards/reward_detail_view_populator.h"
#include "game/inventory/ui/rewards/summary_reward_reveal_view_populator.h"
#include "game/inventory/ui/use_multiple_item_view_populator.h"

namespace Pellory {

// Each type is added exactly once, in small groups of related types. Add a new type to the group
// it belongs to, and check first that it isn't already there.
void RegisterInventoryTypes(TypeRegistry& registry) {
    registry.Add<CounterUnitConsumptionManager>().Add<ResourceUpdateController>().Add<InventoryCheatProvider>();
    registry.Add<EnergyGaugePopulator>().Add<EnergyRegenCountdownPopulator>();
    registry.Add<InventoryViewPopulator>()
        .Add<ContextualInventoryViewPopulator>()
        .Add<ItemDescriptionViewWidgetPopulator>();
    registry.Add<EquipmentListingPopulator>();
    // The three methods are registered under text names as well. The compiler doesn't check these
    // strings against the methods, so renaming a method leaves its string as it was.
    registry.Add<EquipmentListingWidget>()
        .Method("UpdateFilter", &EquipmentListingWidget::UpdateFilter)
        .Method("OpenSearchItem", &EquipmentListingWidget::OpenSearchItem)
        .Method("ClearSearch", &EquipmentListingWidget::ClearSearch);
    registry.Add<ChooseRecycleViewPopulator>().Add<MassRecycleConfirmationPopulator>();
    registry.Add<UseMultipleItemViewPopulator>().Add<BuyMultipleItemViewPopulator>();
    registry.Add<RewardWithCapDetailPopulator>()
        .Add<ProtectedCapDetailPopulator>()
        .Add<RewardCapDetailBubblePopulator>();
    registry.Add<RewardDetailViewPopulator>().Add<RewardRefreshCountdownChildPopulator>();
    registry.Add<CostDetailViewPopulator>().Add<SummaryRewardRevealViewPopulator>();
    // The reveal views for rewards, except the summary, which is added in the statement above.
    registry.Add<SingleRewardRevealViewPopulator>()
        .Add<FurnitureRewardRevealViewPopulator>()
        .Add<MultiRewardRevealViewPopulator>()
        .Add<HeroRewardRevealViewPopulator>();
    registry.Add<RewardCardWidget>().Add<HeroRewardShardAnimator>();
    // For these last three types, `Wire` follows directly on the `Add` of the same class. Keep
    // each pair in one statement, because the function belongs to the type just added.
    registry.Add<RewardBoxController>().Wire(&RewardBoxController::Wire);
    registry.Add<MultiRewardCardAnimator>().Wire(&MultiRewardCardAnimator::Wire);
    registry.Add<RewardFlippingCardController>().Wire(&RewardFlippingCardController::Wire);
}

} // namespace Pellory
