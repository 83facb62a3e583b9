#pragma once

#include "ui/views/transition_action.h"

namespace Nuvo {

/// The effect of a touch outside the top view of a layer: it passes through the layer, is ignored, or dismisses that
/// view.
NAMED_ENUM(InputBlockingType, None, Blocking, TapToDismiss);

/// The settings of one layer. XML files refer to them by the address "layer:" and the key, such as "layer:dialog".
struct ViewManagerLayerConfig : Asset {
    std::string key;
    /// Layers with a higher order are drawn in front.
    int sortingOrder = 0;
    int sortingOrderInterval = 2;
    /// The transition for views that have none of their own.
    Ref<AbstractTransitionAction> transitionAction;
    InputBlockingType inputBlockingType = InputBlockingType::Blocking;
    bool dismissableOnEscape = true;
    bool defaultIsFullScreen = false;
    /// If true, `ViewManager::DismissAllViewsAboveLayer` leaves the views of this layer open, since the player must
    /// answer them.
    bool mustBeAnswered = false;

    static void Describe(Fields<ViewManagerLayerConfig>& fields);
};

/// A group of layers, for example those that are hidden together. XML files refer to it by the address "layers:" and
/// the key, such as "layers:hud".
struct ViewManagerLayerConfigGroup : Asset {
    std::string key;
    std::vector<std::string> layerNames;

    bool Contains(std::string_view layerName) const;
    std::vector<Ref<ViewManagerLayerConfig>> LayerConfigs() const;

    static void Describe(Fields<ViewManagerLayerConfigGroup>& fields);
};

/// All layers and groups. They are defined in `data/settings/view_layers.xml`.
struct ViewLayerTable : Asset {
    std::vector<Ref<ViewManagerLayerConfig>> layerConfigs;
    std::vector<Ref<ViewManagerLayerConfigGroup>> layerGroups;

    static Ref<ViewLayerTable> Load();
    /// This and the next function return the settings of the layer or the group with this key. They throw
    /// `KeyNotFoundError` if there is none.
    static Ref<ViewManagerLayerConfig> LoadLayer(const std::string& key);
    static Ref<ViewManagerLayerConfigGroup> LoadGroup(const std::string& key);

    static void Describe(Fields<ViewLayerTable>& fields);
};

} // namespace Nuvo
