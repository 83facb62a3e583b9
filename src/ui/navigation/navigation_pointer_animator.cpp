#include "ui/navigation/navigation_pointer_animator.h"

#include "engine/canvas/image.h"
#include "engine/frame/frame_time.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Nuvo {
namespace {

/// Returns the direction from the hand's initial position to the far end of its movement, in the coordinates of the
/// node above the picture. That node points the hand at its link. `degrees` is the additional rotation of the picture
/// itself, a multiple of 90. In the game's own pointer, it is 0.
Vector3 BobDirection(float degrees) {
    switch ((RoundToInt(degrees) + 360) % 360) {
    case 0: return {0, 1, 0};
    case 90: return {1, 0, 0};
    case 180: return {0, -1, 0};
    default: return {-1, 0, 0};
    }
}

} // namespace

void NavigationPointerAnimator::Describe(Fields<NavigationPointerAnimator>& fields) {
    fields.Add("image", &NavigationPointerAnimator::pointerImage)
        .Add("duration", &NavigationPointerAnimator::pointerMovementDuration)
        .Add("minDistance", &NavigationPointerAnimator::uiPointerMovementDistanceMin)
        .Add("maxDistance", &NavigationPointerAnimator::uiPointerMovementDistanceMax)
        .Add("ease", &NavigationPointerAnimator::pointerMovementEase)
        .Add("animationScale", &NavigationPointerAnimator::animationScale);
}

void NavigationPointerAnimator::OnEnable() {
    SceneNode& image = pointerImage->Node();
    if (!initialPosition)
        initialPosition = image.LocalPosition();
    image.SetLocalPosition(*initialPosition);
    // The initial position counts as the least distance, so the picture moves only by the difference.
    const float distance = (uiPointerMovementDistanceMax - uiPointerMovementDistanceMin) * animationScale;
    const Vector3 farEnd = *initialPosition + BobDirection(image.LocalEulerAngles().z) * distance;
    // `GoTo` lets all hands move in the same rhythm, no matter when each of them has appeared.
    bob = Tweens::MoveLocal(image, farEnd, pointerMovementDuration)
              .WithEase(pointerMovementEase)
              .WithLoops(Tween::forever, LoopType::Yoyo)
              .GoTo(Time::GameTime());
}

} // namespace Nuvo
