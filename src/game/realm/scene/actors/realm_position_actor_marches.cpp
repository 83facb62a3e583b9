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

std::string PictureOfRival(const WorldPve& pve) {
    const std::vector<Ref<WorldPveHero>> heroes = pve.pveHeroes.Values();
    const Ref<PveHero> hero = heroes.empty() ? nullptr : WorldPveHeroExtension::GetHero(*heroes.front());
    return hero ? PveHeroExtension::GetAvatarAsset(*hero).value_or("") : "";
}

std::string PictureOfPlayer(const March& march) {
    const auto info = march.TargetAvatarInfo();
    const Ref<CounterUnit> item = info ? TechTreeStore::Tables().items[info->avatarId] : nullptr;
    return item && item->type == CounterUnitType::Avatar ? item->foregroundAsset : "";
}

std::string PictureOfPay(const March& march) {
    const Ref<ResourceNode> node = TechTreeStore::Tables().resourceNodes[march.TargetGroupId().value_or(0)];
    if (!node || !RewardService::HasDetailFactory(node->rewardType))
        return "";
    const auto detail = RewardService::GetRewardTypeDetailFactory(node->rewardType).GetDetail(node->rewardId);
    return detail ? detail->assetName : "";
}

} // namespace

void RealmPositionActor::ShowNoMarches() {
    widgetData["user_march_count"] = 0;
    SetDirty();
}

void RealmPositionActor::OnUserMarchUpdate() {
    const SpotMarches here(multiSite->xyCoordinate);
    ObserveRallyLeaders();
    std::vector<Ref<March>> displayed;
    for (const auto& [key, march] : RealmStore::Instance().userMarches) {
        if (here.ShouldDisplayMarch(*march))
            displayed.push_back(march);
    }
    const auto first = std::ranges::min_element(
        displayed, [&](const Ref<March>& a, const Ref<March>& b) { return here.IsShownBefore(*a, *b); });
    Classify(first == displayed.end() ? nullptr : *first);
    widgetData["user_march_count"] = static_cast<int>(displayed.size());
    UpdateMultiSiteVisitors();
    SetDirty();
}

void RealmPositionActor::ObserveRallyLeaders() {
    HashSet<RealmKey> leaders;
    for (const auto& [key, march] : RealmStore::Instance().userMarches) {
        if (const Ref<March> leader = MarchExtension::GetMarchToDisplay(march); leader != march)
            leaders.Add(leader->Key());
    }
    if (leaders == observedInitiatorMarches)
        return;
    rallyObservations.Clear();
    for (const RealmKey leader : leaders)
        rallyObservations.Observe(KeyIn(RealmStore::Instance().marches, leader),
                                  {this, &RealmPositionActor::OnUserMarchUpdate});
    observedInitiatorMarches = std::move(leaders);
}

void RealmPositionActor::Classify(const Ref<March>& march) {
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
    const SpotMarches here(multiSite->xyCoordinate);
    bool isFound = false;
    for (const auto& [key, holds] : states) {
        const bool isState = march && !isFound && (here.*holds)(*march);
        widgetData[key] = isState;
        isFound |= isState;
    }
    if (!march)
        return;
    widgetData["razeze_thumbnail_address"] = march->PrimaryHeroTierAvatarAsset();
    if (widgetData["is_march_in_encounter"].As<bool>())
        DescribeFight(*march);
    else if (widgetData["is_march_collecting"].As<bool>())
        widgetData["resource_address"] = PictureOfPay(*march);
}

void RealmPositionActor::DescribeFight(const March& march) {
    const Ref<const March> target = MarchExtension::GetMarchToDisplay(Ref(&march));
    const Ref<WorldPve> pve = target->TargetType() == SiteType::WORLD_PVE
                                  ? TechTreeStore::Tables().pves[target->TargetGroupId().value_or(0)]
                                  : nullptr;
    widgetData["target_thumbnail_address"] = pve ? PictureOfRival(*pve) : PictureOfPlayer(*target);
    const OverlayIconConfig& icons = *overlayIconConfig;
    const OverlayIconConfig::Icon& icon =
        march.IsRallyInitiator() || march.IsOffensiveReinforce() ? icons.rallyOverlayIconReference
        : pve && pve->conflictType != ConflictType::ADVERSARIAL  ? icons.collabAttackOverlayIconReference
                                                                 : icons.dramaAttackOverlayIconReference;
    widgetData["encounter_icon_address"] = icon.address;
}

void RealmPositionActor::UpdateMultiSiteVisitors() {
    StopRoutine(std::exchange(refreshRoutine, nullptr));
    if (!multiSite || singleSite)
        return AssignVisitors({});
    const RealmCoordinate tile = multiSite->xyCoordinate;
    AssignVisitors(MultiSiteMarchUtils::GetPrioritizedMarchesInMultiSite(tile));
    if (const auto next = MultiSiteMarchUtils::GetNextMarchDepartureOrArrivalDateTime(tile))
        refreshRoutine = StartRoutine(RefreshVisitorsAt(*next));
}

/// Shows heroes in front of the building, one at each place. If there are more marches than places, shows only the
/// first ones in the list. Marches that were already shown keep their places.
void RealmPositionActor::AssignVisitors(const std::vector<Ref<March>>& marches) {
    const Dictionary<RealmKey, int> previous = std::exchange(marchKeyToVisitorSlot, {});
    std::vector<Ref<March>> visitors(visitorRazezeSlots.size());
    const std::span shown = std::span(marches).first(std::min(marches.size(), visitors.size()));
    for (const Ref<March>& march : shown) {
        if (const int* slot = previous.Find(march->Key()))
            visitors.at(*slot) = march;
    }
    for (const Ref<March>& march : shown) {
        if (std::ranges::count(visitors, march) == 0)
            *std::ranges::find(visitors, nullptr) = march;
    }
    for (size_t i = 0; i < visitors.size(); ++i) {
        const Ref<Hero> hero = visitors[i] ? MarchExtension::GetPrimaryHero(*visitors[i]) : nullptr;
        visitorRazezeSlots[i]->SetCharacterAddress(hero ? HeroExtension::GetInteriorCharacterAsset(*hero).value_or("")
                                                        : "");
        if (visitors[i])
            marchKeyToVisitorSlot.Set(visitors[i]->Key(), static_cast<int>(i));
    }
}

Routine RealmPositionActor::RefreshVisitorsAt(DateTime time) {
    co_await Seconds((time - TimeSyncStore::Instance().CurrentServerTime()).TotalSeconds());
    refreshRoutine = nullptr;
    UpdateMultiSiteVisitors();
}

} // namespace Pellory
