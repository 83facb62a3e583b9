/*
 * Reduces pointer, selection and canvas group events to one state, and shows it on the target
 * graphic. The handlers record a flag and call `Refresh`, which passes the result of
 * `CurrentState` to `ShowState`. Because `Refresh` does nothing while the control is inactive,
 * `OnEnable` shows the state anew, and `OnDisable` clears the flags and the graphic itself.
 */
#include "engine/controls/selectable.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/input/event_system.h"
#include "engine/render/sprite.h"
#include "runtime/fields.h"

namespace Engine {

Color StateColors::For(SelectionState state) const {
    // The state is used as the index, so this order must match the enumerators of
    // `SelectionState`: `Pressed` is 2 and gets the third colour.
    const std::array byState{normal, highlighted, pressed, selected, disabled};
    const auto index = static_cast<size_t>(state);
    return index < byState.size() ? byState[index] : Color::White();
}

void StateColors::Describe(Fields<StateColors>& fields) {
    fields.Add("normal", &StateColors::normal)
        .Add("highlighted", &StateColors::highlighted)
        .Add("pressed", &StateColors::pressed)
        .Add("selected", &StateColors::selected)
        .Add("disabled", &StateColors::disabled)
        .Add("fadeDuration", &StateColors::fadeDuration);
}

Ref<Sprite> StateSprites::For(SelectionState state) const {
    // The first entry, for `Normal`, is null, so that the override is removed in this state.
    const std::array byState{Ref<Sprite>(), highlighted, pressed, selected, disabled};
    const auto index = static_cast<size_t>(state);
    return index < byState.size() ? byState[index] : nullptr;
}

void StateSprites::Describe(Fields<StateSprites>& fields) {
    fields.Add("highlighted", &StateSprites::highlighted)
        .Add("pressed", &StateSprites::pressed)
        .Add("selected", &StateSprites::selected)
        .Add("disabled", &StateSprites::disabled);
}

void Selectable::SetInteractable(bool value) {
    if (std::exchange(interactable, value) == value)
        return;
    // `interactable` is already false here, so a refresh during the deselection shows the disabled
    // state.
    if (!interactable)
        GiveUpSelection();
    Refresh();
}

bool Selectable::AllowsUseOf(const SceneNode& node) {
    const Handle<Selectable> control = node.GetComponent<Selectable>();
    return control ? control->IsUsable() : CanvasGroup::AllowsInteraction(node);
}

SelectionState Selectable::CurrentState() const {
    // The first match wins. A control that is pressed, selected and hovered over shows as pressed,
    // and hovering shows only if nothing else applies.
    if (!interactable || !groupsAllowInteraction)
        return SelectionState::Disabled;
    if (isPointerDown)
        return SelectionState::Pressed;
    if (isSelected)
        return SelectionState::Selected;
    return isPointerInside ? SelectionState::Highlighted : SelectionState::Normal;
}

void Selectable::Select() {
    EventSystem::SetSelected(&Node());
}

Handle<Image> Selectable::TargetImage() const {
    return targetGraphic.As<Image>();
}

void Selectable::OnPointerDown(const PointerEvent&) {
    // This is recorded even if the control isn't usable. If it becomes usable while the pointer is
    // still down, it then shows as pressed.
    isPointerDown = true;
    if (IsUsable())
        Select();
    Refresh();
}

void Selectable::OnPointerUp(const PointerEvent&) {
    isPointerDown = false;
    Refresh();
}

void Selectable::OnPointerEnter(const PointerEvent&) {
    isPointerInside = true;
    Refresh();
}

void Selectable::OnPointerExit(const PointerEvent&) {
    isPointerInside = false;
    Refresh();
}

void Selectable::OnSelect() {
    isSelected = true;
    Refresh();
}

void Selectable::OnDeselect() {
    isSelected = false;
    Refresh();
}

void Selectable::ShowState(SelectionState state, bool instant) {
    // Only the tint fades. A sprite is swapped at once, whatever `instant` says.
    if (transition == SelectableTransition::ColorTint && targetGraphic)
        targetGraphic->CrossFadeColor(colors.For(state), instant ? 0 : colors.fadeDuration);
    else if (transition == SelectableTransition::SpriteSwap && TargetImage())
        TargetImage()->SetOverrideSprite(sprites.For(state));
}

void Selectable::ClearStateInstantly() {
    isPointerInside = isPointerDown = isSelected = false;
    // The qualified call bypasses overrides of `ShowState`. A subclass that shows states in its
    // own way must therefore override this function to reset what it shows.
    Selectable::ShowState(SelectionState::Normal, /*instant=*/true);
}

void Selectable::OnCreate() {
    if (!targetGraphic)
        targetGraphic = GetComponent<Graphic>();
}

void Selectable::OnEnable() {
    // The groups and the selection may have changed while the control was disabled, so neither
    // flag can be relied on here.
    groupsAllowInteraction = CanvasGroup::AllowsInteraction(Node());
    isSelected = EventSystem::Selected() == &Node();
    Refresh(/*instant=*/true);
}

void Selectable::OnDisable() {
    // This must run before the flags are cleared, because it does nothing unless `isSelected` is
    // still true.
    GiveUpSelection();
    ClearStateInstantly();
}

void Selectable::OnParentChanged() {
    // A new parent can bring other canvas groups above this control.
    OnCanvasGroupChanged();
}

void Selectable::OnCanvasGroupChanged() {
    const bool isAllowed = CanvasGroup::AllowsInteraction(Node());
    // Stores the new permission and compares it with the old one, so that an unrelated group
    // change doesn't start the fade again.
    const bool hasChanged = std::exchange(groupsAllowInteraction, isAllowed) != isAllowed;
    if (hasChanged)
        Refresh();
}

void Selectable::Refresh(bool instant) {
    if (IsCreated() && IsActiveAndEnabled())
        ShowState(CurrentState(), instant);
}

void Selectable::GiveUpSelection() {
    // Asks the event system too, so that the selection of another node isn't cleared.
    if (isSelected && EventSystem::Selected() == &Node())
        EventSystem::SetSelected(nullptr);
}

void Selectable::Describe(Fields<Selectable>& fields) {
    fields.Add("interactable", &Selectable::interactable)
        .Add("targetGraphic", &Selectable::targetGraphic)
        .Add("transition", &Selectable::transition)
        .Add("colors", &Selectable::colors)
        .Add("sprites", &Selectable::sprites);
}

} // namespace Engine
