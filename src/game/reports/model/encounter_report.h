#pragma once

#include "game/common/records/reward.h"
#include "game/realm/records/site_type.h"
#include "game/realm/records/world_pve.h"
#include "game/reports/model/encounter_participant.h"
#include "game/reports/model/encounter_turn.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// How an encounter has ended. In the names, "Vp" stands for an attack on a player, and "Pve" for one on a rival.
NAMED_ENUM(EncounterResult, None, Normal, PveKill, PveInvalid, VpShield, VpTeleport, VpInvalid, VpWithdraw, PveWithdraw,
           VpDespawning, BouncedMarchesDisabled, BouncedPvpMarchesDisabled, PveShield, VpMoved);

/// A reward that a player or a rival has gained in an encounter. If the amount is negative, they have lost it.
struct EncounterLoot : Reward {
    enum class DropType { Normal, Bonus, AllyBonus, RelicAllyBonus, AttributeBonus, RelicAttributeBonus };

    EncounterParticipantType ownerType = EncounterParticipantType::User;
    int64_t ownerId = 0;
    std::optional<int> rewardTier;
    DropType dropType = DropType::Normal;
    int64_t amountNotCollected = 0;

    static void Describe(Fields<EncounterLoot>& fields);
};

/// The server's report on one encounter in the city. An encounter is a fight, or a collaboration with a rival.
/// `EncounterModelExtensions` derives more values from the report.
struct EncounterReport : Object {
    using Result = EncounterResult;
    using Contributions = Dictionary<ContributionType, std::vector<Ref<EncounterTurnContribution>>>;
    template <class T>
    using ByTurnAndParticipant = Dictionary<int, Dictionary<int64_t, T>>;

    static const HashSet<Result> WITHDRAW_RESULTS;
    static const HashSet<Result> INTERRUPTED_RESULTS;

    int64_t instanceId = 0;
    std::optional<ConflictType> conflictType;

    EncounterParticipantType attackerType = EncounterParticipantType::User;
    int64_t attackerId = 0;
    std::string attackerName;
    std::optional<int> attackerGroupId;
    std::string attackerGroupName;
    std::optional<int> attackerAvatarId;
    std::optional<int> attackerAvatarType;

    EncounterParticipantType defenderType = EncounterParticipantType::User;
    int64_t defenderId = 0;
    std::string defenderName;
    /// For a rival, their id in the table `pves`. For a player, the id of their crew.
    std::optional<int> defenderGroupId;
    std::string defenderGroupName;
    std::optional<int> defenderAvatarId;
    std::optional<int> defenderAvatarType;

    SiteType siteType{};
    int64_t siteId = 0;
    int x = 0;
    int y = 0;
    int z = 0;
    int64_t startTime = 0;
    int64_t endTime = 0;
    Result result = Result::None;
    bool completed = false;
    bool attackerVictory = false;

    Dictionary<int64_t, Ref<EncounterParticipant>> encounterParticipants;
    std::vector<Ref<EncounterTurn>> encounterTurns;
    ByTurnAndParticipant<Contributions> encounterTurnContributions;
    ByTurnAndParticipant<std::vector<Ref<EncounterTurnHero>>> encounterTurnHeroes;
    std::vector<Ref<EncounterLoot>> encounterLoot;
    bool isRally = false;
    /// Whether the player has seen the report. The server sends this value, and the client sets it when the player
    /// opens the report.
    bool viewed = false;

    ParticipantKey AttackerKey() const { return {attackerType, attackerId}; }
    ParticipantKey DefenderKey() const { return {defenderType, defenderId}; }

    static void Describe(Fields<EncounterReport>& fields);
};

struct EncounterReportPacket : Object {
    std::vector<Ref<EncounterReport>> encounterReports;

    static void Describe(Fields<EncounterReportPacket>& fields);
};

} // namespace Pellory
