/*
 * Coordinates the level, tier and rank tabs for one hero. `currentSelectedTab` holds the
 * selection, and `Refill` sends it with the hero type and a celebration callback to the tabs,
 * which open or close themselves accordingly. Changes to heroes, tier timers or balances run the
 * same `Refill`, so the open tab also gets fresh data. Going back closes the controls and the
 * selected tab, and tells the opener to show its main screen.
 */
#include "game/heroes/ui/razeze_main_level_up_populator.h"

#include "engine/data/type_registry.h"
#include "engine/particles/particle_system.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "game/heroes/ui/razeze_upgrade_level_base_populator.h"
#include "game/inventory/model/player_balances.h"
#include "runtime/fields.h"

namespace Pellory {

void RazezeMainLevelUpPopulator::RuntimeInitialize() {
    using Self = RazezeMainLevelUpPopulator;
    AddCallback("on_store", &Self::OnStoreView);
    AddCallback("on_tab_selected", &Self::OnTabSelected);
    AddCallback("on_back_button", &Self::OnBack);
    const ListRef tabs;
    // The order must match the indexes that the tab classes pass to their base: 0 for level, 1 for
    // tier and 2 for rank.
    for (const char* title : {"Stats", "Tier", "Talents"})
        tabs.Add(DictionaryRef{{"contents", DictionaryRef{{"content_text", LocalizedString(title).ToString()}}}});
    widgetData["tabs"] = tabs;
    widgetData["bt_close_params"] = ListRef{"close_all_dialogs"};
}

void RazezeMainLevelUpPopulator::RuntimeSetup(const ListRef& args) {
    // If the arguments have no tab, index 1 is used, which is "Tier".
    ReadArguments(args, heroType, onShowMainScreen, Optional(currentSelectedTab, 1));
}

void RazezeMainLevelUpPopulator::StartRuntimePopulating() {
    controls->Open();
    HeroStore& heroes = HeroStore::Instance();
    CallNowAndOnChange(&RazezeMainLevelUpPopulator::Refill, heroes.userHeroes, heroes.heroTierTimers, PlayerBalances);
}

/// Fills the widget data of the view. The tabs receive "hero_type_value", so that the selected one can fill itself.
void RazezeMainLevelUpPopulator::Refill() {
    const Ref<UserHero> hero = RazezeDetailData::HiredHeroOrNull(heroType);
    // Without a hired hero, the null check ends each of these expressions early, so all three
    // flags are false and nothing is dereferenced.
    widgetData["can_level_up"] = hero && UserHeroExtension::CanUpgradeLevel(*hero);
    widgetData["can_tier_up"] = hero && UserHeroExtension::CanTierUp(*hero);
    widgetData["can_rank_up"] = hero && UserHeroExtension::CanRankUp(*hero);
    widgetData["default_tab"] = currentSelectedTab;
    widgetData["hero_type_value"] = RazezeUpgradeLevelBasePopulator::BuildSelection(
        heroType, currentSelectedTab, {this, &RazezeMainLevelUpPopulator::PlayMaxCelebration});
}

void RazezeMainLevelUpPopulator::OnTabSelected(int tabIndex) {
    currentSelectedTab = tabIndex;
    // Sends the new index to the tabs. On a change from 1 to 2, the tier tab finds that 2 differs
    // from its own 1 and closes, while the rank tab finds a match and opens.
    Refill();
    SetDirty();
}

void RazezeMainLevelUpPopulator::OnBack() {
    // `DismissView` is passed as a callback for the closing of the controls. The tab's closing
    // animation and `onShowMainScreen` start in this same call and don't wait for it.
    controls->Close({this, &RazezeMainLevelUpPopulator::DismissView});
    // The list must hold the tabs in the order of their indexes, or the wrong tab would close
    // here. `at` rejects an index outside the list.
    razezeTabControllers.at(static_cast<size_t>(currentSelectedTab))->ClosingAnimation();
    onShowMainScreen.InvokeIfSet();
}

void RazezeMainLevelUpPopulator::OnStoreView() {
    ViewPresentorUtility::PresentViewInFront(storeViewPair);
}

// The selected tab calls this with whether its own progression is at the maximum, so moving from a
// maxed tab to one that isn't stops the particles.
void RazezeMainLevelUpPopulator::PlayMaxCelebration(bool play) {
    if (play)
        maxCelebrationParticleSystem->Play();
    else
        maxCelebrationParticleSystem->Stop();
}

void RazezeMainLevelUpPopulator::Describe(Fields<RazezeMainLevelUpPopulator>& fields) {
    using Self = RazezeMainLevelUpPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("controls", &Self::controls)
        .Add("tabs", &Self::razezeTabControllers)
        .Add("maxCelebration", &Self::maxCelebrationParticleSystem)
        .Add("store", &Self::storeViewPair);
}

const Registration razezeMainLevelUpPopulator([](TypeRegistry& types) { types.Add<RazezeMainLevelUpPopulator>(); });

} // namespace Pellory
