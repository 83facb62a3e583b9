#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

/// Switches a node, a component or both; by default its own node. It goes on listening while they are off.
class AbstractEnableWidget : public Widget {
public:
    static void Describe(Fields<AbstractEnableWidget>& fields);
    static void Wire(AbstractEnableWidget& widget);

    Handle<SceneNode> targetObject;
    Handle<Component> targetComponent;

protected:
    void SetTargetEnabled(bool enabled);
};

/// Switches its target by one condition.
class EnableWidget : public AbstractEnableWidget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<EnableWidget>& fields);

    WidgetConditionDataKey enabledDataKey;

private:
    void UpdateTarget();
};

} // namespace Nuvo
