#include "engine/data/type_registry.h"
#include "game/common/ui/view_widget_populator.h"
namespace Pellory {
namespace {

/// Shows how much influence allies, critical hits and other bonuses have added in one round of an encounter.
class BonusBreakdownPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeSetup(const ListRef& args) override;
};

} // namespace

void BonusBreakdownPopulator::RuntimeSetup(const ListRef& args) {
    widgetData["other_amount"] = args.Get(0);
    widgetData["ally_amount"] = args.Get(1);
    widgetData["critical_hit_amount"] = args.Get(2);
    SetDirty();
}

const Registration bonusBreakdownPopulator([](TypeRegistry& types) { types.Add<BonusBreakdownPopulator>(); });

} // namespace Pellory
