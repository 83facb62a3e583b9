#pragma once

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/scene/scene_event.h"
#include "ui/views/transition_action.h"
#include "ui/views/view_hash.h"

namespace Engine {
class CanvasGroup;
}

namespace Nuvo {

class ViewManager;

/// Unspecified leaves it to the view's layer.
NAMED_ENUM(FullScreenSetting, UNSPECIFIED, NO, YES);

/// The root of every view, which it gives a canvas and a canvas group. `ViewManager` drives it, and
/// the view's own components listen to its events.
class ViewController final : public UIComponent {
public:
    using TransitionListener = Callback<void(TransitionType)>;

    Canvas& RootCanvas() const { return *rootCanvas; }
    CanvasGroup& RootCanvasGroup() const { return *rootCanvasGroup; }
    /// What transitions move and scale; the root unless data names a part.
    RectTransform& TransitionTransform() const;
    /// The view's own, or null.
    Ref<ITransitionAction> TransitionAction() const;
    std::optional<bool> IsFullScreen() const;

    /// An invisible view takes no input either.
    bool IsVisible() const;
    void SetVisible(bool visible);
    int SortingOrder() const { return sortingOrder.value_or(0); }
    /// Without one it is drawn within its parent's canvas.
    void SetSortingOrder(std::optional<int> order);

    /// Listeners stay for as long as the view and their owners do. Null is allowed.
    void AddWillTransitionEventListener(const TransitionListener& listener);
    void AddDidTransitionEventListener(const TransitionListener& listener);

    void Setup(ViewHash hash, ViewHash typeHash, std::string address, const ValueList& args);
    void Teardown() { onTeardown.InvokeLogged(); }
    /// False when a listener threw. That is logged, and the view is dismissed.
    bool OnViewControllerWillTransition(TransitionType type);
    bool OnViewControllerDidTransition(TransitionType type);
    /// The end of every dismissal; releases the view.
    void CleanUp();

    static void Describe(Fields<ViewController>& fields);

    ViewHash viewHash;
    ViewHash viewTypeHash;
    /// Empty for a child view.
    std::string viewAddress;

    SceneEvent<const ValueList&> onSetup{this};
    SceneEvent<> onTeardown{this};
    SceneEvent<TransitionType> onWillTransition{this};
    SceneEvent<TransitionType> onDidTransition{this};

protected:
    void OnAttached() override;
    void OnDestroy() override;

private:
    friend class ViewManager;

    bool Raise(const SceneEvent<TransitionType>& event, std::string_view eventName, TransitionType type);

    Handle<Canvas> rootCanvas;
    Handle<CanvasGroup> rootCanvasGroup;
    Handle<RectTransform> transitionTransform;
    FullScreenSetting fullScreenSetting = FullScreenSetting::UNSPECIFIED;
    Ref<AbstractTransitionAction> transitionAction;
    Handle<AbstractTransitionBehaviour> transitionBehaviour;
    std::optional<int> sortingOrder;
    /// Set from the end of its load until its clean-up.
    Handle<ViewManager> manager;
};

} // namespace Nuvo
