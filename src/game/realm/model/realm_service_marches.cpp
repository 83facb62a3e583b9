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
bool IsThreat(const March& march, bool includeRallyLeaders) {
    // Only one player can work at a site. So if an enemy seems to work at a site of ours, the store isn't up to date,
    // for example because the site has just changed hands. A march that works is no threat.
    const bool seemsToWorkAtOurSite = march.stationingObjectType == static_cast<int>(ActivityType::RESOURCE_GATHERING);
    if (seemsToWorkAtOurSite || march.OwnedByMeOrMyClanMember() || march.IsReturningOrLost())
        return false;
    if (!march.IsRallyInitiator())
        return true;
    // The store has removed the activity of a rally that has ended.
    const bool hasRallyEnded = march.TargetActivityId() && !march.RallyActivity();
    return includeRallyLeaders && !hasRallyEnded;
}

bool ThreatensMyStationedMarch(const March& enemy) {
    const std::optional<RealmKey> enemyDestination = enemy.DestinationSiteKey();
    return enemyDestination && std::ranges::any_of(RealmService::GetMyMarches(), [&](const Ref<March>& myMarch) {
               return myMarch->IsStationing() && myMarch->DestinationSiteKey() == enemyDestination &&
                      MarchExtension::IsTargetingMarch(enemy, *myMarch);
           });
}

/// Returns the marches with the destination `site` that reinforce the rally or the site with this id.
Marches ReinforcementsFor(int64_t rallyOrSiteId, const Ref<Site>& site) {
    const Marches marches =
        site ? RealmService::GetMarchesToSite(site->Key(), /*types=*/{}, RealmUtility::reinforceIntents) : Marches();
    return Where(marches, [&](const March& march) {
        return march.TargetActivityId() == rallyOrSiteId && !march.IsRallyInitiator() && !march.Returning();
    });
}

/// Leaves out the marches that are still on the way to a rally. Marches that reinforce a site stay, even on the way.
Marches ExceptOnWayToRally(Marches reinforcements) {
    return Where(std::move(reinforcements), [](const March& march) {
        const bool reinforcesSite =
            march.IsDefensiveReinforce() || march.GetIntent() == Intent::STATIONING_OFFENSIVE_REINFORCE_WONDER_RALLY;
        return march.IsStationing() || reinforcesSite;
    });
}

/// Returns the marches that have joined the crew's rally at the site from which it sets out.
Marches MarchesInRally(const March& leader) {
    const Marches marches = ReinforcementsFor(leader.TargetActivityId().value_or(0), leader.SourceSite());
    // A rally has a reinforce activity until it sets out. Marches that are still on the way then come too late.
    const Ref<Activity> rally = leader.RallyActivity();
    const bool isStillGathering = rally && rally->ReinforceActivity();
    return isStillGathering ? marches : ExceptOnWayToRally(marches);
}

/// Shows the player why a march can't be moved.
void ShowMoveError(const LocalizedString& reason) {
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::MarchError, reason);
}

} // namespace

ObservableDictionary<int64_t, Ref<March>> RealmService::acknowledgedMarchesForBadging;

void RealmService::AcknowledgeMarchForBadge(const Ref<March>& march) {
    acknowledgedMarchesForBadging.Put(march->objectId, march);
}

void RealmService::UnacknowledgeMarchForBadge(int64_t marchId) {
    acknowledgedMarchesForBadging.Remove(marchId);
}

Marches RealmService::GetMarchesToSite(RealmKey siteKey, const HashSet<MarchType>& types,
                                       const HashSet<Intent>& intents) {
    return Filtered(ObjectsUnder(RealmStore::Instance().marchesByDestination, siteKey), types, intents);
}

Marches RealmService::GetMarchesFromSite(RealmKey siteKey, const HashSet<MarchType>& types) {
    return Filtered(ObjectsUnder(RealmStore::Instance().marchesBySource, siteKey), types, /*intents=*/{});
}

Ref<March> RealmService::GetStationedMarch(RealmKey siteKey, const HashSet<MarchType>& types) {
    return First(Where(GetMarchesToSite(siteKey, types),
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

Ref<March> RealmService::GetUserMarchToSite(RealmKey siteKey, const HashSet<Intent>& intents) {
    return First(GetUserMarchesToSite(siteKey, intents));
}

Marches RealmService::GetUserMarchesToSite(RealmKey siteKey, const HashSet<Intent>& intents) {
    return Where(Filtered(GetMyMarches(), /*types=*/{}, intents),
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
            heroTypes.Add(hero->componentId); // The id of a hero component is the hero's type.
    }
    return heroTypes;
}

bool RealmService::AreMarchSlotsAvailable(bool movingExistingMarch) {
    // For a new march, the server counts all of the player's marches, also those on their way home. For a march that
    // moves, this leaves out the returning ones, and the march itself, which already has a slot.
    auto takenSlots = std::ssize(GetMyMarches());
    if (movingExistingMarch) {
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
    ShowMoveError(changesFloor ? "Razeze is already walking!" : "Razeze is en route somewhere else!");
    return false;
}

// Checks by the intents whether a march can go on to `toIntent` without returning home first.
bool RealmService::ValidateIfIntentIsMovable(Intent toIntent, MarchType marchType, int64_t marchId) {
    const Ref<March> march = RealmStore::Instance().userMarches.Get({marchType, marchId});
    if (march && march->GetIntent() && !RealmUtility::movableFromIntents.Contains(*march->GetIntent())) {
        ShowMoveError("That Razeze can't leave their current activity. You may have to wait or send someone else.");
        return false;
    }
    // The march of a rally's leader must begin at home.
    if (!RealmUtility::movableToIntents.Contains(toIntent)) {
        ShowMoveError("That Razeze is busy! Try sending one from home instead.");
        return false;
    }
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
    if (!rallyMember->JoinsRally())
        return nullptr;
    // A member's march that is also marked as a rally's leader counts as the leader.
    if (rallyMember->IsRallyInitiator())
        return rallyMember;
    // The leader's march goes to the rally's target, whereas the others usually walk to the leader first.
    const std::optional<RealmKey> target = rallyMember->FinalDestinationSiteKey();
    const std::optional<int64_t> activityId = rallyMember->TargetActivityId();
    if (!target || !activityId)
        return nullptr;
    return First(Where(GetMarchesToSite(*target, rallyMarchTypes), [&](const March& march) {
        return march.OwnedByMeOrMyClanMember() && march.TargetActivityId() == activityId;
    }));
}

Dictionary<int, Ref<March>> RealmService::GetOurJoinedMarchesByUserId(const Ref<March>& rallyInitiatorMarch,
                                                                      bool includeInitiator) {
    const March& leader = *rallyInitiatorMarch;
    Dictionary<int, Ref<March>> marchesByUserId;
    if (leader.Returning())
        return marchesByUserId;
    const bool isOurRally = leader.OwnedByMeOrMyClanMember();
    if (isOurRally && includeInitiator && leader.HasOwner())
        marchesByUserId.Set(*leader.ownerUserId, rallyInitiatorMarch);

    // Others join the crew's rally where it begins or, once it has reached a wonder, at the wonder. For an enemy's
    // rally, this finds the marches that defend its target.
    const bool holdsWonder = leader.TargetsWonder() && leader.IsStationing();
    const Ref<Site> site = leader.DestinationSite();
    Marches marches;
    if (isOurRally && !holdsWonder)
        marches = MarchesInRally(leader);
    else if (site) // Marches that are still on the way to a rally can't help at this site.
        marches = ExceptOnWayToRally(ReinforcementsFor(site->objectId, site));
    for (const Ref<March>& march : marches) {
        if (march->HasOwner())
            marchesByUserId.Set(*march->ownerUserId, march);
    }
    return marchesByUserId;
}

} // namespace Pellory
