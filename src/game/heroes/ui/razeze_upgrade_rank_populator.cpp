/*
 * Supplies the rank tab, which shows the hero's details and rank progress and starts a rank-up.
 * The base class calls `UpdateData` when the tab is selected and uses its result for the
 * celebration and for taps on the maxed attribute. The two text formats are passed to
 * `HeroRankUp`, one when the data is filled and the other when an upgrade starts.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/hero_rank_up.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "game/heroes/ui/razeze_upgrade_level_base_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_controller.h"

namespace Pellory {
namespace {

/// The tab on which a hero's rank is raised. A higher rank improves the hero's skills.
class RazezeUpgradeRankPopulator final : public RazezeUpgradeLevelBasePopulator {
public:
    RazezeUpgradeRankPopulator() : RazezeUpgradeLevelBasePopulator(/*tabIndex=*/2, RazezeMaxedAttributeType::Talent) {}

    static void Describe(Fields<RazezeUpgradeRankPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    bool UpdateData(const UserHero& hero) override;

private:
    LocalizedString unlockInfoFormat = "razeze star level {0}";
    LocalizedString skillUpgradeSuccessMessageFormat = "{0} upgraded to level {1}";
};

} // namespace

void RazezeUpgradeRankPopulator::RuntimeInitialize() {
    RazezeUpgradeLevelBasePopulator::RuntimeInitialize();
    // The format is read from the member at the tap, so a value set through `Describe` after this
    // point still takes effect.
    AddCallback("on_upgrade", [this] { HeroRankUp::Start(heroType, skillUpgradeSuccessMessageFormat); });
    AddCallback("on_ability_detail", [this](const ListRef& params) {
        // The controller is looked up at the tap and dereferenced without a check, so this tab
        // must sit below a `ViewController`.
        detailData->ViewAbility(params, *GetComponentInParent<ViewController>());
    });
}

bool RazezeUpgradeRankPopulator::UpdateData(const UserHero& hero) {
    HeroWidgetDataFactory::PopulateHeroDetailData(widgetData, hero);
    // `Populate` must stay on the left, because `||` would skip it for a hero at the highest rank
    // and leave the rank data unfilled. If it returns false, the hero counts as maxed whatever
    // `AtMaxRank` says. If it returns true, `AtMaxRank` decides.
    return !HeroRankUp::Populate(widgetData, hero, unlockInfoFormat) || UserHeroExtension::AtMaxRank(hero);
}

void RazezeUpgradeRankPopulator::Describe(Fields<RazezeUpgradeRankPopulator>& fields) {
    // Inheriting from the base's fields keeps "detail", "maxedAttribute" and "content" registered
    // for this tab too.
    fields.Inherit<RazezeUpgradeLevelBasePopulator>()
        .Add("unlockInfo", &RazezeUpgradeRankPopulator::unlockInfoFormat)
        .Add("successMessage", &RazezeUpgradeRankPopulator::skillUpgradeSuccessMessageFormat);
}

const Registration razezeUpgradeRankPopulator([](TypeRegistry& types) { types.Add<RazezeUpgradeRankPopulator>(); });

} // namespace Pellory
