#pragma once

#include "engine/scene/component.h"

#include <memory>

namespace Engine {
class Camera;
class Collider;
} // namespace Engine

namespace Nuvo {

/// Recognises the back key, and gestures with fingers or the mouse. For each of them, it calls one of the virtual
/// functions below. Positions are in screen pixels.
class BaseInputController : public Component {
public:
    class IInputHandler {
    public:
        virtual ~IInputHandler() = default;

        /// Returns true if the handler has used this frame's input. The handlers after it then receive true for
        /// `inputConsumed`.
        virtual bool ProcessInput(BaseInputController& inputController, bool inputConsumed, bool inputBlocked) = 0;
    };

    BaseInputController();

    /// Returns the collider of the user interface at this position. Always null if there is no `uiCamera`.
    virtual Handle<Collider> GetUiHitCollider2D(Vector2 inputPosition) const;

    static void Describe(Fields<BaseInputController>& fields);

    Handle<Camera> uiCamera;

protected:
    /// An override must call this function.
    void OnUpdate() override;

    // A touch delta is the vector from the first finger to the second.
    virtual void OnPinchBegin(Vector2 /*initialTouchDelta*/) {}
    virtual void OnPinch(Vector2 /*fromTouchDelta*/, Vector2 /*toTouchDelta*/) {}
    virtual void OnPinchRelease(Vector2 /*finalTouchDelta*/) {}
    virtual void OnTouchDown(Vector2 /*downPosition*/) {}
    virtual void OnTap(Vector2 /*downPosition*/) {}
    virtual void OnSwipe(Vector2 /*fromPosition*/, Vector2 /*toPosition*/) {}
    virtual void OnSwipeRelease(Vector2 /*finalPosition*/) {}
    /// Called when the player presses the back key, even if input is blocked.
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
