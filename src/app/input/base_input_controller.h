#pragma once

#include "engine/scene/component.h"

#include <memory>

namespace Engine {
class Camera;
class Collider;
} // namespace Engine

namespace Nuvo {

/// Turns the first pointer, two fingers and the back key into the gesture hooks that a subclass overrides.
/// Positions are in screen pixels. A press that begins on an interface collider is no gesture.
class BaseInputController : public Component {
public:
    class IInputHandler {
    public:
        virtual ~IInputHandler() = default;

        /// Whether it used this frame's input.
        virtual bool ProcessInput(BaseInputController& inputController, bool inputConsumed, bool inputBlocked) = 0;
    };

    BaseInputController();

    /// Null without an interface camera.
    virtual Handle<Collider> GetUiHitCollider2D(Vector2 inputPosition) const;

    static void Describe(Fields<BaseInputController>& fields);

    Handle<Camera> uiCamera;

protected:
    /// An override calls this one.
    void OnUpdate() override;

    // A touch delta leads from the first finger to the second.
    virtual void OnPinchBegin(Vector2 /*initialTouchDelta*/) {}
    virtual void OnPinch(Vector2 /*fromTouchDelta*/, Vector2 /*toTouchDelta*/) {}
    virtual void OnPinchRelease(Vector2 /*finalTouchDelta*/) {}
    virtual void OnTouchDown(Vector2 /*downPosition*/) {}
    virtual void OnTap(Vector2 /*downPosition*/) {}
    virtual void OnSwipe(Vector2 /*fromPosition*/, Vector2 /*toPosition*/) {}
    virtual void OnSwipeRelease(Vector2 /*finalPosition*/) {}
    /// Heard even while input is blocked.
    virtual void OnBack(bool /*inputBlocked*/) {}

    /// In the order in which they are asked.
    std::vector<std::unique_ptr<IInputHandler>> inputHandlers;
    bool inputBlocked = false;

private:
    class PinchHandler;
    class TouchHandler;
    class EscapeHandler;
};

} // namespace Nuvo
