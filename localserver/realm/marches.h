#pragma once

#include "localserver/core/reward.h"
#include "localserver/realm/city.h"

namespace LocalServer {

enum class Intent {
    SoloPve = 1,
    SoloPvp = 2,
    RallyPve = 3,
    RallyPvp = 4,
    Idle = 5,
    Gathering = 6,
    GatheringAttack = 7,
    Defend = 10,
    JoinPvpRally = 11,
    JoinPveRally = 12,
    IdleAttack = 14,
    Dumping = 15,
};

// A march is one hero who is out in the city: on the way to a site, stationed there, or on the way home.

/// What clients read out of a march's "description", by its places.
enum class Detail {
    TargetName,
    /// The owner's crew, or the definition of a site of the city's own.
    TargetGroupId,
    TargetGroupTag,
    ActivityId,
    ActivityOwnerId,
    ActivityType,
    TargetType,
    TargetUserId,
    Intent,
    TargetMarchId,
};
std::string TextOf(const ValueDictionary& march, Detail detail);
/// Nothing for one that is left out.
std::optional<int64_t> DetailOf(const ValueDictionary& march, Detail detail);
void SetDetail(const ValueDictionary& march, Detail detail, const Value& value);
Intent IntentOf(const ValueDictionary& march);

/// The "level" of a march, and of the fight that it leads to.
constexpr int soloLevel = 1, rallyLevel = 2;

/// What a march is stationed in.
enum class Station { Site = 1, March = 2, Activity = 3 };
void StationIn(const ValueDictionary& march, Station model, const ValueDictionary& object);
bool IsStationed(const ValueDictionary& march);
bool IsReturning(const ValueDictionary& march);
ObjectKey DestinationOf(const ValueDictionary& march);

/// Whether one more of the player's heroes can be out.
bool HasFreeSlot(const Player& player);

/// Whose march it is, as others know them: by the name, the crew and the picture of their home.
void DescribeOwner(const ValueDictionary& march, const ValueDictionary& home);
void DescribeTarget(const ValueDictionary& march, const ValueDictionary& site);
/// For a home whose owner goes by another name, crew or picture now, as do their heroes, and where those are or go.
void UpdateMarches(State& state, const ValueDictionary& home);

/// The hero's record in the owner's home.
ValueDictionary HeroOf(const Player& owner, const ValueDictionary& march);
/// For a march that is about to leave from there.
void PlaceAt(const ValueDictionary& march, const ValueDictionary& site);
/// From wherever it is, after so many seconds.
void GoTo(const Player& owner, const ValueDictionary& march, const ValueDictionary& site, int wait = 0);
void GoHome(const Player& owner, const ValueDictionary& march);
/// What the march carries is granted at home.
void AddLoot(const Player& owner, const ValueDictionary& march, const Reward& loot);

} // namespace LocalServer
