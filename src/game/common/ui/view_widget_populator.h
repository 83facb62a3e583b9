#pragma once

#include "ui/views/view_controller.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Pellory {

/// The populator of a whole view, on the same node as the view controller. `StartRuntimePopulating` runs each time the
/// view begins to appear, and `StopRuntimePopulating` each time it has disappeared. In previews, the functions with
/// `Runtime` in their names don't run.
class ViewWidgetPopulator : public AbstractWidgetPopulator {
public:
    /// Shown instead of a text that hasn't been received yet.
    static constexpr const char* PLACEHOLDER = "...";

    /// Returns the controller of the view, or null if the populator's node has none.
    Handle<ViewController> GetViewController() const { return GetComponent<ViewController>(); }

    void SetupView(const ListRef& args);
    void StartViewPopulating(TransitionType transition);
    void StopViewPopulating(TransitionType transition);

    /// Dismisses the view. Widgets call this function as "dismiss_view".
    virtual void DismissView();

    /// Connects the populator to the view controller.
    static void Wire(ViewWidgetPopulator& populator);

protected:
    /// Adds callbacks with which the view's widgets can present and dismiss views.
    void OnCreate() override;
    /// Passes the widget data to the widgets, but no longer after `DismissView`. By then, the things that the view
    /// shows may no longer exist.
    void OnLateUpdate() override;

    /// Override this to add callbacks that are needed both in the game and in previews. This and the next two functions
    /// run before the view receives its arguments.
    virtual void AddCallbacks() {}
    /// Override this to add callbacks that previews don't need.
    virtual void RuntimeInitialize() {}
    virtual void DesignerInitialize();
    /// Override this to read the view's arguments. It runs again when the view is refreshed, just before the populator
    /// stops and starts again.
    virtual void RuntimeSetup(const ListRef& /*args*/) {}
    /// Override this to fill `widgetData`, and to observe stores through `observations`.
    virtual void StartRuntimePopulating() {}
    virtual void StopRuntimePopulating() {}

    /// Reports the view to the metrics. Runs after the view has been presented, but only on the layers for dialogs,
    /// prompts and modals.
    virtual void LogViewPresent();

    /// Returns the name of the view's layer, or an empty text if the view is closing.
    std::string CurrentLayer() const;
    /// Returns `view`. If its layer is behind the layer of this populator's own view, replaces its layer with that one.
    ViewLayerPair InFrontOfThisView(const ViewLayerPair& view) const;

    /// Pretends for five seconds that a call to this path is under way, to test input blockers.
    static void FakeAPICall(std::string url);

private:
    void OnDidTransition(TransitionType transition);
    void PresentChildView(const ListRef& args);
    void PresentChildViewAtMouse(const ListRef& args);
    void PresentChild(const ListRef& args, int firstViewArgument, Vector2 position);
    void DismissAllViewsInCurrentLayer();

    bool isOpen = false;
};

} // namespace Pellory
