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

/// Whether a view covers the whole screen, so that the layers beneath can be hidden. `UNSPECIFIED` stands for the
/// default of the view's layer.
NAMED_ENUM(FullScreenSetting, UNSPECIFIED, NO, YES);

/// The component on the root node of every view. It adds a canvas and a canvas group to this node. `ViewManager`
/// controls it, and the view's other components listen to its events.
class ViewController final : public UIComponent {
public:
    using TransitionListener = Callback<void(TransitionType)>;

    Canvas& RootCanvas() const { return *rootCanvas; }
    CanvasGroup& RootCanvasGroup() const { return *rootCanvasGroup; }
    /// The part of the view that transitions move and scale. It is the view's root, unless the XML names another part.
    RectTransform& TransitionTransform() const;
    /// The view's own transition. Null if the view uses the transition of its layer.
    Ref<ITransitionAction> TransitionAction() const;
    std::optional<bool> IsFullScreen() const;

    /// Whether the view is drawn. `SetVisible` also determines whether it receives input.
    bool IsVisible() const;
    void SetVisible(bool visible);
    int SortingOrder() const { return sortingOrder.value_or(0); }
    /// Sets the sorting order of the view's canvas. Null makes the view a part of its parent's canvas.
    void SetSortingOrder(std::optional<int> order);

    /// This and the next function add a listener for the start or the end of the view's transitions. A null listener is
    /// ignored.
    void AddWillTransitionEventListener(const TransitionListener& listener);
    void AddDidTransitionEventListener(const TransitionListener& listener);

    void Setup(ViewHash hash, ViewHash typeHash, std::string address, const ListRef& args);
    void Teardown() { onTeardown.InvokeAndLogErrors(); }
    /// This and the next function notify the listeners. They return false if a listener has thrown an exception, which
    /// is logged. The view is then dismissed, unless it is being dismissed already.
    bool OnViewControllerWillTransition(TransitionType type);
    bool OnViewControllerDidTransition(TransitionType type);
    /// Ends the dismissal of a loaded view: hides it, notifies its listeners and releases it.
    void CleanUp();

    static void Describe(Fields<ViewController>& fields);

    ViewHash viewHash;
    ViewHash viewTypeHash;
    /// Empty for a child view.
    std::string viewAddress;

    SceneEvent<const ListRef&> onSetup{this};
    SceneEvent<> onTeardown{this};
    SceneEvent<TransitionType> onWillTransition{this};
    SceneEvent<TransitionType> onDidTransition{this};

protected:
    void OnAttached() override;
    void OnDestroy() override;

private:
    friend class ViewManager;

    bool NotifyListeners(const SceneEvent<TransitionType>& event, std::string_view eventName, TransitionType type);

    Handle<Canvas> rootCanvas;
    Handle<CanvasGroup> rootCanvasGroup;
    Handle<RectTransform> transitionTransform;
    FullScreenSetting fullScreenSetting = FullScreenSetting::UNSPECIFIED;
    Ref<AbstractTransitionAction> transitionAction;
    Handle<AbstractTransitionBehaviour> transitionBehaviour;
    std::optional<int> sortingOrder;
    /// Null until the view has loaded, and again after `CleanUp`.
    Handle<ViewManager> manager;
};

} // namespace Nuvo
