#pragma once

#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Pellory {

/// Names of interface views, as data lists them.
using UIViewHashSet = HashSet<std::string>;

/// Drives the view manager from the argument lists that widgets pass. View parameters are an address,
/// a layer name and the view's own arguments. A bad list is logged and does nothing.
class ViewPresentorUtility {
public:
    static bool PresentViewArgumentsValid(const std::optional<ValueList>& viewParams);
    static std::optional<std::string> GetViewAssetNameFromViewArgs(const std::optional<ValueList>& viewParams);
    static std::optional<std::string> GetLayerNameFromViewArgs(const std::optional<ValueList>& viewParams);

    static void PresentView(const std::optional<ValueList>& viewParams);
    /// First dismisses the views of the layers above its own, which would cover it.
    static void PresentViewInFront(const ValueList& viewParams);
    static void RefreshTopOrPresentView(const std::optional<ValueList>& viewParams);

    // These take the name of a layer or a group.

    static void DismissTopViewInLayer(const ValueList& args);
    static void DismissAllViewsInLayer(const ValueList& args);
    static void DismissAllViewsInLayerGroup(const ValueList& args);
    static void HideViewsInLayerGroup(const ValueList& args);
    static void ShowViewsInLayerGroup(const ValueList& args);
};

} // namespace Pellory
