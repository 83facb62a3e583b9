/*
 * Connects `CityStore` to the attributes and prerequisites that depend on the home. Changes to the
 * lands cause the building attributes to be summed again, and changes to the constructions notify
 * the prerequisite groups that look at them. The attribute filter narrows a query to one land and
 * the global sources.
 */
#include "game/home/model/home_drivers.h"

#include "game/home/model/city_store.h"
#include "game/home/model/home_prerequisites.h"
#include "game/home/model/user_land_state_extension.h"
#include "observation/prerequisites/prerequisite_service.h"

namespace Pellory {

HomeAttributeDriver::HomeAttributeDriver(CityStore& store) : AttributeDriver(store) {}

void HomeAttributeDriver::Setup() {
    observedStore->userLands.Observe({this, &HomeAttributeDriver::UpdateSources});
}

void HomeAttributeDriver::WriteSources() {
    AttributeValues granted;
    for (const auto& [landId, land] : observedStore->userLands) {
        const Ref<BuildingStats> stats = UserLandStateExtension::GetBuildingStats(*land);
        // Stats alone aren't enough: a land in any state other than `BUILT` grants nothing.
        if (stats && land->state == LandState::BUILT)
            attributeStore->MergeAttributes(stats->attributes, granted);
    }
    // The sum of all lands is written once, after the loop, because the lands share one source id.
    attributeStore->WriteAttributesToStore(granted, PermanentAttributeSourceId::SOURCE_ID_BUILDING);
}

HomePrerequisiteDriver::HomePrerequisiteDriver(CityStore& store)
    : AbstractPrerequisiteDriver(store, {LandStatePrerequisiteGroupFactory::GROUP, "hero_post",
                                         InProgressBuildingLevelOnLandPrerequisiteGroupFactory::GROUP,
                                         ConstructionPrerequisiteGroupFactory::GROUP}) {}

void HomePrerequisiteDriver::Setup() {
    Watch(observedStore->userLands);
    // Constructions have their own handler because they affect only two of the driver's four
    // groups.
    observedStore->userConstructions.Observe({this, &HomePrerequisiteDriver::OnConstructionsChanged});
}

void HomePrerequisiteDriver::Teardown() {
    // Has to name the same object and method as in `Setup` to match that observation.
    observedStore->userConstructions.RemoveObservation({this, &HomePrerequisiteDriver::OnConstructionsChanged});
}

void HomePrerequisiteDriver::OnConstructionsChanged() {
    PrerequisiteService::NotifyPrerequisiteGroupObservers(
        {InProgressBuildingLevelOnLandPrerequisiteGroupFactory::GROUP, ConstructionPrerequisiteGroupFactory::GROUP});
}

AttributeSourceFilter CityAttributeUtils::GetAttributeSourceFilterFn(int64_t landId) {
    // Captures the id by value, because the filter is used after this function has returned.
    return [landId](AttributeSourceType type, int64_t id) {
        return AttributeSourceUtils::IsGlobalSource(type, id) ||
               (id == landId && std::ranges::count(LAND_NONGLOBAL_SOURCE_TYPES, type) > 0);
    };
}

} // namespace Pellory
