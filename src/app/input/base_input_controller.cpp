/*
 * Turns the pointers and keys of each frame into calls of the controller's virtual functions.
 * OnUpdate runs the handlers in list order (pinch, touch, back key) and tells each whether an
 * earlier one has used the input. The pinch and touch handlers keep their gesture state between
 * frames, and use GetUiHitCollider2D to ignore gestures that start on the user interface.
 */
#include "app/input/base_input_controller.h"

#include "engine/camera/camera.h"
#include "engine/frame/frame_time.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/screen.h"
#include "runtime/fields.h"

namespace Nuvo {
namespace {

std::vector<Pointer> Touches() {
    std::vector<Pointer> touches = Input::Pointers();
    std::erase_if(touches, [](const Pointer& pointer) { return pointer.id == Pointer::mouseId; });
    return touches;
}

/// Returns the first finger on the screen, or the mouse if no finger touches the screen.
Pointer PrimaryPointer() {
    if (const std::vector<Pointer> touches = Touches(); !touches.empty())
        return touches.front();
    return Input::Pointers().empty() ? Pointer{.position = Input::PointerPosition()} : Input::Pointers().front();
}

} // namespace

class BaseInputController::PinchHandler final : public IInputHandler {
public:
    bool ProcessInput(BaseInputController& controller, bool inputConsumed, bool inputBlocked) override {
        const std::vector<Pointer> touches = Touches();
        if (inputConsumed || inputBlocked || touches.size() != 2) {
            const bool wasPinch = isPinch;
            isPinch = false;
            // The delta is still that of the last frame with two fingers, as there may no longer
            // be two to measure.
            if (wasPinch)
                controller.OnPinchRelease(lastTouchDelta);
            return false;
        }

        const Pointer &first = touches[0], &second = touches[1];
        lastTouchDelta = second.position - first.position;
        if (isPinch) {
            // Undoes this frame's movement of both fingers. On the x axis, if the first moves from
            // 100 to 90 and the second from 200 to 220, the new delta is 130 and the previous one
            // is 130 - 10 - 20 = 100.
            const Vector2 previousTouchDelta = lastTouchDelta + first.delta - second.delta;
            controller.OnPinch(previousTouchDelta, lastTouchDelta);
        } else if (!controller.GetUiHitCollider2D(first.position) && !controller.GetUiHitCollider2D(second.position)) {
            isPinch = true;
            controller.OnPinchBegin(lastTouchDelta);
        }
        // Two fingers use the input even if no pinch can begin because one is on the user
        // interface. Otherwise the touch handler could take the first finger for a swipe.
        return true;
    }

private:
    bool isPinch = false;
    Vector2 lastTouchDelta;
};

class BaseInputController::TouchHandler final : public IInputHandler {
public:
    bool ProcessInput(BaseInputController& controller, bool inputConsumed, bool inputBlocked) override {
        const Pointer pointer = PrimaryPointer();
        if (inputConsumed || inputBlocked) {
            // Ends a swipe at once when a second finger lands or input becomes blocked, so the
            // game still gets its OnSwipeRelease.
            if (hasMouseDown && isSwipe)
                Release(controller, pointer.position);
            return false;
        }

        if (pointer.phase == PointerPhase::Began)
            Press(controller, pointer.position);
        if (!hasMouseDown)
            return false;
        // Stays set until the next press, so moving back doesn't turn a swipe into a tap. On a
        // screen 1000 pixels wide, the limit is 10 pixels. This comes before the release, so that
        // movement in the last frame counts too.
        isSwipe |= (pointer.position - lastMouseDownPosition).Magnitude() >= MaxTapTranslation();
        if (pointer.phase == PointerPhase::Ended)
            Release(controller, pointer.position);
        else if (pointer.IsDown() && isSwipe)
            controller.OnSwipe(lastMousePosition, pointer.position);
        lastMousePosition = pointer.position;
        return hasMouseDown;
    }

private:
    static constexpr double MAX_TAP_DURATION = 0.3;
    static float MaxTapTranslation() { return static_cast<float>(Screen::Width()) * 0.01f; }

    void Press(BaseInputController& controller, Vector2 position) {
        // A press on the user interface leaves this false, so the rest of that touch is ignored.
        hasMouseDown = !controller.GetUiHitCollider2D(position);
        if (!hasMouseDown)
            return;
        isSwipe = false;
        lastMousePosition = lastMouseDownPosition = position;
        lastMouseDownTime = Time::GameTime();
        controller.OnTouchDown(position);
    }

    void Release(BaseInputController& controller, Vector2 position) {
        hasMouseDown = false;
        // A press held for 0.3 seconds or more without becoming a swipe calls neither function.
        if (isSwipe)
            controller.OnSwipeRelease(position);
        else if (Time::GameTime() - lastMouseDownTime < MAX_TAP_DURATION)
            controller.OnTap(lastMouseDownPosition);
    }

    bool hasMouseDown = false;
    bool isSwipe = false;
    Vector2 lastMousePosition;
    Vector2 lastMouseDownPosition;
    double lastMouseDownTime = 0;
};

class BaseInputController::EscapeHandler final : public IInputHandler {
public:
    bool ProcessInput(BaseInputController& controller, bool, bool inputBlocked) override {
        if (!Input::WasPressed(Key::Escape))
            return false;
        controller.OnBack(inputBlocked);
        return true;
    }
};

BaseInputController::BaseInputController() {
    inputHandlers.push_back(std::make_unique<PinchHandler>());
    inputHandlers.push_back(std::make_unique<TouchHandler>());
    inputHandlers.push_back(std::make_unique<EscapeHandler>());
}

void BaseInputController::Describe(Fields<BaseInputController>& fields) {
    fields.Add("uiCamera", &BaseInputController::uiCamera);
}

void BaseInputController::OnUpdate() {
    bool inputConsumed = false;
    // Each handler runs even after the input has been used, because it may have to end its own
    // gesture.
    for (const std::unique_ptr<IInputHandler>& handler : inputHandlers)
        inputConsumed |= handler->ProcessInput(*this, inputConsumed, inputBlocked);
}

Handle<Collider> BaseInputController::GetUiHitCollider2D(Vector2 inputPosition) const {
    if (!uiCamera)
        return nullptr;
    const Ray ray = uiCamera->ScreenPointToRay(inputPosition);
    const auto hit = Physics::Raycast2D({ray.origin.x, ray.origin.y}, {ray.direction.x, ray.direction.y});
    return hit ? hit->collider : nullptr;
}

} // namespace Nuvo
