/*
 * Shows the level, timer and available actions of one room, and passes taps on to views and
 * services. `RuntimeSetup` has to store the land id first, because the observations and the data
 * depend on it. After that, each kind of change has its own method: lands and constructions
 * refresh the room, prerequisites only the upgrade flag, and unfoldings and healing their own
 * flags. Completing or speeding up a construction isn't shown at the tap but when the store
 * changes.
 */
#include "engine/data/type_registry.h"
#include "engine/particles/interface_particles.h"
#include "foundation/localization/localized_string.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/events/ui/duration_quest_list_tab.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/home/model/building_extension.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "game/home/model/user_land_state_extension.h"
#include "game/home/ui/ui_home_service.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {
namespace {

/// The view with the controls of the main room that has the focus. When the player closes the view, the room loses the
/// focus. The argument is the land id.
class MainRoomOverlayPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<MainRoomOverlayPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void PopulateRoom();
    void OnPrerequisitesChanged();
    void PopulateUnfoldings();
    void PopulateHealing();

    // Handed to the callback that reveals the rewards when a construction is completed or sped up.
    Handle<SceneNode> rewardBurstingPosition;
    /// Plays when the room has reached a new level.
    Handle<InterfaceParticles> celebration;
    LocalizedString upgradeText = "Upgrade";
    // Replaces `upgradeText` on the button while the room is at level 0.
    LocalizedString renovateText = "Renovate";
    // Unless this is true, heroes and healing timers aren't observed and `can_heal` isn't set.
    bool isHealingRoom = false;

    // Holds -1 until `RuntimeSetup` reads the real id from the arguments.
    int landId = -1;
    /// The room's level as this view shows it.
    std::optional<int> shownLevel;
};

// Takes a pointer to a member, so the view is looked up in the constants at the moment it is
// presented, not when a callback is created.
void PresentStandardView(ViewLayerPair PelloryViewConstants::* view, const ListRef& args = {}) {
    ViewManager::Instance().PresentView(PelloryViewConstants::Instance().*view, args);
}

// Accepts null, so the result of a lookup in `userLands` can be passed straight in.
Ref<Building> BuildingOn(const Ref<UserLandState>& land) {
    return land ? UserLandStateExtension::GetBuilding(*land) : nullptr;
}

void OnDurationQuest() {
    // If this call returns true, the list of quests stays closed.
    if (!UIUnfoldingService::DisplayViewIfNotUnfolded(UnfoldingStep::DURATION_QUEST))
        PresentStandardView(&PelloryViewConstants::viewDurationQuestListDialog, {DurationQuestListTab::City});
}

} // namespace

void MainRoomOverlayPopulator::Describe(Fields<MainRoomOverlayPopulator>& fields) {
    using Self = MainRoomOverlayPopulator;
    // The texts are the names under which the fields are described, so they must stay the same if
    // a member is renamed. `landId` and `shownLevel` are left out: they are set while the view
    // runs.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("rewardBurstingPosition", &Self::rewardBurstingPosition)
        .Add("celebration", &Self::celebration)
        .Add("upgradeText", &Self::upgradeText)
        .Add("renovateText", &Self::renovateText)
        .Add("isHealingRoom", &Self::isHealingRoom);
}

void MainRoomOverlayPopulator::RuntimeInitialize() {
    // `RuntimeSetup` sets `landId` later, so the callback for the rewards is only created at a tap.
    const auto getRevealCallback = [this] {
        return UIHomeService::GetUpgradeRevealCallback(landId, rewardBurstingPosition);
    };
    AddCallback("on_upgrade", [this] { PresentStandardView(&PelloryViewConstants::viewRoomUpgradePopup, {landId}); });
    AddCallback("on_healing", [] { PresentStandardView(&PelloryViewConstants::viewRazezeHealDialog); });
    AddCallback("on_speedup",
                [this, getRevealCallback] { UIHomeService::ConstructionSpeedup(landId, getRevealCallback()); });
    AddCallback("on_complete",
                [this, getRevealCallback] { UIHomeService::CompleteConstruction(landId, getRevealCallback()); });
    AddCallback("on_request_help", [this] { UIHomeService::RequestHelpForConstruction(landId); });
    AddCallback("on_duration_quest", &OnDurationQuest);
}

void MainRoomOverlayPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, landId);
}

void MainRoomOverlayPopulator::StartRuntimePopulating() {
    using Self = MainRoomOverlayPopulator;
    CityStore& city = CityStore::Instance();
    widgetData["navigation_link_params"] = DictionaryRef{{"land_id", ToText(landId)}};
    // Only this land is observed, but all constructions are, so work on another room also runs
    // `PopulateRoom`. That is harmless to the celebration, which needs a higher level than the one
    // last shown.
    CallNowAndOnChange(&Self::PopulateRoom, KeyIn(city.userLands, landId), city.userConstructions);
    // The building is looked up once, so the prerequisites observed below are those of the
    // building on the land at this moment.
    const Ref<Building> building = BuildingOn(city.userLands.Get(landId));
    const ObservationSource upgradePrerequisites = PrerequisitesOf<BuildingExtension>(building);
    // `PopulateRoom` has already shown whether the room can be upgraded now.
    observations.Observe(upgradePrerequisites, {this, &Self::OnPrerequisitesChanged});
    CallNowAndOnChange(&Self::PopulateUnfoldings, UnfoldingStore::Instance().userUnfoldings);
    if (isHealingRoom)
        CallNowAndOnChange(&Self::PopulateHealing, HeroStore::Instance().userHeroes,
                           HeroStore::Instance().heroHealingTimers);
}

void MainRoomOverlayPopulator::PopulateRoom() {
    const Ref<UserLandState> land = CityStore::Instance().userLands.Get(landId);
    const Ref<Building> building = BuildingOn(land);
    // Empty if the store lacks the land or the land has no building level.
    const std::optional<int> level = land ? land->buildingLevel : std::nullopt;
    widgetData["room_name"] = building ? Value(building->name) : Value();
    widgetData["room_level"] = level;
    // An empty level doesn't equal 0, so it gets `upgradeText`. Only a room that exists at level 0
    // offers to renovate.
    widgetData["room_upgrade_button_text"] = (level == 0 ? renovateText : upgradeText).ToString();
    widgetData["upgrade_timer"] = TimerWidgetPopulator::PopulateWidgetData(
        TimerTrackingController::Instance().GetTracker(TimerType::CONSTRUCTION, landId));
    widgetData["is_upgradeable"] =
        CityService::CanBuildingBeUpgradedRightNow(landId) && !CityService::IsBuildingUnderConstruction(landId);
    // The first run finds `shownLevel` empty, so opening the view never celebrates. Going from 2
    // to 3 does, while another run at 3 doesn't, as 3 < 3 is false. An empty new level isn't
    // greater than any level either. The comparison must come before `shownLevel` is overwritten.
    const bool hasNewLevel = shownLevel && shownLevel < level;
    if (hasNewLevel)
        celebration->Play();
    shownLevel = level;
}

void MainRoomOverlayPopulator::OnPrerequisitesChanged() {
    // While this room is being upgraded, this writes true, but `PopulateRoom` writes false. Whichever runs last
    // decides.
    widgetData["is_upgradeable"] =
        CityService::CanBuildingBeUpgradedRightNow(landId) || CityService::IsBuildingUnderConstruction(landId);
    // This method is registered directly with `observations`, so it marks the data as changed
    // itself. The methods passed to `CallNowAndOnChange` make no such call.
    SetDirty();
}

void MainRoomOverlayPopulator::PopulateUnfoldings() {
    widgetData["is_research_unfolded"] = UnfoldingService::IsUnfolded(UnfoldingStep::RESEARCH);
    widgetData["is_group_unfolded"] = UnfoldingService::IsUnfolded(UnfoldingStep::GROUP);
    widgetData["is_duration_quest_unfolded"] = UnfoldingService::IsUnfolded(UnfoldingStep::DURATION_QUEST);
}

// Healing is offered if a slot is free and at least one hired hero is hurt but not yet healing.
// With one hero at full health and another already healing, `can_heal` is false even if a slot is
// free. Without a free slot, the heroes aren't checked at all.
void MainRoomOverlayPopulator::PopulateHealing() {
    const auto needsHealing = [](const Ref<UserHero>& hero) {
        return !UserHeroExtension::IsHealing(*hero) && !UserHeroExtension::AtMaxHealth(*hero);
    };
    widgetData["can_heal"] = HeroService::HasFreeHealingSlot() &&
                             std::ranges::any_of(HeroStoreUtils::GetHiredHeroes().Values(), needsHealing);
}

const Registration mainRoomOverlayPopulator([](TypeRegistry& types) { types.Add<MainRoomOverlayPopulator>(); });

} // namespace Pellory
