/*
 * Describes how layers and groups of layers are read from data, and looks them up by key. Both
 * loaders fetch the one `ViewLayers` table and search it through `WithKey`. A group stores only
 * the names of its layers, so `LayerConfigs` goes back to the table for each name.
 */
#include "ui/views/view_manager_layer_config.h"

#include "engine/assets/assets.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Nuvo {
namespace {

template <class T>
Ref<T> WithKey(const std::vector<Ref<T>>& rows, const std::string& key) {
    // The first row with the key wins, so a later duplicate is never returned. The projection
    // dereferences each row it visits, so rows must not be null.
    const auto found = std::ranges::find(rows, key, &T::key);
    if (found == rows.end())
        throw KeyNotFoundError("The layer table has no '" + key + "'");
    return *found;
}

} // namespace

void ViewManagerLayerConfig::Describe(Fields<ViewManagerLayerConfig>& fields) {
    // These names needn't match the members: "order" stands for `sortingOrder`, for example.
    fields.Add("key", &ViewManagerLayerConfig::key)
        .Add("order", &ViewManagerLayerConfig::sortingOrder)
        .Add("interval", &ViewManagerLayerConfig::sortingOrderInterval)
        .Add("transition", &ViewManagerLayerConfig::transitionAction)
        .Add("input", &ViewManagerLayerConfig::inputBlockingType)
        .Add("escape", &ViewManagerLayerConfig::dismissableOnEscape)
        .Add("fullScreen", &ViewManagerLayerConfig::defaultIsFullScreen)
        .Add("mustBeAnswered", &ViewManagerLayerConfig::mustBeAnswered);
}

bool ViewManagerLayerConfigGroup::Contains(std::string_view layerName) const {
    return std::ranges::find(layerNames, layerName) != layerNames.end();
}

std::vector<Ref<ViewManagerLayerConfig>> ViewManagerLayerConfigGroup::LayerConfigs() const {
    std::vector<Ref<ViewManagerLayerConfig>> configs;
    // Keeps the order of `layerNames`, and a name that is listed twice yields its config twice. A
    // single unknown name makes the whole call throw.
    for (const std::string& layerName : layerNames)
        configs.push_back(ViewLayerTable::LoadLayer(layerName));
    return configs;
}

void ViewManagerLayerConfigGroup::Describe(Fields<ViewManagerLayerConfigGroup>& fields) {
    fields.Add("key", &ViewManagerLayerConfigGroup::key).Add("layers", &ViewManagerLayerConfigGroup::layerNames);
}

Ref<ViewLayerTable> ViewLayerTable::Load() {
    return Assets::Get<ViewLayerTable>("ViewLayers");
}

Ref<ViewManagerLayerConfig> ViewLayerTable::LoadLayer(const std::string& key) {
    return WithKey(Load()->layerConfigs, key);
}

Ref<ViewManagerLayerConfigGroup> ViewLayerTable::LoadGroup(const std::string& key) {
    return WithKey(Load()->layerGroups, key);
}

void ViewLayerTable::Describe(Fields<ViewLayerTable>& fields) {
    fields.Add("layers", &ViewLayerTable::layerConfigs).Add("groups", &ViewLayerTable::layerGroups);
}

} // namespace Nuvo
