#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Shows a hero's name, picture and biography. Heroes that the game controls have no biography.
class RazezeBioPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(int heroType, bool isPveHero) { return {heroType, isPveHero}; }

protected:
    void RuntimeSetup(const ListRef& args) override { ReadArguments(args, heroType, isPveHero); }
    void StartRuntimePopulating() override;

private:
    int heroType = 0;
    bool isPveHero = false;
};

} // namespace Pellory
