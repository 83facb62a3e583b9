/*
 * Turns pointer events into caret positions and selections. A press on an unfocused field only
 * activates it, while a press on a focused one moves the caret. A drag first puts the caret at the
 * press position and then selects from the editor's anchor to the pointer. The latest point stays
 * in `dragPoint` until the drag ends, so the selection can keep growing while the pointer rests
 * outside of the label.
 */
#include "engine/text/input_field.h"
#include "engine/text/text.h"

namespace Engine {
namespace {

// The duration of each scrolling step while the player drags outside of the label.
constexpr double characterStepSeconds = 0.05;
constexpr double lineStepSeconds = 0.1;

} // namespace

void InputField::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!isFocused)
        ActivateInputField();
    else if (const std::optional<Vector2> point = PointInLabel(event.position, event))
        SetCaretPosition(PositionAt(*point));
}

void InputField::OnBeginDrag(const PointerEvent& event) {
    // The pointer can have moved on since the press, so the current position would be the wrong
    // place to start.
    if (const std::optional<Vector2> point = PointInLabel(event.pressPosition, event))
        SetCaretPosition(PositionAt(*point));
}

void InputField::OnDrag(const PointerEvent& event) {
    dragPoint = PointInLabel(event.position, event);
    if (dragPoint)
        SetSelection(editor.Anchor(), PositionAt(*dragPoint));
}

void InputField::OnEndDrag(const PointerEvent&) {
    dragPoint.reset();
}

/// Converts a screen position to the label's space. Returns null if the field isn't being edited.
std::optional<Vector2> InputField::PointInLabel(Vector2 screenPoint, const PointerEvent& event) const {
    if (!isFocused || !label)
        return std::nullopt;
    return label->GetRectTransform().ScreenPointToLocal(screenPoint, event.pressHit.camera);
}

int InputField::PositionAt(Vector2 point) const {
    // The label contains only the visible part. If that starts at 10 and the nearest position in
    // it is 3, the result is 13.
    return visibleRange.start + FromLabelIndex(label->Layout().CaretNearest(point));
}

void InputField::ExtendSelectionTowardDrag() {
    if (!dragPoint || !nextDragStep.HasPassed())
        return;
    const Rect& bounds = label->LocalRect();
    // The y axis points up, so a point above the top edge lies before the visible lines.
    const bool isBefore = IsMultiLine() ? dragPoint->y > bounds.YMax() : dragPoint->x < bounds.x;
    const bool isAfter = IsMultiLine() ? dragPoint->y < bounds.y : dragPoint->x > bounds.XMax();
    if (!isBefore && !isAfter)
        return;
    const TextDirection direction = isBefore ? TextDirection::Backward : TextDirection::Forward;
    if (IsMultiLine())
        MoveByLine(direction, /*extends=*/true);
    else
        editor.Step(direction, /*byWord=*/false, /*extends=*/true);
    UpdateLabel();
    // Limits the speed to 10 lines or 20 characters per second.
    nextDragStep = Deadline::In(IsMultiLine() ? lineStepSeconds : characterStepSeconds, TimeBase::Real);
}

} // namespace Engine
