#pragma once

#include "game/common/records/reward.h"
#include "game/realm/records/march.h"
#include "game/realm/records/realm_range.h"
#include "game/research/records/attribute_source.h"

namespace Pellory {

class AbstractTimerTracker;
struct Hero;
struct UserHero;
struct UserHeroShallow;

/// Values derived from a march's record, the server's time and other objects of the city.
class MarchExtension {
public:
    static RealmCoordinate GetSourceCoordinate(const March& march) { return {march.sourceX, march.sourceY}; }
    static RealmCoordinate GetDestinationCoordinate(const March& march) {
        return {march.destinationX, march.destinationY};
    }
    static std::optional<SiteType> GetDestinationType(const March& march);

    /// This and the next function return where the march is at `time`, as a tile and as a position in the 3D scene.
    static RealmCoordinate GetCoordinate(const March& march, DateTime time);
    static Vector3 GetPosition(const March& march, DateTime time);
    /// The fraction of the walking time that has passed, from 0 to 1.
    static double GetProgress(const March& march, DateTime time);
    static RealmCoordinate GetCurrentCoordinate(const March& march);
    static Vector3 GetCurrentPosition(const March& march);
    static double GetCurrentProgress(const March& march);
    /// Returns the position at which to draw the march in this frame. `shownPosition` is its position in the previous
    /// frame, from which the march continues smoothly.
    static Vector3 GetSmoothPosition(const March& march, DateTime time, Vector3 shownPosition);
    /// In tiles.
    static float GetDistanceToDestination(const March& march);
    /// Returns the key of the destination site if the march is there at `time`, and otherwise that of the source site.
    static std::optional<RealmKey> GetSiteKey(const March& march, DateTime time);

    /// The next three functions compare the march with a range of tiles. `IsInRange` checks the march's current tile,
    /// `WillPassRange` checks the rest of its path, and `PathInRange` checks the whole path.
    static bool IsInRange(const March& march, const RealmRange& range);
    static bool WillPassRange(const March& march, const RealmRange& range);
    static bool PathInRange(const March& march, const RealmRange& range);

    static bool HasLeftSourceCoordinate(const March& march) { return march.StartedMarching(); }
    static bool HasArrivedInDestinationCoordinate(const March& march) { return march.AtDestinationXY(); }
    /// Whether the arrival time has come. Unlike `HasArrivedInDestinationCoordinate`, this is false while the march is
    /// still entering a building.
    static bool HasArrivedAtDestination(const March& march);
    static bool IsAtDestination(const March& march) { return HasArrivedAtDestination(march); }
    static bool IsInDepartureDelay(const March& march);
    static bool IsInInitialDepartureDelay(const March& march);
    static bool IsInArrivalDelay(const March& march);
    static bool IsWithinBuilding(const March& march);
    static bool IsCurrentlyInsideMultiSite(const March& march, RealmCoordinate tile);

    static Ref<March> GetTargetMarch(const March& march);
    /// Returns the march that leads the rally with which this march has left, or null.
    static Ref<March> GetInitiatorMarch(const March& march);
    /// Returns the march whose position to show. A march that has left with a rally is shown at the position of the
    /// rally's leader, if `GetInitiatorMarch` finds the leader.
    template <class T>
    static Ref<T> GetMarchToDisplay(const Ref<T>& march) {
        const Ref<T> leader = GetInitiatorMarch(*march);
        return leader ? leader : march;
    }
    static bool IsTargetingMarch(const March& march, const March& other);
    static bool TargetingMyMarch(const March& march);
    static bool TargetingMyCity(const March& march);
    static bool TargetingMyClanMemberCity(const March& march);
    static bool TargetingMySite(const March& march);
    static bool TargetingMyClanMemberSite(const March& march);
    static bool IsEnemyMarch(const March& march);
    static bool IsIdling(const March& march) { return march.IsStationing() && march.HasIdleIntent(); }
    static bool IsAtLobby(const March& march);

    static bool Recallable(const March& march);
    static bool Cancellable(const March& march);
    /// Whether this is another player's march that defends the player's home, or is on its way there to do so. The
    /// player can send such a march back.
    static bool IsSendbackable(const March& march);
    static bool IsAvailableToJoin(const Ref<March>& march);

    static Ref<RealmComponent> GetPrimaryHeroComponent(const March& march);
    static Ref<Hero> GetPrimaryHero(const March& march);
    /// Returns the player's own hero who is on this march, or null if there is none.
    static Ref<UserHero> GetMyHero(const March& march);
    /// Returns the march's hero from `heroes`, whose keys are the ids of the heroes' owners. Null if `heroes` doesn't
    /// contain this hero.
    static Ref<UserHeroShallow> FindHero(const March& march,
                                         const Dictionary<int, std::vector<Ref<UserHeroShallow>>>& heroes);
    /// Returns a filter for the attributes of the march's hero. The filter also accepts the support skills of the
    /// player's other heroes at the destination.
    static AttributeSourceFilter GetAttributeSourceFilterFnForMarch(const March& march);
    static bool HasLoot(const March& march);
    /// Whether the march carries more of any reward than is protected from looting.
    static bool IsOverCap(const March& march);
    /// Describes the reward that the march earns at a job or gives to a fund. Null, for example, for other marches or
    /// before the arrival.
    static std::optional<Reward::Detail> GetMarchRewardDetail(const March& march);
    static std::string GetSecondaryName(const March& march);

    static std::optional<std::string> GetMarchtutorialTriggerKey(const March& march);
    /// Returns the timer to show for the march. It can count down to the start or the end of the march's activity, to
    /// the departure of the rally that the march leads, or to its arrival. If the march is stationed, the timer can
    /// count up. With `untilDeparture`, a march that isn't in an activity gets the countdown to its departure, or null
    /// if there is none.
    static Ref<AbstractTimerTracker> GetActivityOrMarchTimerTracker(const March& march, bool untilDeparture = false);

    /// Returns the name of the march's owner. For a march without an owner, this returns the march's own name, if there
    /// is one.
    static std::string GetLeaderName(const March& march);
    /// Returns a text that tells the player what the march is doing. The long form usually contains the target's name.
    static std::string GetMarchDescription(const March& march, bool isShort);
    static std::string GetMarchLongDescription(const March& march) {
        return GetMarchDescription(march, /*isShort=*/false);
    }
    static std::string GetMarchShortDescription(const March& march) {
        return GetMarchDescription(march, /*isShort=*/true);
    }
    static std::string ToDebugString(const March& march);

    /// This and the next seven functions return patterns for `GetMarchDescription`. {0} stands for the target's name,
    /// and {1} for the name of the reward.
    static std::string GetUserReusableMarchActionString(const March& march, bool isShort);
    static std::string GetAttackActionString(bool isShort);
    static std::string GetCollabActionstring(bool isShort);
    static std::string GetLobbyingActionString(bool isShort);
    static std::string GetOffensiveReinforceActionString(bool isShort);
    static std::string GetUnknownActionString(bool isShort);
    static std::string GetGatheringActionString(const March& march);
    static std::string GetDumpingActionString(const March& march);
};

} // namespace Pellory
