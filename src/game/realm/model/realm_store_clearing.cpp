#include "game/core/stores/user_store.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"

namespace Pellory {
namespace {

HashSet<RealmKey> ProtectedSites(const RealmStore&) {
    HashSet<RealmKey> keys = RealmService::GetOurSiteKeys();
    for (const Ref<March>& rally : RealmService::GetClanRallyMarches()) {
        if (const std::optional<RealmKey> target = rally->DestinationSiteKey())
            keys.Add(*target);
    }
    return keys;
}

/// Adds the keys of a rally's marches to `keys`. For a rally of the player's crew, these are the marches that have
/// joined it. For an enemy's rally, they are the marches that defend against it.
void ProtectReinforcements(const March& rally, HashSet<RealmKey>& keys) {
    const bool isOurs = rally.OwnedByMeOrMyClanMember();
    const bool holdsWonder = rally.RallyActivityType() == ActivityType::WONDER_CAPTURING && rally.IsStationing();
    const std::optional<RealmKey> site = isOurs && !holdsWonder ? rally.SourceSiteKey() : rally.DestinationSiteKey();
    if (!site)
        return;
    for (const Ref<March>& march : RealmService::GetMarchesToSite(*site)) {
        if (isOurs ? march->IsOffensiveReinforce() && march->TargetActivityId() == rally.TargetActivityId()
                   : march->IsDefensiveReinforce())
            keys.Add(march->Key());
    }
}

HashSet<RealmKey> ProtectedMarches(const RealmStore& store) {
    HashSet<RealmKey> keys(store.userMarches.Keys());
    for (const auto& [key, march] : store.marches) {
        const bool targetsMe = MarchExtension::TargetingMyCity(*march);
        const bool targetsMate = MarchExtension::TargetingMyClanMemberCity(*march);
        if (march->IsRallyInitiator() && (march->OwnedByMeOrMyClanMember() || targetsMate || targetsMe)) {
            keys.Add(key);
            ProtectReinforcements(*march, keys);
        } else if ((targetsMate && !march->IsUserMarch()) || targetsMe) {
            keys.Add(key);
        }
    }
    return keys;
}

bool IsPveAttackOnUs(const Activity& activity) {
    const std::optional<int> attacker = activity.InitiatorMarchObjectType();
    return activity.GetActivityType() == ActivityType::COMBAT && attacker &&
           RealmUtility::pveMarchTypes.Contains(static_cast<MarchType>(*attacker)) &&
           ActivityExtension::TargetingMeOrMyClanMember(activity);
}

HashSet<RealmKey> ProtectedActivities(const RealmStore& store) {
    HashSet<RealmKey> keys(store.userActivities.Keys());
    for (const auto& [key, activity] : store.activities) {
        const bool capturesWonder = activity->GetActivityType() == ActivityType::WONDER_CAPTURING &&
                                    SiteTypeExtensions::IsWonderSite(activity->SiteSiteType());
        if ((activity->IsRallyActivity() && activity->OwnedByMeOrMyClanMember()) || capturesWonder) {
            keys.Add(key);
            if (const Ref<Activity> reinforcing = activity->ReinforceActivity())
                keys.Add(reinforcing->Key());
        } else if (IsPveAttackOnUs(*activity)) {
            keys.Add(key);
        }
    }
    return keys;
}

} // namespace

template <class T>
HashSet<RealmKey> RealmStore::KeysToClear(const Objects<T>& stored, const Entries<T>& listed, ClearObjectParam mode,
                                          HashSet<RealmKey> (*protectedKeys)(const RealmStore&)) const {
    if (mode == ClearObjectParam::None)
        return {};
    HashSet<RealmKey> keys = mode == ClearObjectParam::UserAndClanAndShardRealmState ? protectedKeys(*this)
                                                                                     : HashSet<RealmKey>(stored.Keys());
    if (mode == ClearObjectParam::Local) {
        for (const RealmKey key : protectedKeys(*this))
            keys.Remove(key);
    }
    for (const auto& [text, object] : listed) {
        if (const std::optional<RealmKey> key = RealmObject::GetObjectKey(text))
            keys.Remove(*key);
    }
    return keys;
}

void RealmStore::ClearMarches(const Entries<March>& listed, ClearObjectParam mode) {
    for (const RealmKey key : KeysToClear(marches, listed, mode, ProtectedMarches))
        RemoveMarch(key);
}

void RealmStore::ClearActivities(const Entries<Activity>& listed, ClearObjectParam mode) {
    for (const RealmKey key : KeysToClear(activities, listed, mode, ProtectedActivities))
        RemoveActivity(key);
}

void RealmStore::ClearSites(const Entries<Site>& listed, ClearObjectParam mode) {
    for (const RealmKey key : KeysToClear(sites, listed, mode, ProtectedSites)) {
        const Ref<Site> wonder = wonderSites.Get(key);
        const bool isFixed = wonder && SiteTypeExtensions::IsFixedWonderSite(wonder->GetSiteType());
        if (!isFixed && key != RealmKey(SiteType::USER_CITY, UserStore::Instance().UserId()))
            RemoveSite(key);
    }
}

} // namespace Pellory
