/*
 * Works out what conditions on lands, rooms and constructions compare, how they read on screen and
 * which view helps the player to meet them. The three factories share the helpers at the top,
 * which look everything up in the `CityStore` at each call and cache nothing. A condition may lack
 * its id or operand, so this is checked before either is used, and the result is then empty or 0.
 * The driver listens to the same store and reports changes, so that conditions can be evaluated
 * again.
 */
#include "game/home/ui/home_prerequisites.h"

#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "game/home/model/user_land_state_extension.h"
#include "game/home/ui/ui_home_service.h"
#include "observation/prerequisites/prerequisite_service.h"

namespace Pellory {
namespace {

// Separates the two kinds of operand in `land_states` conditions. Taking it off an operand leaves
// the level: as 603 means level 3, 603 - 600 = 3.
constexpr int builtState = static_cast<int>(LandState::BUILT);
constexpr const char* unknownRoom = "Unknown Room";

// Null means either that the condition is incomplete or that the store lacks the land. The helpers
// built on this treat both cases alike.
Ref<UserLandState> LandOf(const BasicPrerequisite& leaf) {
    return leaf.HasIdAndOperand() ? CityStore::Instance().userLands.Get(*leaf.prerequisiteId) : nullptr;
}

/// Whether the condition is about the level of the room on the land. The operand is then `builtState` plus this level.
/// Otherwise, it is another `LandState`, such as `LOCKED`.
bool HasLevel(const BasicPrerequisite& leaf) {
    // An operand equal to `builtState` counts as well and asks for level 0.
    return leaf.HasIdAndOperand() && leaf.operand >= builtState;
}

Ref<Building> BuildingOf(const BasicPrerequisite& leaf) {
    const Ref<UserLandState> land = LandOf(leaf);
    return land ? UserLandStateExtension::GetBuilding(*land) : nullptr;
}

// The fallback also replaces an empty name, not just a missing building.
std::string RoomName(const BasicPrerequisite& leaf, const char* fallback) {
    const Ref<Building> building = BuildingOf(leaf);
    return building && !building->name.empty() ? building->name : fallback;
}

// Finds the picture for the given level, which is the one the condition asks for and not the one
// the room has now. A missing land, building or level entry gives an empty string.
std::string RoomAsset(const BasicPrerequisite& leaf, int level) {
    const Ref<Building> building = BuildingOf(leaf);
    const Ref<BuildingStats> stats = building ? building->stats.Get(level) : nullptr;
    return stats ? stats->assetName : "";
}

/// Returns the number that conditions on the state of a land compare: this state, plus the level of the room if the
/// land is built. Returns `fallback` if the store doesn't have the land.
int StateValueOf(int landId, int fallback) {
    const Ref<UserLandState> land = CityStore::Instance().userLands.Get(landId);
    return land ? UserLandStateExtension::GetLandStateWithBuildingLevel(*land) : fallback;
}

// Returns 0 when nothing is being built on the land, so a condition that asks for level 1 or more
// isn't met then.
int LevelUnderConstruction(int landId) {
    const Ref<Construction> construction = CityStore::Instance().userConstructions.Get(landId);
    return construction ? construction->level : 0;
}

std::optional<ListRef> RoomUpgradeViewParams(const BasicPrerequisite& leaf) {
    if (!leaf.HasIdAndOperand())
        return std::nullopt;
    return UIHomeService::GetViewParamsForLandId(*leaf.prerequisiteId);
}

} // namespace

std::string LandStatePrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    if (!leaf.HasIdAndOperand())
        return {};
    // For a room named "Kitchen", the operand 603 gives "Lv 3 Kitchen", while an operand below
    // `builtState` gives just "Kitchen".
    const std::string room = RoomName(leaf, unknownRoom);
    return HasLevel(leaf) ? Format("Lv {0} {1}", GetPrerequisiteDisplayOperand(leaf), room) : room;
}

int64_t LandStatePrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    return leaf.HasIdAndOperand() ? StateValueOf(*leaf.prerequisiteId, static_cast<int>(LandState::LOCKED)) : 0;
}

std::string LandStatePrerequisiteGroupFactory::GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const {
    return HasLevel(leaf) ? RoomAsset(leaf, *leaf.operand - builtState) : "";
}

int64_t LandStatePrerequisiteGroupFactory::GetPrerequisiteDisplayValue(const BasicPrerequisite& leaf) const {
    // This is the bare level, without the state added. Progress towards 603 in a room of level 2
    // therefore reads as 2 of 3, not 602 of 603.
    const Ref<UserLandState> land = LandOf(leaf);
    return land ? land->buildingLevel.value_or(0) : 0;
}

int32_t LandStatePrerequisiteGroupFactory::GetPrerequisiteDisplayOperand(const BasicPrerequisite& leaf) const {
    // Must use the same unit as `GetPrerequisiteDisplayValue`. The 0 for other states isn't a
    // target, since `DisplayPrerequisiteProgress` is false for them.
    return HasLevel(leaf) ? *leaf.operand - builtState : 0;
}

bool LandStatePrerequisiteGroupFactory::DisplayPrerequisiteProgress(const BasicPrerequisite& leaf) const {
    return HasLevel(leaf);
}

PrerequisiteEvalResult LandStatePrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    // A land that the store lacks counts as 0 here, whereas `GetPrerequisiteValue` reports it as
    // `LOCKED`.
    return rule.EvalById([](int landId) { return StateValueOf(landId, 0); });
}

std::optional<ListRef>
LandStatePrerequisiteGroupFactory::GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const {
    return RoomUpgradeViewParams(leaf);
}

std::string
InProgressBuildingLevelOnLandPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    // In this group and the next, the operand is the level itself, with no state added, so 3 means
    // level 3.
    return leaf.HasIdAndOperand() ? Format("Lv {0} {1} or Construction", leaf.operand, RoomName(leaf, "")) : "";
}

int64_t
InProgressBuildingLevelOnLandPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    return leaf.HasIdAndOperand() ? CityService::GetInprogressBuildingLevel(*leaf.prerequisiteId) : 0;
}

std::string
InProgressBuildingLevelOnLandPrerequisiteGroupFactory::GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const {
    // The 0 for a missing operand never selects a picture, because `RoomAsset` finds no land for
    // an incomplete condition.
    return RoomAsset(leaf, leaf.operand.value_or(0));
}

PrerequisiteEvalResult
InProgressBuildingLevelOnLandPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    // Uses the same function as `GetPrerequisiteValue`, so that the value shown and the value
    // tested agree.
    return rule.EvalById(&CityService::GetInprogressBuildingLevel);
}

std::string ConstructionPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    return leaf.HasIdAndOperand() ? Format("Upgrading {0} to lv {1} ", RoomName(leaf, unknownRoom), leaf.operand) : "";
}

int64_t ConstructionPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    return leaf.HasIdAndOperand() ? LevelUnderConstruction(*leaf.prerequisiteId) : 0;
}

std::string ConstructionPrerequisiteGroupFactory::GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const {
    return RoomAsset(leaf, leaf.operand.value_or(0));
}

PrerequisiteEvalResult ConstructionPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    // Once the construction is gone from the store, the value falls back to 0, even though the
    // room may have reached the level.
    return rule.EvalById(&LevelUnderConstruction);
}

std::optional<ListRef>
ConstructionPrerequisiteGroupFactory::GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const {
    return RoomUpgradeViewParams(leaf);
}

HomePrerequisiteDriver::HomePrerequisiteDriver(CityStore& store)
    : AbstractPrerequisiteDriver(store, {LandStatePrerequisiteGroupFactory::GROUP, "hero_post",
                                         InProgressBuildingLevelOnLandPrerequisiteGroupFactory::GROUP,
                                         ConstructionPrerequisiteGroupFactory::GROUP}) {}

void HomePrerequisiteDriver::Setup() {
    Watch(observedStore->userLands);
    // Constructions get a handler of their own because it notifies just two of the driver's
    // groups. `Teardown` must name the same object and method to remove it.
    observedStore->userConstructions.Observe({this, &HomePrerequisiteDriver::OnConstructionsChanged});
}

void HomePrerequisiteDriver::Teardown() {
    observedStore->userConstructions.RemoveObservation({this, &HomePrerequisiteDriver::OnConstructionsChanged});
}

void HomePrerequisiteDriver::OnConstructionsChanged() {
    // The `land_states` group is left out, since its values are read from `userLands`, which
    // `Setup` watches separately.
    PrerequisiteService::NotifyPrerequisiteGroupObservers(
        {InProgressBuildingLevelOnLandPrerequisiteGroupFactory::GROUP, ConstructionPrerequisiteGroupFactory::GROUP});
}

} // namespace Pellory
