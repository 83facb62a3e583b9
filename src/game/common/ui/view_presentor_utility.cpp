/*
 * Checks the loosely typed argument lists of widgets and passes their contents on to
 * `ViewManager`. A list for a view holds the address, the layer and then the view's own arguments,
 * which `ViewArguments` cuts off. A list for a layer or layer group only needs its name. Each
 * entry point checks the length before it reads an entry, since `TextAt` and `ViewArguments` don't
 * do so themselves.
 */
#include "game/common/ui/view_presentor_utility.h"

#include "foundation/logging/logging.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

constexpr std::string_view viewParamsForm = "[string view_name] [string layer name] [args,]";
constexpr std::string_view layerForm = "[string layer name]";
constexpr std::string_view groupForm = "[string layer group name]";

// Returns whether `args` exists and has at least `count` entries. Extra entries are allowed.
// `operation` only serves the log message.
bool HasArguments(const std::optional<ListRef>& args, int count, std::string_view operation,
                  std::string_view expectedForm) {
    if (!args)
        Logging::LogError("[ViewWidgetPopulator]-{0} called with null", operation);
    else if (args->Count() < count)
        Logging::LogError("[ViewWidgetPopulator]-{0} Not enough arguments, expects {1}", operation, expectedForm);
    return args && args->Count() >= count;
}

std::string TextAt(const ListRef& args, int index) {
    return args[index].AsOrDefault<std::string>();
}

// Needs at least two entries, since it starts at the third. A list with exactly two gives an empty
// result.
ListRef ViewArguments(const ListRef& viewParams) {
    return ListRef(std::vector(viewParams.begin() + 2, viewParams.end()));
}

} // namespace

// Only the first entry must be text. The type of the layer isn't checked here:
// `GetLayerNameFromViewArgs` returns nothing for other types, and `TextAt` falls back to the
// default string.
bool ViewPresentorUtility::PresentViewArgumentsValid(const std::optional<ListRef>& viewParams) {
    if (!HasArguments(viewParams, 2, "PresentViewArgumentsValid", viewParamsForm))
        return false;
    if (viewParams->Get(0).IsText())
        return true;
    Logging::LogError("[ViewWidgetPopulator]-PresentViewArgumentsValid first parameter is not string, expects {0}",
                      viewParamsForm);
    return false;
}

std::optional<std::string>
ViewPresentorUtility::GetViewAssetNameFromViewArgs(const std::optional<ListRef>& viewParams) {
    return PresentViewArgumentsValid(viewParams) ? viewParams->Get(0).TryAs<std::string>() : std::nullopt;
}

std::optional<std::string> ViewPresentorUtility::GetLayerNameFromViewArgs(const std::optional<ListRef>& viewParams) {
    return PresentViewArgumentsValid(viewParams) ? viewParams->Get(1).TryAs<std::string>() : std::nullopt;
}

void ViewPresentorUtility::DismissAndPresent(const ViewLayerPair& view, const ListRef& args) {
    ViewManager& views = ViewManager::Instance();
    // The hash includes the arguments, so the lookups below concern the view with these arguments,
    // not just its address and layer.
    const ViewHash hash = ViewHash::OfView(view.viewAddress, view.layerName, args);
    // `PresentView` does nothing if the view is already open. So unless it is on top or still loading, it is
    // dismissed first.
    const bool mayBeBeneathOthers = !views.IsViewOnTop(hash) && !views.GetLoadingViewHandle(hash);
    if (mayBeBeneathOthers)
        views.DismissView(hash);
    views.PresentView(view, args);
}

void ViewPresentorUtility::PresentView(const std::optional<ListRef>& viewParams) {
    if (PresentViewArgumentsValid(viewParams))
        DismissAndPresent({TextAt(*viewParams, 0), TextAt(*viewParams, 1)}, ViewArguments(*viewParams));
}

void ViewPresentorUtility::PresentViewInFront(const ViewLayerPair& view, const ListRef& args) {
    ViewManager& views = ViewManager::Instance();
    // `PresentView` runs first, and its result tells which view to keep. This clears what lies
    // above that view, and the next line clears the layers above its own.
    views.DismissAllViewsAboveView(views.PresentView(view, args));
    views.DismissAllViewsAboveLayer(view.layerName);
}

void ViewPresentorUtility::FollowLink(const ListRef& viewParams) {
    // Checked here although `PresentView` checks again: with an invalid list, the layers must stay
    // untouched, and the second entry may not exist.
    if (!PresentViewArgumentsValid(viewParams))
        return;
    PresentView(viewParams);
    ViewManager::Instance().DismissAllViewsAboveLayer(TextAt(viewParams, 1));
}

void ViewPresentorUtility::RefreshTopOrPresentView(const std::optional<ListRef>& viewParams) {
    // Checks only the number of entries, not whether the first one is text, unlike `PresentView`.
    if (HasArguments(viewParams, 2, "RefreshTopOrPresentView", viewParamsForm))
        ViewManager::Instance().RefreshTopOrPresentView(TextAt(*viewParams, 0), TextAt(*viewParams, 1),
                                                        ViewArguments(*viewParams));
}

void ViewPresentorUtility::DismissTopViewInLayer(const ListRef& args) {
    // Passes just the layer's name, without a particular view. The log calls this operation
    // "DismissView".
    if (HasArguments(args, 1, "DismissView", layerForm))
        ViewManager::Instance().DismissView(TextAt(args, 0));
}

void ViewPresentorUtility::DismissAllViewsInLayer(const ListRef& args) {
    if (HasArguments(args, 1, "DismissAllViewsInLayer", layerForm))
        ViewManager::Instance().DismissAllViewsInLayer(TextAt(args, 0));
}

void ViewPresentorUtility::DismissAllViewsInLayerGroup(const ListRef& args) {
    if (HasArguments(args, 1, "DismissAllViewsInLayerGroup", groupForm))
        ViewManager::Instance().DismissAllViewsInLayerGroup(TextAt(args, 0));
}

void ViewPresentorUtility::HideViewsInLayerGroup(const ListRef& args) {
    if (HasArguments(args, 1, "HideViewsInLayerGroup", groupForm))
        ViewManager::Instance().HideViewsInLayerGroup(TextAt(args, 0));
}

void ViewPresentorUtility::ShowViewsInLayerGroup(const ListRef& args) {
    if (HasArguments(args, 1, "ShowViewsInLayerGroup", groupForm))
        ViewManager::Instance().UnhideViewsInLayerGroup(TextAt(args, 0));
}

} // namespace Pellory
