#include "engine/data/type_registry.h"
#include "engine/render/renderer.h"
#include "engine/scene/component.h"
#include "foundation/logging/logging.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/home/model/city_store.h"
#include "game/home/records/building.h"
#include "runtime/dictionary.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {
namespace {

/// Only marks the root node of a room's model, and has no function of its own.
class FurnitureController final : public Component {
public:
    static void Describe(Fields<FurnitureController>&) {}
};

/// Shows an empty land, or the model of the room on it.
class LandController final : public Component {
public:
    void UpdateLand(const UserLandState& land);

    static void Describe(Fields<LandController>& fields);

private:
    std::vector<Handle<Renderer>> defaultLandRenderers;
};

/// Shows the model of the room on each land. The models are placed when the scene starts, and don't change later.
class HomeLoader final : public Component {
public:
    struct UserLandView {
        static void Describe(Fields<UserLandView>& fields);

        Handle<LandController> landObject;
        int landId = 0;
    };

    static void Describe(Fields<HomeLoader>& fields);

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    std::vector<UserLandView> defaultUserLandViews;
    Dictionary<int64_t, Handle<LandController>> userLandMap;
};

} // namespace

/// Shows the model of the room on the land, if there is a room. This only runs when the scene starts.
void LandController::UpdateLand(const UserLandState& land) {
    if (!land.buildingId)
        return;
    for (const Handle<Renderer>& renderer : defaultLandRenderers)
        renderer->SetEnabled(false);
    const Ref<Building> building = TechTreeStore::Tables().buildings[*land.buildingId];
    if (const Ref<BuildingStats> stats =
            building && land.buildingLevel ? building->stats.Get(*land.buildingLevel) : nullptr)
        AssetManager::Instantiate(stats->assetName, /*releaseOnDestroy=*/true, /*callback=*/{}, &Node());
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

const Registration homeLoader([](TypeRegistry& types) {
    types.Add<HomeLoader>().Add<LandController>().Add<FurnitureController>();
});

} // namespace Pellory
