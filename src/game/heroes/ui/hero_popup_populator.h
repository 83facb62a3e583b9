#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct UserHero;

/// Base of the popups that show the card of one of the player's own heroes.
class HeroPopupPopulator : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(int heroType) { return {heroType}; }

protected:
    void RuntimeSetup(const ListRef& args) override { ReadArguments(args, heroType); }
    void StartRuntimePopulating() override;

    /// Fills the hero's card. Overrides must call this function.
    virtual void Populate(const UserHero& hero);

    int heroType = 0;

private:
    void Refill();
};

} // namespace Pellory
