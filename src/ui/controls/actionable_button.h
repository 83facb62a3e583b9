#pragma once

#include "engine/controls/button.h"

namespace Nuvo {

/// A button that can look disabled and still react to clicks. This works only for buttons that show their states by
/// different sprites.
class ActionableButton : public Button {
public:
    void SetActionable(bool value);

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;

    static void Describe(Fields<ActionableButton>& fields);

    /// The button shows one of the next three sprites if it looks disabled and is highlighted, pressed or selected. If
    /// that sprite is null, it shows its usual disabled sprite.
    Ref<Sprite> disabledHighlightedSprite;
    Ref<Sprite> disabledPressedSprite;
    Ref<Sprite> disabledSelectedSprite;

protected:
    void OnEnable() override;

private:
    bool SwapsSprites() const;
    void ShowUnlessActionable(const Ref<Sprite>& sprite = nullptr);

    bool actionable = true;
};

} // namespace Nuvo
