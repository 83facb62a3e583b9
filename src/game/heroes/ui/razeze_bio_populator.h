#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Who a hero is; also one of the world's own.
class RazezeBioPopulator final : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(int heroType, bool isPveHero) { return {heroType, isPveHero}; }

protected:
    void RuntimeSetup(const ValueList& args) override { ReadArguments(args, heroType, isPveHero); }
    void StartRuntimePopulating() override;

private:
    int heroType = 0;
    bool isPveHero = false;
};

} // namespace Pellory
