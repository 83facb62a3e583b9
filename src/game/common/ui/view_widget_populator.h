#pragma once

#include "ui/views/view_controller.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Pellory {

/// The base of every screen's populator; it stands beside the view's controller. It starts as the view
/// begins to show and stops once it has hidden, any number of times. Its widgets can present and dismiss
/// views through the callbacks that `OnCreate` lists. In preview mode the `Runtime` hooks never run.
class ViewWidgetPopulator : public AbstractWidgetPopulator {
public:
    /// Stands for a text that is still on its way.
    static constexpr const char* PLACEHOLDER = "...";

    /// Null outside a view.
    Handle<ViewController> GetViewController() const { return GetComponent<ViewController>(); }

    void SetupView(const ValueList& args);
    void StartViewPopulating(TransitionType transition);
    void StopViewPopulating(TransitionType transition);

    /// Also what the "dismiss_view" callback runs.
    virtual void DismissView();

    /// Listens to the view's controller.
    static void Wire(ViewWidgetPopulator& populator);

protected:
    void OnCreate() override;
    /// Rests until the view first starts, which fills the data, and once it closes itself, since its subject may have
    /// gone.
    void OnLateUpdate() override;

    /// For the callbacks that a preview has too. All three run once, before the arguments arrive.
    virtual void AddCallbacks() {}
    /// Add all other callbacks here.
    virtual void RuntimeInitialize() {}
    virtual void DesignerInitialize();
    /// Takes what the subclass's `BuildArgs` made; again, just before the stop, when the view is refreshed.
    virtual void RuntimeSetup(const ValueList& /*args*/) {}
    /// Observe the stores through `observations`, and fill `widgetData`, here.
    virtual void StartRuntimePopulating() {}
    virtual void StopRuntimePopulating() {}

    /// Reports the screen, once a dialog or a modal has come up.
    virtual void LogViewPresent();

    /// The layer of its view; empty once that is closing.
    std::string CurrentLayer() const;
    /// For what it opens: the same view, on this one's layer if that is the higher one.
    ViewLayerPair InFront(const ViewLayerPair& view) const;

    /// For trying input blockers: counts as a call to that path for five seconds, but sends nothing.
    static void FakeAPICall(std::string url);

private:
    void OnDidTransition(TransitionType transition);
    void PresentChildView(const ValueList& args);
    void PresentChildViewAtMouse(const ValueList& args);
    void PresentChild(const ValueList& args, int firstViewArgument, Vector2 position);
    void DismissAllViewsInCurrentLayer();

    bool isOpen = false;
};

} // namespace Pellory
