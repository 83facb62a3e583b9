#include "ui/views/view_manager.h"

#include "engine/camera/camera.h"
#include "engine/data/instantiate.h"
#include "engine/render/screen.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "ui/views/view_layer.h"

#include <algorithm>

namespace Nuvo {

ViewManager::ViewManager() = default;
ViewManager::~ViewManager() = default;

void ViewManager::OnCreate() {
    const Ref<ViewLayerTable> table = ViewLayerTable::Load();
    // Sorts the layers in descending order, because other functions expect the highest layer to come first.
    std::vector<Ref<ViewManagerLayerConfig>> configs = table->layerConfigs;
    SortBy(configs, [](const Ref<ViewManagerLayerConfig>& config) { return -config->sortingOrder; });
    for (const Ref<ViewManagerLayerConfig>& config : configs) {
        const Ref<ViewLayer> layer = New<ViewLayer>();
        layer->config = config;
        layer->container = Instantiate(*layerContainerPrefab, &Node());
        layer->container->Setup(*config, viewWorldCamera);
        layer->node = &layer->container->Node();
        layer->node->SetName("View Manager Layer " + config->key);
        layers.Add(config->key, layer);
    }
    for (const LayerGroup& group : table->layerGroups)
        layerGroupMap.Add(group->key, group);
}

void ViewManager::PreSingletonInstanceClear() {
    // Empties `views` and the stacks first, so that the listeners of a dismissed view don't find the other views any
    // more.
    const std::vector<View> openViews = std::exchange(views, {}).Values();
    navigationStack.clear();
    for (const Ref<ViewLayer>& layer : layers.Values())
        layer->stack.clear();
    for (const View& view : openViews)
        Dismiss(view, /*animated=*/false);
    for (const Ref<ViewLayer>& layer : layers.Values()) {
        if (layer->node)
            layer->node->Destroy();
    }
}

void ViewManager::OnDestroy() {
    const std::vector<View> openViews = std::exchange(views, {}).Values();
    // The nodes of the views are destroyed together with this node.
    for (const View& view : openViews) {
        view->state = ManagedView::State::Dismissed;
        view->loadOperation = nullptr;
        view->args.Clear();
    }
    SingletonBehaviour::OnDestroy();
}

ViewLayer& ViewManager::ResolveLayer(const std::string& layerName) const {
    if (const Ref<ViewLayer>* layer = layers.Find(layerName))
        return **layer;
    if (!layerName.empty())
        Logging::LogError("Layer config for {0} was not found. Using default layer.", layerName);
    return *layers.At(defaultLayerConfig->key);
}

ViewManager::LayerGroup ViewManager::FindGroup(std::string_view operation, const std::string& groupKey) const {
    const LayerGroup group = layerGroupMap.Get(groupKey);
    if (!group)
        Logging::LogError("{0} - Layer group config for {1} was not found. Using null.", operation, groupKey);
    return group;
}

bool ViewManager::IsNavigable(const ViewLayer& layer) const {
    return !navigationHistoryExclusionLayerSet || !navigationHistoryExclusionLayerSet->Contains(layer.Key());
}

bool ViewManager::IsInHiddenGroup(const ViewLayer& layer) const {
    return std::any_of(hiddenLayerGroups.begin(), hiddenLayerGroups.end(),
                       [&](const LayerGroup& group) { return group->Contains(layer.Key()); });
}

void ViewManager::HideViewsInLayerGroup(const std::string& groupKey) {
    HideViewsInLayerGroup(FindGroup("HideViewsInLayerGroup", groupKey));
}

void ViewManager::HideViewsInLayerGroup(const LayerGroup& group) {
    if (!group)
        return;
    hiddenLayerGroups.Add(group);
    UpdateLayerVisibility();
}

void ViewManager::UnhideViewsInLayerGroup(const std::string& groupKey) {
    UnhideViewsInLayerGroup(FindGroup("ShowViewsInLayerGroup", groupKey));
}

void ViewManager::UnhideViewsInLayerGroup(const LayerGroup& group) {
    if (!group)
        return;
    hiddenLayerGroups.Remove(group);
    UpdateLayerVisibility();
}

void ViewManager::UpdateLayerVisibility(const ViewLayer* layerInTransition) {
    // The loop begins with the highest layer. So it finds a full-screen view before the layers that this view hides.
    std::optional<int> fullScreenOrder;
    for (const auto& [key, layer] : layers) {
        // If a view is being presented or revealed in this layer, the transition itself makes it visible. The view
        // doesn't hide the layers beneath yet.
        if (layer == layerInTransition)
            continue;
        const bool isHidden = IsInHiddenGroup(*layer);
        if (!isHidden && !fullScreenOrder && layer->IsFullScreen())
            fullScreenOrder = layer->SortingOrder();
        layer->SetVisible(!isHidden && (!fullScreenOrder || layer->SortingOrder() >= *fullScreenOrder));
    }
    RunAndLogErrors(this, [&] { hasFullScreenViewObservable.SetVal(fullScreenOrder.has_value()); });
}

void ViewManager::UpdateTopLayers() {
    const TransactionScope transaction(topLayers);
    topLayers.Clear();
    // Goes from the highest layer down to the first that blocks the input.
    for (const auto& [key, layer] : layers) {
        if (layer->stack.empty())
            continue;
        topLayers.Add(key);
        if (layer->config->inputBlockingType != InputBlockingType::None)
            break;
    }
    // If an observer throws, this only logs the error.
    RunAndLogErrors(this, [&] { hasBlockingViewsObservable.SetVal(HasBlockingViewsExcept(/*exceptionLayers=*/{})); });
}

bool ViewManager::HasBlockingViewsExcept(const HashSet<std::string>& exceptionLayers) const {
    return std::any_of(topLayers.begin(), topLayers.end(), [&](const std::string& key) {
        return !exceptionLayers.Contains(key) &&
               !(navigationIndependentLayerSet && navigationIndependentLayerSet->Contains(key));
    });
}

Rect ViewManager::SafeArea() {
    if (!safeArea)
        safeArea = Screen::SafeArea();
    return *safeArea;
}

void ViewManager::Describe(Fields<ViewManager>& fields) {
    fields.Add("defaultLayer", &ViewManager::defaultLayerConfig)
        .Add("navigationIndependent", &ViewManager::navigationIndependentLayerSet)
        .Add("navigationHistoryExclusion", &ViewManager::navigationHistoryExclusionLayerSet)
        .Add("layerHandle", &ViewManager::layerContainerPrefab)
        .Add("camera", &ViewManager::viewWorldCamera);
}

} // namespace Nuvo
