#pragma once

#include "engine/scene/component.h"

#include <memory>

namespace Engine {
class Camera;
class Collider;
} // namespace Engine

namespace Nuvo {

/// Recognises gestures with one or two fingers or the mouse, and the back key, and calls the functions below, which a
/// subclass overrides. Positions are in screen pixels. A press that begins on a collider of the interface isn't a
/// gesture.
class BaseInputController : public Component {
public:
    class IInputHandler {
    public:
        virtual ~IInputHandler() = default;

        /// Whether it used this frame's input.
        virtual bool ProcessInput(BaseInputController& inputController, bool inputConsumed, bool inputBlocked) = 0;
    };

    BaseInputController();

    /// Returns the interface collider at this position. Always null if there is no `uiCamera`.
    virtual Handle<Collider> GetUiHitCollider2D(Vector2 inputPosition) const;

    static void Describe(Fields<BaseInputController>& fields);

    Handle<Camera> uiCamera;

protected:
    /// An override must call this function.
    void OnUpdate() override;

    // A touch delta leads from the first finger to the second.
    virtual void OnPinchBegin(Vector2 /*initialTouchDelta*/) {}
    virtual void OnPinch(Vector2 /*fromTouchDelta*/, Vector2 /*toTouchDelta*/) {}
    virtual void OnPinchRelease(Vector2 /*finalTouchDelta*/) {}
    virtual void OnTouchDown(Vector2 /*downPosition*/) {}
    virtual void OnTap(Vector2 /*downPosition*/) {}
    virtual void OnSwipe(Vector2 /*fromPosition*/, Vector2 /*toPosition*/) {}
    virtual void OnSwipeRelease(Vector2 /*finalPosition*/) {}
    /// Also runs while input is blocked.
    virtual void OnBack(bool /*inputBlocked*/) {}

    /// The handlers, in the order in which they process the input.
    std::vector<std::unique_ptr<IInputHandler>> inputHandlers;
    bool inputBlocked = false;

private:
    class PinchHandler;
    class TouchHandler;
    class EscapeHandler;
};

} // namespace Nuvo
