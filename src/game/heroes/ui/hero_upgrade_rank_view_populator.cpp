#include "game/heroes/ui/hero_upgrade_rank_view_populator.h"

#include "foundation/logging/logging.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/ui/hero_rank_up.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "game/inventory/model/holdings.h"
#include "runtime/fields.h"

namespace Pellory {

void HeroUpgradeRankViewPopulator::RuntimeInitialize() {
    AddCallback("on_upgrade", [this] { HeroRankUp::Start(heroType, skillUpgradeSuccessMessageFormat); });
    AddCallback("on_ability_detail",
                [this](const ValueList& params) { detail->ViewAbility(params, *GetViewController()); });
    widgetData["bt_close_params"] = ValueList{"close_all_dialogs"};
}

void HeroUpgradeRankViewPopulator::StartRuntimePopulating() {
    KeepFilled(&HeroUpgradeRankViewPopulator::Refill, KeyIn(HeroStore::Instance().userHeroes, heroType), Holdings);
    // Only to who comes in vain: the last talent may also be completed here.
    const Ref<UserHero> hero = HeroStoreUtils::GetHiredHeroes().Get(heroType);
    if (hero && !UserHeroExtension::GetSkillLevelToUpgrade(*hero))
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::HeroRankUpError, noSkillsToUpgradeErrorMessage);
}

void HeroUpgradeRankViewPopulator::Refill() {
    const Ref<UserHero> hero = HeroStoreUtils::GetHiredHeroes().Get(heroType);
    if (!hero)
        return Logging::LogError("Invalid user hero.");
    widgetData["navigation_link_params"] = ValueDictionary{{"hero_type", ToText(heroType)}};
    detail->UpdateProgressionButtons(widgetData, *hero);
    HeroRankUp::Populate(widgetData, *hero, unlockInfoFormat, true);
}

void HeroUpgradeRankViewPopulator::Describe(Fields<HeroUpgradeRankViewPopulator>& fields) {
    using Self = HeroUpgradeRankViewPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("detail", &Self::detail)
        .Add("unlockInfo", &Self::unlockInfoFormat)
        .Add("successMessage", &Self::skillUpgradeSuccessMessageFormat)
        .Add("nothingLeft", &Self::noSkillsToUpgradeErrorMessage);
}

} // namespace Pellory
