#pragma once

#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Nuvo {
struct ViewLayerPair;
}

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

    /// Also when the view lies open beneath others, where it may show something else by now.
    static void PresentAfresh(const ViewLayerPair& view, const ValueList& args = {});
    static void PresentView(const std::optional<ValueList>& viewParams);
    /// The same, and what covers the view's layer is dismissed.
    static void FollowLink(const ValueList& viewParams);
    /// So that nothing covers it: what lies above is dismissed, also when the view was there already.
    static void PresentViewInFront(const ViewLayerPair& view, const ValueList& args = {});
    static void RefreshTopOrPresentView(const std::optional<ValueList>& viewParams);

    // These take the name of a layer or a group.

    static void DismissTopViewInLayer(const ValueList& args);
    static void DismissAllViewsInLayer(const ValueList& args);
    static void DismissAllViewsInLayerGroup(const ValueList& args);
    static void HideViewsInLayerGroup(const ValueList& args);
    static void ShowViewsInLayerGroup(const ValueList& args);
};

} // namespace Pellory
