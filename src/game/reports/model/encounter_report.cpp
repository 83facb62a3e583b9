/*
 * Ties the structs of an encounter report to the string keys of their serialized fields, and
 * defines the result sets and the stat lookup that the headers declare. Each Describe only
 * registers pairs of key and member pointer. The structs nest through their members: a packet
 * holds reports, and a report holds participants with their heroes, turns, contributions and loot.
 * The keys are the contract with the server that sends the reports, so a member can be renamed
 * freely, but its key can't.
 */
#include "game/reports/model/encounter_report.h"

#include "runtime/fields.h"
#include "runtime/without_nulls.h"

namespace Pellory {

// Finds the stat by its key in `heroStats`. Callers can't tell a missing stat from one whose value
// is 0, which matters before dividing by the maximum health.
int EncounterHero::StatValue(std::string_view name) const {
    const Ref<EncounterHeroStat> stat = heroStats.Get(name);
    return stat ? stat->value : 0;
}

// Both values are also in INTERRUPTED_RESULTS, so a withdrawal counts as interrupted too. Code
// that treats the two cases differently has to test for the withdrawal first, and a new kind of
// withdrawal belongs in both sets.
const HashSet<EncounterReport::Result> EncounterReport::WITHDRAW_RESULTS{Result::VpWithdraw, Result::PveWithdraw};
// IsInterrupted checks for membership in this set. Only None, Normal and PveKill are left out, and
// a result newly added to the enum counts as not interrupted until it is listed here.
const HashSet<EncounterReport::Result> EncounterReport::INTERRUPTED_RESULTS{Result::PveInvalid,
                                                                            Result::PveShield,
                                                                            Result::BouncedMarchesDisabled,
                                                                            Result::BouncedPvpMarchesDisabled,
                                                                            Result::VpShield,
                                                                            Result::VpTeleport,
                                                                            Result::VpInvalid,
                                                                            Result::VpDespawning,
                                                                            Result::VpMoved,
                                                                            Result::VpWithdraw,
                                                                            Result::PveWithdraw};

// The stat's name is both a field here and the key of the entry in `heroStats`. StatValue goes by
// the key and doesn't look at this field.
void EncounterHeroStat::Describe(Fields<EncounterHeroStat>& fields) {
    fields.Add("stat", &EncounterHeroStat::stat).Add("value", &EncounterHeroStat::value);
}

void EncounterHero::Describe(Fields<EncounterHero>& fields) {
    // The participant id leads from a hero back to their entry in the report's participants, which
    // is how the owner type of a hero is found. Only the stats are read through WithoutNulls, as
    // they are the only member here that holds references.
    fields.Add("id", &EncounterHero::id)
        .Add("participant_id", &EncounterHero::participantId)
        .Add("hero_type", &EncounterHero::heroType)
        .Add("hero_rank", &EncounterHero::heroRank)
        .Add("hero_tier", &EncounterHero::heroTier)
        .Add("hero_level", &EncounterHero::heroLevel)
        .Add("hero_health", &EncounterHero::heroHealth)
        .Add<WithoutNulls>("hero_stats", &EncounterHero::heroStats);
}

void EncounterParticipant::Describe(Fields<EncounterParticipant>& fields) {
    // `id` and `owner_id` are different things: heroes refer to the participant's id, while a
    // ParticipantKey is made of the owner type and the owner id. The optional members keep a
    // missing value distinct from 0.
    fields.Add("id", &EncounterParticipant::id)
        .Add("owner_type", &EncounterParticipant::ownerType)
        .Add("owner_id", &EncounterParticipant::ownerId)
        .Add("owner_type_id", &EncounterParticipant::ownerTypeId)
        .Add("owner_name", &EncounterParticipant::ownerName)
        .Add("owner_group_id", &EncounterParticipant::ownerGroupId)
        .Add("owner_group_name", &EncounterParticipant::ownerGroupName)
        .Add("owner_avatar_id", &EncounterParticipant::ownerAvatarId)
        .Add("owner_avatar_type", &EncounterParticipant::ownerAvatarType)
        .Add("side", &EncounterParticipant::side)
        .Add<WithoutNulls>("encounter_heroes", &EncounterParticipant::encounterHeroes)
        .Add("withdraw_time", &EncounterParticipant::withdrawTime);
}

void EncounterTurn::Describe(Fields<EncounterTurn>& fields) {
    // Most values come in pairs, one for the acting and one for the target side. Key and member
    // must name the same side: where both members of a pair have the same type, a mix-up would
    // still compile and would swap the two heroes' values.
    fields.Add("turn_index", &EncounterTurn::turnIndex)
        .Add("acting_participant_id", &EncounterTurn::actingParticipantId)
        .Add("target_participant_id", &EncounterTurn::targetParticipantId)
        .Add("acting_hero_id", &EncounterTurn::actingHeroId)
        .Add("target_hero_id", &EncounterTurn::targetHeroId)
        .Add("acting_hero_stat", &EncounterTurn::actingHeroStat)
        .Add("target_hero_stat", &EncounterTurn::targetHeroStat)
        .Add("acting_hero_attack_rating", &EncounterTurn::actingHeroAttackRating)
        .Add("target_hero_attack_rating", &EncounterTurn::targetHeroAttackRating)
        .Add("acting_hero_health_loss", &EncounterTurn::actingHeroHealthLoss)
        .Add("target_hero_health_loss", &EncounterTurn::targetHeroHealthLoss)
        .Add("acting_hero_victory", &EncounterTurn::actingHeroVictory);
}

// Describes a single hero's part in a turn, without the acting and target pairs of EncounterTurn.
// It has no participant id, because the report already groups these records by turn and then by
// participant.
void EncounterTurnHero::Describe(Fields<EncounterTurnHero>& fields) {
    fields.Add("encounter_instance_id", &EncounterTurnHero::encounterInstanceId)
        .Add("turn_index", &EncounterTurnHero::turnIndex)
        .Add("hero_id", &EncounterTurnHero::heroId)
        .Add("hero_stat", &EncounterTurnHero::heroStat)
        .Add("hero_attack_rating", &EncounterTurnHero::heroAttackRating)
        .Add("hero_health_loss", &EncounterTurnHero::heroHealthLoss);
}

void EncounterTurnContribution::Describe(Fields<EncounterTurnContribution>& fields) {
    // `value` can't be read without `math_type`, which says whether it is a share of a base stat
    // or an amount. For contributions of type SKILL, `contribution_id` is compared with the ids of
    // skills, and a missing `hero_source_type` is taken as SOURCE_TYPE_HERO.
    fields.Add("encounter_instance_id", &EncounterTurnContribution::encounterInstanceId)
        .Add("turn_index", &EncounterTurnContribution::turnIndex)
        .Add("participant_id", &EncounterTurnContribution::participantId)
        .Add("hero_id", &EncounterTurnContribution::heroId)
        .Add("contribution_type", &EncounterTurnContribution::contributionType)
        .Add("contribution_id", &EncounterTurnContribution::contributionId)
        .Add("math_type", &EncounterTurnContribution::mathType)
        .Add("value", &EncounterTurnContribution::value)
        .Add("hero_type", &EncounterTurnContribution::heroType)
        .Add("hero_rank", &EncounterTurnContribution::heroRank)
        .Add("hero_tier", &EncounterTurnContribution::heroTier)
        .Add("hero_source_type", &EncounterTurnContribution::heroSourceType);
}

void EncounterLoot::Describe(Fields<EncounterLoot>& fields) {
    // Inherit brings in the fields of the Reward base, and the lines after it cover only what
    // EncounterLoot adds. Owner type and owner id are needed together to tell whose loot it is, as
    // a player and a rival could share a number.
    fields.Inherit<Reward>()
        .Add("owner_type", &EncounterLoot::ownerType)
        .Add("owner_id", &EncounterLoot::ownerId)
        .Add("reward_tier", &EncounterLoot::rewardTier)
        .Add("drop_type", &EncounterLoot::dropType)
        .Add("amount_not_collected", &EncounterLoot::amountNotCollected);
}

void EncounterReport::Describe(Fields<EncounterReport>& fields) {
    // The attacker and defender ids are owner ids, so AttackerKey and DefenderKey can be compared
    // with the keys of participants, but not with participant ids. The contributions nest by turn
    // index, participant id and contribution type: those of participant 7 in turn 2 are under 2,
    // then 7. Participants are read through WithoutNulls, and code such as GetEncounterContext
    // dereferences them without a check.
    fields.Add("instance_id", &EncounterReport::instanceId)
        .Add("conflict_type", &EncounterReport::conflictType)
        .Add("attacker_type", &EncounterReport::attackerType)
        .Add("attacker_id", &EncounterReport::attackerId)
        .Add("attacker_name", &EncounterReport::attackerName)
        .Add("attacker_group_id", &EncounterReport::attackerGroupId)
        .Add("attacker_group_name", &EncounterReport::attackerGroupName)
        .Add("attacker_avatar_id", &EncounterReport::attackerAvatarId)
        .Add("attacker_avatar_type", &EncounterReport::attackerAvatarType)
        .Add("defender_type", &EncounterReport::defenderType)
        .Add("defender_id", &EncounterReport::defenderId)
        .Add("defender_name", &EncounterReport::defenderName)
        .Add("defender_group_id", &EncounterReport::defenderGroupId)
        .Add("defender_group_name", &EncounterReport::defenderGroupName)
        .Add("defender_avatar_id", &EncounterReport::defenderAvatarId)
        .Add("defender_avatar_type", &EncounterReport::defenderAvatarType)
        .Add("site_type", &EncounterReport::siteType)
        .Add("site_id", &EncounterReport::siteId)
        .Add("x", &EncounterReport::x)
        .Add("y", &EncounterReport::y)
        .Add("z", &EncounterReport::z)
        .Add("start_time", &EncounterReport::startTime)
        .Add("end_time", &EncounterReport::endTime)
        .Add("result", &EncounterReport::result)
        .Add("completed", &EncounterReport::completed)
        .Add("attacker_victory", &EncounterReport::attackerVictory)
        .Add<WithoutNulls>("encounter_participants", &EncounterReport::encounterParticipants)
        .Add("encounter_turns", &EncounterReport::encounterTurns)
        .Add("encounter_turn_contributions", &EncounterReport::encounterTurnContributions)
        .Add("encounter_turn_heroes", &EncounterReport::encounterTurnHeroes)
        .Add("encounter_loot", &EncounterReport::encounterLoot)
        .Add("is_rally", &EncounterReport::isRally)
        .Add("viewed", &EncounterReport::viewed);
}

void EncounterReportPacket::Describe(Fields<EncounterReportPacket>& fields) {
    // The reports come as a plain list without keys, so each one is identified only by its own
    // `instance_id`.
    fields.Add("encounter_reports", &EncounterReportPacket::encounterReports);
}

} // namespace Pellory
