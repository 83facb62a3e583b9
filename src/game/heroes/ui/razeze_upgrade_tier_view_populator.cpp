/*
 * Fills the view for raising one hero's tier and swaps it for a results view once the tier goes
 * up. The hero type arrives in RuntimeSetup, and UpdateTierInfo then runs at once and after each
 * change to the heroes, tier timers or balances. The tier last shown decides between refilling the
 * widgets and presenting the results.
 */
#include "game/heroes/ui/razeze_upgrade_tier_view_populator.h"

#include "engine/data/type_registry.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "game/inventory/model/player_balances.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void RazezeUpgradeTierViewPopulator::RuntimeInitialize() {
    widgetData["bt_close_params"] = ListRef{"close_all_dialogs"};
    // The callbacks capture `this` and read heroType when they run, so they can be added before
    // RuntimeSetup has set it.
    AddCallback("tier_up", [this] { HeroTierUp::Start(heroType); });
    AddCallback("speedup_tier_up", [this] { HeroTierUp::BuySpeedup(heroType); });
    AddCallback("on_tier_up_info", [this] { detailData->ViewTierInfo(heroType); });
    AddCallback("on_requirement_clicked", &HeroTierUp::ViewRequirement);
    AddCallback("on_ability_detail",
                [this](const ListRef& params) { detailData->ViewAbility(params, *GetViewController()); });
}

void RazezeUpgradeTierViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, heroType);
}

void RazezeUpgradeTierViewPopulator::StartRuntimePopulating() {
    HeroStore& heroes = HeroStore::Instance();
    CallNowAndOnChange(&RazezeUpgradeTierViewPopulator::UpdateTierInfo, heroes.userHeroes, heroes.heroTierTimers,
                       PlayerBalances);
}

void RazezeUpgradeTierViewPopulator::UpdateTierInfo() {
    const Ref<UserHero> hero = RazezeDetailData::HiredHeroOrNull(heroType);
    if (!hero)
        return;
    // The new tier is stored before the comparison, so a further update at the same tier doesn't
    // present the results again. On the first fill there is no previous tier and the comparison is
    // skipped. With 2 shown and the hero now at 3, ShowResults gets 2 as the previous tier.
    const std::optional<int> previousTier = std::exchange(shownTier, hero->heroTier);
    // If the hero has gained a tier since the view was last filled, another view with the results replaces this one.
    if (previousTier && *previousTier < hero->heroTier)
        return ShowResults(*hero, *previousTier);
    detailData->UpdateProgressionButtons(widgetData, *hero);
    tierUp.Populate(*hero, *detailData);
}

void RazezeUpgradeTierViewPopulator::ShowResults(const UserHero& hero, int previousTier) {
    ViewManager::Instance().PresentView(tierUpCelebrationViewLayerPair, {heroType, hero.heroTier, previousTier});
    DismissView();
}

void RazezeUpgradeTierViewPopulator::Describe(Fields<RazezeUpgradeTierViewPopulator>& fields) {
    using Self = RazezeUpgradeTierViewPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("detail", &Self::detailData)
        .Add("tierUpCelebration", &Self::tierUpCelebrationViewLayerPair);
}

const Registration razezeUpgradeTierViewPopulator([](TypeRegistry& types) {
    types.Add<RazezeUpgradeTierViewPopulator>();
});

} // namespace Pellory
