#pragma once

#include "engine/math/color.h"
#include "ui/views/abstract_safe_area_handler.h"

namespace Engine {
class LayoutGroup;
}

namespace Nuvo {

/// Adds the insets to the padding of a layout group: the one on its node, unless data names another.
class SafeAreaLayoutGroupPadder final : public AbstractSafeAreaHandler {
public:
    static void Describe(Fields<SafeAreaLayoutGroupPadder>& fields);

protected:
    void ApplyMaskedSafeArea(const RectOffset& insets) override;

private:
    Handle<LayoutGroup> layoutGroup;
};

/// Shrinks its rectangle along an axis on which it stretches, and moves it along any other.
class SafeAreaRectTransformBounder : public AbstractSafeAreaHandler {
protected:
    void ApplyMaskedSafeArea(const RectOffset& insets) override;
};

/// Also fills the strips that it leaves with coloured bars.
class SafeAreaTransformWithBackground final : public SafeAreaRectTransformBounder {
public:
    static void Describe(Fields<SafeAreaTransformWithBackground>& fields);

protected:
    void ApplyMaskedSafeArea(const RectOffset& insets) override;

private:
    void AddBar(std::string name, Color color, AnchorPreset anchor, Vector2 sizeDelta);

    Color topBackgroundColor = Color::Black();
    Color bottomBackgroundColor = Color::Black();
    Color leftBackgroundColor = Color::Black();
    Color rightBackgroundColor = Color::Black();
};

} // namespace Nuvo
