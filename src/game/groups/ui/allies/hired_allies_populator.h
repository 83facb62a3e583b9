#pragma once

#include "game/groups/ui/allies/ally_list_populator.h"

namespace Pellory {

class HeroStatsDisplaySetting;

/// What the player's allies add up to, and then the allies.
class HiredAlliesPopulator final : public AllyListPopulator {
public:
    static void Describe(Fields<HiredAlliesPopulator>& fields);

protected:
    void StartRuntimePopulating() override;

private:
    void Refill();

    Ref<HeroStatsDisplaySetting> heroStatsDisplaySetting;
    /// As the server last listed them. Those whom the player has dropped since stay, to be hired again.
    std::vector<Ref<Ally>> hiredAllies;
};

} // namespace Pellory
