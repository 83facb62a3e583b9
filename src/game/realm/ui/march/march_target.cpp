/*
 * Turns the chosen target into two things: an order for the server and the widget data that
 * describes the target on screen. The shared state is a site, a march and an intent. Either the
 * site or the march may be null, and each method picks the one it prefers. The order and the
 * widget data both depend on the intent, so a change by `UpdateGatheringIntent` only reaches an
 * order built, or data populated, after it.
 */
#include "game/realm/ui/march/march_target.h"

#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/core/stores/time_sync_store.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/pve_hero.h"
#include "game/realm/model/calls/world_api.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/reward_dump.h"
#include "game/realm/ui/march/site_widget_data.h"

namespace Pellory {
namespace {

// Each of these helpers writes a value together with its flag, because `Populate` first sets these
// flags to false.
void ShowTargetImage(const DictionaryRef& data, const Value& address) {
    data["target_img"] = address;
    data["has_target_img"] = true;
}

void ShowSubname(const DictionaryRef& data, const std::string& subname) {
    data["target_subname"] = subname;
    data["has_subname"] = true;
}

void ShowLevel(const DictionaryRef& data, int level) {
    data["level"] = level;
    data["has_level"] = true;
}

/// Writes into the order which activity the hero joins. Several types of activities have the same model type.
void AddRallyActivity(MarchOrder& order, const March& leadersMarch) {
    // If the march has no activity type, or the table has no model type for it, both activity
    // fields of the order stay as they were.
    const std::optional<ActivityType> activityType = leadersMarch.AttackActivityType();
    if (const auto* modelType = activityType ? Activity::ACTIVITY_MODEL_TYPES.Find(*activityType) : nullptr) {
        order.activityModelType = *modelType;
        order.activityModelId = leadersMarch.TargetActivityId();
    }
}

} // namespace

// The site wins if there is also a march. With neither, this returns the empty coordinate, so
// callers need no null check.
RealmCoordinate MarchTarget::GetTargetCoordinate() const {
    if (site)
        return site->Coordinate();
    return targetMarch ? MarchExtension::GetCurrentCoordinate(*targetMarch) : RealmCoordinate::Empty();
}

Vector3 MarchTarget::Position() const {
    const RealmCoordinate tile = GetTargetCoordinate();
    // For example, a site at tile (12, 7) with z 2 gives (12, 7, 2). Without a site z is 0, the
    // same rule as for `targetZ` in `BuildOrder`.
    return Vector3(tile.x, tile.y, site ? site->z : 0);
}

// The intent alone isn't enough. `BuildOrder` dereferences `targetMarch` once this returns true,
// so the null check has to stay.
bool MarchTarget::IsJoiningOffensiveRally() const {
    return targetMarch && RealmUtility::offensiveReinforceIntents.Contains(intent);
}

// Returns the first hero in the iteration order of `pveHeroes`, or null if there is no site, no
// PvE record or no hero in it.
Ref<WorldPveHero> MarchTarget::FirstPveHero() const {
    const Ref<WorldPve> pve = site ? site->Pve() : nullptr;
    return pve && !pve->pveHeroes.IsEmpty() ? pve->pveHeroes.begin()->value : nullptr;
}

// Needs a site or a target march, because without a site `targetMarch` is dereferenced for the
// key.
MarchOrder MarchTarget::BuildOrder() const {
    // Without a site, uses the site of `targetMarch`. Until this march reaches its destination, that is the site where
    // it started. The heroes of a rally gather there.
    const RealmKey siteKey =
        site ? site->Key()
             : MarchExtension::GetSiteKey(*targetMarch, TimeSyncStore::Instance().CurrentServerTime())
                   .value_or(RealmKey());
    // For a target march without a site, this is the march's current tile, while the key above
    // names a site. The two can therefore describe different places.
    const RealmCoordinate tile = GetTargetCoordinate();
    MarchOrder order{.targetType = siteKey.objectType,
                     .targetId = siteKey.objectId,
                     .targetX = tile.x,
                     .targetY = tile.y,
                     .targetZ = site ? site->z : 0,
                     .intent = intent};
    // If another player has taken the job since it was chosen, `UpdateGatheringIntent` has changed the intent to an
    // attack, but `targetMarch` is still null. The march that is stationed at the job then becomes the target.
    const bool mustFindOpponent = !targetMarch && intent == Intent::GATHERING_ATTACK;
    // The lookup may find nobody, for example if the opponent has just left. `targetMarchId` then
    // stays unset, and the order names only the site.
    if (const Ref<March> opponentOrLeader = mustFindOpponent ? RealmService::GetStationedMarch(siteKey) : targetMarch)
        order.targetMarchId = opponentOrLeader->objectId;
    if (IsJoiningOffensiveRally())
        AddRallyActivity(order, *targetMarch);
    return order;
}

// Adapts the intent to whether the job has an owner now. It works in both directions, so repeated
// calls are fine: a free job that gets an owner becomes an attack, and goes back to gathering when
// the owner leaves.
void MarchTarget::UpdateGatheringIntent() {
    // With a target march, the player has picked a certain opponent, so the intent stays as
    // chosen.
    if (targetMarch || !site || site->GetSiteType() != SiteType::RESOURCE_NODE)
        return;
    if (intent == Intent::GATHERING && site->HasOwner())
        intent = Intent::GATHERING_ATTACK;
    else if (intent == Intent::GATHERING_ATTACK && !site->HasOwner())
        intent = Intent::GATHERING;
}

void MarchTarget::Populate(const DictionaryRef& data) const {
    // This name is only a first choice: `PopulateResourceNode` replaces it with the owner's name,
    // so it must be written before the branches below.
    data["target_name"] = targetMarch ? targetMarch->DisplayName() : site ? site->DisplayName() : "";
    for (const char* flag : {"has_subname", "has_level", "has_target_img", "is_adversarial", "is_collaborative",
                             "is_target_resource_node", "is_titan", "enable_value_difficulty", "has_rally_left"})
        data[flag] = false;
    data["is_rally"] = IsJoiningOffensiveRally();
    data["navigation_link_params"] = site ? Value(SiteExtension::GetNavigationLinkParams(*site)) : Value();
    // Here the march wins over the site, the reverse of `GetTargetCoordinate`. With both set, the
    // texts and the picture describe the march, but the coordinate is that of the site.
    if (targetMarch)
        PopulateTargetMarch(data);
    else if (site)
        PopulateTargetSite(data);
    PopulateAvatar(data);
}

void MarchTarget::PopulateTargetMarch(const DictionaryRef& data) const {
    ShowTargetImage(data, targetMarch->PrimaryHeroTierDisplayedAsset());
    data["is_adversarial"] = RealmUtility::pvpIntents.Contains(intent);
    if (IsJoiningOffensiveRally()) {
        data["rally_timer"] =
            TimerWidgetPopulator::PopulateWidgetData(MarchExtension::GetActivityOrMarchTimerTracker(*targetMarch));
        // Stays false while the rally still waits in its initial departure delay.
        data["has_rally_left"] = !MarchExtension::IsInInitialDepartureDelay(*targetMarch);
    }
    // Usually, a rally to join hasn't reached its target yet, and a march to attack is at its destination.
    const LocalizedString preposition = RealmUtility::reinforceIntents.Contains(intent) ? "Going to" : "At";
    // For a march whose target is called "Mill", this gives "Going to Mill" with a reinforce
    // intent and "At Mill" with another one.
    ShowSubname(data, Format("{0} {1}", preposition, targetMarch->TargetName()));
}

void MarchTarget::PopulateTargetSite(const DictionaryRef& data) const {
    switch (site->GetSiteType()) {
    case SiteType::RESOURCE_NODE: return PopulateResourceNode(data);
    case SiteType::WORLD_PVE: return PopulatePve(data);
    // A lobby adds nothing to what `Populate` writes itself. It has its own case so that it isn't
    // logged as an unknown type.
    case SiteType::LOBBY: return;
    case SiteType::USER_CITY: return PopulateUserCity(data);
    case SiteType::REWARD_DUMP: return PopulateRewardDump(data);
    default: Logging::LogError("This site type is not implemented {0}", site->GetSiteType());
    }
}

void MarchTarget::PopulateResourceNode(const DictionaryRef& data) const {
    // An occupied job is shown as its owner: the player's name becomes the title, and the job's
    // own name moves to the subname.
    if (site->HasOwner()) {
        // This leaves out work that the server has ended before its time.
        const Ref<Activity> gathering =
            RealmService::GetOngoingGatheringActivity(site->Key(), /*excludeEndedEarly=*/true);
        // The site doesn't contain the hero's tier, so this shows the first one.
        const Ref<RealmComponent> hero = site->GetRealmComponent(RealmComponentType::HERO);
        const Ref<HeroTier> tier =
            hero ? HeroService::GetHeroTier(/*heroType=*/hero->componentId, /*heroTier=*/1) : nullptr;
        data["is_adversarial"] = true;
        // The site's own owner name is the fallback if no ongoing activity is found.
        data["target_name"] = gathering ? gathering->ownerUsername : site->ownerUsername;
        ShowSubname(data, site->DisplayName());
        ShowTargetImage(data, tier ? tier->displayedAsset : std::string(UserHeroExtension::DEFAULT_ROOMY_FULL));
    }
    // Set before the null check, so the target counts as a resource node even if its record is
    // missing. Only the level and the reward are then left out.
    data["is_target_resource_node"] = true;
    const Ref<ResourceNode> node = site->GetResourceNode();
    if (!node)
        return;
    ShowLevel(data, node->level);
    data["reward_image"] = SiteWidgetData::RewardIcon(node->rewardType, node->rewardId);
}

void MarchTarget::PopulatePve(const DictionaryRef& data) const {
    const Ref<WorldPve> pve = site->Pve();
    if (!pve)
        return;
    const Ref<WorldPveHero> hero = FirstPveHero();
    const Ref<PveHero> heroRow = hero ? WorldPveHeroExtension::GetHero(*hero) : nullptr;
    ShowTargetImage(data, heroRow ? PveHeroExtension::GetDisplayedAsset(*heroRow) : std::nullopt);
    ShowLevel(data, pve->level);
    data["is_titan"] = WorldPveExtension::IsTitan(*pve);
    // Exactly one of these two flags is true, because every conflict type other than `ADVERSARIAL`
    // counts as collaborative. They follow the site's record, not the intent.
    data["is_adversarial"] = pve->conflictType == ConflictType::ADVERSARIAL;
    data["is_collaborative"] = pve->conflictType != ConflictType::ADVERSARIAL;
    data["opponent_tags_list"] = SiteWidgetData::TagList(pve->pveTags);
}

void MarchTarget::PopulateUserCity(const DictionaryRef& data) const {
    // With an intent outside `pvpIntents`, the city keeps just the name and the cleared flags,
    // without a picture.
    if (!RealmUtility::pvpIntents.Contains(intent))
        return;
    data["is_adversarial"] = true;
    ShowTargetImage(data, UserHeroExtension::DEFAULT_ROOMY_FULL);
}

void MarchTarget::PopulateRewardDump(const DictionaryRef& data) const {
    data["is_target_reward_dump"] = true;
    const Ref<RewardDump> dump = site->GetRewardDump();
    if (!dump)
        return;
    ShowLevel(data, dump->level);
    data["reward_image"] = SiteWidgetData::RewardIcon(dump->rewardType, dump->rewardId);
}

void MarchTarget::PopulateAvatar(const DictionaryRef& data) const {
    // The avatar belongs to the player who will be attacked: the owner of the site, or of the march that waits in a
    // lobby.
    std::optional<AvatarInfo> avatar;
    if (intent == Intent::SOLO_PVP || intent == Intent::RALLY_PVP || intent == Intent::GATHERING_ATTACK)
        avatar = site ? site->OwnerAvatarInfo() : std::nullopt;
    else if (intent == Intent::IDLE_ATTACK)
        avatar = targetMarch ? targetMarch->InitiatorAvatarInfo() : std::nullopt;
    // The key is written even without an avatar, so an avatar from earlier data can't remain.
    data["avatar"] = avatar ? Value(AvatarWidgetPopulator::PopulateWidgetData(avatar->avatarId)) : Value();
}

} // namespace Pellory
