#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/ui/hero_rank_up.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "game/inventory/model/player_balances.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// A view for raising only a hero's rank, which improves the hero's skills.
class HeroUpgradeRankViewPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(int heroType) { return {heroType}; }

    static void Describe(Fields<HeroUpgradeRankViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override { ReadArguments(args, heroType); }
    void StartRuntimePopulating() override;

private:
    void Refill();

    Ref<RazezeDetailData> detailData;
    LocalizedString unlockInfoFormat = "razeze star level {0}";
    LocalizedString skillUpgradeSuccessMessageFormat = "{0} upgraded to level {1}";
    LocalizedString noSkillsToUpgradeErrorMessage = "No more talents to rank up!";

    int heroType = 0;
};

} // namespace

void HeroUpgradeRankViewPopulator::RuntimeInitialize() {
    AddCallback("on_upgrade", [this] { HeroRankUp::Start(heroType, skillUpgradeSuccessMessageFormat); });
    AddCallback("on_ability_detail",
                [this](const ListRef& params) { detailData->ViewAbility(params, *GetViewController()); });
    widgetData["bt_close_params"] = ListRef{"close_all_dialogs"};
}

void HeroUpgradeRankViewPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&HeroUpgradeRankViewPopulator::Refill, KeyIn(HeroStore::Instance().userHeroes, heroType),
                       PlayerBalances);
    // Tells the player if the hero has no skill left to improve or to unlock. This is only checked when the view is
    // shown, and not when the player improves the last skill in it.
    const Ref<UserHero> hero = HeroStoreUtils::GetHiredHeroes().Get(heroType);
    if (hero && !UserHeroExtension::GetSkillLevelToUpgrade(*hero))
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::HeroRankUpError, noSkillsToUpgradeErrorMessage);
}

void HeroUpgradeRankViewPopulator::Refill() {
    const Ref<UserHero> hero = HeroStoreUtils::GetHiredHeroes().Get(heroType);
    if (!hero)
        return Logging::LogError("Invalid user hero.");
    widgetData["navigation_link_params"] = DictionaryRef{{"hero_type", ToText(heroType)}};
    // Sets the data of the buttons that raise the hero's level, tier and rank.
    detailData->UpdateProgressionButtons(widgetData, *hero);
    HeroRankUp::Populate(widgetData, *hero, unlockInfoFormat);
}

void HeroUpgradeRankViewPopulator::Describe(Fields<HeroUpgradeRankViewPopulator>& fields) {
    using Self = HeroUpgradeRankViewPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("detail", &Self::detailData)
        .Add("unlockInfo", &Self::unlockInfoFormat)
        .Add("successMessage", &Self::skillUpgradeSuccessMessageFormat)
        .Add("nothingLeft", &Self::noSkillsToUpgradeErrorMessage);
}

const Registration heroUpgradeRankViewPopulator([](TypeRegistry& types) { types.Add<HeroUpgradeRankViewPopulator>(); });

} // namespace Pellory
