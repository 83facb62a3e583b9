/*
 * Keeps a plot's march icons, and the heroes in front of its building, in step with the player's
 * marches. `OnUserMarchUpdate` filters the marches for this tile, writes the most important one
 * into the widget data and then reassigns the visitors. It is also the callback for observed rally
 * leaders, so a change to a leader's march repeats the whole pass. Visitors have a second trigger:
 * a routine that waits for the next departure or arrival. Both paths share
 * `marchKeyToVisitorSlot`, which remembers who stands where.
 */
#include "game/common/rewards/reward_service.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/pve_hero.h"
#include "game/inventory/records/counter_unit.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/scene/actors/realm_position_actor.h"
#include "game/realm/scene/actors/realm_site_visitor.h"
#include "game/realm/scene/actors/spot_marches.h"
#include "game/realm/ui/overlay_icon_config.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

// Uses the first hero only. A rival without heroes, or whose hero has no avatar asset, gives an
// empty address.
std::string PictureOfRival(const WorldPve& pve) {
    const std::vector<Ref<WorldPveHero>> heroes = pve.pveHeroes.Values();
    const Ref<PveHero> hero = heroes.empty() ? nullptr : WorldPveHeroExtension::GetHero(*heroes.front());
    return hero ? PveHeroExtension::GetAvatarAsset(*hero).value_or("") : "";
}

std::string PictureOfTargetPlayer(const March& march) {
    const std::optional<AvatarInfo> avatar = march.TargetAvatarInfo();
    const Ref<CounterUnit> item = avatar ? TechTreeStore::Tables().items[avatar->avatarId] : nullptr;
    return item && item->type == CounterUnitType::Avatar ? item->foregroundAsset : "";
}

std::string PictureOfReward(const March& march) {
    const Ref<ResourceNode> node = TechTreeStore::Tables().resourceNodes[march.TargetDefinitionId().value_or(0)];
    // Reward types without a detail factory end here, before the factory is requested.
    if (!node || !RewardService::HasDetailFactory(node->rewardType))
        return "";
    const auto detail = RewardService::GetRewardTypeDetailFactory(node->rewardType).GetDetail(node->rewardId);
    return detail ? detail->assetName : "";
}

} // namespace

// Resets only the count. The state flags and picture addresses in the widget data keep their last
// values.
void RealmPositionActor::ShowNoMarches() {
    widgetData["user_march_count"] = 0;
    SetDirty();
}

// Needs a non-null `multiSite`, because its tile decides which marches belong here.
void RealmPositionActor::OnUserMarchUpdate() {
    // Decides which marches are shown on this plot, and which of them is the most important one.
    const SpotMarches marchStates(multiSite->xyCoordinate);
    ObserveRallyLeaders(); // A march that has left with a rally is shown where the leader's march goes.
    std::vector<Ref<March>> marchesHere;
    for (const auto& [key, march] : RealmStore::Instance().userMarches) {
        if (marchStates.ShouldDisplayMarch(*march))
            marchesHere.push_back(march);
    }
    // An empty list gives `end()`, which is passed on as null. If no march comes before another,
    // the first one found wins.
    const auto mostImportant = std::ranges::min_element(
        marchesHere, [&](const Ref<March>& a, const Ref<March>& b) { return marchStates.IsShownBefore(*a, *b); });
    ShowMarchState(mostImportant == marchesHere.end() ? nullptr : *mostImportant);
    widgetData["user_march_count"] = static_cast<int>(marchesHere.size());
    UpdateMultiSiteVisitors();
    SetDirty();
}

void RealmPositionActor::ObserveRallyLeaders() {
    HashSet<RealmKey> leaderKeys;
    for (const auto& [key, march] : RealmStore::Instance().userMarches) {
        // `displayedMarch` is `march` itself or the march that leads its rally.
        const Ref<March> displayedMarch = MarchExtension::GetMarchToDisplay(march);
        if (displayedMarch != march)
            leaderKeys.Add(displayedMarch->Key());
    }
    // This runs on each march update, including those that the observations trigger, so they are
    // rebuilt only when the set of leaders differs.
    if (leaderKeys == observedLeaderKeys)
        return;
    rallyObservations.Clear();
    for (const RealmKey key : leaderKeys)
        rallyObservations.Observe(KeyIn(RealmStore::Instance().marches, key),
                                  {this, &RealmPositionActor::OnUserMarchUpdate});
    observedLeaderKeys = std::move(leaderKeys);
}

// Writes every flag on each call, so none lingers from an earlier march. If a march counts as both
// gathering and defending here, only `is_march_collecting` becomes true, because it comes first
// and sets `isStateFound`.
void RealmPositionActor::ShowMarchState(const Ref<March>& march) {
    // The possible states of a march on this plot, beginning with the most important one. Only the first state that
    // applies is shown.
    static constexpr std::array<std::pair<const char*, bool (SpotMarches::*)(const March&) const>, 6> states{{
        {"is_march_in_encounter", &SpotMarches::IsMarchFightingHere},
        {"is_march_collecting", &SpotMarches::IsMarchGatheringHere},
        {"is_march_waiting", &SpotMarches::IsMarchWaitingHere},
        {"is_march_defending", &SpotMarches::IsMarchDefendingHere},
        {"is_march_moving", &SpotMarches::IsMarchMovingHere},
        {"is_rally_target", &SpotMarches::IsRallyTargetHere},
    }};
    const SpotMarches marchStates(multiSite->xyCoordinate);
    bool isStateFound = false;
    for (const auto& [key, isInState] : states) {
        const bool isShown = march && !isStateFound && (marchStates.*isInState)(*march);
        widgetData[key] = isShown;
        isStateFound |= isShown;
    }
    if (!march)
        return;
    widgetData["razeze_thumbnail_address"] = march->PrimaryHeroTierAvatarAsset();
    if (widgetData["is_march_in_encounter"].As<bool>())
        DescribeFight(*march);
    else if (widgetData["is_march_collecting"].As<bool>())
        widgetData["resource_address"] = PictureOfReward(*march);
}

void RealmPositionActor::DescribeFight(const March& march) {
    // If the march has left with a rally, the leader's march knows whom the rally attacks.
    const Ref<const March> attacker = MarchExtension::GetMarchToDisplay(Ref(&march));
    // The target's id is looked up among the rivals only for `WORLD_PVE`. Otherwise, or if the id
    // has no entry, the picture comes from the target player.
    const std::optional<int> rivalId =
        attacker->TargetType() == SiteType::WORLD_PVE ? attacker->TargetDefinitionId() : std::nullopt;
    const Ref<WorldPve> pve = rivalId ? TechTreeStore::Tables().pves[*rivalId] : nullptr;
    widgetData["target_thumbnail_address"] = pve ? PictureOfRival(*pve) : PictureOfTargetPlayer(*attacker);

    // Asks the player's own march, not the leader's. A rally takes precedence: against a
    // non-adversarial rival it still gets the rally icon.
    const bool isRally = march.IsRallyInitiator() || march.JoinsRally();
    const bool isCollaboration = pve && pve->conflictType != ConflictType::ADVERSARIAL;
    std::string iconAddress = overlayIconConfig->dramaAttackOverlayIconReference.address;
    if (isRally)
        iconAddress = overlayIconConfig->rallyOverlayIconReference.address;
    else if (isCollaboration)
        iconAddress = overlayIconConfig->collabAttackOverlayIconReference.address;
    widgetData["encounter_icon_address"] = iconAddress;
}

void RealmPositionActor::UpdateMultiSiteVisitors() {
    // Comes before the early return, so that a plot that no longer has several sites isn't
    // refreshed later. It also keeps at most one routine waiting.
    StopRoutine(std::exchange(refreshRoutine, nullptr));
    // Only buildings with several sites have visitors in front of them.
    if (!multiSite || singleSite)
        return AssignVisitors({});
    const RealmCoordinate tile = multiSite->xyCoordinate;
    AssignVisitors(MultiSiteMarchUtils::GetPrioritizedMarchesInMultiSite(tile));
    if (const auto nextChange = MultiSiteMarchUtils::GetNextMarchDepartureOrArrivalDateTime(tile))
        refreshRoutine = StartRoutine(RefreshVisitorsAt(*nextChange));
}

/// Shows heroes in front of the building, one at each place. If there are more marches than places, shows only the
/// first ones in the list. Marches that were already shown keep their places.
void RealmPositionActor::AssignVisitors(const std::vector<Ref<March>>& marches) {
    // Leaves an empty map, which the last loop fills with the marches shown now. A march that
    // drops out loses its claim to its place.
    const Dictionary<RealmKey, int> previousSlots = std::exchange(marchKeyToVisitorSlot, {});
    std::vector<Ref<March>> visitors(visitorRazezeSlots.size());
    const std::span shownMarches = std::span(marches).first(std::min(marches.size(), visitors.size()));
    for (const Ref<March>& march : shownMarches) {
        if (const int* slot = previousSlots.Find(march->Key()))
            visitors.at(*slot) = march;
    }
    // If A, B and C held places 0, 1 and 2, the list D, A, C first puts A back in 0 and C in 2,
    // and D then takes 1. In a single loop, D would take 0 and A would overwrite it. A free place
    // is certain here, because no more marches are shown than there are places.
    for (const Ref<March>& march : shownMarches) {
        const bool hasSlot = std::ranges::count(visitors, march) > 0;
        if (hasSlot)
            continue;
        const auto freeSlot = std::ranges::find(visitors, nullptr);
        *freeSlot = march;
    }
    for (size_t i = 0; i < visitors.size(); ++i) {
        const Ref<Hero> hero = visitors[i] ? MarchExtension::GetPrimaryHero(*visitors[i]) : nullptr;
        // A march without a hero or character asset still occupies its place, but nobody is
        // visible there.
        visitorRazezeSlots[i]->SetCharacterAddress(hero ? HeroExtension::GetInteriorCharacterAsset(*hero).value_or("")
                                                        : "");
        if (visitors[i])
            marchKeyToVisitorSlot.Set(visitors[i]->Key(), static_cast<int>(i));
    }
}

Routine RealmPositionActor::RefreshVisitorsAt(DateTime time) {
    co_await Seconds((time - TimeSyncStore::Instance().CurrentServerTime()).TotalSeconds());
    // Must be cleared before the update, which stops the routine held here. Otherwise this routine
    // would stop itself while running.
    refreshRoutine = nullptr;
    UpdateMultiSiteVisitors();
}

} // namespace Pellory
