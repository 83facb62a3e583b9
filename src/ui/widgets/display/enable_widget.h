#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

/// The base class of widgets that enable and disable a node, a component or both. By default, this is the widget's own
/// node. A widget that has disabled its own node still observes the data.
class AbstractEnableWidget : public Widget {
public:
    static void Describe(Fields<AbstractEnableWidget>& fields);
    static void Wire(AbstractEnableWidget& widget);

    Handle<SceneNode> targetObject;
    Handle<Component> targetComponent;

protected:
    void SetTargetEnabled(bool enabled);
};

/// Enables its target while a condition is true, and disables it while the condition is false.
class EnableWidget : public AbstractEnableWidget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<EnableWidget>& fields);

    WidgetConditionDataKey enabledDataKey;

private:
    void UpdateTarget();
};

} // namespace Nuvo
