#pragma once

#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

/// The daily reward on the HUD, for as long as the track has another day.
class DailyLoginHudPopulator final : public OnEnableWidgetPopulator {
protected:
    void RegisterCallbacks() override;
    void StartRuntimePopulating() override;

private:
    void Refill();
};

} // namespace Pellory
