#include "game/reports/ui/bonus_breakdown_populator.h"

namespace Pellory {

void BonusBreakdownPopulator::RuntimeSetup(const ValueList& args) {
    widgetData["other_amount"] = args.Get(0);
    widgetData["ally_amount"] = args.Get(1);
    widgetData["critical_hit_amount"] = args.Get(2);
    SetDirty();
}

} // namespace Pellory
