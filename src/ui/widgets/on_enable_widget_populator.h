#pragma once

#include "ui/widgets/generic_widget_populator.h"

namespace Nuvo {

/// Populates while it is enabled, from its start hook on.
class OnEnableWidgetPopulator : public GenericWidgetPopulator {
protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    bool afterStart = false;
};

} // namespace Nuvo
