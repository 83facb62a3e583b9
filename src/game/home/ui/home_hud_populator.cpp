#include "game/home/ui/home_hud_populator.h"

#include "game/home/scene/home_scene_layer_manager.h"

namespace Pellory {

void HomeHudPopulator::RuntimeInitialize() {
    AddCallback("on_up_clicked", [] { HomeSceneLayerManager::Instance().GoUpOneLayer(); });
    AddCallback("on_down_clicked", [] { HomeSceneLayerManager::Instance().GoDownOneLayer(); });
}

void HomeHudPopulator::StartRuntimePopulating() {
    HomeSceneLayerManager& layers = HomeSceneLayerManager::Instance();
    KeepFilled(&HomeHudPopulator::Refresh, layers.currentLayerObservable, layers.totalLayersObservable);
}

void HomeHudPopulator::Refresh() {
    const HomeSceneLayerManager& layers = HomeSceneLayerManager::Instance();
    const int floor = layers.TargetLayer() + 1;
    widgetData["floor_number"] = Format("{0}F", floor);
    widgetData["up_enabled"] = floor < layers.TotalLayers();
    widgetData["down_enabled"] = floor > 1;
}

} // namespace Pellory
