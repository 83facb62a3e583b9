/*
 * Adds up the attributes of all built rooms and writes the sum to the attribute store under a
 * single source. A change to the lands leads here through the observer that `Setup` registers.
 */
#include "game/home/model/home_attribute_driver.h"

#include "game/home/model/city_store.h"
#include "game/home/model/user_land_state_extension.h"

namespace Pellory {

HomeAttributeDriver::HomeAttributeDriver(CityStore& store) : AttributeDriver(store) {}

void HomeAttributeDriver::Setup() {
    observedStore->userLands.Observe({this, &HomeAttributeDriver::UpdateSources});
}

void HomeAttributeDriver::WriteSources() {
    // Starts empty on each run, so a land that has left the store no longer contributes.
    AttributeValues grantedAttributes;
    for (const auto& [landId, land] : observedStore->userLands) {
        const Ref<BuildingStats> stats = UserLandStateExtension::GetBuildingStats(*land);
        if (stats && land->state == LandState::BUILT)
            attributeStore->MergeAttributes(stats->attributes, /*target=*/grantedAttributes);
    }
    attributeStore->WriteAttributesToStore(grantedAttributes, PermanentAttributeSourceId::SOURCE_ID_BUILDING);
}

AttributeSourceFilter CityAttributeUtils::GetAttributeSourceFilterFn(int64_t landId) {
    return [landId](AttributeSourceType type, int64_t id) {
        // For land 12, an equipment source with id 12 passes, but one with id 13 only if it is
        // global.
        return AttributeSourceUtils::IsGlobalSource(type, id) ||
               (id == landId && std::ranges::count(LAND_NONGLOBAL_SOURCE_TYPES, type) > 0);
    };
}

} // namespace Pellory
