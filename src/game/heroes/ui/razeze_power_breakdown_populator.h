#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/heroes/records/user_hero.h"

namespace Pellory {

/// What a hero's power is made of: each stat, split into the hero's own value and what furniture and the like add.
class RazezePowerBreakdownPopulator final : public ViewWidgetPopulator {
public:
    /// One of the world's own heroes has neither tier nor level.
    static ValueList BuildArgs(int heroType, bool owned, bool isPveHero, std::optional<int> tier = {},
                               std::optional<int> level = {}) {
        return isPveHero ? ValueList{heroType, owned, true} : ValueList{heroType, owned, false, tier, level};
    }
    /// For somebody else's hero.
    static ValueList BuildArgs(const Ref<UserHeroShallow>& hero) {
        return {hero->heroType, false, false, hero->heroTier, hero->level, hero};
    }

protected:
    void RuntimeSetup(const ValueList& args) override;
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
