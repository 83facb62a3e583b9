/*
 * Ties a populator to the transitions of its view, and gives the view's widgets callbacks for
 * opening and closing views. `Wire` subscribes to the controller's events: setup hands over the
 * arguments, the start of a show transition starts the populating, and the end of any other
 * transition stops it. `isOpen` lets late updates through from the start of showing until
 * `DismissView`. The static flag `useDesignerData` is checked at each of these steps and keeps the
 * runtime functions of the subclass out of previews.
 */
#include "game/common/ui/view_widget_populator.h"

#include "app/metrics/shared_metrics_manager.h"
#include "engine/data/type_registry.h"
#include "engine/input/input.h"
#include "foundation/logging/logging.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/ui/input_blocker.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/core/api/api_status_manager.h"
#include "ui/views/view_manager.h"
#include "ui/views/view_manager_layer_config.h"
#include "ui/widgets/widget_utils.h"

namespace Pellory {
namespace {

constexpr double fakeCallSeconds = 5;

/// Pretends for some seconds that a server call is under way, to test how views block taps.
Routine HoldFakeCall(std::string url) {
    // `url` is taken by value, so the coroutine's own copy outlives the wait and the same path is
    // unregistered afterwards.
    APIStatusManager::Instance().RegisterOnGoingCall(url, /*data=*/{});
    co_await Seconds(fakeCallSeconds);
    APIStatusManager::Instance().UnregisterOnGoingCall(url, /*data=*/{});
}

} // namespace

void ViewWidgetPopulator::Wire(ViewWidgetPopulator& populator) {
    // Without a controller on the node, nothing is connected here.
    if (const Handle<ViewController> controller = populator.GetViewController()) {
        controller->onSetup.Add({&populator, &ViewWidgetPopulator::SetupView});
        // Starting depends on the "will" event and stopping on the "did" event, so that the data
        // is present for as long as the view can be seen. Both events also fire for the opposite
        // direction, which the handlers filter out.
        controller->onWillTransition.Add({&populator, &ViewWidgetPopulator::StartViewPopulating});
        controller->onDidTransition.Add({&populator, &ViewWidgetPopulator::StopViewPopulating});
    }
}

void ViewWidgetPopulator::OnCreate() {
    AbstractWidgetPopulator::OnCreate();
    widgetData["navigation_link_params"] = DictionaryRef(); // Some subclasses fill it.
    AddCallback("present_view", [](const ListRef& args) { ViewPresentorUtility::PresentView(args); });
    AddCallback("refresh_top_or_present_view",
                [](const ListRef& args) { ViewPresentorUtility::RefreshTopOrPresentView(args); });
    AddCallback("present_child_view", &ViewWidgetPopulator::PresentChildView);
    AddCallback("present_child_view_at_mouse", &ViewWidgetPopulator::PresentChildViewAtMouse);
    AddCallback("dismiss_view", &ViewWidgetPopulator::DismissView);
    AddCallback("dismiss_all_views_in_current_layer", &ViewWidgetPopulator::DismissAllViewsInCurrentLayer);
    AddCallback("dismiss_top_view_in_layer", &ViewPresentorUtility::DismissTopViewInLayer);
    AddCallback("dismiss_all_views_in_layer", &ViewPresentorUtility::DismissAllViewsInLayer);
    AddCallback("dismiss_all_views_in_layer_group", &ViewPresentorUtility::DismissAllViewsInLayerGroup);
    AddCallback("hide_views_in_layer_group", &ViewPresentorUtility::HideViewsInLayerGroup);
    AddCallback("show_views_in_layer_group", &ViewPresentorUtility::ShowViewsInLayerGroup);
    AddCallback("dismiss_all_navigable_views", [] { ViewManager::Instance().DismissAllNavigableViews(); });

    AddCallbacks(); // Adds callbacks of the subclass.
    // A preview ends here, so it gets neither `RuntimeInitialize` nor the listener that reports
    // views to the metrics.
    if (useDesignerData)
        return DesignerInitialize();
    RuntimeInitialize();
    if (const Handle<ViewController> controller = GetViewController())
        controller->AddDidTransitionEventListener({this, &ViewWidgetPopulator::OnDidTransition});
}

void ViewWidgetPopulator::DesignerInitialize() {
    // Creates the manager for a preview. In the game, the application object creates it.
    if (!APIStatusManager::TryInstance())
        New<APIStatusManager>();
    AddCallback("fake_api_call", [] { FakeAPICall(InputBlocker::TESTING_API); });
}

void ViewWidgetPopulator::FakeAPICall(std::string url) {
    // The routine is started on the API manager because this function is static and has no
    // populator to run it on.
    RunningRoutine::Start(&APIStatusManager::Instance(), HoldFakeCall(std::move(url)));
}

void ViewWidgetPopulator::SetupView(const ListRef& args) {
    // A preview presents its view without arguments. `RuntimeSetup` must not run then, since an
    // override may read `args[0]` at once, as `CallbackPopulator` does.
    if (!useDesignerData)
        RuntimeSetup(args);
}

void ViewWidgetPopulator::StartViewPopulating(TransitionType transition) {
    if (!IsShowTransition(transition))
        return;
    // Lets `OnLateUpdate` pass data to the widgets from now on, until `DismissView` resets it.
    isOpen = true;
    StartPopulating();
    // In a preview the left side is already true, so the view manager isn't asked.
    widgetData["has_navigation_history"] = useDesignerData || ViewManager::Instance().HasNavigationHistory();
    // This passes "has_navigation_history" to the widgets, even if the subclass writes no data.
    SetDirty();
    // Runs last, so a subclass can still replace "has_navigation_history" with its own value.
    if (!useDesignerData)
        StartRuntimePopulating();
}

void ViewWidgetPopulator::StopViewPopulating(TransitionType transition) {
    // The end of a show transition arrives here too and must not stop what `StartViewPopulating`
    // has just started.
    if (IsShowTransition(transition))
        return;
    // `StopPopulating` can run twice for one closing: first in `DismissView`, then here when the
    // view has gone.
    StopPopulating();
    if (!useDesignerData)
        StopRuntimePopulating();
}

void ViewWidgetPopulator::OnDidTransition(TransitionType transition) {
    // The controller needs no null check, because `OnCreate` adds this listener only if there is
    // one.
    const ViewController& controller = *GetViewController();
    if (transition != TransitionType::Present || controller.viewAddress.empty())
        return;
    // If the view is on no layer any more, the optional is empty. It then equals none of the three
    // names, and nothing is reported.
    const std::optional<std::string> layer = ViewManager::Instance().GetLayerFromView(controller.viewHash);
    const bool isLayerReported = layer == PelloryViewConstants::LayerModal() ||
                                 layer == PelloryViewConstants::LayerPrompt() ||
                                 layer == PelloryViewConstants::LayerDialog();
    if (isLayerReported)
        LogViewPresent();
}

void ViewWidgetPopulator::LogViewPresent() {
    SharedMetricsManager::LogScreen(GetViewController()->viewAddress);
}

void ViewWidgetPopulator::DismissView() {
    // This may run as the callback of a server call, after the view has been destroyed.
    if (IsDestroyed())
        return;
    // From here on `OnLateUpdate` does nothing, so later writes to the widget data no longer reach
    // the closing view.
    isOpen = false;
    // The view is still visible while it closes, and its widgets can still read the old dictionary. So this ends the
    // populator's observations, and lets callbacks that run later write to a copy.
    StopPopulating();
    widgetData = widgetData.Clone();
    ViewManager::Instance().DismissView(GetViewController()->viewHash);
}

void ViewWidgetPopulator::OnLateUpdate() {
    if (isOpen)
        AbstractWidgetPopulator::OnLateUpdate();
}

std::string ViewWidgetPopulator::CurrentLayer() const {
    return ViewManager::Instance().GetLayerFromView(GetViewController()->viewHash).value_or("");
}

// Only a strictly lower sorting order counts as behind. If this view's layer has order 20 and the
// requested one 10, the result has the same address but this view's layer. With 20 or 30, `view`
// comes back unchanged.
ViewLayerPair ViewWidgetPopulator::InFrontOfThisView(const ViewLayerPair& view) const {
    const ViewManager& views = ViewManager::Instance();
    const std::string currentLayer = CurrentLayer();
    // The check for an empty name comes first, so that no configuration is looked up for a view
    // that has no layer.
    const bool wouldBeBehind = !currentLayer.empty() && views.GetLayerConfig(view.layerName)->sortingOrder <
                                                            views.GetLayerConfig(currentLayer)->sortingOrder;
    return wouldBeBehind ? ViewLayerPair{view.viewAddress, currentLayer} : view;
}

void ViewWidgetPopulator::DismissAllViewsInCurrentLayer() {
    if (const std::string currentLayer = CurrentLayer(); !currentLayer.empty())
        ViewManager::Instance().DismissAllViewsInLayer(currentLayer);
}

// Expects the view's name, two coordinates and then the arguments for the view. For example,
// ["info", 10, 20, 7] opens "info" at (10, 20) with the arguments [7]. With exactly three entries,
// the view gets an empty list.
void ViewWidgetPopulator::PresentChildView(const ListRef& args) {
    if (args.Count() < 3)
        Logging::LogError("[ViewWidgetPopulator]-PresentChildView Not enough arguments, expects [string view_name] "
                          "[float x] [float y] [args,]");
    else
        PresentChild(args, /*firstViewArgument=*/3, {WidgetUtils::ToFloat(args[1]), WidgetUtils::ToFloat(args[2])});
}

// Takes the position from the pointer at the time of the call, so the view's own arguments begin
// right after its name.
void ViewWidgetPopulator::PresentChildViewAtMouse(const ListRef& args) {
    if (args.IsEmpty())
        Logging::LogError(
            "[ViewWidgetPopulator]-PresentChildView Not enough arguments, expects [string view_name] [args,]");
    else
        PresentChild(args, /*firstViewArgument=*/1, Input::PointerPosition());
}

// `firstViewArgument` must not be greater than the number of arguments, or the range below would
// be invalid. Both callers check this: one needs at least three entries and passes 3, the other
// needs one and passes 1.
void ViewWidgetPopulator::PresentChild(const ListRef& args, int firstViewArgument, Vector2 position) {
    const Handle<ViewController> controller = GetViewController();
    if (!controller) {
        Logging::LogError("[ViewWidgetPopulator]-PresentChildView Cannot find root view controller. The WidgetModel "
                          "must be on the same gameobject.");
        return;
    }
    const ListRef viewArguments(std::vector(args.begin() + firstViewArgument, args.end()));
    ViewManager::Instance().PresentChildView(args[0].AsOrDefault<std::string>(), *controller, position, viewArguments);
}

// The strings are the names under which the registry knows the two methods. They are independent
// of the C++ names, so renaming a function doesn't require a new string.
const Registration viewWidgetPopulator([](TypeRegistry& types) {
    types.Add<ViewWidgetPopulator>()
        .Wire(&ViewWidgetPopulator::Wire)
        .Method("StartViewPopulating", &ViewWidgetPopulator::StartViewPopulating)
        .Method("StopViewPopulating", &ViewWidgetPopulator::StopViewPopulating);
});

} // namespace Pellory
