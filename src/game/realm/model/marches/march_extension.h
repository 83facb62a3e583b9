#pragma once

#include "game/common/records/reward.h"
#include "game/realm/records/march.h"
#include "game/realm/records/realm_range.h"
#include "game/research/records/attribute_source.h"

namespace Pellory {

class AbstractTimerTracker;
struct Hero;
struct UserHeroShallow;

/// What follows from a march, the server's time and the rest of the realm.
class MarchExtension {
public:
    static RealmCoordinate GetSourceCoordinate(const March& march) { return {march.sourceX, march.sourceY}; }
    static RealmCoordinate GetDestinationCoordinate(const March& march) {
        return {march.destinationX, march.destinationY};
    }
    static std::optional<SiteType> GetDestinationType(const March& march);

    /// These two count back from the destination at the march's speed, so they need not start at its source.
    static RealmCoordinate GetCoordinate(const March& march, DateTime time);
    static Vector3 GetPosition(const March& march, DateTime time);
    /// The share of the walking time that has passed, from 0 to 1.
    static double GetProgress(const March& march, DateTime time);
    static RealmCoordinate GetCurrentCoordinate(const March& march);
    static Vector3 GetCurrentPosition(const March& march);
    static double GetCurrentProgress(const March& march);
    /// This frame's step from `shownPosition`, at the pace that reaches the destination on time.
    static Vector3 GetSmoothPosition(const March& march, DateTime time, Vector3 shownPosition);
    /// In tiles.
    static float GetDistanceToDestination(const March& march);
    /// Its source's until it reaches its destination.
    static std::optional<RealmKey> GetSiteKey(const March& march, DateTime time);

    /// By where it is now, by the way that is left, and by the whole way.
    static bool IsInRange(const March& march, const RealmRange& range);
    static bool WillPassRange(const March& march, const RealmRange& range);
    static bool PathInRange(const March& march, const RealmRange& range);

    static bool HasLeftSourceCoordinate(const March& march) { return march.StartedMarching(); }
    static bool HasArrivedInDestinationCoordinate(const March& march) { return march.AtDestinationXY(); }
    /// Unlike the last, only once the arrival delay is over.
    static bool HasArrivedAtDestination(const March& march);
    static bool IsAtDestination(const March& march) { return HasArrivedAtDestination(march); }
    static bool IsInDepartureDelay(const March& march);
    static bool IsInInitialDepartureDelay(const March& march);
    static bool IsInArrivalDelay(const March& march);
    static bool IsWithinBuilding(const March& march);
    static bool IsCurrentlyInsideMultiSite(const March& march, RealmCoordinate tile);

    static Ref<March> GetTargetMarch(const March& march);
    /// The leader of the rally that it is stationed in.
    static Ref<March> GetInitiatorMarch(const March& march);
    /// Whoever rides with a rally is seen where its leader is, if that one is known.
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
    static bool IsIdling(const March& march) { return march.IsStationing() && march.IsLobbying(); }
    static bool IsAtLobby(const March& march);

    static bool Recallable(const March& march);
    static bool Cancellable(const March& march);
    /// Whether it is another player's reinforcement of the player's city.
    static bool IsSendbackable(const March& march);
    static bool IsAvailableToJoin(const Ref<March>& march);

    static Ref<RealmComponent> GetPrimaryHeroComponent(const March& march);
    static Ref<Hero> GetPrimaryHero(const March& march);
    /// Among those that the server has told of, by their owner. Null when it has not.
    static Ref<UserHeroShallow> FindHero(const March& march,
                                         const Dictionary<int, std::vector<Ref<UserHeroShallow>>>& heroes);
    /// For its hero, supported by the player's others at its destination. Unset for a march without a hero.
    static AttributeSourceFilter GetAttributeSourceFilterFnForMarch(const March& march);
    static bool HasLoot(const March& march);
    /// Whether it carries more than is safe from looting.
    static bool IsOverCap(const March& march);
    /// Of what it gathers or dumps.
    static std::optional<Reward::Detail> GetMarchRewardDetail(const March& march);
    static std::string GetSecondaryName(const March& march);

    static std::optional<std::string> GetMarchtutorialTriggerKey(const March& march);
    /// The countdown to show for it: its activity's, its rally's wait, or its own. Forcing the wait may give null.
    static Ref<AbstractTimerTracker> GetActivityOrMarchTimerTracker(const March& march, bool forceDelayed = false);

    /// Whoever leads it. Rivals of the game's own have no owner.
    static std::string GetLeaderName(const March& march);
    /// What it is doing, for the player. The long form names the target.
    static std::string GetMarchDescription(const March& march, bool isShort);
    static std::string GetMarchLongDescription(const March& march) { return GetMarchDescription(march, false); }
    static std::string GetMarchShortDescription(const March& march) { return GetMarchDescription(march, true); }
    static std::string ToDebugString(const March& march);

    /// Patterns in the player's language: {0} is the target's name and {1} the reward's.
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
