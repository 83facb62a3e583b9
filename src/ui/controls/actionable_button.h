#pragma once

#include "engine/controls/button.h"

namespace Nuvo {

/// A button that can look disabled, by sprite swap, and still be clicked.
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

    /// For each of these, the button's own disabled sprite stands in.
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
