#include "foundation/localization/localized_string.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_attribute_utils.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

using Marches = RealmService::Marches;

const HashSet<MarchType> rallyMarchTypes{MarchType::USER_OFFENSIVE_DYNAMIC, MarchType::USER_REUSABLE};
const HashSet<MarchType> hostileMarchTypes{MarchType::USER_OFFENSIVE_DYNAMIC, MarchType::USER_REUSABLE,
                                           MarchType::PVE_OFFENSIVE_STATIC, MarchType::PVE_OFFENSIVE_DYNAMIC};
const HashSet<Intent> hostileIntents{Intent::GATHERING_ATTACK, Intent::GATHERING, Intent::SOLO_PVP, Intent::RALLY_PVP,
                                     Intent::IDLE_ATTACK};

const ResetOnRestart resetAcknowledged([] { RealmService::acknowledgedMarchesForBadging.BackingDictionary().Clear(); });

template <class Predicate>
Marches Where(Marches marches, Predicate predicate) {
    std::erase_if(marches, [&](const Ref<March>& march) { return !std::invoke(predicate, *march); });
    return marches;
}

Ref<March> First(const Marches& marches) {
    return marches.empty() ? nullptr : marches.front();
}

Marches Filtered(Marches marches, const HashSet<MarchType>& types, const HashSet<Intent>& intents) {
    return Where(std::move(marches), [&](const March& march) {
        return (types.IsEmpty() || types.Contains(march.GetMarchType())) &&
               (intents.IsEmpty() || (march.GetIntent() && intents.Contains(*march.GetIntent())));
    });
}

template <class Keys>
Marches MarchesToSites(const Keys& siteKeys, const HashSet<MarchType>& types, const HashSet<Intent>& intents = {}) {
    Marches marches;
    for (const RealmKey key : siteKeys)
        std::ranges::move(RealmService::GetMarchesToSite(key, types, intents), std::back_inserter(marches));
    return marches;
}

/// Whether a march is a threat to the site of ours to which it goes.
bool IsThreat(const March& march, bool includeRallyMarches) {
    // Only one march can work at a job. So an enemy who still seems to work at our job has been driven away, and only
    // the update of their march hasn't arrived yet.
    const bool seemsToWorkAtOurJob = march.stationingObjectType == static_cast<int>(ActivityType::RESOURCE_GATHERING);
    if (seemsToWorkAtOurJob || march.OwnedByMeOrMyClanMember() || march.IsReturningOrLost())
        return false;
    if (!march.IsRallyInitiator())
        return true;
    // The store has removed the activity of a rally that has ended.
    const bool hasRallyEnded = march.TargetActivityId() && !march.RallyActivity();
    return includeRallyMarches && !hasRallyEnded;
}

bool ThreatensMyStationedMarch(const March& enemy) {
    const std::optional<RealmKey> enemyDestination = enemy.DestinationSiteKey();
    return enemyDestination && std::ranges::any_of(RealmService::GetMyMarches(), [&](const Ref<March>& myMarch) {
               return myMarch->IsStationing() && myMarch->DestinationSiteKey() == enemyDestination &&
                      MarchExtension::IsTargetingMarch(enemy, *myMarch);
           });
}

/// Shows the player why a march can't be moved, and returns false.
bool RefuseToMove(const LocalizedString& reason) {
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::MarchError, reason);
    return false;
}

} // namespace

ObservableDictionary<int64_t, Ref<March>> RealmService::acknowledgedMarchesForBadging;

void RealmService::AcknowledgeMarchForBadge(const Ref<March>& march) {
    acknowledgedMarchesForBadging.Put(march->objectId, march);
}

void RealmService::UnacknowledgeMarchForBadge(int64_t marchId) {
    acknowledgedMarchesForBadging.Remove(marchId);
}

Marches RealmService::GetMarchesToSite(RealmKey siteKey, const HashSet<MarchType>& filter,
                                       const HashSet<Intent>& intentFilter) {
    return Filtered(ObjectsUnder(RealmStore::Instance().marchesByDestination, siteKey), filter, intentFilter);
}

Marches RealmService::GetMarchesFromSite(RealmKey siteKey, const HashSet<MarchType>& filter) {
    return Filtered(ObjectsUnder(RealmStore::Instance().marchesBySource, siteKey), filter, {});
}

Ref<March> RealmService::GetStationedMarch(RealmKey siteKey, const HashSet<MarchType>& filter) {
    return First(Where(GetMarchesToSite(siteKey, filter),
                       [](const March& march) { return march.IsStationing() && !march.HasLostFight(); }));
}

Ref<March> RealmService::GetOccupyingMarch(RealmKey siteKey) {
    return GetStationedMarch(siteKey, {MarchType::USER_OFFENSIVE_DYNAMIC});
}

Marches RealmService::GetMarchesWithTargetActivity(RealmKey activityKey) {
    const Ref<Activity> activity = RealmStore::Instance().activities.Get(activityKey);
    const auto* types = activity ? Activity::ACTIVITY_MARCH_TYPES.Find(activity->GetActivityType()) : nullptr;
    if (!types)
        return {};
    return Where(GetMarchesToSite(activity->SiteKey(), HashSet<MarchType>(*types)),
                 [&](const March& march) { return march.TargetActivityId() == activity->objectId; });
}

Marches RealmService::GetMyMarches() {
    return RealmStore::Instance().userMarches.Values();
}

Ref<March> RealmService::GetUserMarchToSite(RealmKey siteKey, const HashSet<Intent>& filter) {
    return First(GetUserMarchesToSite(siteKey, filter));
}

Marches RealmService::GetUserMarchesToSite(RealmKey siteKey, const HashSet<Intent>& filter) {
    return Where(Filtered(GetMyMarches(), {}, filter),
                 [&](const March& march) { return march.DestinationSiteKey() == siteKey; });
}

bool RealmService::UserHasMarchesToSite(RealmKey siteKey, bool includeLostMarches, bool includeScouts) {
    return std::ranges::any_of(GetUserMarchesToSite(siteKey), [&](const Ref<March>& march) {
        return (includeScouts || !march->IsScouting()) && (includeLostMarches || !march->HasLostFight());
    });
}

Ref<March> RealmService::GetUserMarchWithTargetActivity(MarchType marchType, int64_t activityId) {
    return First(Where(GetMyMarches(), [&](const March& march) {
        return march.GetMarchType() == marchType && march.TargetActivityId() == activityId;
    }));
}

HashSet<int> RealmService::GetHeroTypesAtCoordinate(int x, int y) {
    const RealmCoordinate tile{x, y};
    HashSet<int> heroTypes;
    for (const auto& [key, march] : RealmStore::Instance().userMarches) {
        const Ref<RealmComponent> hero = MarchExtension::GetPrimaryHeroComponent(*march);
        const bool endsHere = MarchExtension::GetDestinationCoordinate(*march) == tile;
        // A hero who walks from one floor to another is at the tile all the time.
        const bool startsHere = MarchExtension::GetSourceCoordinate(*march) == tile;
        if (hero && endsHere && (startsHere || march->AtDestinationXY()))
            heroTypes.Add(hero->componentId);
    }
    return heroTypes;
}

bool RealmService::AreMarchSlotsAvailable(bool movingExistingMarch) {
    auto takenSlots = std::ssize(GetMyMarches());
    if (movingExistingMarch) {
        // The march that moves already has a slot, so it isn't counted. Marches on their way home only matter for new
        // marches, because the server counts them then.
        const Marches notReturning = Where(GetMyMarches(), std::not_fn(&March::Returning));
        takenSlots = std::ssize(notReturning) - 1;
    }
    return RealmAttributeUtils::GetMaxMarchSlotsCount() > static_cast<float>(takenSlots);
}

bool RealmService::IsMarchMovableFromRealmLocation(MarchType marchType, int64_t marchId) {
    const Ref<March> march = RealmStore::Instance().userMarches.Get({marchType, marchId});
    return march && march->IsStationing();
}

bool RealmService::ValidateIfMarchIsMovableFromRealmLocation(MarchType marchType, int64_t marchId) {
    const Ref<March> march = RealmStore::Instance().userMarches.Get({marchType, marchId});
    // If the store lacks the march, nothing is known that speaks against moving it.
    if (!march || march->IsStationing())
        return true;
    const bool changesFloor =
        MarchExtension::GetSourceCoordinate(*march) == MarchExtension::GetDestinationCoordinate(*march) &&
        march->sourceZ != march->destinationZ;
    return RefuseToMove(changesFloor ? "Razeze is already walking!" : "Razeze is en route somewhere else!");
}

bool RealmService::ValidateIfIntentIsMovable(Intent toIntent, MarchType marchType, int64_t marchId) {
    const Ref<March> march = RealmStore::Instance().userMarches.Get({marchType, marchId});
    if (march && march->GetIntent() && !RealmUtility::movableFromIntents.Contains(*march->GetIntent()))
        return RefuseToMove(
            "That Razeze can't leave their current activity. You may have to wait or send someone else.");
    if (!RealmUtility::movableToIntents.Contains(toIntent))
        return RefuseToMove("That Razeze is busy! Try sending one from home instead.");
    return true;
}

Marches RealmService::GetEnemyMarches(bool includeRallyMarches, bool includeClanSites, bool sorted) {
    const HashSet<RealmKey> siteKeys = includeClanSites ? GetOurSiteKeys() : GetMySiteKeys();
    HashSet<Ref<March>> enemies(Where(MarchesToSites(siteKeys, hostileMarchTypes, hostileIntents),
                                      [&](const March& march) { return IsThreat(march, includeRallyMarches); }));
    enemies.AddAll(Where(RealmStore::Instance().enemyMarchesTargetingMarch.Values(), ThreatensMyStationedMarch));

    Marches marches = enemies.ToVector();
    if (sorted)
        SortBy(marches, &March::arrivalTime);
    return marches;
}

bool RealmService::IsAttackArriving() {
    return std::ranges::any_of(GetAttackers(), &March::IsOutbound);
}

Marches RealmService::GetEnemyRallyMarches() {
    return Where(MarchesToSites(GetOurSiteKeys(), rallyMarchTypes, {Intent::RALLY_PVP}), [](const March& march) {
        return march.IsRallyInitiator() && !march.OwnedByMeOrMyClanMember() && march.IsOutbound() &&
               march.RallyActivity();
    });
}

Marches RealmService::GetEnemyMarchesToClanMatesThatIShouldBeAwareOf() {
    return Where(MarchesToSites(RealmStore::Instance().clanSites.Keys(), RealmUtility::pveMarchTypes),
                 &March::IsOutbound);
}

int RealmService::GetHostileMarchAndRallyCount() {
    HashSet<Ref<March>> hostile(GetSoloAttackers());
    hostile.AddAll(GetEnemyRallyMarches());
    hostile.AddAll(GetEnemyMarchesToClanMatesThatIShouldBeAwareOf());
    return hostile.Count();
}

Marches RealmService::GetClanRallyMarches() {
    return Where(RealmStore::Instance().rallyLeaders.Values(), [](const March& march) {
        return march.OwnedByMeOrMyClanMember() && march.TargetActivityId() && !march.IsReturningOrLost() &&
               (march.RallyActivity() || march.IsStationing());
    });
}

Ref<March> RealmService::GetClanRallyLeaderMarch(const Ref<March>& rallyMember) {
    if (!rallyMember->IsOffensiveReinforce())
        return nullptr;
    if (rallyMember->IsRallyInitiator())
        return rallyMember;
    // The member first walks to the leader, and the final destination is the rally's target.
    const std::optional<RealmKey> target = rallyMember->FinalDestinationSiteKey();
    const std::optional<int64_t> activityId = rallyMember->TargetActivityId();
    if (!target || !activityId)
        return nullptr;
    return First(Where(GetMarchesToSite(*target, rallyMarchTypes), [&](const March& march) {
        return march.OwnedByMeOrMyClanMember() && march.TargetActivityId() == activityId;
    }));
}

// Finds the marches that have joined the crew's own rally, or that defend the target of an enemy's rally.
Dictionary<int, Ref<March>> RealmService::GetOurJoinedMarchesByUserId(const Ref<March>& rallyInitiatorMarch,
                                                                      bool includeInitiator) {
    const March& leader = *rallyInitiatorMarch;
    Dictionary<int, Ref<March>> joined;
    if (leader.Returning())
        return joined;
    const bool isOurs = leader.OwnedByMeOrMyClanMember();
    if (isOurs && includeInitiator && leader.HasOwner())
        joined.Set(*leader.ownerUserId, rallyInitiatorMarch);

    // The crew's own rally is joined at the place where it gathers, or at the wonder that it already holds.
    const bool holdsWonder = leader.TargetsWonder() && leader.IsStationing();
    const bool gathersAtSource = isOurs && !holdsWonder;
    const Ref<Site> site = gathersAtSource ? leader.SourceSite() : leader.DestinationSite();
    if (!site)
        return joined;
    // The target activity of a march that joins a rally is the rally's. A march that reinforces a site has the site's
    // id there.
    const int64_t joinedId = gathersAtSource ? leader.TargetActivityId().value_or(0) : site->objectId;
    // The leader's rally has a reinforce activity until it sets out.
    const bool isStillGathering =
        gathersAtSource && leader.RallyActivity() && leader.RallyActivity()->ReinforceActivity();

    for (const Ref<March>& march : GetMarchesToSite(site->Key(), {}, RealmUtility::reinforceIntents)) {
        // Marches that are still on the way count, unless the rally has set out without them.
        const bool reinforcesSite =
            march->IsDefensiveReinforce() || march->GetIntent() == Intent::STATIONING_OFFENSIVE_REINFORCE_WONDER_RALLY;
        const bool isInTime = march->IsStationing() || isStillGathering || reinforcesSite;
        const bool hasJoined =
            march->TargetActivityId() == joinedId && !march->IsRallyInitiator() && !march->Returning();
        if (isInTime && hasJoined && march->HasOwner())
            joined.Set(*march->ownerUserId, march);
    }
    return joined;
}

} // namespace Pellory
