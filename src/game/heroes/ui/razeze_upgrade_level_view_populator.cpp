/*
 * Drives a separate view in which one hero's level can be raised by one or as far as possible.
 * Setup reads the hero type, and populating then subscribes to that hero and to the balances.
 * `UpdateData` refreshes the buttons and level data at once and after each such change, so the
 * button handlers don't refresh the view themselves.
 */
#include "engine/data/type_registry.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/ui/hero_level_up.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "game/inventory/model/player_balances.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// A view for raising only a hero's level, up to the level cap of the current tier.
class RazezeUpgradeLevelViewPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<RazezeUpgradeLevelViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void UpdateData();

    Ref<RazezeDetailData> detailData;
    int heroType = 0;
};

} // namespace

void RazezeUpgradeLevelViewPopulator::RuntimeInitialize() {
    widgetData["bt_close_params"] = ListRef{"close_all_dialogs"};
    AddCallback("upgrade_1", [this] { HeroLevelUp::UpgradeOneLevel(heroType); });
    AddCallback("upgrade_max", [this] { HeroLevelUp::UpgradeToMax(heroType); });
    AddCallback("on_power_breakdown", [this] { detailData->ViewPowerBreakdown(heroType); });
}

void RazezeUpgradeLevelViewPopulator::RuntimeSetup(const ListRef& args) {
    // This must happen before `StartRuntimePopulating`, which uses the type as the key of its
    // subscription.
    ReadArguments(args, heroType);
}

void RazezeUpgradeLevelViewPopulator::StartRuntimePopulating() {
    // Watches only the entry of this hero. With a `heroType` of 3, a change to hero 7 alone
    // doesn't run `UpdateData`.
    CallNowAndOnChange(&RazezeUpgradeLevelViewPopulator::UpdateData, KeyIn(HeroStore::Instance().userHeroes, heroType),
                       PlayerBalances);
}

void RazezeUpgradeLevelViewPopulator::UpdateData() {
    const Ref<UserHero> hero = RazezeDetailData::HiredHeroOrNull(heroType);
    // Without a hired hero, the widget data stays as it is, and the dereferences below are never
    // reached.
    if (!hero)
        return;
    detailData->UpdateProgressionButtons(widgetData, *hero);
    // The maximum here is `AtMaxLevel`, whereas the level tab asks for `AtMaxLevelOfMaxRank`. A
    // hero at the current cap who can still raise it is therefore maxed in this view but not in
    // that tab.
    HeroLevelUp::Populate(widgetData, *hero, UserHeroExtension::AtMaxLevel(*hero), /*shortenNumbers=*/true);
}

void RazezeUpgradeLevelViewPopulator::Describe(Fields<RazezeUpgradeLevelViewPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("detail", &RazezeUpgradeLevelViewPopulator::detailData);
}

const Registration razezeUpgradeLevelViewPopulator([](TypeRegistry& types) {
    types.Add<RazezeUpgradeLevelViewPopulator>();
});

} // namespace Pellory
