#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/heroes/records/user_hero.h"

namespace Pellory {

/// Shows how a hero's power is made up. For the player's own heroes, each stat is split into the hero's own value and
/// the bonus from furniture and other sources.
class RazezePowerBreakdownPopulator final : public ViewWidgetPopulator {
public:
    /// Returns the arguments of this view. A hero that the game controls has no tier or level.
    static ListRef BuildArgs(int heroType, bool owned, bool isPveHero, std::optional<int> tier = {},
                             std::optional<int> level = {}) {
        return isPveHero ? ListRef{heroType, owned, true} : ListRef{heroType, owned, false, tier, level};
    }
    /// The arguments for showing another player's hero.
    static ListRef BuildArgs(const Ref<UserHeroShallow>& hero) {
        return {hero->heroType, false, false, hero->heroTier, hero->level, hero};
    }

protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    int heroType = 0;
    bool isOwned = false;
    bool isPveHero = false;
    int heroTier = 1;
    int heroLevel = 1;
    Ref<UserHeroShallow> othersHero;
};

} // namespace Pellory
