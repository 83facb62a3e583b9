/*
 * Gives a button a disabled look by overriding the sprite of its image. Each handler first lets
 * `Button` process the event, and then sets the override if the button isn't actionable. In an
 * actionable button, or one that doesn't swap sprites, the handlers leave the look to `Button`.
 */
#include "ui/controls/actionable_button.h"

#include "engine/canvas/image.h"
#include "engine/render/sprite.h"
#include "runtime/fields.h"

namespace Nuvo {

void ActionableButton::SetActionable(bool value) {
    actionable = value;
    if (SwapsSprites())
        TargetImage()->SetOverrideSprite(actionable ? nullptr : Sprites().disabled);
}

void ActionableButton::OnPointerDown(const PointerEvent& event) {
    Button::OnPointerDown(event);
    ShowUnlessActionable(disabledPressedSprite);
}

void ActionableButton::OnPointerUp(const PointerEvent& event) {
    Button::OnPointerUp(event);
    // Without an argument, the sprite is null, which selects the usual disabled sprite.
    ShowUnlessActionable();
}

void ActionableButton::OnPointerEnter(const PointerEvent& event) {
    Button::OnPointerEnter(event);
    // The pointer can leave and return during a press. The pressed sprite then takes precedence
    // over the highlighted one.
    ShowUnlessActionable(IsPressed() ? disabledPressedSprite : disabledHighlightedSprite);
}

void ActionableButton::OnPointerExit(const PointerEvent& event) {
    Button::OnPointerExit(event);
    // A press that is still held keeps its sprite when the pointer leaves.
    ShowUnlessActionable(IsPressed() ? disabledPressedSprite : nullptr);
}

void ActionableButton::OnSelect() {
    Button::OnSelect();
    ShowUnlessActionable(disabledSelectedSprite);
}

void ActionableButton::OnDeselect() {
    Button::OnDeselect();
    ShowUnlessActionable();
}

void ActionableButton::Describe(Fields<ActionableButton>& fields) {
    fields.Inherit<Button>()
        .Add("disabledHighlightedSprite", &ActionableButton::disabledHighlightedSprite)
        .Add("disabledPressedSprite", &ActionableButton::disabledPressedSprite)
        .Add("disabledSelectedSprite", &ActionableButton::disabledSelectedSprite);
}

void ActionableButton::OnEnable() {
    Button::OnEnable();
    // `actionable` keeps its value while the component is disabled, so the matching look is
    // applied again here.
    ShowUnlessActionable();
}

bool ActionableButton::SwapsSprites() const {
    // Callers dereference `TargetImage()` only after this check, since it can be null.
    return Transition() == SelectableTransition::SpriteSwap && TargetImage();
}

void ActionableButton::ShowUnlessActionable(const Ref<Sprite>& sprite) {
    if (!actionable && SwapsSprites())
        TargetImage()->SetOverrideSprite(sprite ? sprite : Sprites().disabled);
}

} // namespace Nuvo
