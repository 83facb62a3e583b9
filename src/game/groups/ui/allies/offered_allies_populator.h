#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/groups/ui/allies/ally_list_populator.h"

namespace Pellory {

/// The player's own heroes, as others can hire them.
class OfferedAlliesPopulator final : public AllyListPopulator {
protected:
    void StartRuntimePopulating() override;

private:
    void OnOfferedAlliesUpdate();
    void OnHeroesUpdate();

    AwaitedList list{*this, widgetData};
};

} // namespace Pellory
