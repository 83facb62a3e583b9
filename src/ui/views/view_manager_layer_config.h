#pragma once

#include "ui/views/transition_action.h"

namespace Nuvo {

/// What happens to a touch that misses a layer's top view: it passes, is swallowed, or dismisses that view.
NAMED_ENUM(InputBlockingType, None, Blocking, TapToDismiss);

/// One layer of views. Its address is "layer:" and its key.
struct ViewManagerLayerConfig : Asset {
    std::string key;
    /// Higher is in front.
    int sortingOrder = 0;
    int sortingOrderInterval = 2;
    /// For views without one of their own.
    Ref<AbstractTransitionAction> transitionAction;
    InputBlockingType inputBlockingType = InputBlockingType::Blocking;
    bool dismissableOnEscape = true;
    bool defaultIsFullScreen = false;
    /// Its views go only when they are answered, and not when other views make room for another.
    bool mustBeAnswered = false;

    static void Describe(Fields<ViewManagerLayerConfig>& fields);
};

/// Layers that are hidden or dismissed together. Its address is "layers:" and its key.
struct ViewManagerLayerConfigGroup : Asset {
    std::string key;
    std::vector<std::string> layerNames;

    bool Contains(std::string_view layerName) const;
    std::vector<Ref<ViewManagerLayerConfig>> LayerConfigs() const;

    static void Describe(Fields<ViewManagerLayerConfigGroup>& fields);
};

/// Every layer and group: `data/settings/view_layers.xml`.
struct ViewLayerTable : Asset {
    std::vector<Ref<ViewManagerLayerConfig>> layerConfigs;
    std::vector<Ref<ViewManagerLayerConfigGroup>> layerGroups;

    static Ref<ViewLayerTable> Load();
    /// Both throw `KeyNotFoundError` for a key that the table lacks.
    static Ref<ViewManagerLayerConfig> LoadLayer(const std::string& key);
    static Ref<ViewManagerLayerConfigGroup> LoadGroup(const std::string& key);

    static void Describe(Fields<ViewLayerTable>& fields);
};

} // namespace Nuvo
