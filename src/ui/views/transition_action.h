#pragma once

#include "engine/assets/asset.h"
#include "engine/math/rect.h"
#include "engine/scene/component.h"
#include "runtime/enum_names.h"

namespace Nuvo {

class ViewController;

/// A view is covered when another view is presented on top of it in the same layer, and revealed when that other view
/// is dismissed.
NAMED_ENUM(TransitionType, Present, Dismiss, Cover, Reveal);

constexpr bool IsShowTransition(TransitionType type) {
    return type == TransitionType::Present || type == TransitionType::Reveal;
}

constexpr bool IsHideTransition(TransitionType type) {
    return !IsShowTransition(type);
}

using TransitionCallback = Callback<>;

/// Animates a view when it is presented, dismissed, covered or revealed.
class ITransitionAction {
public:
    virtual ~ITransitionAction() = default;

    /// Animates the view. Runs `onStart` at the start and `onEnd` once at the end, if they are set. Shows a view that
    /// is presented or revealed, but leaves hiding a view to the caller. `area` is the rectangle of the view's layer.
    virtual void Invoke(TransitionType type, ViewController& view, Rect area, TransitionCallback onStart,
                        TransitionCallback onEnd) = 0;
};

/// A transition that is an asset, so that several views can share it.
class AbstractTransitionAction : public Asset, public ITransitionAction {};

/// A transition that is a component of its view.
class AbstractTransitionBehaviour : public Component, public ITransitionAction {};

/// Shows a view immediately, without animation. Like all transitions, it doesn't hide a view that is dismissed or
/// covered, because `ViewManager` does that.
class TransitionActionStatic final : public AbstractTransitionAction {
public:
    void Invoke(TransitionType type, ViewController& view, Rect area, TransitionCallback onStart,
                TransitionCallback onEnd) override;

    static void Describe(Fields<TransitionActionStatic>&) {}
};

} // namespace Nuvo
