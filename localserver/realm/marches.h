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
    AttackAtJob = 7,
    Defend = 10,
    JoinPvpRally = 11,
    JoinPveRally = 12,
    AttackInLobby = 14,
    Dumping = 15,
};

// A march is one hero who is out in the city: on the way to a site, stationed there, or on the way home.

/// The details in a march's "description", in their order. Clients read them from there.
enum class Detail {
    TargetName,
    /// The id of the crew to which the owner of the target home belongs. If the target isn't a home, this is the id of
    /// the site's definition.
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
std::string TextOf(const DictionaryRef& march, Detail detail);
/// Returns a detail from the march's "description". Null if the detail isn't a number, for example because it is empty.
std::optional<int64_t> DetailOf(const DictionaryRef& march, Detail detail);
void SetDetail(const DictionaryRef& march, Detail detail, const Value& value);
Intent IntentOf(const DictionaryRef& march);
/// Returns the id of the definition of the march's target, which must not be a home.
std::optional<int64_t> DefinitionIdOfTarget(const DictionaryRef& march);

/// The possible values for the "level" of a march. The fight of the march has the same "level".
constexpr int soloLevel = 1, rallyLevel = 2;

/// Stations a march at a site, in the march of a rally's leader, or in an activity.
void StationIn(const DictionaryRef& march, ModelType model, const DictionaryRef& object);
void StationAtSite(const DictionaryRef& march, const DictionaryRef& site);
bool IsStationed(const DictionaryRef& march);
bool IsReturning(const DictionaryRef& march);
ObjectKey DestinationOf(const DictionaryRef& march);

/// Whether the player has a free slot for another march.
bool HasFreeMarchSlot(const Player& player);

/// Copies the name, crew and avatar of the march's owner from the owner's home, so that others can see them.
void CopyOwnerWithAvatar(const DictionaryRef& home, const DictionaryRef& march);
void DescribeTarget(const DictionaryRef& march, const DictionaryRef& site);
/// Updates the name, crew and avatar of a home's owner in the marches, activities and sites that show them. Must be
/// called after each change of these values.
void UpdateObjectsThatShowOwner(State& state, const DictionaryRef& home);

/// Returns the row of the march's hero in the owner's "user_heroes".
DictionaryRef HeroOf(const Player& owner, const DictionaryRef& march);
/// Places a new march at the site from which it sets out.
void PlaceAt(const DictionaryRef& march, const DictionaryRef& site);
/// Sends the march to a site from wherever it is now. The march first waits for `secondsToWait` where it is.
void GoTo(const Player& owner, const DictionaryRef& march, const DictionaryRef& site, int secondsToWait = 0);
void GoHome(const Player& owner, const DictionaryRef& march);
/// Adds loot to what the march carries. The player receives what is left of it when the march comes home.
void AddLoot(const Player& owner, const DictionaryRef& march, const Reward& loot);

} // namespace LocalServer
