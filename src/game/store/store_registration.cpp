/*
 * Adds the store's controllers, badge data sources, settings and widget populators to one type
 * registry, so that data can refer to them. It only registers types and creates none of the
 * objects itself.
 */
#include "game/store/store_registration.h"

#include "engine/data/type_registry.h"
#include "game/store/model/catalogue/purchasable_local_product_badge_data_source.h"
#include "game/store/model/catalogue/store_controllers.h"
#include "game/store/model/cross_promo/cross_promo_badge_data_source.h"
#include "game/store/model/video/rewarded_video_controller.h"
#include "game/store/ui/buy_count_input_populator.h"
#include "game/store/ui/cross_promo/active_campaign_populator.h"
#include "game/store/ui/cross_promo/cross_promo_dialog_populator.h"
#include "game/store/ui/iap_controller.h"
#include "game/store/ui/insufficient_resources_populator.h"
#include "game/store/ui/offers/new_razeze_received_populator.h"
#include "game/store/ui/offers/store_highlight_controller.h"
#include "game/store/ui/offers/store_highlight_hud_populator.h"
#include "game/store/ui/offers/store_quest_hud_populator.h"
#include "game/store/ui/offers/timed_progression_pop_up_controller.h"
#include "game/store/ui/offers/timed_progression_populators.h"
#include "game/store/ui/product_view_populators.h"
#include "game/store/ui/purchase_attribute_group_populator.h"
#include "game/store/ui/stand_in_video.h"
#include "game/store/ui/store_view_populator.h"
#include "game/store/ui/ui_rewarded_video_service.h"

namespace Pellory {

// `Add` takes the type as a template argument, so a new type needs its header above as well as an
// entry here. Data can't name a type that has been left out, even though the code still compiles.
void RegisterStoreTypes(TypeRegistry& registry) {
    registry.Add<IAPController>()
        .Add<StoreDataPreloadController>()
        .Add<StorePrerequisiteController>()
        .Add<PurchasableLocalProductBadgeDataSource>()
        .Add<CrossPromoBadgeDataSource>()
        .Add<RewardedVideoConfig>()
        .Add<RewardedVideoController>()
        .Add<RewardedVideoDisplaySetting>()
        .Add<StandInVideo>()
        .Add<InsufficientResourcesPopulator>();
    // `BuyCountInputPopulator` also has a `Registration` in its own source file, so removing the
    // entry here does not remove the only place that adds it.
    registry.Add<NotBuyableStateConfig>()
        .Add<ProductViewSettings>()
        .Add<BuyCountInputPopulator>()
        .Add<SingleItemProductViewPopulator>()
        .Add<MultiItemProductViewPopulator>()
        .Add<RazezeItemProductViewPopulator>()
        .Add<PurchaseAttributeGroupPopulator>()
        .Add<StoreViewPopulator>();
    // Starts again from the same registry, so the three chains fill one common set of types. This
    // one holds the highlights, timed progressions, quests and most of the cross-promotion types.
    registry.Add<StoreHighlightController>()
        .Add<TimedProgressionPopUpController>()
        .Add<TimedProgressionProductViewPopulator>()
        .Add<TimedProgressionPromoChildWidgetPopulator>()
        .Add<StoreHighlightHudPopulator>()
        .Add<TimedProgressionPromoHudPopulator>()
        .Add<StoreQuestHudPopulator>()
        .Add<NewRazezeReceivedPopulator>()
        .Add<CrossPromoDialogPopulator>()
        .Add<ActiveCampaignPopulator>();
}

} // namespace Pellory
