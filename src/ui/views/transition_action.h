#pragma once

#include "engine/assets/asset.h"
#include "engine/math/rect.h"
#include "engine/scene/component.h"
#include "runtime/enum_names.h"

namespace Nuvo {

class ViewController;

/// A view is covered when another comes on top of it in its layer, and revealed when that one goes.
NAMED_ENUM(TransitionType, Present, Dismiss, Cover, Reveal);

constexpr bool IsShowTransition(TransitionType type) {
    return type == TransitionType::Present || type == TransitionType::Reveal;
}

constexpr bool IsHideTransition(TransitionType type) {
    return !IsShowTransition(type);
}

using TransitionCallback = Callback<>;

/// The animation of a view's transitions.
class ITransitionAction {
public:
    virtual ~ITransitionAction() = default;

    /// Runs `onWill` first, before it returns, and `onDid` once at the end; either may be unset. A show
    /// transition leaves the view visible, while hiding is left to the caller. `area` is the layer's rectangle.
    virtual void Invoke(TransitionType type, ViewController& view, Rect area, TransitionCallback onWill,
                        TransitionCallback onDid) = 0;
};

/// A transition that views share as a settings asset.
class AbstractTransitionAction : public Asset, public ITransitionAction {};

/// A transition that is a component of its view.
class AbstractTransitionBehaviour : public Component, public ITransitionAction {};

/// No animation at all.
class TransitionActionStatic final : public AbstractTransitionAction {
public:
    void Invoke(TransitionType type, ViewController& view, Rect area, TransitionCallback onWill,
                TransitionCallback onDid) override;

    static void Describe(Fields<TransitionActionStatic>&) {}
};

} // namespace Nuvo
