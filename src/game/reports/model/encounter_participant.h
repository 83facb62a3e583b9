#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"
#include "runtime/numeric.h"

namespace Pellory {

enum class EncounterParticipantType { User, PVE };
enum class EncounterParticipantSide { Attacking, Defending };

/// Identifies the owner of a participant: a player or a rival.
struct ParticipantKey {
    EncounterParticipantType participantType = EncounterParticipantType::User;
    int64_t participantId = 0;

    bool operator==(const ParticipantKey&) const = default;
    int32_t GetHashCode() const {
        return WrappingAdd(WrappingMultiply(static_cast<int>(participantType), 17), static_cast<int>(participantId));
    }
};

struct EncounterHeroStat : Object {
    std::string stat;
    int value = 0;

    static void Describe(Fields<EncounterHeroStat>& fields);
};

/// A hero, with the values that they had when the encounter began.
struct EncounterHero : Object {
    /// Unique within the encounter.
    int64_t id = 0;
    int64_t participantId = 0;
    /// The type of a player's hero, or of a rival's character.
    int heroType = 0;
    int heroRank = 0;
    int heroTier = 0;
    int heroLevel = 0;
    int heroHealth = 0;
    Dictionary<std::string, Ref<EncounterHeroStat>> heroStats;

    /// This and the next function return 0 if the report lacks the stat.
    int HeroMaxHealth() const { return StatValue("max_health"); }
    int HeroDamage() const { return StatValue("damage"); }

    static void Describe(Fields<EncounterHero>& fields);

private:
    int StatValue(std::string_view name) const;
};

/// A player or a rival who takes part in an encounter, with their heroes.
struct EncounterParticipant : Object {
    int64_t id = 0;
    EncounterParticipantType ownerType = EncounterParticipantType::User;
    int64_t ownerId = 0;
    /// For a rival, their id in the table `pves`.
    std::optional<int> ownerTypeId;
    std::string ownerName;
    std::optional<int> ownerGroupId;
    std::string ownerGroupName;
    std::optional<int> ownerAvatarId;
    std::optional<int> ownerAvatarType;
    EncounterParticipantSide side = EncounterParticipantSide::Attacking;
    Dictionary<int64_t, Ref<EncounterHero>> encounterHeroes;
    std::optional<int64_t> withdrawTime;

    static void Describe(Fields<EncounterParticipant>& fields);
};

} // namespace Pellory
