#pragma once

#include "ui/widgets/abstract_widget_populator.h"

namespace Nuvo {

/// A populator that its owner starts and stops. In preview mode the `Runtime` hooks never run.
class GenericWidgetPopulator : public AbstractWidgetPopulator {
public:
    /// Hands over the arguments that the screen was opened with.
    void Setup(const ValueList& arguments);

    void StartPopulating() override;
    void StopPopulating() override;

protected:
    void OnCreate() override;

    virtual void RuntimeSetup(const ValueList& /*arguments*/) {}
    virtual void RegisterCallbacks() {}
    virtual void RuntimeInitialize() {}
    virtual void DesignerInitialize() {}
    /// Observe the stores through `observations`, and fill `widgetData`, here.
    virtual void StartRuntimePopulating() {}
    virtual void StopRuntimePopulating() {}
};

} // namespace Nuvo
