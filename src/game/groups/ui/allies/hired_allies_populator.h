#pragma once

#include "game/common/ui/awaited_list.h"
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
    void FetchAllies();
    void Refill();

    Ref<HeroStatsDisplaySetting> heroStatsDisplaySetting;
    /// The cell that stands for them while there are none.
    const ValueDictionary noAllies{{"cell_identifier", "no_allies"}};
    AwaitedList list{*this, noAllies};
    /// As the server last listed them. Those whom the player has dropped since stay, to be hired again.
    std::vector<Ref<Ally>> hiredAllies;
};

} // namespace Pellory
