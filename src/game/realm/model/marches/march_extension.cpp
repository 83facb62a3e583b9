/*
 * Answers questions about a march, such as whom it threatens, what the player may do with it, and
 * which hero, loot and timer belong to it. The march mostly holds ids, which are resolved through
 * the stores, and a lookup can come back null when an object isn't there. The answers build on
 * each other: `Cancellable` narrows `Recallable`, and `IsEnemyMarch` combines the four checks for
 * cities and sites. Hero lookups start from the primary hero component, whose `componentId` is the
 * hero type. No state is kept between calls.
 */
#include "game/realm/model/marches/march_extension.h"

#include "game/common/rewards/reward_service.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/stores/user_store.h"
#include "game/groups/model/group_service.h"
#include "game/heroes/model/hero_attribute_utils.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/user_hero.h"
#include "game/realm/model/marches/march_timers.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/reward_dump.h"
#include "game/realm/records/world_pve.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

const HashSet<SiteType> CANCELLABLE_TARGET_SITE_TYPES{SiteType::WORLD_PVE, SiteType::RESOURCE_NODE};

// Null both when the march has no complete activity key and when the store doesn't have the
// activity. Callers can't tell these cases apart.
Ref<Activity> TargetActivity(const March& march) {
    const std::optional<ActivityType> type = march.TargetActivityType();
    const std::optional<int64_t> id = march.TargetActivityId();
    return type && id ? RealmStore::Instance().activities.Get({*type, *id}) : nullptr;
}

template <class Definition>
std::optional<Reward::Detail> RewardDetailOf(const Ref<Definition>& definition) {
    // The factory may only be fetched after `HasDetailFactory` has confirmed that there is one for
    // this reward type.
    if (!definition || !RewardService::HasDetailFactory(definition->rewardType))
        return std::nullopt;
    return RewardService::GetRewardTypeDetailFactory(definition->rewardType).GetDetail(definition->rewardId);
}

} // namespace

std::optional<SiteType> MarchExtension::GetDestinationType(const March& march) {
    const std::optional<int> type = march.destinationSiteObjectType;
    return type ? std::optional(static_cast<SiteType>(*type)) : std::nullopt;
}

// Searches only among marches of type `USER_REUSABLE`, so a target of another march type isn't
// found.
Ref<March> MarchExtension::GetTargetMarch(const March& march) {
    const std::optional<int64_t> id = march.TargetMarchId();
    return id ? RealmStore::Instance().marches.Get({MarchType::USER_REUSABLE, *id}) : nullptr;
}

Ref<March> MarchExtension::GetInitiatorMarch(const March& march) {
    const Ref<Activity> rally = march.IsInLeadersMarch() ? march.RallyActivity() : nullptr;
    return rally ? rally->InitiatorMarch() : nullptr;
}

// A march without a target has an empty id, which equals no object id, so the result is false.
// Only the ids are compared, not the march types.
bool MarchExtension::IsTargetingMarch(const March& march, const March& other) {
    return march.TargetMarchId() == other.objectId;
}

bool MarchExtension::TargetingMyMarch(const March& march) {
    const Ref<March> target = GetTargetMarch(march);
    return target && target->OwnedByMe();
}

// The key of a city contains its owner's user id, so the player's own city can be recognised
// without looking up the site.
bool MarchExtension::TargetingMyCity(const March& march) {
    return march.DestinationSiteKey() == RealmKey(SiteType::USER_CITY, UserStore::Instance().UserId());
}

bool MarchExtension::TargetingMyClanMemberCity(const March& march) {
    return GetDestinationType(march) == SiteType::USER_CITY && GroupService::IsMyGroup(march.TargetGroupId());
}

bool MarchExtension::TargetingMySite(const March& march) {
    const Ref<Site> site = march.DestinationSite();
    return site && site->OwnedByMe();
}

bool MarchExtension::TargetingMyClanMemberSite(const March& march) {
    const Ref<Site> site = march.DestinationSite();
    return site && GroupService::IsMyGroup(site->ownerGroupId);
}

// The checks for sites need the destination site and are false when it is null. Only the checks
// for cities can then mark the march as an enemy's. A stranger's march against another stranger is
// not an enemy march.
bool MarchExtension::IsEnemyMarch(const March& march) {
    return !march.OwnedByMeOrMyClanMember() && (TargetingMyClanMemberCity(march) || TargetingMyClanMemberSite(march) ||
                                                TargetingMySite(march) || TargetingMyCity(march));
}

// Having the lobby as its target isn't enough, because the march may still be on its way there.
bool MarchExtension::IsAtLobby(const March& march) {
    return march.TargetType() == SiteType::LOBBY && (march.InSite() || march.InActivity());
}

bool MarchExtension::Recallable(const March& march) {
    const std::optional<Intent> intent = march.GetIntent();
    // Heroes who have joined a rally must stay with it, unless its target is a wonder.
    const bool isBoundToRally =
        intent == Intent::OFFENSIVE_REINFORCE_PVE_RALLY || intent == Intent::OFFENSIVE_REINFORCE_PVP_RALLY;
    if (!march.OwnedByMe() || march.Returning() || isBoundToRally)
        return false;
    // A target activity that is unknown counts as no fight, so it doesn't block the recall.
    const Ref<Activity> target = TargetActivity(march);
    const bool isFighting = target && target->GetActivityType() == ActivityType::COMBAT && target->IsOngoing();
    const bool hasJoinedWonderRally = intent == Intent::OFFENSIVE_REINFORCE_WONDER_RALLY;
    // During an ongoing combat, a hero who attacks alone can't be recalled, but one who has joined
    // a wonder rally can. Outside combat, both can.
    return hasJoinedWonderRally || !isFighting;
}

bool MarchExtension::Cancellable(const March& march) {
    // Cancelling sends the hero home, like a recall. Screens offer it for the way to a rival or a job, and for the work
    // at the job.
    if (!march.IsReusable() || !Recallable(march) || march.HasLostFight())
        return false;
    // A stationed march is decided here by its work alone, and its destination no longer matters.
    if (march.IsStationing())
        return march.IsGathering();
    // On the way, the destination decides. A march to a city, or one without a destination, can't
    // be cancelled even if it can be recalled.
    const std::optional<SiteType> destination = GetDestinationType(march);
    return destination && CANCELLABLE_TARGET_SITE_TYPES.Contains(*destination);
}

// This is the host's side of a recall: the player can send home someone else's reinforcement,
// until it has turned back by itself.
bool MarchExtension::IsSendbackable(const March& march) {
    return march.IsDefensiveReinforce() && TargetingMyCity(march) && !march.Returning();
}

// `march` must not be null. The initiator is included in the search, so players can't join a rally
// that they started themselves or one that they have already joined.
bool MarchExtension::IsAvailableToJoin(const Ref<March>& march) {
    return march->IsReinforceable() && march->IsOutbound() &&
           std::ranges::none_of(RealmService::GetOurJoinedMarchesByUserId(march, /*includeInitiator=*/true).Values(),
                                &March::OwnedByMe);
}

Ref<RealmComponent> MarchExtension::GetPrimaryHeroComponent(const March& march) {
    return march.GetRealmComponent(RealmComponentType::HERO);
}

Ref<Hero> MarchExtension::GetPrimaryHero(const March& march) {
    const Ref<RealmComponent> hero = GetPrimaryHeroComponent(march);
    return hero ? HeroExtension::GetHero(hero->componentId) : nullptr;
}

// Null for other players' marches, even if the player has a hero of the same type.
Ref<UserHero> MarchExtension::GetMyHero(const March& march) {
    const Ref<RealmComponent> hero = march.OwnedByMe() ? GetPrimaryHeroComponent(march) : nullptr;
    return hero ? HeroStore::Instance().userHeroes.Get(hero->componentId) : nullptr;
}

// `heroes` is keyed by the user id of the owner, and a march without an owner is looked up as user
// 0. The result is null if no hero there has the march's hero type.
Ref<UserHeroShallow> MarchExtension::FindHero(const March& march,
                                              const Dictionary<int, std::vector<Ref<UserHeroShallow>>>& heroes) {
    // Compares the hero types, because the march's owner may have several heroes at the same place.
    const Ref<RealmComponent> component = GetPrimaryHeroComponent(march);
    for (const Ref<UserHeroShallow>& hero : heroes.Get(march.ownerUserId.value_or(0))) {
        if (component && hero->heroType == component->componentId)
            return hero;
    }
    return nullptr;
}

AttributeSourceFilter MarchExtension::GetAttributeSourceFilterFnForMarch(const March& march) {
    const Ref<RealmComponent> hero = GetPrimaryHeroComponent(march);
    if (!hero)
        return AttributeSourceFilter(); // Accepts all sources.
    // The player's other heroes at the destination can increase this hero's attributes with their support skills.
    HashSet<int> supporters = RealmService::GetHeroTypesAtCoordinate(march.destinationX, march.destinationY);
    // Once the march has arrived, its own hero can be among those at the destination, and it must
    // not count as its own supporter.
    supporters.Remove(hero->componentId);
    return HeroAttributeUtils::GetAttributeSourceFilterFn(hero->componentId, /*includeEquipmentSources=*/true,
                                                          /*includeNonHeroSources=*/true, supporters);
}

bool MarchExtension::HasLoot(const March& march) {
    return RealmStore::Instance().userMarchRewards.Contains(march.objectId);
}

// One reward above its protected amount is enough. Rewards without a detail factory and those that
// can't be looted are skipped.
bool MarchExtension::IsOverCap(const March& march) {
    // Attackers can only take what exceeds the protected amount.
    const auto canLoseSome = [&](const Ref<UserMarchReward>& loot) {
        if (!RewardService::HasDetailFactory(loot->rewardType))
            return false;
        const IRewardDetailFactory& lootRules = RewardService::GetRewardTypeDetailFactory(loot->rewardType);
        if (!lootRules.IsLootable(loot->rewardId))
            return false;
        constexpr SiteType noSiteType{};
        const DictionaryRef context =
            RewardService::GetProtectedCapContext(/*isMarch=*/true, GetDestinationType(march).value_or(noSiteType));
        // The protected amount depends on the attributes of the march's hero, so it is worked out
        // with the filter for this march.
        const float protectedAmount =
            lootRules.GetProtectedCap(loot->rewardId, context, GetAttributeSourceFilterFnForMarch(march));
        // The comparison is strict: with 500 protected, an amount of 500 is not over the cap, but
        // 501 is.
        return static_cast<float>(loot->amount) > protectedAmount;
    };
    return std::ranges::any_of(RealmStore::Instance().userMarchRewards.Get(march.objectId), canLoseSome);
}

// Goes from the march to its target activity, then to that activity's site, and from there to the
// resource node or the reward dump. The result is empty if a step finds nothing or the march is
// neither gathering nor dumping.
std::optional<Reward::Detail> MarchExtension::GetMarchRewardDetail(const March& march) {
    const Ref<Activity> activity = TargetActivity(march);
    const Ref<Site> site = activity ? RealmStore::Instance().sites.Get(activity->SiteKey()) : nullptr;
    if (site && march.IsGathering())
        return RewardDetailOf(site->GetResourceNode());
    if (site && march.IsDumping())
        return RewardDetailOf(site->GetRewardDump());
    return std::nullopt;
}

std::string MarchExtension::GetSecondaryName(const March& march) {
    return GetMarchRewardDetail(march).value_or(Reward::Detail()).name;
}

std::optional<std::string> MarchExtension::GetMarchtutorialTriggerKey(const March& march) {
    if (!GetPrimaryHero(march))
        return std::nullopt;
    // The check above has already shown that the component exists, since `GetPrimaryHero` returns
    // null without one.
    const int heroType = GetPrimaryHeroComponent(march)->componentId;
    // The player's city comes first, because the next check would reject it for not being a
    // `WORLD_PVE` site.
    if (TargetingMyCity(march))
        return Format("{0}-Home", heroType);
    // Past this check the destination type is known to be set, which the dereference below relies
    // on.
    if (GetDestinationType(march) != SiteType::WORLD_PVE)
        return std::nullopt;
    const Ref<Site> site = march.DestinationSite();
    const Ref<WorldPve> pve = site ? site->Pve() : nullptr;
    // For example, "2-101-7" stands for hero 2, a site of type 101 and rival 7.
    return Format("{0}-{1}-{2}", heroType, *march.destinationSiteObjectType, pve ? pve->id : 0);
}

Ref<AbstractTimerTracker> MarchExtension::GetActivityOrMarchTimerTracker(const March& march, bool untilDeparture) {
    // An activity takes precedence, even when `untilDeparture` is set. If the march is in an
    // activity that can't be found, the march's own timers are used instead.
    if (const Ref<Activity> activity = march.InActivity() ? march.StationingActivity() : nullptr)
        return ActivityExtension::GetActivityTimerTracker(*activity);
    const TimerTrackingController& timers = TimerTrackingController::Instance();
    // The leader of a rally waits for the others before setting off, so the delay is shown until
    // the march starts. For other marches, only `untilDeparture` selects the delay.
    const bool isRallyWaiting =
        march.IsRallyInitiator() && march.HasDepartureDelay() && !march.Returning() && !march.StartedMarching();
    if (untilDeparture || isRallyWaiting)
        return timers.GetTracker(TimerType::REALM_MARCH_DELAY, march.objectId);
    // March types without an arrival timer give null.
    const TimerType* arrivalType = MarchTimerTrackerManager::marchTypeToTimerType.Find(march.GetMarchType());
    return arrivalType ? timers.GetTracker(*arrivalType, march.objectId) : nullptr;
}

} // namespace Pellory
