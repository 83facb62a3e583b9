#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/input/handlers.h"
#include "engine/math/color.h"

namespace Engine {

class Image;
class Sprite;

NAMED_ENUM(SelectionState, Normal, Highlighted, Pressed, Selected, Disabled);
NAMED_ENUM(SelectableTransition, None, ColorTint, SpriteSwap);

/// The colours with which a control's graphic is tinted in each state.
struct StateColors {
    /// Returns the colour for a state, or white if the state is unknown.
    Color For(SelectionState state) const;

    static void Describe(Fields<StateColors>& fields);

    Color normal = Color::White();
    Color highlighted{0.96f, 0.96f, 0.96f};
    Color pressed{0.82f, 0.82f, 0.82f};
    Color selected = Color::White();
    Color disabled{0.8f, 0.8f, 0.8f, 0.5f};
    float fadeDuration = 0.1f;
};

/// The sprites that a control's image shows in each state. If there is none for a state, the image shows its own
/// sprite.
struct StateSprites {
    Ref<Sprite> For(SelectionState state) const;

    static void Describe(Fields<StateSprites>& fields);

    Ref<Sprite> highlighted;
    Ref<Sprite> pressed;
    Ref<Sprite> selected;
    Ref<Sprite> disabled;
};

/// The base of the controls. Knows whether a control is hovered over, pressed or selected, and shows this on a graphic.
/// If a subclass overrides a lifecycle function or a handler, it must also call the function of this class.
class Selectable : public UIComponent, public IPressHandler, public IHoverHandler, public ISelectHandler {
public:
    /// Whether the control was set to be interactable. To find out whether the player can really use it, call
    /// `IsUsable`.
    bool Interactable() const { return interactable; }
    void SetInteractable(bool value);
    /// Whether the control is active, enabled and interactable, and the canvas groups above it allow interaction.
    bool IsUsable() const { return IsActiveAndEnabled() && interactable && groupsAllowInteraction; }
    /// Whether the control on this node is usable. For a node without a control, whether the canvas groups above it
    /// allow interaction.
    static bool AllowsUseOf(const SceneNode& node);

    SelectionState CurrentState() const;
    bool IsPressed() const { return isPointerDown && IsUsable(); }
    void Select();

    /// Returns the target graphic as an image. Null if it isn't an image.
    Handle<Image> TargetImage() const;
    SelectableTransition Transition() const { return transition; }
    const StateColors& Colors() const { return colors; }
    const StateSprites& Sprites() const { return sprites; }

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;

    static void Describe(Fields<Selectable>& fields);

protected:
    virtual void ShowState(SelectionState state, bool instant);
    /// Forgets that the control is hovered over, pressed or selected, and immediately shows the normal state.
    virtual void ClearStateInstantly();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;
    void OnCanvasGroupChanged() override;

private:
    void Refresh(bool instant = false);
    void GiveUpSelection();

    bool interactable = true;
    /// The graphic that shows the state. If the XML doesn't set it, this is the graphic on the same node.
    Handle<Graphic> targetGraphic;
    SelectableTransition transition = SelectableTransition::ColorTint;
    StateColors colors;
    StateSprites sprites;

    bool groupsAllowInteraction = true;
    bool isPointerInside = false;
    bool isPointerDown = false;
    bool isSelected = false;
};

} // namespace Engine
