#include "game/home/scene/home_loader.h"

#include "engine/render/renderer.h"
#include "foundation/logging/logging.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/home/model/city_store.h"
#include "game/home/records/building.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {

void LandController::UpdateLand(const UserLandState& land) {
    if (!land.buildingId)
        return;
    for (const Handle<Renderer>& renderer : defaultLandRenderers)
        renderer->SetEnabled(false);
    const Ref<Building> building = TechTreeStore::Tables().buildings[*land.buildingId];
    if (const Ref<BuildingStats> stats =
            building && land.buildingLevel ? building->stats.Get(*land.buildingLevel) : nullptr)
        AssetManager::Instantiate(stats->assetName, /*managed=*/true, {}, &Node());
}

void LandController::Describe(Fields<LandController>& fields) {
    fields.Add("defaultLandRenderers", &LandController::defaultLandRenderers);
}

void HomeLoader::OnCreate() {
    for (const auto& [landObject, landId] : defaultUserLandViews) {
        if (userLandMap.Contains(landId))
            Logging::LogError("Duplicate land key in HomeLoader: {0}", landId);
        userLandMap.Set(landId, landObject);
    }
}

void HomeLoader::OnStart() {
    for (const auto& [landId, land] : CityStore::Instance().userLands) {
        if (const Handle<LandController> view = userLandMap.Get(landId))
            view->UpdateLand(*land);
        else
            Logging::LogError("Missing land view on client: {0}", landId);
    }
}

void HomeLoader::UserLandView::Describe(Fields<UserLandView>& fields) {
    fields.Add("landObject", &UserLandView::landObject).Add("landId", &UserLandView::landId);
}

void HomeLoader::Describe(Fields<HomeLoader>& fields) {
    fields.Add("defaultUserLandViews", &HomeLoader::defaultUserLandViews);
}

} // namespace Pellory
