#pragma once

#include "engine/math/color.h"
#include "ui/widgets/widget.h"

namespace Engine {
class Graphic;
}

namespace Nuvo {

/// The base class of widgets that change the colour of a graphic. By default, this is the graphic on the widget's node
/// or below it.
class AbstractColorWidget : public Widget {
public:
    static void Describe(Fields<AbstractColorWidget>& fields);
    static void Wire(AbstractColorWidget& widget);

    Handle<Graphic> targetGraphic;
};

/// Sets the colour that is in the widget data as a text, such as "#RRGGBB". Ignores values that are no text.
class ColorWidget : public AbstractColorWidget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<ColorWidget>& fields);

    WidgetDataKey colorDataKey;

private:
    void UpdateColor();
};

/// Sets one of two colours, depending on a condition.
class ColorConditionWidget : public AbstractColorWidget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<ColorConditionWidget>& fields);

    WidgetConditionDataKey conditionDataKey;
    Color falseColor = Color::White();
    Color trueColor = Color::White();

private:
    void UpdateColor();
};

/// Sets one of several colours. The widget data contains the index of the colour. An index that is too low or too high
/// selects the first or last colour.
class ColorMultipleConditionWidget : public AbstractColorWidget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<ColorMultipleConditionWidget>& fields);

    WidgetDataKey colorDataKey;
    std::vector<Color> conditionalColors;

private:
    void UpdateColor(const Value& value);
};

} // namespace Nuvo
