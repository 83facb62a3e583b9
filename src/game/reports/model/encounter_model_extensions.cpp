/*
 * Derives from a battle report what its views need: which side is the player's, who fought on each
 * side, the player's loot, the reward tier reached and a running summary of the fight.
 * Participants are matched to the player and to the main attacker and defender by
 * `ParticipantKey`, a pair of owner type and id. The summary starts from the heroes' recorded
 * health and replays the turns in order, because each turn's health builds on the one before. The
 * reward tier falls back on that summary when the loot doesn't name a tier.
 */
#include "game/reports/model/encounter_model_extensions.h"

#include "foundation/logging/logging.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"
#include "game/core/records/user.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

using enum EncounterParticipantSide;

// Built on each call, so it follows whichever user is logged in at the time.
ParticipantKey PlayerKey() {
    return {EncounterParticipantType::User, UserStore::Instance().UserId()};
}

// Picks the value that belongs to the given participant of a turn. The acting participant is
// checked first, so it wins if both ids are the same. An id that matches neither is logged and
// gives an empty value: 0 for a rating, an empty text for a stat.
template <class T>
T ValueOfParticipant(const EncounterTurn& turn, int64_t participantId, const T& actingValue, const T& targetValue) {
    if (participantId == turn.actingParticipantId)
        return actingValue;
    if (participantId == turn.targetParticipantId)
        return targetValue;
    Logging::LogError("Invalid participantId {0} in encounter turn {1}.", participantId, turn.turnIndex);
    return {};
}

// Also returns false if the report has no record of the acting participant. Callers then use the
// target's values, whichever side they asked for.
bool IsActingSide(const EncounterReport& report, const EncounterTurn& turn, EncounterParticipantSide side) {
    const Ref<EncounterParticipant> actingParticipant = report.encounterParticipants.Get(turn.actingParticipantId);
    return actingParticipant && actingParticipant->side == side;
}

// Applies one hero's part in a turn to the summary. Health carries over between turns: a hero who
// starts with 500 and loses 120 in turn 0 and 80 in turn 2 gets the entries 380 for turn 0 and 300
// for turn 2. A turn in which the hero doesn't appear gets no entry.
void AddTurnHero(EncounterReportSummary& summary, int turnIndex, const EncounterTurnHero& hero,
                 EncounterParticipantSide side, bool isMainParticipant) {
    int* health = summary.currentHeroHealths.Find(hero.heroId);
    // Skips a hero of whom the report has no record.
    if (!health)
        return;
    // A stat contribution is a sum of attack ratings. The values of a hero have 32 bits, and wrap if the report
    // contains absurd numbers. The current sums by side have 64 bits, and contain only this turn.
    *health = WrappingSubtract(*health, hero.heroHealthLoss);
    summary.heroHealthAfterTurnByHeroId[hero.heroId].Set(turnIndex, *health);
    int& attackRatingOfAllTurns = summary.heroStatContribution[hero.heroId];
    attackRatingOfAllTurns = WrappingAdd(attackRatingOfAllTurns, hero.heroAttackRating);
    summary.currentStatContributionBySide[side] += hero.heroAttackRating;
    // Attack ratings count for everyone on a side, but damage taken counts only for the main
    // attacker and defender.
    if (isMainParticipant)
        summary.currentDamageTakenByMainParticipantsBySide[side] += hero.heroHealthLoss;
}

// Must be called for turns in ascending order, once each, since it adds to the healths and totals
// left by earlier calls.
void AddTurn(EncounterReportSummary& summary, const EncounterReport& report, int turnIndex) {
    // Starting both sides at zero drops the previous turn's sums. After the replay, these two
    // fields therefore describe the last turn replayed.
    summary.currentStatContributionBySide = {{Defending, 0}, {Attacking, 0}};
    summary.currentDamageTakenByMainParticipantsBySide = {{Defending, 0}, {Attacking, 0}};
    for (const auto& [participantId, heroes] : report.encounterTurnHeroes.Get(turnIndex)) {
        const Ref<EncounterParticipant> participant = report.encounterParticipants.Get(participantId);
        // Without a record of the participant there is no side to credit, so their heroes are left
        // out of the turn.
        if (!participant)
            continue;
        const ParticipantKey key = EncounterParticipantExtensions::GetParticipantKey(*participant);
        const bool isMainParticipant = key == report.AttackerKey() || key == report.DefenderKey();
        for (const Ref<EncounterTurnHero>& hero : heroes)
            AddTurnHero(summary, turnIndex, *hero, participant->side, isMainParticipant);
    }
    // Runs after all heroes of the turn are added, so each total grows by the complete sum of the
    // turn exactly once.
    for (const EncounterParticipantSide side : {Defending, Attacking}) {
        summary.totalStatContributionBySide[side] += summary.currentStatContributionBySide[side];
        summary.totalDamageTakenByMainParticipantsBySide[side] +=
            summary.currentDamageTakenByMainParticipantsBySide[side];
    }
}

} // namespace

int EncounterReportSummary::TotalStatContribution() const {
    // Adds in 64 bits and clamps only at the end. Two contributions of 2,000,000,000 give
    // 2,147,483,647 instead of wrapping to a negative number.
    int64_t total = 0;
    for (const auto& [heroId, contribution] : heroStatContribution)
        total += contribution;
    return SaturatingCast<int>(total);
}

std::string EncounterParticipantExtensions::GetDisplayName(const EncounterParticipant& participant) {
    return UserExtension::FormatUsername(participant.ownerName, participant.ownerGroupName);
}

int EncounterTurnExtensions::GetParticipantAttackRating(const EncounterTurn& turn, int64_t participantId) {
    return ValueOfParticipant(turn, participantId, turn.actingHeroAttackRating, turn.targetHeroAttackRating);
}

std::string EncounterTurnExtensions::GetParticipantStat(const EncounterTurn& turn, int64_t participantId) {
    return ValueOfParticipant(turn, participantId, turn.actingHeroStat, turn.targetHeroStat);
}

auto EncounterModelExtensions::GetYoursAndTheirsSides(const EncounterReport& report) -> Sides {
    return AmIAttacking(report) ? Sides{Attacking, Defending} : Sides{Defending, Attacking};
}

bool EncounterModelExtensions::AmIAttacking(const EncounterReport& report) {
    // The player may fight on a side without being its main participant, so their own record is
    // checked first. If there is none, only the main attacker counts as attacking, and anyone else
    // is treated as being on the defending side.
    const Ref<EncounterParticipant> me = GetEncounterParticipantsByOwnerKey(report).Get(PlayerKey());
    return me ? me->side == Attacking : AmIMainAttacker(report);
}

bool EncounterModelExtensions::AmIMainAttacker(const EncounterReport& report) {
    return report.AttackerKey() == PlayerKey();
}

bool EncounterModelExtensions::AmIMainDefender(const EncounterReport& report) {
    return report.DefenderKey() == PlayerKey();
}

bool EncounterModelExtensions::IsThereADefensiveHero(const EncounterReport& report) {
    // A defender who has no heroes doesn't count.
    return std::ranges::any_of(report.encounterParticipants.Values(), [](const Ref<EncounterParticipant>& participant) {
        return participant->side == Defending && !participant->encounterHeroes.IsEmpty();
    });
}

auto EncounterModelExtensions::GetEncounterParticipantsByOwnerKey(const EncounterReport& report) -> Participants {
    // Changes the key from participant id to owner, which allows a lookup by `PlayerKey()`.
    // Participants with the same owner share one entry.
    Participants participants;
    for (const auto& [id, participant] : report.encounterParticipants)
        participants.Set(EncounterParticipantExtensions::GetParticipantKey(*participant), participant);
    return participants;
}

auto EncounterModelExtensions::GetParticipantsBySide(const EncounterReport& report) -> Dictionary<Side, Participants> {
    // Both sides get an entry even if nobody fought on them, so the result can be indexed by
    // either side.
    Dictionary<Side, Participants> bySide{{Attacking, {}}, {Defending, {}}};
    for (const auto& [id, participant] : report.encounterParticipants)
        bySide[participant->side].Set(EncounterParticipantExtensions::GetParticipantKey(*participant), participant);
    return bySide;
}

Dictionary<int64_t, Ref<EncounterHero>> EncounterModelExtensions::GetEncounterHeroes(const EncounterReport& report) {
    // Merges the heroes of all participants under their hero ids. This relies on an id being
    // unique within the report, as does the summary, which tracks health by hero id alone.
    Dictionary<int64_t, Ref<EncounterHero>> heroes;
    for (const auto& [participantId, participant] : report.encounterParticipants) {
        for (const auto& [id, hero] : participant->encounterHeroes)
            heroes.Set(id, hero);
    }
    return heroes;
}

Ref<EncounterHero> EncounterModelExtensions::GetMainHeroBySide(const EncounterReport& report, int turnIndex,
                                                               Side side) {
    // `turnIndex` must be the index of an existing turn.
    const EncounterTurn& turn = *report.encounterTurns.at(turnIndex);
    // If the requested side isn't acting, it is taken to be the target's. A turn may lack a
    // target, and the result is then null.
    const std::optional<int64_t> participantId =
        IsActingSide(report, turn, side) ? turn.actingParticipantId : turn.targetParticipantId;
    const Ref<EncounterParticipant> participant =
        participantId ? report.encounterParticipants.Get(*participantId) : nullptr;
    if (!participant || participant->encounterHeroes.IsEmpty())
        return nullptr;
    // The first hero counts as the participant's main hero.
    return participant->encounterHeroes.begin()->value;
}

std::string EncounterModelExtensions::GetStatBySide(const EncounterReport& report, int turnIndex, Side side) {
    const EncounterTurn& turn = *report.encounterTurns.at(turnIndex);
    return IsActingSide(report, turn, side) ? turn.actingHeroStat : turn.targetHeroStat;
}

std::vector<Ref<EncounterLoot>> EncounterModelExtensions::GetUserEncounterLoots(const EncounterReport& report,
                                                                                int userId) {
    // Works on a copy of the list, so filtering and sorting leave the report's own loot as it was.
    std::vector<Ref<EncounterLoot>> loots = report.encounterLoot;
    std::erase_if(loots, [userId](const Ref<EncounterLoot>& loot) {
        // The id alone isn't enough, because owners of another type may have the same number as a
        // user.
        return loot->ownerType != EncounterParticipantType::User || loot->ownerId != userId;
    });
    Sort(loots, [](const Ref<EncounterLoot>& a, const Ref<EncounterLoot>& b) {
        return RewardModelUtility::CompareSortKey(GetSortKey(*a), GetSortKey(*b));
    });
    return loots;
}

RewardSortKey EncounterModelExtensions::GetSortKey(const EncounterLoot& loot) {
    if (!RewardService::HasDetailFactory(loot.rewardType))
        return {INT32_MAX, 0}; // Comes last.
    return ICloneableRewardInfoExtensions::GetSortKey(loot);
}

int EncounterModelExtensions::GetHighestTierAwarded(const EncounterReport& report) {
    // If the defender is a rival, `defenderGroupId` is the rival's id in the table `pves`. If the defender is a player,
    // it is the id of their crew.
    const Ref<WorldPve> pve = IsPveEncounter(report) && report.defenderGroupId
                                  ? TechTreeStore::Tables().pves[*report.defenderGroupId]
                                  : nullptr;
    // Gives 0 for a fight that isn't against a rival, and for a rival who is missing in the
    // tables.
    if (!pve)
        return 0;
    for (const Ref<EncounterLoot>& loot : report.encounterLoot) {
        if (loot->rewardTier)
            return *loot->rewardTier; // All loots are rewards for the same tier.
    }
    // No loot names a tier, so it is worked out from the score of the whole fight.
    const int score = GetEncounterReportSummary(report).TotalStatContribution();
    int reachedTier = 0;
    // The last tier whose requirement is met wins, so the tiers must come in ascending order. If
    // tiers 1, 2 and 3 require 100, 500 and 1000, a score of 700 gives 2, a score of exactly 1000
    // gives 3, and a score of 99 leaves 0.
    for (const auto& [key, tier] : pve->pveRewardTiers) {
        if (tier->requiredScore <= score)
            reachedTier = tier->rewardTier;
    }
    return reachedTier;
}

EncounterReportSummary EncounterModelExtensions::GetEncounterReportSummary(const EncounterReport& report,
                                                                           std::optional<int> roundNumber) {
    EncounterReportSummary summary;
    for (const auto& [id, hero] : GetEncounterHeroes(report)) {
        summary.heroStartingHealth.Set(id, hero->heroHealth);
        summary.heroMaxHealth.Set(id, hero->HeroMaxHealth());
    }
    // A copy, so the starting values survive the replay. It has to be filled before the first
    // turn, because `AddTurnHero` skips heroes who aren't in it.
    summary.currentHeroHealths = summary.heroStartingHealth;
    summary.totalStatContributionBySide = {{Attacking, 0}, {Defending, 0}};
    summary.totalDamageTakenByMainParticipantsBySide = {{Attacking, 0}, {Defending, 0}};

    // Each round has one turn, so `roundNumber` is the index of a turn.
    const int lastTurnIndex = roundNumber.value_or(static_cast<int>(report.encounterTurns.size()) - 1);
    // The last index is included: a `roundNumber` of 2 replays turns 0, 1 and 2. Without it, a
    // report with five turns is replayed up to index 4. A report without turns gives -1, so the
    // loop doesn't run and the healths stay at their starting values.
    for (int turnIndex = 0; turnIndex <= lastTurnIndex; ++turnIndex)
        AddTurn(summary, report, turnIndex);
    return summary;
}

} // namespace Pellory
