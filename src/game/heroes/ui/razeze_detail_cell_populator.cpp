#include "engine/data/type_registry.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/scene/i_razeze_content_state.h"
#include "game/heroes/scene/razeze_detail_content.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "game/heroes/ui/razeze_inventory_scrollbar_populator.h"
#include "game/heroes/ui/razeze_main_level_up_populator.h"
#include "game/inventory/model/player_balances.h"
#include "observation/observation_set.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {
namespace {

/// One page of the heroes' carousel.
class RazezeDetailCellPopulator final : public ChildWidgetPopulator {
public:
    void OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) override;

    static void Describe(Fields<RazezeDetailCellPopulator>& fields);

protected:
    void OnCreate() override;

private:
    void OnHeroUpdate();
    void PopulateUserHero(const UserHero& hero);

    void ViewLevelUpTabScreen(int shownHeroType, int tab);
    void ShowMainScreen();
    void EnableControls(bool enabled);
    void OnInventoryBar();

    Ref<RazezeDetailData> detailData;
    ViewLayerPair mainLevelUpView;
    /// A row of small hero cards, with which the player scrolls the carousel to another hero.
    ViewLayerPair heroRowView;
    Handle<RazezeDetailContent> razezeDetailContent;
    /// This page has a button for each tab of the level-up view. These are the keys in `widgetData` under which the
    /// buttons find their arguments.
    std::vector<std::string> tabButtonArgumentKeys;

    int heroType = 0;
    Handle<IRazezeContentState> carousel;
    ObservationSet heroObservation;
};

} // namespace

void RazezeDetailCellPopulator::OnCreate() {
    ChildWidgetPopulator::OnCreate();
    AddCallback("on_level_up", &RazezeDetailCellPopulator::ViewLevelUpTabScreen);
    // `detailData` also has functions that open other views.
    AddCallback("on_power_breakdown", [this] { detailData->ViewPowerBreakdown(heroType); });
    AddCallback("on_heal", [this] { detailData->ViewHeal(heroType); });
    AddCallback("on_bio", [this] { detailData->ViewBio(heroType); });
    AddCallback("on_shard_info", [this] { detailData->ViewShardInfo(); });
    AddCallback("on_ability_detail",
                [this](const ListRef& params) { detailData->ViewAbility(params, carousel->GetMainViewController()); });
    AddCallback("on_inventory_bar", &RazezeDetailCellPopulator::OnInventoryBar);
}

void RazezeDetailCellPopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) {
    // `dictionary` is the data that the parent view gives to this page. The parameters are the hero type and the
    // carousel that contains this page, as its interface `IRazezeContentState`.
    if (const ListRef params = dictionary.Get("hero_params").AsOrDefault<ListRef>(); params.Count() >= 2) {
        heroType = params[0].As<int>();
        carousel = params[1].As<Handle<IRazezeContentState>>();
        heroObservation.Clear();
        const ObserverCallback<> onUpdate{this, &RazezeDetailCellPopulator::OnHeroUpdate};
        heroObservation.Observe(KeyIn(HeroStore::Instance().userHeroes, heroType), onUpdate);
        heroObservation.Observe(HeroStore::Instance().heroTierTimers, onUpdate);
        // The player's balances also decide which upgrades are available.
        heroObservation.Observe(PlayerBalances, onUpdate);
        widgetData["controls_enabled"] = true;
        PopulateUserHero(*RazezeDetailData::UserHeroToShow(heroType));
    }
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(dictionary);
}

void RazezeDetailCellPopulator::OnHeroUpdate() {
    PopulateUserHero(*RazezeDetailData::UserHeroToShow(heroType));
    SetDirty();
}

void RazezeDetailCellPopulator::PopulateUserHero(const UserHero& hero) {
    // In this order, the keys stand for the tier, the level and the rank.
    widgetData["upgrade_available"] = UserHeroExtension::CanTierUp(hero);
    widgetData["roomy_upgrade_enable_value"] = UserHeroExtension::CanUpgradeLevel(hero);
    widgetData["is_upgradable"] = UserHeroExtension::CanRankUp(hero);
    for (size_t tab = 0; tab < tabButtonArgumentKeys.size(); ++tab)
        widgetData[tabButtonArgumentKeys[tab]] = ListRef{heroType, static_cast<int>(tab)};
    // This is for the shards and "can_hire". `detailData` overwrites other values, such as the level.
    HeroWidgetDataFactory::PopulateLockedHeroCardData(widgetData, heroType);
    detailData->Populate(widgetData, hero);
}

void RazezeDetailCellPopulator::ViewLevelUpTabScreen(int shownHeroType, int tab) {
    // The level-up view runs this callback as soon as the player goes back. The callback is also passed as the
    // dismissal listener, in case the view closes in any other way.
    const Callback<> showMainScreen{this, &RazezeDetailCellPopulator::ShowMainScreen};
    ViewManager::Instance().PresentView(mainLevelUpView, /*onWillPresent=*/{}, showMainScreen,
                                        RazezeMainLevelUpPopulator::BuildArgs(shownHeroType, showMainScreen, tab));
    razezeDetailContent->HideMainUi();
    carousel->HideNavigationButtons();
    EnableControls(false);
}

void RazezeDetailCellPopulator::ShowMainScreen() {
    // The level-up view can call this twice: when the player goes back, and when the view has closed.
    if (widgetData["controls_enabled"].As<bool>())
        return;
    carousel->ShowNavigationButtons();
    razezeDetailContent->ShowMainScreen();
    EnableControls(true);
}

void RazezeDetailCellPopulator::EnableControls(bool enabled) {
    widgetData["controls_enabled"] = enabled;
    SetDirty();
}

void RazezeDetailCellPopulator::OnInventoryBar() {
    ViewManager::Instance().PresentView(
        heroRowView, RazezeInventoryScrollbarPopulator::BuildArgs({carousel, &IRazezeContentState::SetHeroType},
                                                                  {carousel, &IRazezeContentState::JumpToRazezeCell}));
}

void RazezeDetailCellPopulator::Describe(Fields<RazezeDetailCellPopulator>& fields) {
    using Self = RazezeDetailCellPopulator;
    fields.Inherit<ChildWidgetPopulator>()
        .Add("detail", &Self::detailData)
        .Add("mainLevelUp", &Self::mainLevelUpView)
        .Add("inventoryScrollBar", &Self::heroRowView)
        .Add("content", &Self::razezeDetailContent)
        .Add("tabDataKeys", &Self::tabButtonArgumentKeys);
}

const Registration razezeDetailCellPopulator([](TypeRegistry& types) { types.Add<RazezeDetailCellPopulator>(); });

} // namespace Pellory
