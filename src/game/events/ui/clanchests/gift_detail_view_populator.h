#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Explains the keys and the experience that opening chests brings.
class GiftDetailViewPopulator final : public ViewWidgetPopulator {
protected:
    void StartRuntimePopulating() override;
};

} // namespace Pellory
