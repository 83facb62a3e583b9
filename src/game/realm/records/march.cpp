/*
 * Works out what a march is for, where and when it walks, and which rally it belongs to. The
 * answers come from the march's own fields, from the numbered parts of its description, and from
 * `RealmStore` for sites, activities and other marches. Type and intent lead to
 * `AttackActivityType`, on which the rally functions and the search in `FindLeader` are built. The
 * leader's site keys and the hero's tier are kept in mutable members once found, so some const
 * functions write to the record.
 */
#include "game/realm/records/march.h"

#include "game/core/records/user.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_tier_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero_tier.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "runtime/fields.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

// A march without an intent is in no set, so the checks built on this return false for it.
bool IsAmong(std::optional<Intent> intent, const HashSet<Intent>& intents) {
    return intent && intents.Contains(*intent);
}

// Returns null both for a missing key and for a key that the store doesn't contain.
template <class T>
Ref<T> Lookup(const RealmStore::Objects<T>& objects, std::optional<RealmKey> key) {
    return key ? objects.Get(*key) : nullptr;
}

} // namespace

std::string March::DisplayTargetName() const {
    if (IsBoundForCity())
        return UserExtension::FormatUsername(TargetName(), TargetGroupTag());
    // A tag "ABC" and a name "Tower" give "[ABC]Tower". Without a group the result is empty, and
    // not the bare name.
    return HasTargetGroup() ? Format("[{0}]{1}", TargetGroupTag(), TargetName()) : std::string();
}

// `OwnedByMe` and `OwnedByMyClanMember` also require this, so it affects `Speedable` and the
// choice of a leader in `FindLeader`.
bool March::IsUserMarch() const {
    return RealmUtility::userMarchTypes.Contains(GetMarchType());
}

bool March::IsGathering() const {
    return IsAmong(GetIntent(), RealmUtility::gatheringIntents);
}

bool March::IsAttackingSite() const {
    return IsAmong(GetIntent(), RealmUtility::staticEncounterIntents);
}

bool March::JoinsRally() const {
    return IsAmong(GetIntent(), RealmUtility::offensiveReinforceIntents);
}

bool March::IsOffensive() const {
    return IsAttackingSite() || GetMarchType() == MarchType::USER_OFFENSIVE_DYNAMIC || JoinsRally();
}

// An unknown target type counts as PvE. A march whose own type is in `pveMarchTypes` gives false
// whatever its target is, so `IsOffensivePvp` is true for it if it is offensive.
bool March::IsOriginalTargetPve() const {
    const std::optional<SiteType> target = TargetType();
    return (!target || SiteTypeExtensions::IsPveSite(*target)) && !RealmUtility::pveMarchTypes.Contains(GetMarchType());
}

// Relies on a home having the user id of its owner as its object id. The site type has to be
// checked too, because the id of another kind of site could be the same number.
bool March::Returning() const {
    return IsBoundForCity() && HasOwner() && destinationSiteObjectId == ownerUserId;
}

Vector3 March::SourcePosition() const {
    return RealmUtility::GetTileCenterPosition({sourceX, sourceY});
}

Vector3 March::DestinationPosition() const {
    return RealmUtility::GetTileCenterPosition({destinationX, destinationY});
}

Vector3 March::Direction() const {
    // The subtraction is done in 64 bits, so it can't overflow for two coordinates of type int.
    // From (10, 20) to (13, 24) the vector is (3, 0, 4) with length 5, which gives (0.6, 0, 0.8).
    // The y of the map becomes the z of the vector.
    const auto difference = [](int64_t to, int64_t from) { return static_cast<float>(to - from); };
    return Vector3{difference(destinationX, sourceX), 0, difference(destinationY, sourceY)}.Normalized();
}

// If the march goes to an activity whose initiator isn't known, this is false.
bool March::IsInitiator() const {
    return !TargetActivityId() || (HasOwner() && ownerUserId == TargetActivityInitiatorId());
}

// For a rally, returns the type of its attack, and not that of the activity in which its members first assemble.
std::optional<ActivityType> March::AttackActivityType() const {
    // Null if this march doesn't join the rally of another march.
    const std::optional<ActivityType> joinedActivityType = JoinsRally() ? TargetActivityType() : std::nullopt;
    // `IsAttackingSite` is also true for the leader of a rally against a home or a rival.
    if (IsAttackingSite() || joinedActivityType == ActivityType::OFFENSIVE_REINFORCE)
        return ActivityType::COMBAT;
    // Comes after the check for `COMBAT`, which therefore wins if both apply.
    if (TargetsWonder() || joinedActivityType == ActivityType::OFFENSIVE_REINFORCE_WONDER)
        return ActivityType::WONDER_CAPTURING;
    return std::nullopt;
}

// Marches that join a rally can have an attack type as well, so it is the level that tells the
// leader apart.
bool March::IsRallyInitiator() const {
    return AttackActivityType() && level == static_cast<int>(ActivityLevel::RALLY_COMBAT);
}

bool March::IsReinforceable() const {
    const Ref<RealmComponent> capacity = GetRealmComponent(RealmComponentType::OFFENSIVE_REINFORCEMENT_CAP);
    const Ref<RealmComponent> reinforcements = GetRealmComponent(RealmComponentType::OFFENSIVE_REINFORCEMENT_SIZE);
    // `Size()` turns a missing size into 0, which would look like an empty rally, so the size
    // itself must be present. With a capacity of 5, a rally of 4 still has room and a rally of 5
    // doesn't.
    const bool isKnown = capacity && reinforcements && reinforcements->size;
    return IsRallyInitiator() && isKnown && reinforcements->Size() < capacity->Size();
}

std::optional<RealmKey> March::SourceSiteKey() const {
    return GetObjectKeyOrNull(sourceSiteObjectType, sourceSiteObjectId);
}

std::optional<RealmKey> March::DestinationSiteKey() const {
    return GetObjectKeyOrNull(destinationSiteObjectType, destinationSiteObjectId);
}

std::optional<RealmKey> March::StationingObjectKey() const {
    return GetObjectKeyOrNull(stationingObjectType, stationingObjectId);
}

std::optional<AvatarInfo> March::InitiatorAvatarInfo() const {
    return GetAvatarInfo(RealmComponentUserAvatarTypeId::INITIATOR_ID);
}

std::optional<AvatarInfo> March::TargetAvatarInfo() const {
    return GetAvatarInfo(RealmComponentUserAvatarTypeId::TARGET_ID);
}

// For a `sourceTime` of 100, this is false at 99 and true at 99.5.
bool March::StartedMarching() const {
    // Allows a tolerance of one second, so this is true a little before `sourceTime`.
    return (SourceDateTime() - TimeSyncStore::Instance().CurrentServerTime()).TotalSeconds() < 1;
}

// Compares with `destinationTime` and not with `arrivalTime`, so a march that still has to reach
// its floor already counts as being there, and is no longer `Speedable`.
bool March::AtDestinationXY() const {
    return TimeSyncStore::Instance().CurrentServerTime() >= DestinationDateTime();
}

int March::SpeedupCost() const {
    const PricingConfig& pricing = ConfigStore::Instance().Pricing();
    return IsRallyInitiator() ? pricing.rallyMarchSpeedupPointCost : pricing.marchSpeedupPointCost;
}

Ref<Site> March::SourceSite() const {
    return Lookup(RealmStore::Instance().sites, SourceSiteKey());
}

Ref<Site> March::DestinationSite() const {
    return Lookup(RealmStore::Instance().sites, DestinationSiteKey());
}

Ref<Activity> March::RallyActivity() const {
    const std::optional<ActivityType> type = AttackActivityType();
    const std::optional<int64_t> id = TargetActivityId();
    // The key uses the type of the attack. For a march that joins a rally, `TargetActivityType`
    // would name the activity in which the members assemble, which has the same id but another
    // type.
    return type && id ? RealmStore::Instance().activities.Get({*type, *id}) : nullptr;
}

Ref<Activity> March::StationingActivity() const {
    return Lookup(RealmStore::Instance().activities, StationingObjectKey());
}

const March* March::FindLeader() const {
    if (!JoinsRally())
        return this;
    const std::optional<ActivityType> type = AttackActivityType();
    const std::optional<int64_t> id = TargetActivityId();
    // Two missing types compare as equal, so without this check a march that attacks nothing could
    // pass for the leader.
    if (!type)
        return nullptr;
    // The marches that join a rally first assemble in an activity that has the same id as the leader's activity. This
    // only looks at marches of crewmates, whose rallies the player can join. So it finds no leader for the marches that
    // join the player's own rally.
    for (const auto& [key, other] : RealmStore::Instance().marches) {
        // Others who join the same rally share its activity id and attack type. Without the second
        // condition, the search could return one of them instead of the leader.
        const bool canLead = other->OwnedByMyClanMember() && !other->JoinsRally();
        // For example, a march that joins activity 7 of type `OFFENSIVE_REINFORCE` has the attack
        // type `COMBAT`, and so matches a leader with activity 7 who attacks a site.
        if (canLead && other->TargetActivityId() == id && other->AttackActivityType() == type)
            return other.Get();
    }
    return nullptr;
}

// Only a key that was found is kept. While the leader or its site key is missing, each call
// searches again, so a leader that enters the store later is still found.
std::optional<RealmKey> March::FinalDestinationSiteKey() const {
    if (!finalDestinationSiteKey) {
        if (const March* leader = FindLeader())
            finalDestinationSiteKey = leader->DestinationSiteKey();
    }
    return finalDestinationSiteKey;
}

// Filled independently of `finalDestinationSiteKey`, at its own first successful call, so one of
// the two keys can be known without the other.
std::optional<RealmKey> March::InitiatorSourceSiteKey() const {
    if (!initiatorSourceSiteKey) {
        if (const March* leader = FindLeader())
            initiatorSourceSiteKey = leader->SourceSiteKey();
    }
    return initiatorSourceSiteKey;
}

// Only the key is kept. The site is looked up at each call, so this can return null although the
// key is known.
Ref<Site> March::FinalDestinationSite() const {
    return Lookup(RealmStore::Instance().sites, FinalDestinationSiteKey());
}

Ref<Site> March::InitiatorSourceSite() const {
    return Lookup(RealmStore::Instance().sites, InitiatorSourceSiteKey());
}

Ref<HeroTier> March::PrimaryHeroTier() const {
    const Ref<RealmComponent> hero = GetRealmComponent(RealmComponentType::HERO);
    if (hero && !primaryHeroTier) {
        // For a `HERO` component, the id is the hero's type, which is the key in `userHeroes`.
        const int heroType = hero->componentId;
        // If the player's own hero isn't in the store, the march is treated like that of another
        // player and gets tier 1.
        const Ref<UserHero> ownHero = OwnedByMe() ? HeroStore::Instance().userHeroes.Get(heroType) : nullptr;
        // A march doesn't contain the tier of its hero. For other players' heroes, this returns the first one.
        primaryHeroTier = ownHero ? UserHeroExtension::GetHeroTier(*ownHero)
                                  : HeroTierExtension::GetHeroTier(heroType, /*heroTier=*/1);
    }
    return primaryHeroTier;
}

// Falls back to a fixed asset, so a march without a hero also gets a picture.
std::string March::PrimaryHeroTierAvatarAsset() const {
    const Ref<HeroTier> tier = PrimaryHeroTier();
    return tier ? tier->avatarAsset : UserHeroExtension::DEFAULT_ROOMY_SHARD;
}

std::string March::PrimaryHeroTierDisplayedAsset() const {
    const Ref<HeroTier> tier = PrimaryHeroTier();
    return tier ? tier->displayedAsset : "Core/Razeze/Razeze_01/Razeze_Full_01";
}

// The kept site keys and the hero's tier have no entry, because they are worked out here and
// aren't part of the march's data.
void March::Describe(Fields<March>& fields) {
    fields.Inherit<RealmObject>()
        .Add("source_x", &March::sourceX)
        .Add("source_y", &March::sourceY)
        .Add("source_z", &March::sourceZ)
        .Add("destination_x", &March::destinationX)
        .Add("destination_y", &March::destinationY)
        .Add("destination_z", &March::destinationZ)
        .Add("departure_time", &March::departureTime)
        .Add("source_time", &March::sourceTime)
        .Add("destination_time", &March::destinationTime)
        .Add("arrival_time", &March::arrivalTime)
        .Add("speed", &March::speed)
        .Add("source_site_object_type", &March::sourceSiteObjectType)
        .Add("source_site_object_id", &March::sourceSiteObjectId)
        .Add("destination_site_object_type", &March::destinationSiteObjectType)
        .Add("destination_site_object_id", &March::destinationSiteObjectId)
        .Add("stationing_model_type", &March::stationingModelType)
        .Add("stationing_object_type", &March::stationingObjectType)
        .Add("stationing_object_id", &March::stationingObjectId);
}

} // namespace Pellory
