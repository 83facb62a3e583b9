#pragma once

#include "ui/widgets/abstract_widget_populator.h"

namespace Nuvo {

/// A populator that does not start by itself. Other code, such as the view, starts and stops it. In a preview of the
/// view, the functions with "Runtime" in their names are not called.
class GenericWidgetPopulator : public AbstractWidgetPopulator {
public:
    /// Calls `RuntimeSetup` with the arguments with which the screen was opened. Does nothing in a preview.
    void Setup(const ListRef& arguments);

    void StartPopulating() override;
    void StopPopulating() override;

protected:
    void OnCreate() override;

    virtual void RuntimeSetup(const ListRef& /*arguments*/) {}
    virtual void RegisterCallbacks() {}
    virtual void RuntimeInitialize() {}
    virtual void DesignerInitialize() {}
    /// Override this to observe the stores through `observations`, and to fill `widgetData`.
    virtual void StartRuntimePopulating() {}
    virtual void StopRuntimePopulating() {}
};

} // namespace Nuvo
