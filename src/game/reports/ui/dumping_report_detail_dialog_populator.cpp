/*
 * Fills the view for one contribution of a hero to a fund. `RuntimeSetup` takes the report from
 * the arguments. `StartRuntimePopulating` then marks it as viewed, writes texts, images and reward
 * lists into `widgetData`, and calls `SetDirty` once at the end. The other methods read the report
 * without a null check, so the setup has to come first.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/reward_dump.h"
#include "game/realm/records/reward_dumping.h"
#include "game/reports/model/encounter_api.h"
#include "game/reports/ui/encounter_report_ui_utility.h"
#include "game/reports/ui/report_detail_populator.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Shows what a hero has brought to a fund, and what the player has received for it.
class DumpingReportDetailDialogPopulator final : public ReportDetailPopulator {
public:
    static void Describe(Fields<DumpingReportDetailDialogPopulator>& fields);

protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    // Needs the report, so it can't be called before `RuntimeSetup`.
    RealmCoordinate Place() const override { return {rewardDumping->x, rewardDumping->y}; }
    void MarkAsViewed();
    void PopulateLoot();

    // Comes from data, where `Describe` gives it the name "defaultImage".
    std::string defaultDumpingImage;

    Ref<RewardDumping> rewardDumping;
};

const LocalizedString defaultDumpingActivity(EncounterReportUIUtility::DEFAULT_DUMPING_ACTIVITY);
const LocalizedString defaultDumpingActivitySuccessMessage("Contribution complete!");
const LocalizedString defaultDumpingActivityFailMessage("Contribution unsuccessful!");

} // namespace

void DumpingReportDetailDialogPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, rewardDumping);
}

void DumpingReportDetailDialogPopulator::StartRuntimePopulating() {
    MarkAsViewed();
    // A report may lack the id of its fund. Then `dump` is null, and the image and the name of the
    // site become empty texts, while the rest of the view is filled as usual.
    const std::optional<int> dumpId = rewardDumping->rewardDumpId;
    const Ref<RewardDump> dump = dumpId ? TechTreeStore::Tables().rewardDumps[*dumpId] : nullptr;
    widgetData["top_image"] = defaultDumpingImage;
    widgetData["result_text"] = defaultDumpingActivity;
    // "cap" is short for "caption".
    widgetData["result_cap_text"] =
        rewardDumping->amountDumped != 0 ? defaultDumpingActivitySuccessMessage : defaultDumpingActivityFailMessage;
    widgetData["location_text"] = RealmUtility::FormatCoordinate(rewardDumping->x, rewardDumping->y);
    widgetData["time_text"] = EncounterReportUIUtility::FormatTime(rewardDumping->endTime);
    widgetData["building_image"] = dump ? dump->displayedAsset : "";
    widgetData["site_name_text"] = dump ? dump->name : "";
    PopulateLoot();
    widgetData["in_home_view"] = !IRealmScene::IsShowingRealm();
    PopulateBuildingName("building_name_text");
    // Comes after all the writes above, so that one update covers them.
    SetDirty();
}

void DumpingReportDetailDialogPopulator::MarkAsViewed() {
    // The flag is set below, so opening the same report object again sends no second request.
    if (rewardDumping->viewed)
        return;
    // Without an id there is nothing to send, but the report still counts as viewed here. The flag
    // doesn't wait for the answer either, as no callback is passed.
    if (rewardDumping->instanceId)
        CombatAPI::ViewDumpingResult(*rewardDumping->instanceId, /*success=*/{}, /*failure=*/{}, /*retry=*/true);
    rewardDumping->viewed = true;
}

void DumpingReportDetailDialogPopulator::PopulateLoot() {
    using Factory = RewardDetailWidgetDataFactory;
    const auto& receivedRewards = rewardDumping->rewards;
    // This flag covers only what the player has received. What the hero has brought is listed even
    // if there was no reward.
    widgetData["has_rewards"] = !receivedRewards.empty();
    widgetData["reward_list"] = Factory::PopulateRewards(/*dataList=*/{}, receivedRewards);
    // `GetRewardType` and `rewardId` say what the hero has brought to the fund.
    const std::vector<Ref<Reward>> broughtGifts{New<Reward>(rewardDumping->GetRewardType(),
                                                            rewardDumping->rewardId.value_or(0),
                                                            SaturatingCast<int64_t>(rewardDumping->amountDumped))};
    // This list has one entry even if the contribution failed and the amount is 0. A missing
    // `rewardId` becomes 0, and `SaturatingCast` limits an amount that doesn't fit into 64 bits
    // instead of letting it overflow.
    widgetData["dumped_list"] = Factory::PopulateRewards(/*dataList=*/{}, broughtGifts);
}

void DumpingReportDetailDialogPopulator::Describe(Fields<DumpingReportDetailDialogPopulator>& fields) {
    // Data uses the text "defaultImage", which differs from the member's name. Renaming the member
    // is harmless to data, but changing the text is not.
    fields.Inherit<ReportDetailPopulator>().Add("defaultImage",
                                                &DumpingReportDetailDialogPopulator::defaultDumpingImage);
}

const Registration dumpingReportDetailDialogPopulator([](TypeRegistry& types) {
    types.Add<DumpingReportDetailDialogPopulator>();
});

} // namespace Pellory
