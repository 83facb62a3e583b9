/*
 * Fills the widgets of a report about a gathering job: the job's texts and pictures, the loot, and
 * a cell with level and experience for each hero. `RuntimeSetup` has to run first, because it
 * reads the gathering record that the other methods use without a check for null.
 * `StartRuntimePopulating` then writes the data in one pass, though the building's name may be
 * replaced later, when the base class receives it. Marking the report as viewed is a separate step
 * that the view triggers.
 */
#include "engine/data/type_registry.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/resource_gathering.h"
#include "game/realm/records/resource_node.h"
#include "game/reports/model/encounter_api.h"
#include "game/reports/ui/encounter_report_ui_utility.h"
#include "game/reports/ui/report_detail_populator.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Shows what a hero has earned and learned at a job.
class GatheringReportDetailDialogPopulator final : public ReportDetailPopulator {
public:
    /// Marks the report as viewed. The view calls this once it is shown.
    void ViewGatheringReport();

    static void Describe(Fields<GatheringReportDetailDialogPopulator>& fields);

protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    // The base class uses this for the building's name and for the jump to the map, so neither may
    // happen before `resourceGathering` is set.
    RealmCoordinate Place() const override { return {resourceGathering->x, resourceGathering->y}; }
    void PopulateJob(const ResourceNode& job);
    void PopulateLoot();
    static DictionaryRef GetHeroCell(const ResourceGatheringHero& hero);

    // Filled through the field `defaultImage`, and used if the job's style has no picture.
    std::string defaultGatheringImage;

    Ref<ResourceGathering> resourceGathering;
};

constexpr const char* PAGE_TITLE = "Hangout Details";
// Differs from the constant of the same name in `EncounterReportUIUtility`, whose text is
// "Collection".
constexpr const char* DEFAULT_GATHERING_ACTIVITY = "Hangout";
constexpr const char* DEFAULT_GATHERING_ACTIVITY_SUCCESS_MESSAGE = "Collection complete!";
constexpr const char* DEFAULT_GATHERING_ACTIVITY_FAIL_MESSAGE = "Collection unsuccessful!";

} // namespace

void GatheringReportDetailDialogPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, resourceGathering);
}

void GatheringReportDetailDialogPopulator::StartRuntimePopulating() {
    const Ref<ResourceNode> job = TechTreeStore::Tables().resourceNodes[resourceGathering->resNodeId];
    widgetData["PageTitle"] = PAGE_TITLE;
    // A job that isn't in the tables is replaced by an empty node, so the default texts and
    // picture appear and the rest of the report still works. The argument is a temporary copy, so
    // `PopulateJob` must not keep references to it.
    PopulateJob(job ? *job : ResourceNode());
    widgetData["location"] = RealmUtility::FormatCoordinate(resourceGathering->x, resourceGathering->y);
    widgetData["time"] = EncounterReportUIUtility::FormatTime(resourceGathering->endTime);
    PopulateLoot();
    const ListRef heroes;
    for (const auto& [type, hero] : resourceGathering->heroes)
        heroes.Add(GetHeroCell(*hero));
    widgetData["participant"] = heroes;
    widgetData["in_home_view"] = !IRealmScene::IsShowingRealm();
    // Writes a placeholder at once and requests the real name, which marks the data as dirty again
    // when it arrives.
    PopulateBuildingName("building_name");
    SetDirty();
}

void GatheringReportDetailDialogPopulator::PopulateJob(const ResourceNode& job) {
    const Value& image = job.style.Get("activity_image");
    const auto& texts = job.copy; // The tables call texts "copy".
    // Gathering nothing counts as a failure. This only selects the caption, since the activity's
    // name is the same either way.
    const bool isFail = resourceGathering->amountGathered < 1;
    widgetData["level_site_name_txt"] = job.name;
    widgetData["site_name"] = job.name;
    widgetData["building_img"] = job.displayedAsset;
    widgetData["top_img"] = image.IsNull() ? Value(defaultGatheringImage) : image;
    widgetData["result_txt"] = texts.Get("activity", DEFAULT_GATHERING_ACTIVITY);
    // "cap" is short for "caption".
    widgetData["result_cap_txt"] =
        isFail ? texts.Get("activity_fail_message", DEFAULT_GATHERING_ACTIVITY_FAIL_MESSAGE)
               : texts.Get("activity_success_message", DEFAULT_GATHERING_ACTIVITY_SUCCESS_MESSAGE);
}

void GatheringReportDetailDialogPopulator::PopulateLoot() {
    using Factory = RewardDetailWidgetDataFactory;
    const auto extraRewards = resourceGathering->DroppedRewards();
    // Refers to the extra drops only. What was gathered has its own list below and doesn't depend
    // on this flag.
    widgetData["enable_rewards"] = !extraRewards.empty();
    widgetData["rewards_list_gathering"] = Factory::PopulateRewards(/*dataList=*/{}, extraRewards);
    // Wrapped in a list of one, so that the same factory can build both lists. The entry is made
    // even if the amount is 0.
    const std::vector<Ref<Reward>> gatheredRewards{
        New<Reward>(resourceGathering->rewardType, resourceGathering->rewardId, resourceGathering->amountGathered)};
    widgetData["stuff_gathered"] = Factory::PopulateRewards(/*dataList=*/{}, gatheredRewards);
}

DictionaryRef GatheringReportDetailDialogPopulator::GetHeroCell(const ResourceGatheringHero& hero) {
    const AccessibleTechTree& tables = TechTreeStore::Tables();
    const Ref<Hero> heroRow = tables.heroes[hero.heroType];
    // Tiers are found by the hero's type first and the tier's number second. Either row can be
    // missing, so each use below has a fallback.
    const Ref<HeroTier> tier = tables.heroTiers[hero.heroType].Get(hero.heroTier),
                        maxTier = heroRow ? HeroExtension::GetMaxTier(*heroRow) : nullptr;
    // 0 stands for an unknown tier and keeps the level bar from dividing by it.
    const int maxLevel = tier ? tier->maxLevel : 0;
    // At level 12 of 40, the text is "Level 12/40" and the bar is at 0.3. Without a tier, the text
    // ends after the slash and the bar is at 0. Experience that rises from 150 to 230 gives "+80
    // XP".
    const DictionaryRef cell{
        {"roomy_img_address",
         tier && !tier->displayedAsset.empty() ? tier->displayedAsset : UserHeroExtension::DEFAULT_ROOMY_FULL},
        {"roomy_level", hero.level},
        {"roomy_level_number", Format("Level {0}/{1}", hero.level, tier ? ToText(maxLevel) : "")},
        {"roomy_name", tier ? Value(tier->name) : Value()},
        {"xp_gained", Format("+{0} XP", hero.experienceAfter - hero.experienceBefore)},
        {"hero_rarity", heroRow ? heroRow->rarity : 1},
        {"roomy_level_bar", maxLevel < 1 ? 0 : static_cast<float>(hero.level) / static_cast<float>(maxLevel)},
        {"roomy_tier_number", hero.heroTier},
        {"roomy_max_tier_number", maxTier ? maxTier->heroTier : 1},
        {"roomy_star_tier", HeroWidgetDataFactory::PopulateStarLevel(hero.heroTier)}};
    if (heroRow)
        heroRow->style.CopyTo(cell); // Adds further pictures of the hero.
    return cell;
}

void GatheringReportDetailDialogPopulator::ViewGatheringReport() {
    // Designer data causes no request, and neither does a report that was already viewed.
    if (useDesignerData || resourceGathering->viewed)
        return;
    CombatAPI::ViewGatheringResult(resourceGathering->instanceId, /*success=*/{}, /*failure=*/{}, /*retry=*/true);
    // Set without waiting for the answer, so a further call while the request is under way doesn't
    // send it again.
    resourceGathering->viewed = true;
}

void GatheringReportDetailDialogPopulator::Describe(Fields<GatheringReportDetailDialogPopulator>& fields) {
    // The base's fields are included first. The name in the data differs from the member's name,
    // so keep the string when renaming the member.
    fields.Inherit<ReportDetailPopulator>().Add("defaultImage",
                                                &GatheringReportDetailDialogPopulator::defaultGatheringImage);
}

// Nothing reads this constant. It exists so that its constructor receives the function that
// registers the type and the method the view calls by name.
const Registration gatheringReportDetailDialogPopulator([](TypeRegistry& types) {
    types.Add<GatheringReportDetailDialogPopulator>().Method(
        "ViewGatheringReport", &GatheringReportDetailDialogPopulator::ViewGatheringReport);
});

} // namespace Pellory
