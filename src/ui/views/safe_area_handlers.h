#pragma once

#include "engine/math/color.h"
#include "ui/views/abstract_safe_area_handler.h"

namespace Engine {
class LayoutGroup;
}

namespace Nuvo {

/// Adds the safe area's insets to the padding of a layout group. If the XML doesn't name the group, it is the one on
/// this component's node.
class SafeAreaLayoutGroupPadder final : public AbstractSafeAreaHandler {
public:
    static void Describe(Fields<SafeAreaLayoutGroupPadder>& fields);

protected:
    void ApplyMaskedSafeArea(const RectOffset& insets) override;

private:
    Handle<LayoutGroup> layoutGroup;
};

/// Fits its rectangle into the safe area. Along an axis where the rectangle stretches with its parent, it becomes
/// smaller. Along an axis where it has a fixed size, it is moved.
class SafeAreaRectTransformBounder : public AbstractSafeAreaHandler {
protected:
    void ApplyMaskedSafeArea(const RectOffset& insets) override;
};

/// Fits its rectangle into the safe area, and adds coloured bars between the safe area and the edges of the screen.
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
