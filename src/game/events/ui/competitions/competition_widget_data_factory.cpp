/*
 * Turns competition records into the key-value data that widgets read.
 * `PopulateCompetitionInstance` writes the general data and then the player's own data into one
 * dictionary, while the other builders return or extend lists of cells for star tiers, rank
 * rewards, ways to earn points and leaderboards. The collect button links two distant parts:
 * `FillCollectButton` writes an argument list that `CollectRewards` later reads by position, so
 * both must change together. `collectCallsInFlight` is shared by all collect buttons and outlives
 * the views. The reward data that callers pass in must belong to the same `UserCompetition` as the
 * other arguments.
 */
#include "game/events/ui/competitions/competition_widget_data_factory.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/logging/logging.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/reward.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/ui/alert_popup_populator.h"
#include "game/common/ui/rewards/reward_burst_controller.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/core/api/calls_in_flight.h"
#include "game/core/records/user.h"
#include "game/events/model/competitions/competition_api.h"
#include "game/events/model/competitions/competition_extension.h"
#include "game/events/model/competitions/competition_instance_extension.h"
#include "game/events/records/competition_leaderboard.h"
#include "game/events/ui/competitions/competition_display_setting.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/ui/ui_store_service.h"
#include "runtime/hash_set.h"
#include "runtime/numeric.h"
#include "runtime/text.h"
#include "ui/views/view_layer_pair_extension.h"

#include <algorithm>

namespace Pellory {
namespace {

using Instances = CompetitionInstanceExtension;
using RewardData = CompetitionWidgetDataFactory::ParticipantRewardData;
using TierGroup = UserCompetitionExtension::CompetitionRewardGroupData;

const LocalizedString onePoint("{0} point");
const LocalizedString manyPoints("{0} points");
const LocalizedString oneStar("{0} Star");
const LocalizedString manyStars("{0} Stars");
const LocalizedString fromPoints("{0}+ points");
const LocalizedString singleRank("#{0}");
const LocalizedString rankRange("#{0} to #{1}");
const LocalizedString collectableCountText("×{0}");

/// The ids of the competition instances whose rewards are just being collected.
CallsInFlight collectCallsInFlight;

// Scores are doubles. The cast saturates because a plain cast of a value outside the range of
// int64_t would be undefined behaviour.
std::string FormatUnshortened(double amount) {
    return LocalizationUtility::FormatDecimal(SaturatingCast<int64_t>(amount), NameOfNumber::NONE);
}

// Returns a reference to one of its arguments. Some callers pass a temporary from `Format`, which
// lives until the end of the full expression, so the result must not be kept in a reference beyond
// that.
const std::string& TextOr(const std::string& text, const std::string& fallback) {
    return text.empty() ? fallback : text;
}

// A player who hasn't joined, or who has no progress yet, counts as having a score of 0.
double ScoreOf(const Ref<UserCompetition>& userCompetition) {
    return userCompetition && userCompetition->progress ? userCompetition->progress->score : 0;
}

// Puts an empty record in place of missing properties, so that callers can read the fields without
// null checks and get their defaults. The new record isn't stored in the competition.
Ref<CompetitionProperties> PropertiesOf(const Competition& competition) {
    return competition.properties ? competition.properties : New<CompetitionProperties>();
}

Ref<CompetitionRewardProperties> PropertiesOf(const CompetitionReward& reward) {
    return reward.properties ? reward.properties : New<CompetitionRewardProperties>();
}

// Rewards are matched by their level number, not by object.
bool ContainsLevel(const std::vector<int>& levels, const CompetitionReward& reward) {
    return std::ranges::count(levels, reward.level) > 0;
}

/// Some competitions have a product, the invite, that unlocks their rewards. Fills the data of the button that offers
/// it.
void FillOfferToUnlockRewards(const DictionaryRef& data, const CompetitionProperties& properties,
                              const CompetitionDisplaySetting& settings) {
    // Set before the early return, so that a competition without an unlock product still gets a
    // definite value. It is the only key written in that case.
    data["is_invite_available"] = false;
    if (!properties.unlockProductId)
        return;
    const auto invite = StoreService::GetViewAdapterForProduct(*properties.unlockProductId);
    data["is_invite_available"] = invite != nullptr;
    // The button is also shown if the shop doesn't sell the invite. It then opens an alert that says so.
    data["buy_invite_params"] =
        invite ? UIStoreService::GetProductContentsViewParams(invite, /*fadeInBuyButton=*/false)
               : ViewLayerPairExtension::ToViewParams(
                     PelloryViewConstants::Instance().viewAlertPopup,
                     AlertPopupPopulator::BuildArgs(settings.inviteNotFoundAlertTitle,
                                                    settings.inviteNotFoundAlertMessage, LocalizedString("Continue")));
    data["premium_event_icon_address"] = properties.unlockIconAsset;
    data["premium_event_banner_bg_address"] = properties.unlockBackgroundAsset;
}

/// Says how far away the player is from the next star tier, which is the next reward for a score.
struct NextTierProgress {
    // Counted from the score to the threshold of the next tier: with 150 points and a threshold of
    // 300, this is 150.
    int64_t missingPoints;
    /// How far the progress bar of the tier's group is filled, from 0 to 1. Each tier takes up the same part of the
    /// bar, whatever score it requires.
    float groupProgress;
};

/// Returns nothing if there are no star tiers, or if the player has reached all of them. `RewardData` calls the tiers
/// fixed levels.
std::optional<NextTierProgress> ProgressToNextTier(const RewardData& rewardData, double score) {
    const Ref<CompetitionReward>& nextTier = rewardData.lowestIncompleteFixedLevel;
    // The check also protects the code below, which dereferences the next tier. Whoever fills
    // `RewardData` must set the group data together with the next tier, because the group is
    // dereferenced without a check of its own.
    if (rewardData.isAtMaxFixedLevel || !nextTier)
        return std::nullopt;
    const Ref<CompetitionReward>& reachedTier = rewardData.highestCompletedFixedLevel;
    // Before the first tier is reached, progress is measured from a score of 0.
    const int reachedThreshold = reachedTier ? reachedTier->thresholdMin : 0;
    // Widened before the subtraction, so that two distant int thresholds can't overflow.
    const int64_t pointsBetweenTiers = int64_t{nextTier->thresholdMin} - reachedThreshold;
    const int64_t missingPoints = nextTier->thresholdMin - SaturatingCast<int64_t>(score);
    // With tiers at 100 and 300 and a score of 150, 150 of 200 points are missing, which gives 1 -
    // 0.75 = 0.25. Two tiers with the same threshold would lead to a division by zero, so they
    // give 0 instead.
    const float tierProgress =
        pointsBetweenTiers > 0 ? 1 - static_cast<float>(missingPoints) / static_cast<float>(pointsBetweenTiers) : 0;

    // The progress bar covers all tiers of this group.
    const std::vector<Ref<CompetitionReward>>& tiersOfGroup = rewardData.lowestIncompleteFixedLevelGroupData->rewards;
    // The index of the next tier serves as the number of tiers already reached in this group. That
    // holds as long as the group lists its tiers in ascending order and contains the next tier. If
    // the tier weren't found, the index would be the size of the list and the bar would be full.
    const auto reachedTiersOfGroup =
        static_cast<float>(std::ranges::find(tiersOfGroup, nextTier) - tiersOfGroup.begin());
    // If the next tier is the second of four and the player is a quarter of the way to it, the bar
    // shows (1 + 0.25) / 4 = 0.3125. The clamp keeps the partial step within its own quarter, for
    // example when a negative score would make it less than 0.
    const float groupProgress =
        (reachedTiersOfGroup + std::clamp(tierProgress, 0.f, 1.f)) / static_cast<float>(tiersOfGroup.size());
    return NextTierProgress{missingPoints, groupProgress};
}

/// Writes the player's progress in the star tiers. `RewardData` calls them fixed levels.
void FillStarTiers(const DictionaryRef& data, const RewardData& rewardData, double score) {
    // Needed besides `next`, because `next` is empty both when there are no tiers and when all
    // have been reached.
    const bool hasTiers = !rewardData.fixedLevelGroups.empty();
    // This is the group of the next tier or, if all tiers have been reached, the last group.
    const std::optional<TierGroup>& group = rewardData.lowestIncompleteFixedLevelGroupData
                                                ? rewardData.lowestIncompleteFixedLevelGroupData
                                                : rewardData.highestCompletedFixedLevelGroupData;
    const std::optional<NextTierProgress> next = ProgressToNextTier(rewardData, score);
    data["enable_widget_star_rewards"] = hasTiers;
    // "achieved_reward_tier" is the level of the last tier that the player has reached, in any group. But
    // "total_reward_tiers" only counts the tiers of `group`, so views shouldn't show them together, as "2 of 3".
    data["achieved_reward_tier"] =
        rewardData.highestCompletedFixedLevel ? rewardData.highestCompletedFixedLevel->level : 0;
    // There is no group at all if the competition has no star tiers, so the total is then 0.
    data["total_reward_tiers"] = group ? group->rewards.size() : 0;
    // The singular is used for exactly one missing point. The text is empty if no tier is left to
    // reach.
    data["points_to_next_tier"] = next ? Format(next->missingPoints == 1 ? onePoint : manyPoints,
                                                FormatUnshortened(static_cast<double>(next->missingPoints)))
                                       : "";
    // Without a next tier the bar is full, even in a competition that has no tiers. Views can tell
    // the two cases apart by "enable_widget_star_rewards" and "reward_tier_maxed".
    data["reward_tier_progress_bar_value"] = next ? next->groupProgress : 1;
    data["reward_tier_maxed"] = hasTiers && !next;
}

// Writes the state of the collect button and the arguments that it passes to `CollectRewards`. A
// player who hasn't joined is treated like one with nothing to collect.
void FillCollectButton(const DictionaryRef& data, const Ref<CompetitionInstance>& instance,
                       const Ref<UserCompetition>& userCompetition) {
    const std::vector<int> levels = userCompetition ? userCompetition->uncollectedLevels : std::vector<int>();
    const bool isSingle = levels.size() == 1;
    // Without a level among the arguments, the button collects all rewards that the player can collect.
    ListRef arguments{instance};
    // The level must come directly after the instance, because `CollectRewards` reads it at index
    // 1. With uncollected levels {3} the list is [instance, 3]; with {2, 3} it is just [instance].
    if (isSingle)
        arguments.Add(levels[0]);
    data["enable_collect_rewards"] = !levels.empty();
    data["collectable_reward_count"] = levels.size();
    data["collectable_reward_text"] = levels.empty() ? "" : Format(collectableCountText, levels.size());
    // A tier can be named only if there is exactly one. With several, views have the count and its
    // text instead.
    data["collectable_reward_tier"] = isSingle ? Value(levels[0]) : Value("");
    // The value is null if there is nothing to collect, so the button gets no arguments that could
    // start a call.
    data["bt_collect_rewards"] = levels.empty() ? Value() : Value(arguments);
}

// Used for star tiers and rank rewards alike, so that both lists leave out hidden rewards and use
// the same kinds of cells. If the instance can't be found, the rewards are described without a
// start date.
ListRef DescribeRewards(const CompetitionReward& reward, const UserCompetition& userCompetition) {
    const Ref<CompetitionInstance> instance = UserCompetitionExtension::GetCompetitionInstance(userCompetition);
    return RewardDetailWidgetDataFactory::PopulateRewardDescriptions(
        /*dataList=*/{}, reward.rewards, /*shouldRemoveHiddenRewards=*/true, /*useSubCellIdentifiers=*/true,
        instance ? std::optional<int64_t>(instance->progressionStartDate) : std::nullopt);
}

/// Returns the widget data of a star tier. `RewardData` calls these tiers fixed levels.
DictionaryRef BuildTierData(const CompetitionReward& tier, const TierGroup& group,
                            const UserCompetition& userCompetition, const RewardData& rewardData) {
    const Ref<CompetitionRewardProperties> properties = PropertiesOf(tier);
    const std::string points = FormatUnshortened(tier.thresholdMin);
    const bool isAchieved = rewardData.completedFixedLevels.Contains(tier.level);
    const bool areRewardsUnlocked = userCompetition.globalCollectUnlocked;
    // While the rewards are locked, this marks the tiers whose rewards the player could collect after unlocking them.
    const bool isCollectable = areRewardsUnlocked ? ContainsLevel(userCompetition.uncollectedLevels, tier) : isAchieved;
    // Texts from the tier's properties take precedence. Otherwise the title comes from the level,
    // such as "1 Star" or "3 Stars", and the subtitle from the threshold, such as "500+ points".
    // The star and the icon exclude each other: the star is shown when the tier has no icon of its
    // own. The maximum tier is the last one of its group, so with several groups more than one
    // cell can carry that mark.
    return {{"reward_title", TextOr(properties->title, Format(tier.level == 1 ? oneStar : manyStars, tier.level))},
            {"reward_subtitle", TextOr(properties->subtitle, Format(fromPoints, points))},
            {"stars", tier.level},
            {"enable_star", properties->icon.empty()},
            {"icon", properties->icon},
            {"enable_icon", !properties->icon.empty()},
            {"points", points},
            {"points_number", tier.thresholdMin},
            {"reward_items_list", DescribeRewards(tier, userCompetition)},
            {"enable_value_achieved_tier", isAchieved},
            {"enable_value_current_tier",
             rewardData.lowestIncompleteFixedLevel && rewardData.lowestIncompleteFixedLevel->level == tier.level},
            {"enable_value_max_tier", group.rewards.back()->level == tier.level},
            {"enable_value_collected", ContainsLevel(userCompetition.levelsCollected, tier)},
            {"enable_value_collectable", isCollectable}};
}

// For these rewards the thresholds are ranks, not scores. A missing maximum means a single rank,
// so 1 without a maximum, or 1 to 1, gives "#1", and 2 to 5 gives "#2 to #5". The maximum is
// dereferenced only when it differs from the minimum, which implies that it is set.
std::string TitleOfRanks(const CompetitionReward& rankReward) {
    return rankReward.thresholdMax.value_or(rankReward.thresholdMin) == rankReward.thresholdMin
               ? Format(singleRank, rankReward.thresholdMin)
               : Format(rankRange, rankReward.thresholdMin, *rankReward.thresholdMax);
}

/// Returns the groups of the actions that earn points for this player. Actions without a group also belong together, as
/// the group null.
HashSet<std::optional<int>> ScoringActionGroupIds(const CompetitionProperties& properties,
                                                  const Ref<UserCompetition>& userCompetition) {
    HashSet<std::optional<int>> ids;
    for (const Ref<CompetitionAction>& action : properties.actionsDescription) {
        // Several actions may share a group; the set keeps its id once. Null entries in the list
        // of actions are skipped.
        if (action && CompetitionWidgetDataFactory::IsActionFor(*action, userCompetition))
            ids.Add(action->actionGroupId);
    }
    return ids;
}

/// Returns a set with all ways to earn points, for a competition that doesn't define any sets.
Ref<CompetitionActionGroupSet> CreateSetOfAllActions(const HashSet<std::optional<int>>& actionGroupIds) {
    const auto set = New<CompetitionActionGroupSet>();
    set->title = LocalizedString("Other");
    // The ids may include null, so actions without a group are covered as well. If there are no
    // ids, the set stays empty, which `PopulateCompetitionActionGroupSets` allows for.
    set->actionGroupIds = actionGroupIds.ToVector();
    return set;
}

// Adds one cell for each row, in the given order and behind whatever the list already holds. It
// doesn't clear the list, so a caller that wants to replace the rows must do that first. The rows
// must not be null, since each is dereferenced.
template <class Row>
void AppendRows(const ListRef& cells, const std::vector<Ref<Row>>& rows, DictionaryRef (*buildRow)(const Row&)) {
    for (const Ref<Row>& row : rows)
        cells.Add(buildRow(*row));
}

DictionaryRef AvatarData(const Ref<User>& user) {
    return AvatarWidgetPopulator::PopulateWidgetData(user->avatarId, user);
}

// Runs when the player taps a collect button. It reads the arguments, checks that the player takes
// part, and sends one call for the instance.
void CollectRewards(const ListRef& arguments) {
    const auto instance = arguments.Get(0).As<Ref<CompetitionInstance>>();
    // The button appends itself to the arguments from "bt_collect_rewards". If the player can collect only one reward,
    // they also contain its level. Without a level, the server grants all rewards that the player can collect.
    const bool hasLevel = arguments.Count() > 2;
    const auto level = hasLevel ? arguments.Get(1).As<std::optional<int>>() : std::nullopt;
    const int buttonPosition = hasLevel ? 2 : 1;
    // Kept as a handle because the node may be gone by the time the server answers.
    const auto button = arguments.Get(buttonPosition).As<Handle<SceneNode>>();
    // Looked up at the time of the tap, so the participant id comes from the current state and not
    // from the time when the button's data was written.
    const Ref<UserCompetition> userCompetition = Instances::GetUserCompetition(*instance);
    // Must come before the call is marked as begun. An exception after that point would leave the
    // instance marked, and later taps would be ignored.
    if (!userCompetition || !userCompetition->participantId)
        throw InvalidOperationError("User is not participating in this competition");
    // The key is the instance, not the level. While one level of a competition is being collected,
    // taps for its other levels are ignored too, but other competitions can be collected at the
    // same time.
    if (collectCallsInFlight.Contains(instance->instanceId))
        return;
    // Ignores further taps until the call has ended: `endCallThen` wraps a callback, so that the call is marked as
    // ended before it runs.
    const auto endCallThen = collectCallsInFlight.Begin(instance->instanceId);
    // Captures the button by value, since this runs after `CollectRewards` has returned. An empty
    // answer reveals nothing.
    const auto reveal = [button](const Ref<RewardCollectingPacket>& answer) {
        if (answer)
            BurstRewardRevealUtility::RevealRewards(answer->collectedRewards, button);
    };
    // Both outcomes have to go through `endCallThen`. If the failure callback weren't wrapped, a
    // failed call would keep the instance marked and block the player from trying again.
    CompetitionAPI::CollectRewards(instance->instanceId, *userCompetition->participantId, level, endCallThen(reveal),
                                   endCallThen(GetPlayerFacingFailureCallback()), /*retry=*/true);
}

} // namespace

void CompetitionWidgetDataFactory::PopulateCompetitionInstance(
    const DictionaryRef& data, const Ref<CompetitionInstance>& instance, const Ref<UserCompetition>& userCompetition,
    const ParticipantRewardData& rewardData, const CompetitionDisplaySetting& settings, bool withoutUserData) {
    // Catches a caller that pairs the standing from one run with another run, which would show the
    // wrong score and rewards. A missing standing is allowed and means that the player hasn't
    // joined.
    if (userCompetition && userCompetition->competitionInstanceId != instance->instanceId)
        throw ArgumentError("Mismatched competition instance and user competition");
    const Ref<Competition> competition = Instances::GetCompetition(*instance);
    // If the competition can't be found, the general keys are left out, but the player's part
    // below is still written.
    if (competition)
        PopulateGeneralData(data, *competition, *instance, settings);
    // With `withoutUserData`, the player's keys aren't touched at all, so values that the
    // dictionary already holds for them remain.
    if (!withoutUserData)
        PopulateUserCompetition(data, competition, instance, userCompetition, rewardData);
}

// Writes what is the same for every player: texts, images, phase, countdown and the offer to
// unlock rewards. It works without a `UserCompetition`.
void CompetitionWidgetDataFactory::PopulateGeneralData(const DictionaryRef& data, const Competition& competition,
                                                       const CompetitionInstance& instance,
                                                       const CompetitionDisplaySetting& settings) {
    const Ref<CompetitionProperties> properties = PropertiesOf(competition);
    const Ref<AbstractTimerTracker> countdown = Instances::GetTimerTracker(instance);
    data["competition_title"] = competition.title;
    data["description"] = competition.description;
    data["competition_detail_image"] = TextOr(properties->detailImage, settings.defaultDetailImage);
    data["competition_list_image"] = TextOr(properties->listImage, settings.defaultListImage);
    data["competition_npc_image"] = properties->npcImage;
    // This image has no default in the settings, unlike the detail and list images, so views need
    // a flag to hide it.
    data["enable_npc_image"] = !properties->npcImage.empty();
    // Either a border image or a border text is enough to make a competition special. The lines
    // below then fill in the missing one from the settings, so a competition with just a text
    // still gets a border.
    data["enable_competition_special"] = !properties->borderImage.empty() || !properties->borderText.empty();
    data["border_image"] = TextOr(properties->borderImage, settings.defaultBorderImage);
    data["border_text"] = TextOr(properties->borderText, settings.defaultBorderText);
    // The three phase flags are asked separately from the instance, and no order of the phases is
    // assumed here.
    data["enable_competition_active"] = Instances::IsRunning(instance);
    data["enable_competition_upcoming"] = !Instances::HasStarted(instance);
    data["enable_competition_past"] = Instances::HasEnded(instance);
    // Both keys get the same countdown. The views decide how to format it.
    data[ABBREVIATED_TIMER_KEY] = TimerWidgetPopulator::PopulateWidgetData(countdown);
    data[NUMERIC_TIMER_KEY] = TimerWidgetPopulator::PopulateWidgetData(countdown);
    // The detail view gets the id and not the instance, so it has to look up the record itself.
    data["bt_competition_detail_params"] = ListRef{instance.instanceId};
    // Both conditions matter: a competition that takes submitted scores offers the button just
    // while it is running.
    data["can_submit_score"] =
        Instances::IsRunning(instance) && CompetitionPropertiesExtension::CanSubmitScore(*properties);
    data["navigation_link_params"] = DictionaryRef{{"competition_id", ToText(competition.id)}};
    FillOfferToUnlockRewards(data, *properties, settings);
}

// Writes what depends on the player. Both `competition` and `userCompetition` may be null. Without
// a `UserCompetition` the score is 0, there is no rank, and nothing can be collected.
void CompetitionWidgetDataFactory::PopulateUserCompetition(const DictionaryRef& data,
                                                           const Ref<Competition>& competition,
                                                           const Ref<CompetitionInstance>& instance,
                                                           const Ref<UserCompetition>& userCompetition,
                                                           const ParticipantRewardData& rewardData) {
    const double score = ScoreOf(userCompetition);
    // The rank can be missing even when there is progress, so it stays optional and has its own
    // flag, "enable_value_your_rank".
    const std::optional<int> rank =
        userCompetition && userCompetition->progress ? userCompetition->progress->rank : std::nullopt;
    data["enable_leaderboard"] = CompetitionExtension::HasLeaderboards(competition);
    data["enable_value_your_rank"] = rank.has_value();
    data["your_rank"] = rank ? ToText(*rank) : "";
    // In some competitions, the rewards are locked until a product unlocks them.
    data["is_event_locked"] = userCompetition && UserCompetitionExtension::CanUnlock(*userCompetition);
    data["total_points"] = Format(manyPoints, FormatUnshortened(score));
    // The same score as a number, beside the formatted text.
    data["total_points_number"] = score;
    FillStarTiers(data, rewardData, score);
    FillCollectButton(data, instance, userCompetition);
}

// For a view that has no competition to show. The timer keys are still written, with data built
// from no countdown.
void CompetitionWidgetDataFactory::PopulateEmptyCompetitionInstance(const DictionaryRef& data) {
    data[ABBREVIATED_TIMER_KEY] = TimerWidgetPopulator::PopulateWidgetData(nullptr);
    data[NUMERIC_TIMER_KEY] = TimerWidgetPopulator::PopulateWidgetData(nullptr);
}

// Puts the tiers of all groups into one flat list, in the order of the groups. Each cell is still
// built with its own group, which decides whether it is marked as the maximum tier.
ListRef CompetitionWidgetDataFactory::PopulateUserCompetitionFixedLevels(const Ref<UserCompetition>& userCompetition,
                                                                         const ParticipantRewardData& rewardData) {
    // The constant is the reference, not the list behind it, so cells can still be added.
    const ListRef tiers;
    if (!userCompetition)
        return tiers;
    // "Fixed levels" are the star tiers.
    for (const TierGroup& group : rewardData.fixedLevelGroups) {
        for (const Ref<CompetitionReward>& tier : group.rewards)
            tiers.Add(BuildTierData(*tier, group, *userCompetition, rewardData));
    }
    return tiers;
}

ListRef
CompetitionWidgetDataFactory::PopulateUserCompetitionLeaderboardLevels(const Ref<UserCompetition>& userCompetition,
                                                                       const ParticipantRewardData& rewardData,
                                                                       const CompetitionDisplaySetting& settings) {
    const ListRef cells;
    if (!userCompetition)
        return cells;
    // These rewards depend on the final rank instead of a score, so they come from
    // `leaderboardLevels` and not from the tier groups.
    for (const Ref<CompetitionReward>& rankReward : rewardData.leaderboardLevels) {
        const Ref<CompetitionRewardProperties> properties = PropertiesOf(*rankReward);
        // Uses many of the keys from `BuildTierData`, so the star is switched off explicitly. An
        // icon is shown in every cell because the settings supply a default. Unlike there, a
        // reward counts as collectable only if its level is among the uncollected ones, even while
        // rewards are locked.
        cells.Add(DictionaryRef{
            {"reward_title", TextOr(properties->title, TitleOfRanks(*rankReward))},
            {"reward_subtitle", properties->subtitle},
            {"stars", 0},
            {"enable_star", false},
            {"icon", TextOr(properties->icon, settings.defaultLeaderboardIcon)},
            {"enable_icon", true},
            {"threshold_min", rankReward->thresholdMin},
            {"threshold_max", rankReward->thresholdMax},
            {"reward_items_list", DescribeRewards(*rankReward, *userCompetition)},
            {"enable_value_collected", ContainsLevel(userCompetition->levelsCollected, *rankReward)},
            {"enable_value_collectable", ContainsLevel(userCompetition->uncollectedLevels, *rankReward)}});
    }
    return cells;
}

// An action without a class is open to everyone. One with a class counts just for players of that
// class, and therefore not for someone who hasn't joined.
bool CompetitionWidgetDataFactory::IsActionFor(const CompetitionAction& action,
                                               const Ref<UserCompetition>& userCompetition) {
    return !action.classId || (userCompetition && *action.classId == userCompetition->classId);
}

// Lists the sets of actions with which this player can earn points. A set is kept if at least one
// of its groups has a suitable action: if groups 2 and null score, a set with {1, 2} is shown and
// one with {3} is left out.
ListRef CompetitionWidgetDataFactory::PopulateCompetitionActionGroupSets(const Competition& competition,
                                                                         const Ref<UserCompetition>& userCompetition,
                                                                         const CompetitionDisplaySetting& settings) {
    const Ref<CompetitionProperties> properties = PropertiesOf(competition);
    // The id null stands for all actions without a group.
    const HashSet<std::optional<int>> scoringGroupIds = ScoringActionGroupIds(*properties, userCompetition);
    // A copy, because a set may be added below and the shared properties of the competition must
    // not change.
    std::vector<Ref<CompetitionActionGroupSet>> sets = properties->actionsDescriptionSets;
    if (sets.empty())
        sets.push_back(CreateSetOfAllActions(scoringGroupIds));
    const ListRef waysToEarnPoints;
    for (const Ref<CompetitionActionGroupSet>& set : sets) {
        // If no action earns points for this player, the set that was created above is rightly empty.
        const bool isWronglyEmpty = set && set->actionGroupIds.empty() && !scoringGroupIds.IsEmpty();
        if (!set || isWronglyEmpty) {
            Logging::LogError("Found empty action group set in competition: {0}. This needs a data fix!",
                              competition.id);
            continue;
        }
        // For an empty set this is false. The set created above for a player without any scoring
        // action is thus dropped silently, and the returned list is empty.
        if (std::ranges::any_of(set->actionGroupIds,
                                [&](std::optional<int> id) { return scoringGroupIds.Contains(id); })) {
            waysToEarnPoints.Add(DictionaryRef{{"way_name", set->title},
                                               {"way_icon", TextOr(set->icon, settings.defaultActionSetIcon)},
                                               {"bt_way_to_earn_point", ListRef{userCompetition, set}}});
        }
    }
    return waysToEarnPoints;
}

// Builds a row for a competition between single players. The rank also serves as the identifier of
// the row.
DictionaryRef CompetitionWidgetDataFactory::GetCompetitionParticipantLeaderboardData(
    const CompetitionLeaderboardParticipant& participant) {
    return {{"cell_identifier", "player_list"},
            {"data_identifier", participant.rank},
            {"player_rank", participant.rank},
            {"player_name", participant.participantName},
            {"avatar", AvatarData(CompetitionLeaderboardParticipantExtension::ToUser(participant))},
            {"player_points", FormatUnshortened(participant.score)},
            {"enable_widget_you", participant.isOwnParticipant}};
}

// Builds a row for a competition between crews. It has its own cell and its own key names, with
// the group's tag in place of an avatar, so it can't be swapped with the row for players.
DictionaryRef CompetitionWidgetDataFactory::GetGroupCompetitionParticipantLeaderboardData(
    const CompetitionLeaderboardParticipant& participant) {
    return {{"cell_identifier", "crew_list"},
            {"data_identifier", participant.rank},
            {"rank", participant.rank},
            {"crew_name", participant.participantName},
            {"crew_tag", participant.groupTag},
            {"crew_points", FormatUnshortened(participant.score)},
            {"enable_widget_you", participant.isOwnParticipant}};
}

// Builds a row for one contribution. Most keys match those of the row for players, but it names no
// cell, and its identifier is the contribution's id instead of the rank.
DictionaryRef CompetitionWidgetDataFactory::GetParticipantContributionLeaderboardData(
    const ParticipantContributionLeaderboardItem& item) {
    return {{"data_identifier", item.contributionId},
            {"player_rank", item.rank},
            {"player_name", item.name},
            {"avatar", AvatarData(ParticipantContributionLeaderboardItemExtension::ToUser(item))},
            {"player_points", FormatUnshortened(item.amount)},
            {"enable_widget_you", item.isOwnContribution}};
}

// Like the two methods below, this just picks the row builder; `AppendRows` extends the caller's
// list.
void CompetitionWidgetDataFactory::PopulateCompetitionLeaderboardParticipants(
    const ListRef& cells, const CompetitionLeaderboard& leaderboard) {
    AppendRows(cells, leaderboard.leaderboard, &GetCompetitionParticipantLeaderboardData);
}

void CompetitionWidgetDataFactory::PopulateGroupCompetitionLeaderboardParticipants(
    const ListRef& cells, const CompetitionLeaderboard& leaderboard) {
    AppendRows(cells, leaderboard.leaderboard, &GetGroupCompetitionParticipantLeaderboardData);
}

void CompetitionWidgetDataFactory::PopulateParticipantContributionLeaderboard(
    const ListRef& cells, const ParticipantContributionLeaderboard& contributions) {
    AppendRows(cells, contributions.leaderboard, &GetParticipantContributionLeaderboardData);
}

// The handler is a free function without captured state, so it stays valid after the view that
// registered it is gone. It expects the arguments from "bt_collect_rewards", followed by the
// button.
ViewCallback CompetitionWidgetDataFactory::GetCollectRewardsHandler() {
    return &CollectRewards;
}

} // namespace Pellory
