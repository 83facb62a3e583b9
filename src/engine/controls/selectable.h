#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/input/handlers.h"
#include "engine/math/color.h"

namespace Engine {

class Image;
class Sprite;

NAMED_ENUM(SelectionState, Normal, Highlighted, Pressed, Selected, Disabled);
NAMED_ENUM(SelectableTransition, None, ColorTint, SpriteSwap);

/// The tint of each state.
struct StateColors {
    /// An unknown state counts as white.
    Color For(SelectionState state) const;

    static void Describe(Fields<StateColors>& fields);

    Color normal = Color::White();
    Color highlighted{0.96f, 0.96f, 0.96f};
    Color pressed{0.82f, 0.82f, 0.82f};
    Color selected = Color::White();
    Color disabled{0.8f, 0.8f, 0.8f, 0.5f};
    float fadeDuration = 0.1f;
};

/// What each state shows in place of the image's own sprite.
struct StateSprites {
    Ref<Sprite> For(SelectionState state) const;

    static void Describe(Fields<StateSprites>& fields);

    Ref<Sprite> highlighted;
    Ref<Sprite> pressed;
    Ref<Sprite> selected;
    Ref<Sprite> disabled;
};

/// The base of the controls: follows hovering, pressing and selection, and shows them on a graphic.
/// An override of a hook or handler calls the one here.
class Selectable : public UIComponent, public IPressHandler, public IHoverHandler, public ISelectHandler {
public:
    /// Its own flag.
    bool Interactable() const { return interactable; }
    void SetInteractable(bool value);
    /// It is active, enabled and interactable, and the canvas groups above it agree.
    bool IsUsable() const { return IsActiveAndEnabled() && interactable && groupsAllowInteraction; }
    /// Whether the node's control is usable or, without one, the canvas groups allow a control there.
    static bool AllowsUseOf(const SceneNode& node);

    SelectionState CurrentState() const;
    bool IsPressed() const { return isPointerDown && IsUsable(); }
    void Select();

    /// Null when the target is not an image.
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
    /// Forgets the pointer and the selection, and looks normal at once.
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
    /// The graphic on its own node, unless another is given.
    Handle<Graphic> targetGraphic;
    SelectableTransition transition = SelectableTransition::ColorTint;
    StateColors colors;
    StateSprites sprites;

    bool groupsAllowInteraction = true;
    bool isPointerInside = false;
    bool isPointerDown = false;
    bool hasSelection = false;
};

} // namespace Engine
