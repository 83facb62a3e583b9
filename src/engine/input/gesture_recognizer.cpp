#include "engine/input/gesture_recognizer.h"

#include "engine/frame/frame_time.h"
#include "engine/input/event_system.h"
#include "engine/input/gestures.h"
#include "engine/input/tap_guard.h"
#include "engine/render/screen.h"

#include <algorithm>

namespace Engine {
namespace {

constexpr float scalePerNotch = 1.1f;
/// A pinch gesture by the mouse wheel ends when the wheel hasn't changed the zoom for this time.
constexpr double secondsToWheelGestureEnd = 0.15;
/// Spreads the zoom of the mouse wheel over several frames, so that it is smooth. Usually, a frame that lasts `t`
/// seconds applies the fraction `t / smoothingSeconds` of the rest.
constexpr float smoothingSeconds = 0.05f;
constexpr float smallestTurn = 0.02f;

Vector2 MeanOf(const std::vector<Pointer>& touches, Vector2 Pointer::* member) {
    Vector2 sum;
    for (const Pointer& touch : touches)
        sum += touch.*member;
    return sum / static_cast<float>(touches.size());
}

} // namespace

void GestureRecognizer::AllowSimultaneous(GestureRecognizer& other) {
    companions.emplace_back(&other);
    other.companions.emplace_back(this);
}

void GestureRecognizer::EnterState(GestureState next) {
    state = next;
    // Taps on controls that have just appeared under the finger are rejected. But the player sees how a gesture moves
    // controls there, so taps on these are allowed.
    if (IsInProgress())
        EventSystem::TheTapGuard().AllowTapsNearLastPress();
    onStateChanged.InvokeAndLogErrors();
    if (!IsInProgress())
        state = GestureState::Possible;
}

bool GestureRecognizer::IsBlockedByAnother() const {
    return std::ranges::any_of(Gestures::All(), [&](const Handle<GestureRecognizer>& other) {
        return other && other->IsInProgress() && std::ranges::count(companions, other) == 0;
    });
}

int GestureRecognizer::CountTouches(PointerPhase phase) const {
    return static_cast<int>(std::ranges::count(touches, phase, &Pointer::phase));
}

int GestureRecognizer::CountTouchesDown() const {
    return static_cast<int>(std::ranges::count_if(touches, &Pointer::IsDown));
}

void GestureRecognizer::Follow(const std::vector<Pointer>& current, float wheelNotches) {
    touches = current;
    focus = touches.empty() ? Input::PointerPosition() : MeanOf(touches, &Pointer::position);
    Recognize(wheelNotches);
}

void TapRecognizer::Recognize(float) {
    const Vector2 touchPoint = Focus();
    const bool isNewTouch = Touches().size() == 1 && CountTouches(PointerPhase::Began) == 1;
    // Ignores a quick second tap if the first one was on a control that has disappeared since then. The second tap is
    // on no control, so `control` is null.
    if (isNewTouch && !EventSystem::TheTapGuard().IsHastyTap(/*control=*/nullptr, touchPoint))
        start = touchPoint;
    if (!start)
        return;
    const bool hasFailed = Touches().size() != 1 || CountTouches(PointerPhase::Cancelled) > 0 ||
                           Vector2::Distance(*start, touchPoint) >= EventSystem::DragThreshold();
    // `Touches` still contains a touch that ends in this frame.
    const bool isReleased = CountTouchesDown() == 0;
    if (hasFailed || isReleased) {
        start.reset();
        EnterState(hasFailed ? GestureState::Failed : GestureState::Ended);
    }
}

void PanRecognizer::Recognize(float) {
    if (Touches().empty())
        return;
    const bool isNewPress = CountTouches(PointerPhase::Began) > 0;
    // `delta` is the movement of one frame. But until the pan has begun, it sums up the movement since the press.
    if (IsInProgress() || isNewPress)
        delta = {};
    // Notifies the listeners of the touch, so that they can stop a camera that is still gliding.
    if (!IsInProgress() && isNewPress)
        EnterState(GestureState::Possible);

    delta += MeanOf(Touches(), &Pointer::delta);
    if (!IsInProgress() && delta.Magnitude() >= EventSystem::DragThreshold() && !IsBlockedByAnother())
        EnterState(GestureState::Began);
    if (IsInProgress() && delta != Vector2())
        EnterState(GestureState::Executing);
    if (CountTouchesDown() == 0)
        EnterState(IsInProgress() ? GestureState::Ended : GestureState::Failed);
}

void PinchRecognizer::Recognize(float wheelNotches) {
    if (Touches().size() == 2 && CountTouchesDown() == 2) {
        pendingNotches = 0;
        FollowFingers();
        return;
    }
    distance.reset();
    pendingNotches += wheelNotches;
    if (pendingNotches != 0) {
        ApplyPartOfPendingNotches();
    } else if (IsInProgress() && Time::UnscaledTime() >= wheelGestureEnd) {
        // This ends both kinds of gesture, with two fingers and with the wheel. Only the wheel sets `wheelGestureEnd`.
        scaleMultiplier = 1;
        EnterState(CountTouches(PointerPhase::Cancelled) > 0 ? GestureState::Failed : GestureState::Ended);
    }
}

void PinchRecognizer::FollowFingers() {
    const float currentDistance = std::fmax(Vector2::Distance(Touches()[0].position, Touches()[1].position), 1.0f);
    if (!distance)
        distance = currentDistance;
    // `thresholdUnits` is in inches.
    const float thresholdPixels = IsInProgress() ? 0 : thresholdUnits * Screen::Dpi();
    if (std::abs(currentDistance - *distance) > thresholdPixels) {
        const float growth = currentDistance / *distance;
        distance = currentDistance;
        Zoom(std::pow(growth, zoomSpeed));
    }
}

void PinchRecognizer::ApplyPartOfPendingNotches() {
    wheelGestureEnd = Time::UnscaledTime() + secondsToWheelGestureEnd;
    const float frameShare = std::min(Time::UnscaledDeltaTime() / smoothingSeconds, 1.0f);
    const bool isAlmostDone = std::abs(pendingNotches) <= smallestTurn;
    const float appliedNotches = isAlmostDone ? pendingNotches : pendingNotches * frameShare;
    pendingNotches -= appliedNotches;
    Zoom(std::pow(scalePerNotch, appliedNotches));
}

void PinchRecognizer::Zoom(float multiplier) {
    scaleMultiplier = multiplier;
    if (!IsInProgress() && !IsBlockedByAnother())
        EnterState(GestureState::Began);
    if (IsInProgress())
        EnterState(GestureState::Executing);
}

} // namespace Engine
