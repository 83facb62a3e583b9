#pragma once

#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

/// A set of names. Each name stands for a place in the interface where quests are shown, such as "STORY QUEST".
using UIViewHashSet = HashSet<std::string>;

/// Opens and closes views with the argument lists that widgets pass. `viewParams` contains the view's address, the name
/// of its layer, and then the arguments for the view itself. Invalid lists are logged and otherwise ignored.
class ViewPresentorUtility {
public:
    static bool PresentViewArgumentsValid(const std::optional<ListRef>& viewParams);
    static std::optional<std::string> GetViewAssetNameFromViewArgs(const std::optional<ListRef>& viewParams);
    static std::optional<std::string> GetLayerNameFromViewArgs(const std::optional<ListRef>& viewParams);

    /// Presents the view. If it is already open beneath other views, it is dismissed first, since it would stay there
    /// otherwise.
    static void DismissAndPresent(const ViewLayerPair& view, const ListRef& args = {});
    static void PresentView(const std::optional<ListRef>& viewParams);
    /// Like `PresentView`, but also dismisses the views in higher layers, except in layers with `mustBeAnswered`.
    static void FollowLink(const ListRef& viewParams);
    /// Presents the view, and dismisses the views above it, except in layers with `mustBeAnswered`. If the view is
    /// already open, it stays open.
    static void PresentViewInFront(const ViewLayerPair& view, const ListRef& args = {});
    static void RefreshTopOrPresentView(const std::optional<ListRef>& viewParams);

    // The argument of the next functions is the name of a layer or of a layer group.

    static void DismissTopViewInLayer(const ListRef& args);
    static void DismissAllViewsInLayer(const ListRef& args);
    static void DismissAllViewsInLayerGroup(const ListRef& args);
    static void HideViewsInLayerGroup(const ListRef& args);
    static void ShowViewsInLayerGroup(const ListRef& args);
};

} // namespace Pellory
