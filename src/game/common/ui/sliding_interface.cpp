/*
 * Slides a group of controls between their open and hidden positions while fading them together.
 * `OnCreate` records the open positions once, and `Open` and `Close` only flip `isOpen`. `Slide`
 * then derives each target from that flag.
 */
#include "game/common/ui/sliding_interface.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"

namespace Pellory {

void SlidingInterface::OnCreate() {
    group->SetAlpha(0);
    group->SetBlocksRaycasts(false);
    for (Part& part : parts) {
        // Must be read before the control is moved. With a position of (0, 100) and an offset of
        // (0, -300), the control starts at (0, -200).
        part.openPosition = part.rect->AnchoredPosition();
        part.rect->SetAnchoredPosition(part.openPosition + part.hiddenOffset);
    }
}

void SlidingInterface::Open() {
    if (isOpen)
        return;
    isOpen = true;
    Slide(/*onComplete=*/{});
}

void SlidingInterface::Close(const Callback<>& onClosed) {
    // `onClosed` is dropped here too, so a caller that relies on it must check `IsOpen` first.
    if (!isOpen)
        return;
    isOpen = false;
    Slide(onClosed);
}

void SlidingInterface::Slide(const Callback<>& onComplete) {
    group->SetBlocksRaycasts(isOpen);
    Tweens::KillAllOf(*group);
    // Completion depends on the fade alone. With the default durations, `onComplete` runs after
    // 0.3 seconds, while the parts still move until 0.4, or longer with a delay.
    Tweens::Fade(*group, isOpen ? 1 : 0, fadeDuration).OnComplete(onComplete);
    for (const Part& part : parts) {
        Tweens::KillAllOf(*part.rect);
        Tweens::MoveAnchored(*part.rect, part.openPosition + (isOpen ? Vector2() : part.hiddenOffset), part.duration)
            .WithDelay(part.delay)
            .WithEase(curve);
    }
}

void SlidingInterface::Part::Describe(Fields<Part>& fields) {
    fields.Add("rect", &Part::rect)
        .Add("offset", &Part::hiddenOffset)
        .Add("duration", &Part::duration)
        .Add("delay", &Part::delay);
}

void SlidingInterface::Describe(Fields<SlidingInterface>& fields) {
    using Self = SlidingInterface;
    fields.Add("group", &Self::group)
        .Add("fadeDuration", &Self::fadeDuration)
        .Add("curve", &Self::curve)
        .Add("parts", &Self::parts);
}

void SlidingInterface::Wire(SlidingInterface& interface) {
    if (!interface.group)
        interface.group = interface.Node().GetOrAddComponent<CanvasGroup>();
}

const Registration slidingInterface([](TypeRegistry& types) {
    types.Add<SlidingInterface>().Wire(&SlidingInterface::Wire);
});

} // namespace Pellory
