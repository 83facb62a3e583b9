#pragma once

#include "engine/math/color.h"
#include "ui/widgets/widget.h"

namespace Engine {
class Graphic;
}

namespace Nuvo {

/// Colours a graphic; by default the one on its node.
class AbstractColorWidget : public Widget {
public:
    static void Describe(Fields<AbstractColorWidget>& fields);
    static void Wire(AbstractColorWidget& widget);

    Handle<Graphic> targetGraphic;
};

/// By a text such as "#RRGGBB". Any other kind of value is ignored.
class ColorWidget : public AbstractColorWidget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<ColorWidget>& fields);

    WidgetDataKey colorDataKey;

private:
    void UpdateColor();
};

/// By a condition.
class ColorConditionWidget : public AbstractColorWidget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<ColorConditionWidget>& fields);

    WidgetConditionDataKey conditionDataKey;
    Color falseColor = Color::White();
    Color trueColor = Color::White();

private:
    void UpdateColor();
};

/// By an index, which is clamped to its colours.
class ColorMultipleConditionWidget : public AbstractColorWidget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<ColorMultipleConditionWidget>& fields);

    WidgetDataKey colorDataKey;
    std::vector<Color> conditionalColors;

private:
    void UpdateColor(const Value& value);
};

} // namespace Nuvo
