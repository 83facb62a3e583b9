#pragma once

#include "ui/widgets/generic_widget_populator.h"

namespace Nuvo {

/// A populator that runs while its component is enabled. It first starts in `OnStart`.
class OnEnableWidgetPopulator : public GenericWidgetPopulator {
protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    bool afterStart = false;
};

} // namespace Nuvo
