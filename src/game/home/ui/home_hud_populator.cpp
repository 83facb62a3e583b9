/*
 * Turns the state of the scene's layer manager into the floor label and button states, and sends
 * taps back to the manager. A tap writes no widget data itself: `Refresh` does that, at the start
 * and when the current layer or the number of layers changes.
 */
#include "engine/data/type_registry.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/home/scene/home_scene_layer_manager.h"

namespace Pellory {
namespace {

/// Shows the number of the current floor, and the buttons for going up and down.
class HomeHudPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void Refresh();
};

} // namespace

void HomeHudPopulator::RuntimeInitialize() {
    AddCallback("on_up_clicked", [] { HomeSceneLayerManager::Instance().GoUpOneLayer(); });
    AddCallback("on_down_clicked", [] { HomeSceneLayerManager::Instance().GoDownOneLayer(); });
}

void HomeHudPopulator::StartRuntimePopulating() {
    HomeSceneLayerManager& layers = HomeSceneLayerManager::Instance();
    CallNowAndOnChange(&HomeHudPopulator::Refresh, layers.currentLayerObservable, layers.totalLayersObservable);
}

void HomeHudPopulator::Refresh() {
    const HomeSceneLayerManager& layers = HomeSceneLayerManager::Instance();
    // Layers count from 0 but floors from 1, so layer 0 reads "1F". With 3 layers, layer 2 gives
    // floor 3, and as 3 < 3 is false, the up button is off.
    const int floor = layers.CurrentLayer() + 1;
    widgetData["floor_number"] = Format("{0}F", floor);
    widgetData["up_enabled"] = floor < layers.TotalLayers();
    widgetData["down_enabled"] = floor > 1;
}

const Registration homeHudPopulator([](TypeRegistry& types) { types.Add<HomeHudPopulator>(); });

} // namespace Pellory
