/*
 * Fills the upgrade view for one land and carries out its button actions. Setup reads the land id
 * and pushes it onto the stack of visited lands. Populating then runs at once and after each
 * change in the land, the constructions, the balances, the attributes or the prerequisites. Each
 * run replaces the cached land and next-level records first, because the cells, the texts and the
 * button state are derived from them. A tap on the upgrade button uses the state of the last run:
 * it starts the upgrade, or the first error leads to a toast, a popup or another land.
 */
#include "game/home/ui/room_upgrade_populator.h"

#include "engine/data/type_registry.h"
#include "engine/particles/interface_particles.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/attributes/attribute_store.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"
#include "game/common/ui/prerequisites/prerequisite_widget_data_factory.h"
#include "game/common/ui/prerequisites/ui_prerequisite_service.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/core/audio/audio_controller.h"
#include "game/home/model/building_extension.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "game/home/model/user_land_state_extension.h"
#include "game/home/ui/ui_home_service.h"
#include "game/inventory/model/player_balances.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/format.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

using enum NotUpgradableState;

constexpr int typeOfCostRes1 = static_cast<int>(ResourceType::RES1);

/// `level` is not set if the land has no room yet.
void AddLevelCell(const CellList& cells, std::optional<int> level, bool hasNext, const Value& roomIcon) {
    // The next level is enabled only if the land has a room and that room can still grow.
    const DictionaryRef cell =
        cells.Add("upgrade_level", {{"room_icon", roomIcon}, {"value_enable_next_lv", level && hasNext}});
    // Without a room, both texts are blank, even if there is a level to build.
    if (!level) {
        cell["current_lv"] = "";
        cell["next_lv"] = "";
        return;
    }
    // A room at level 3 shows "3" and 4 as the next level. At its highest level, for example 10,
    // it shows "10 (MAX)" and `next_lv` is not set.
    cell["current_lv"] = Format(LocalizedString(hasNext ? "{0}" : "{0} (MAX)"), *level);
    if (hasNext)
        cell["next_lv"] = *level + 1;
}

void AddRequirementCells(const CellList& cells, const Ref<PrerequisiteSet>& prerequisites) {
    using Factory = PrerequisiteWidgetDataFactory;
    // The header and footer cells enclose the rows, so the cells from the factory have to be added
    // between them.
    cells.Add("upgrade_requirement_item_header");
    Factory::Populate(cells, prerequisites, {Factory::PrerequisiteCellType::BASIC_PREREQUISITE},
                      /*useUniversalCellForBasicPrerequisites=*/false);
    cells.Add("upgrade_requirement_item_footer");
}

void AddCostCells(const CellList& cells, const BuildingStats& stats) {
    // In the tables, rooms only cost items and coins (`RES1`). `Reward` records also describe costs.
    auto costs = UIInventoryService::ConvertCounterUnitAmountMapToRewards(stats.costCounterUnit);
    // Coins come before the items. An amount that is 0 after the cast adds no cell.
    if (const auto amount = SaturatingCast<int64_t>(stats.costRes1); amount > 0)
        costs.insert(costs.begin(), New<Reward>(RewardType::RESOURCE, typeOfCostRes1, amount));
    // Without costs, the heading is left out, too.
    if (costs.empty())
        return;
    cells.Add("upgrade_txt_cost");
    cells.Add("upgrade_requirement_item_header");
    cells.AddAll("upgrade_requirement_item", RewardDetailWidgetDataFactory::PopulateCosts(
                                                 /*dataList=*/{}, costs, /*shouldRemoveHiddenRewards=*/false));
    cells.Add("upgrade_requirement_item_footer");
}

/// Returns the timer of the construction that ends first, or null.
Ref<AbstractTimerTracker> FirstEndingConstructionTimer() {
    const Ref<Construction> construction = CityService::GetShortestOngoingConstruction();
    // Construction timers are tracked by land id, so the id of the land is enough to find the
    // timer.
    return construction ? TimerTrackingController::Instance().GetTracker(TimerType::CONSTRUCTION, construction->landId)
                        : nullptr;
}

/// Shows another land in the open view. A second view with this land may be open below it, and the view manager would
/// then ignore a request with the same arguments. The unused argument `true` makes them differ.
void SwitchToLand(int landId) {
    ViewPresentorUtility::RefreshTopOrPresentView(
        ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewRoomUpgradePopup, {landId, true}));
}

} // namespace

RoomUpgradePopulator::RoomUpgradePopulator() = default;
RoomUpgradePopulator::~RoomUpgradePopulator() = default;

void RoomUpgradePopulator::Describe(Fields<RoomUpgradePopulator>& fields) {
    using Self = RoomUpgradePopulator;
    // The strings are the names under which the XML sets these fields, and several differ from the
    // C++ names: "outOfOneBuilderMessage" sets `onlyBuilderBusyMessage`. A field can be renamed
    // freely, but a changed string no longer matches existing XML.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("errors", &Self::notUpgradableStateErrors)
        .Add("rewardBurstingPosition", &Self::rewardBurstingPosition)
        .Add("celebration", &Self::celebration)
        .Add("upgradeText", &Self::upgradeText)
        .Add("renovateText", &Self::renovateText)
        .Add("outOfSecondBuilderTitle", &Self::noFreeBuilderTitle)
        .Add("outOfOneBuilderMessage", &Self::onlyBuilderBusyMessage)
        .Add("outOfSecondBuilderMessage", &Self::allBuildersBusyMessage)
        .Add("outOfSecondBuilderCancelText", &Self::noFreeBuilderCancelText)
        .Add("outOfSecondBuilderConfirmText", &Self::noFreeBuilderConfirmText);
}

void RoomUpgradePopulator::RuntimeInitialize() {
    using Self = RoomUpgradePopulator;
    AddCallback("on_upgrade", &Self::OnUpgrade);
    AddCallback("on_speedup", &Self::OnSpeedup);
    // Reads `landId` at the moment of the tap, because the view may have switched to another land
    // since this callback was added.
    AddCallback("on_complete", [this] {
        UIHomeService::CompleteConstruction(landId,
                                            UIHomeService::GetUpgradeRevealCallback(landId, rewardBurstingPosition));
    });
    AddCallback("on_request_help", [this] { UIHomeService::RequestHelpForConstruction(landId); });
    GetViewController()->AddWillTransitionEventListener({this, &Self::OnWillTransition});
    // Keeps track of the reasons why the player can't upgrade now, and has a text for each of them. With
    // `usesAllStates`, a missing text is logged.
    upgradeButtonState =
        ActionableButtonStateHandler<NotUpgradableState>(notUpgradableStateErrors, /*usesAllStates=*/true);
}

void RoomUpgradePopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, landId);
    // This is null for an unknown land. `StartRuntimePopulating` and `OnUpgrade` check for that
    // before they use the record.
    userLandState = CityStore::Instance().userLands.Get(landId);
    // Setup runs again when the view switches to another land, so the stack grows by one with each
    // switch. `DismissView` depends on this.
    visitedLandIds.push_back(landId);
    releaseRoom = UIHomeService::GetCameraReleaseCallback();
}

void RoomUpgradePopulator::StartRuntimePopulating() {
    CityStore& city = CityStore::Instance();
    // Sets these keys even if the land is unknown, because the timer widgets need them.
    for (const char* timer : {"timer", "builder_timer"})
        widgetData[timer] = TimerWidgetPopulator::PopulateWidgetData(nullptr);
    // Nothing is observed in this case, so the view keeps just the two empty timers.
    if (!userLandState)
        return;
    widgetData["navigation_link_params"] =
        DictionaryRef{{"land_id", ToText(landId)}, {"timer_id", ToText(landId)}, {"timer_type", "CONSTRUCTION"}};
    // The tutorial recognises the view by this name.
    widgetData["ui_trigger_name"] = Format("RoomUpgrade-{0}", landId);
    if (!levelWhenOpened)
        levelWhenOpened = userLandState->buildingLevel;
    // The sources are the inputs of `Populate`: for example, constructions decide whether a slot
    // is free, and balances whether the player can pay. A new input of `Populate` needs an entry
    // here, or the view shows old data until something else changes.
    CallNowAndOnChange(&RoomUpgradePopulator::Populate, KeyIn(city.userLands, landId), city.userConstructions,
                       PlayerBalances, AttributeStore::AttributeGroups,
                       PrerequisitesOf<BuildingExtension>(UserLandStateExtension::GetBuilding(*userLandState)));
}

// Showing the view does nothing here. `levelWhenOpened` can also be unset, which is not equal to
// 0, so the camera stays in that case.
void RoomUpgradePopulator::OnWillTransition(TransitionType transition) {
    // A room at level 0 has no other view than this one. So when this view closes, the camera leaves the room, too.
    if (!IsShowTransition(transition) && levelWhenOpened == 0)
        releaseRoom();
}

void RoomUpgradePopulator::DismissView() {
    // With no earlier land on the stack, the view really closes.
    if (visitedLandIds.size() < 2)
        return ViewWidgetPopulator::DismissView();
    // With the stack 7, 12, this removes 12, reads 7 and removes it as well. Switching to 7 then
    // pushes it again, which leaves a stack of just 7, and the next dismissal closes the view.
    visitedLandIds.pop_back();
    const int previousLandId = visitedLandIds.back();
    // `RuntimeSetup` adds this land again.
    visitedLandIds.pop_back();
    SwitchToLand(previousLandId);
}

// Treats a land without a room like a room at level 0, so the first level to build is 1 in both
// cases. `userLandState` must not be null here or in the two methods below.
int RoomUpgradePopulator::Level() const {
    return userLandState->buildingLevel.value_or(0);
}

std::string RoomUpgradePopulator::BuildingName() const {
    const Ref<Building> building = UserLandStateExtension::GetBuilding(*userLandState);
    return building ? building->name : "";
}

// Null means that there is no next level. Callers have to check for it before they ask whether the
// prerequisites are met.
Ref<PrerequisiteSet> RoomUpgradePopulator::Prerequisites() const {
    return nextLevelBuildingStats
               ? BuildingStatsExtension::GetLevelRequirementPrerequisites(*nextLevelBuildingStats, Level() + 1)
               : nullptr;
}

void RoomUpgradePopulator::Populate() {
    // Keeps the old record for the comparison below. After a switch, `RuntimeSetup` has already
    // stored the record of the new land, so the levels of two different rooms are never compared.
    const Ref<UserLandState> previousState = std::exchange(userLandState, CityStore::Instance().userLands.Get(landId));
    if (!userLandState)
        return;
    // An unset level is less than any number, so a first level counts as new, just like a step
    // from 2 to 3. The first run finds the same level twice and plays nothing.
    const bool hasNewLevel = previousState && previousState->buildingLevel < userLandState->buildingLevel;
    if (hasNewLevel)
        celebration->Play();
    // Has to come before the cells and the button, which read this field directly or through
    // `Prerequisites`.
    nextLevelBuildingStats = UserLandStateExtension::GetBuildingStatsForNextLevel(*userLandState);
    const auto tracker = TimerTrackingController::Instance().GetTracker(TimerType::CONSTRUCTION, landId);
    // A finished construction that the player hasn't completed yet still counts as upgrading.
    // Otherwise, the upgrade button would appear next to it.
    const bool upgrading = tracker && (tracker->IsOngoing() || tracker->IsReadyToComplete());

    widgetData["title_txt"] = Format("{0} {1}", UpgradeOrRenovateText().ToString(), BuildingName());
    widgetData["upgrade_detail"] = CreateDetailCells();
    widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(tracker, callbacks);
    widgetData["upgrade_time_container_enable"] = !upgrading && nextLevelBuildingStats;
    // The build time is only calculated for an upgrade that could start. At the highest level
    // there is no record to take it from, and during an upgrade the timer takes its place.
    if (!upgrading && nextLevelBuildingStats) {
        // A land without a building has no building id, so -1 is passed instead.
        const int buildSeconds = BuildingStatsExtension::GetComputedBuildTime(*nextLevelBuildingStats, landId,
                                                                              userLandState->buildingId.value_or(-1));
        widgetData["upgrade_time_text"] = LocalizationUtility::FormatTimeSpan(
            TimeSpan::FromSeconds(buildSeconds), /*alwaysShowsHours=*/true, /*shorten=*/true, /*roundUp=*/true);
    }
    PopulateUpgradeButton(upgrading);
}

ListRef RoomUpgradePopulator::CreateDetailCells() const {
    const Ref<BuildingStats> current = UserLandStateExtension::GetBuildingStats(*userLandState);
    const Ref<BuildingStats>& next = nextLevelBuildingStats;
    const CellList cells;
    // Passes the optional level instead of `Level()`, because the cell shows a land without a room
    // differently from a room at level 0.
    AddLevelCell(cells, userLandState->buildingLevel, next != nullptr, current ? current->assetName : "");
    // Missing records are replaced by empty attributes. For a land without a room, the rows
    // therefore compare the next level with nothing.
    AttributeWidgetDataFactory::PopulateAttributesDiffWidgetData(
        cells, current ? current->attributes : AttributeValues(), next ? next->attributes : AttributeValues(),
        next != nullptr, "attribute_diff_row");
    // This heading is also added at the highest level, where `has_next_level` is false and no
    // cells follow.
    cells.Add("upgrade_txt_requirement", {{"has_next_level", next != nullptr}});
    if (!next)
        return cells;
    const int nextLevel = Level() + 1;
    // The prerequisites of a level are in a separate record, which can be missing.
    const bool hasPrerequisiteRecord = BuildingStatsExtension::GetLevelRequirement(*next, nextLevel) != nullptr;
    // If the record is missing, the header and footer are left out as well, but the costs still
    // follow.
    if (hasPrerequisiteRecord)
        AddRequirementCells(cells, Prerequisites());
    AddCostCells(cells, *next);
    return cells;
}

void RoomUpgradePopulator::PopulateUpgradeButton(bool upgrading) {
    const Ref<BuildingStats>& next = nextLevelBuildingStats;
    const Ref<PrerequisiteSet> prerequisites = Prerequisites();
    // Costs are represented like rewards.
    const auto itemCosts = next ? UIInventoryService::ConvertCounterUnitAmountMapToRewards(next->costCounterUnit)
                                : std::vector<Ref<Reward>>();
    // A room that is already upgrading needs no further slot, and neither does one at its highest
    // level.
    const bool lacksFreeSlot = !upgrading && next && !CityService::IsConstructionAvailable();
    // If several of these states apply, `GetError` returns the one that comes first in `NotUpgradableState`.
    auto& errors = upgradeButtonState;
    // Each state is set in every run, to false as well, because the handler keeps its states
    // between runs. A state that is skipped once would go on blocking the button with an old
    // reason.
    errors.SetNotActionableState(MAX_LEVEL, !upgrading && !next);
    errors.SetNotActionableState(NO_MORE_CONSTRUCTION_SLOT, lacksFreeSlot);
    errors.SetNotActionableState(PREREQUISITES_NOT_MET, prerequisites && !prerequisites->AreMet());
    errors.SetNotActionableState(NOT_ENOUGH_COUNTER_UNITS, !ICloneableRewardExtensions::CanAfford(itemCosts));
    // Having exactly the needed amount is enough: with a cost of 500, the state applies at 499 but
    // not at 500.
    errors.SetNotActionableState(NOT_ENOUGH_RESOURCES,
                                 next && ResourceStore::Instance().GetDisplayedAmount(typeOfCostRes1) < next->costRes1);
    // This is the timer of another room, shown only while the missing slot holds up this one. In
    // other cases, the null tracker resets the widget.
    widgetData["builder_timer"] =
        TimerWidgetPopulator::PopulateWidgetData(lacksFreeSlot ? FirstEndingConstructionTimer() : nullptr);
    // `OnUpgrade` asks the same handler, so the look of the button and the effect of a tap agree.
    widgetData["upgrade_button_actionable"] = !errors.GetError();
    widgetData["upgrade_button_container_enable"] = !upgrading;
    widgetData["upgrade_button_text"] = next ? UpgradeOrRenovateText() : LocalizedString("Max");
}

void RoomUpgradePopulator::OnUpgrade() {
    if (!userLandState)
        return;
    // Nothing is calculated again here. The error is the one that the last `Populate` found.
    if (const auto error = upgradeButtonState.GetError())
        return HandleUpgradeError(*error);
    UIHomeService::UpgradeBuildingOnLand(landId, [] { AudioController::Play("stinger.room.upgrade_start"); });
    // The room plays an animation when its renovation begins, so this view must not cover it.
    const bool isRenovation = Level() == 0;
    if (isRenovation)
        DismissView();
}

// Each case helps the player with one obstacle. After it is removed, the next `Populate` may find
// a later one in the enum, and another tap then leads to that.
void RoomUpgradePopulator::HandleUpgradeError(const NotUpgradableStateError& error) const {
    switch (error.state) {
    case MAX_LEVEL:
        // Only this case shows the configured error text, because the player can do nothing about
        // it. The others open something that helps.
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::ConstructionError, error.errorMessage);
        break;
    case NO_MORE_CONSTRUCTION_SLOT: OfferConstructionSlot(); break;
    case PREREQUISITES_NOT_MET:
        // The title names what the player wants to reach. A room called "Bath" gives "Bath" at
        // level 0 and "Lv 4 Bath" at level 3.
        UIPrerequisiteService::DisplayViewIfUnmet(
            Prerequisites(), Level() == 0 ? BuildingName() : Format("Lv {0} {1}", Level() + 1, BuildingName()));
        break;
    case NOT_ENOUGH_COUNTER_UNITS:
        UIInventoryService::DisplayViewIfCounterUnitsUnmet(nextLevelBuildingStats->costCounterUnit);
        break;
    case NOT_ENOUGH_RESOURCES: {
        // The popup takes the costs of all four resources, while the button state only compares
        // `RES1`.
        const auto [res1, res2, res3, res4] = CityService::GetBuildingUpgradeCosts(*userLandState);
        UIInventoryService::DisplayViewIfResourcesUnmet(res1, res2, res3, res4);
        break;
    }
    }
}

void RoomUpgradePopulator::OfferConstructionSlot() const {
    // Looks up the construction when it runs, not when it is created. The player may answer the
    // popup below much later, when another construction ends first or none is left. In the latter
    // case, nothing happens.
    const auto showFirstEndingConstruction = [] {
        if (const Ref<Construction> construction = CityService::GetShortestOngoingConstruction())
            SwitchToLand(construction->landId);
    };
    // If a construction is finished, shows it instead of offering another slot, because the player can free its slot
    // with a tap.
    if (const auto timer = FirstEndingConstructionTimer(); timer && timer->IsReadyToComplete())
        return showFirstEndingConstruction();
    // An extra slot is offered before the advice to wait or speed up, so the confirmation popup
    // appears only if there is no slot to buy.
    if (CityService::AreExtraConstructionSlotProductsAvailable()) {
        const ViewLayerPair& popup = PelloryViewConstants::Instance().viewSecondConstructionPurchasePopup;
        return ViewPresentorUtility::PresentView(
            ViewLayerPairExtension::ToViewParams(popup, {"extra_construction_slots"}));
    }
    // All builders are busy, so each of them has a construction.
    const int builderCount = CityStore::Instance().userConstructions.Count();
    // Below the maximum, the message speaks of one busy builder. At the maximum, it says that no
    // more rooms can be upgraded at once.
    const bool hasAllBuilders = builderCount >= CityService::MAX_CONSTRUCTIONS;
    ConfirmationPopupController::Instance().Show(
        noFreeBuilderTitle, hasAllBuilders ? allBuildersBusyMessage : onlyBuilderBusyMessage,
        showFirstEndingConstruction, noFreeBuilderConfirmText, noFreeBuilderCancelText);
}

void RoomUpgradePopulator::OnSpeedup(const Ref<AbstractTimerTracker>& tracker) {
    // Copies the land id and creates the reveal callback now, because the player may confirm after
    // the view has switched to another land. The speedup must still apply to the land whose timer
    // was tapped.
    const auto speedUp = [id = landId,
                          reveal = UIHomeService::GetUpgradeRevealCallback(landId, rewardBurstingPosition)] {
        UIHomeService::ConstructionSpeedup(id, reveal);
    };
    // The speedup is handed over as a callback, so that nothing is spent here before the service
    // runs it.
    UIInventoryService::ConfirmSpeedup(tracker, speedUp);
}

// Nothing refers to this object by name. It exists for its constructor, which hands over the
// function that adds the class to the `TypeRegistry`.
const Registration roomUpgradePopulator([](TypeRegistry& types) { types.Add<RoomUpgradePopulator>(); });

} // namespace Pellory
