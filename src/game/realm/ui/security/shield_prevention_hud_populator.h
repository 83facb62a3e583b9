#pragma once

#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

/// Shows in the HUD for how long no shield may be raised, and announces when that begins and ends.
class ShieldPreventionHudPopulator final : public OnEnableWidgetPopulator {
protected:
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void Refill();
    void Announce(bool isPrevented);

    ObservationSet timerObservation;
    /// As last announced. What holds already when the HUD comes up is no news.
    std::optional<bool> shieldPreventionActive;
};

} // namespace Pellory
