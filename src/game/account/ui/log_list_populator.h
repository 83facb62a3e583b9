#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// For developers: the latest lines of the log, the newest first.
class LogListPopulator final : public ViewWidgetPopulator {
protected:
    void StartRuntimePopulating() override;
};

} // namespace Pellory
