/*
 * Ties names to members for the rules and the look of a competition, and defines the order of its
 * actions. The properties record is the root: it refers to the leaderboard types, contribution
 * types, actions and action sets described above it. Only the ordering of actions depends on
 * anything outside the records, namely the current culture.
 */
#include "game/events/records/competition_properties.h"

#include "foundation/localization/localization_service.h"
#include "game/events/records/competition_reward.h"
#include "runtime/fields.h"
#include "runtime/sort.h"

namespace Pellory {

void CompetitionLeaderboardType::Describe(Fields<CompetitionLeaderboardType>& fields) {
    fields.Add("type", &CompetitionLeaderboardType::type).Add("name", &CompetitionLeaderboardType::name);
}

void ContributionTypeInfo::Describe(Fields<ContributionTypeInfo>& fields) {
    fields.Add("scope", &ContributionTypeInfo::scope).Add("name", &ContributionTypeInfo::name);
}

// Each key counts only if the ones before it are equal. With sort ranks 1 and 2, the ranks alone
// decide; with equal ranks, the points do, and the description breaks the last tie.
int CompetitionAction::CompareTo(const CompetitionAction& other) const {
    if (sortRank != other.sortRank)
        return Compare(sortRank, other.sortRank);
    // The order of texts depends on the culture, so a list sorted under one culture may need
    // sorting again after a change.
    const Culture& culture = LocalizationService::CurrentCultureInfo();
    // `points` is text, so digits are compared from the left in the usual text order: "10" comes
    // before "9".
    const int order = culture.Compare(points, other.points);
    return order != 0 ? order : culture.Compare(description, other.description);
}

void CompetitionAction::Describe(Fields<CompetitionAction>& fields) {
    fields.Add("class_id", &CompetitionAction::classId)
        .Add("action_group_id", &CompetitionAction::actionGroupId)
        .Add("sort_rank", &CompetitionAction::sortRank)
        .Add("action_hook_type", &CompetitionAction::actionHookType)
        .Add("description", &CompetitionAction::description)
        .Add("points", &CompetitionAction::points)
        .Add("action_target_id", &CompetitionAction::actionTargetId);
}

// An entry of `action_group_ids` may itself be empty. Two empty optionals compare as equal, so
// such an entry matches an action that has no group.
void CompetitionActionGroupSet::Describe(Fields<CompetitionActionGroupSet>& fields) {
    fields.Add("title", &CompetitionActionGroupSet::title)
        .Add("icon", &CompetitionActionGroupSet::icon)
        .Add("action_group_ids", &CompetitionActionGroupSet::actionGroupIds);
}

// `participant_fn` and `ui_type` are plain strings, not enums, so they can hold values beyond the
// constants in the header.
void CompetitionProperties::Describe(Fields<CompetitionProperties>& fields) {
    fields.Add("participant_fn", &CompetitionProperties::participantFn)
        .Add("leaderboards", &CompetitionProperties::leaderboards)
        .Add("contributions", &CompetitionProperties::contributions)
        .Add("actions_description", &CompetitionProperties::actionsDescription)
        .Add("reward_groups", &CompetitionProperties::rewardGroups)
        .Add("unlock_background_asset", &CompetitionProperties::unlockBackgroundAsset)
        .Add("unlock_icon_asset", &CompetitionProperties::unlockIconAsset)
        .Add("unlock_product_id", &CompetitionProperties::unlockProductId)
        .Add("sort_rank", &CompetitionProperties::sortRank)
        .Add("list_image", &CompetitionProperties::listImage)
        .Add("detail_image", &CompetitionProperties::detailImage)
        .Add("npc_image", &CompetitionProperties::npcImage)
        .Add("border_image", &CompetitionProperties::borderImage)
        .Add("border_text", &CompetitionProperties::borderText)
        .Add("actions_description_sets", &CompetitionProperties::actionsDescriptionSets)
        .Add("ui_type", &CompetitionProperties::uiType)
        .Add("snapshot_attribute_groups", &CompetitionProperties::snapshotAttributeGroups);
}

} // namespace Pellory
