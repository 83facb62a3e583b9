#include "game/core/stores/user_store.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"

namespace Pellory {
namespace {

// The next functions find "our" objects, which concern the player or the crew. All captures of wonders count as ours,
// too.

/// Returns the sites of the player and the crew, and the targets of the crew's rallies.
HashSet<RealmKey> FindOurSites() {
    HashSet<RealmKey> keys = RealmService::GetOurSiteKeys();
    for (const Ref<March>& rally : RealmService::GetClanRallyMarches()) {
        if (const std::optional<RealmKey> target = rally->DestinationSiteKey())
            keys.Add(*target);
    }
    return keys;
}

/// Adds the keys of a rally's marches to `keys`. For a rally of the player's crew, these are the marches that have
/// joined it. For an enemy's rally, they are the marches that defend against it.
void AddOurMarchesInRally(const March& rally, HashSet<RealmKey>& keys) {
    const bool isOurs = rally.OwnedByMeOrMyClanMember();
    const bool holdsWonder = rally.AttackActivityType() == ActivityType::WONDER_CAPTURING && rally.IsStationing();
    // A rally gathers at its leader's home. Once it has reached a wonder, others join it there.
    const std::optional<RealmKey> site = isOurs && !holdsWonder ? rally.SourceSiteKey() : rally.DestinationSiteKey();
    if (!site)
        return;
    for (const Ref<March>& march : RealmService::GetMarchesToSite(*site)) {
        const bool hasJoined = march->JoinsRally() && march->TargetActivityId() == rally.TargetActivityId();
        if (isOurs ? hasJoined : march->IsDefensiveReinforce())
            keys.Add(march->Key());
    }
}

/// Returns the player's marches, all marches to the player's home, the crew's rallies with the marches that have joined
/// them, the leaders of rallies against a crewmate's home, the defenders against these, and the attacks of rivals on
/// crewmates' homes.
HashSet<RealmKey> FindOurMarches() {
    const RealmStore& store = RealmStore::Instance();
    HashSet<RealmKey> keys(store.userMarches.Keys());
    for (const auto& [key, march] : store.marches) {
        const bool targetsMyCity = MarchExtension::TargetingMyCity(*march);
        const bool targetsMatesCity = MarchExtension::TargetingMyClanMemberCity(*march);
        const bool concernsCrew = march->OwnedByMeOrMyClanMember() || targetsMatesCity || targetsMyCity;
        if (march->IsRallyInitiator() && concernsCrew) {
            keys.Add(key);
            AddOurMarchesInRally(*march, keys);
            continue;
        }
        const bool isRivalsAttackOnMate = targetsMatesCity && !march->IsUserMarch();
        if (targetsMyCity || isRivalsAttackOnMate)
            keys.Add(key);
    }
    return keys;
}

bool IsPveAttackOnUs(const Activity& activity) {
    const std::optional<int> attackerType = activity.InitiatorMarchObjectType();
    return activity.GetActivityType() == ActivityType::COMBAT && attackerType &&
           RealmUtility::pveMarchTypes.Contains(static_cast<MarchType>(*attackerType)) &&
           ActivityExtension::TargetingMeOrMyClanMember(activity);
}

/// Returns the player's activities, the crew's rallies, the attacks of rivals on the crew, and all captures of wonders.
HashSet<RealmKey> FindOurActivities() {
    const RealmStore& store = RealmStore::Instance();
    HashSet<RealmKey> keys(store.userActivities.Keys());
    for (const auto& [key, activity] : store.activities) {
        const bool capturesWonder = activity->GetActivityType() == ActivityType::WONDER_CAPTURING &&
                                    SiteTypeExtensions::IsWonderSite(activity->TypeOfSite());
        const bool isOurRally = activity->IsRallyActivity() && activity->OwnedByMeOrMyClanMember();
        if (isOurRally || capturesWonder) {
            keys.Add(key);
            // Marches that join a rally gather in a second activity.
            if (const Ref<Activity> reinforceActivity = activity->ReinforceActivity())
                keys.Add(reinforceActivity->Key());
        } else if (IsPveAttackOnUs(*activity)) {
            keys.Add(key);
        }
    }
    return keys;
}

} // namespace

template <class T>
HashSet<RealmKey> RealmStore::KeysToClear(const Objects<T>& stored, const Entries<T>& packetEntries,
                                          ClearObjectParam mode, HashSet<RealmKey> (*getOurKeys)()) {
    HashSet<RealmKey> keys;
    switch (mode) {
    case ClearObjectParam::None: return {};
    case ClearObjectParam::OnlyOurs: keys = getOurKeys(); break;
    case ClearObjectParam::AllButOurs:
        keys = HashSet<RealmKey>(stored.Keys());
        for (const RealmKey key : getOurKeys())
            keys.Remove(key);
        break;
    case ClearObjectParam::All: keys = HashSet<RealmKey>(stored.Keys()); break;
    }
    // The objects that the packet contains stay. It updates or deletes them itself if it is new enough.
    for (const auto& [keyText, object] : packetEntries) {
        if (const std::optional<RealmKey> key = RealmObject::GetObjectKey(keyText))
            keys.Remove(*key);
    }
    return keys;
}

void RealmStore::ClearMarches(const Entries<March>& packetEntries, ClearObjectParam mode) {
    for (const RealmKey key : KeysToClear(marches, packetEntries, mode, FindOurMarches))
        RemoveMarch(key);
}

void RealmStore::ClearActivities(const Entries<Activity>& packetEntries, ClearObjectParam mode) {
    for (const RealmKey key : KeysToClear(activities, packetEntries, mode, FindOurActivities))
        RemoveActivity(key);
}

void RealmStore::ClearSites(const Entries<Site>& packetEntries, ClearObjectParam mode) {
    // Depending on `mode`, these are our sites, the others, all or none. The sites in the packet aren't cleared.
    for (const RealmKey key : KeysToClear(sites, packetEntries, mode, FindOurSites)) {
        const Ref<Site> wonder = wonderSites.Get(key);
        // Fixed wonders stay. Wonders of the type WONDER_DYNAMIC can be removed.
        const bool isFixedWonder = wonder && SiteTypeExtensions::IsFixedWonderSite(wonder->GetSiteType());
        const bool isMyCity = key == RealmKey(SiteType::USER_CITY, UserStore::Instance().UserId());
        if (!isFixedWonder && !isMyCity)
            RemoveSite(key);
    }
}

} // namespace Pellory
