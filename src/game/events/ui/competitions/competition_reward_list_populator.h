#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// The star tiers of one run, whose id is the view's argument.
class CompetitionRewardListPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();

    int64_t competitionInstanceId = 0;
};

} // namespace Pellory
