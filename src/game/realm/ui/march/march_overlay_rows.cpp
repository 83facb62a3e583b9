#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero_tier.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/march/march_loot_populator.h"
#include "game/realm/ui/march/march_overlay_populator.h"
#include "game/realm/ui/march/march_widget_data.h"
#include "ui/views/view_layer_pair_extension.h"

// This file builds the cells of the lists in the march overlay.

namespace Pellory {
namespace {

constexpr float STRESSED_OUT_HEALTH = 0.0001F;

void PopulateTimerUnlessHidden(const DictionaryRef& row, const March& march, bool isHidden) {
    MarchWidgetData::PopulateTimer(row, isHidden ? nullptr : MarchExtension::GetActivityOrMarchTimerTracker(march));
}

void PopulateSide(const DictionaryRef& row, const std::string& side, const std::string& name,
                  const std::string& groupTag, const DictionaryRef& avatar) {
    row[side + "_initiator_name_text"] = name;
    row[side + "_group_tag_text"] = groupTag;
    row[side + "_avatar"] = avatar;
}

/// Returns the number of the leader's heroes plus the number in the component `joinersType`, which says how many heroes
/// have joined the rally, or how many can join. Null if one of these numbers is missing.
std::optional<uint64_t> HeroCount(const March& rally, RealmComponentType joinersType) {
    const Ref<RealmComponent> joiners = rally.GetRealmComponent(joinersType);
    if (!joiners || !joiners->size || !rally.size)
        return std::nullopt;
    return *rally.size + *joiners->size;
}

Ref<WorldPve> DestinationPve(const March& march) {
    const Ref<Site> site = march.DestinationSite();
    return site ? site->Pve() : nullptr;
}

bool IsAdversarial(const March& march) {
    if (!march.IsOffensivePve())
        return march.IsOffensivePvp();
    const Ref<WorldPve> pve = DestinationPve(march);
    return pve && pve->conflictType == ConflictType::ADVERSARIAL;
}

/// Whether the player has already seen the hero idle at their present place. A hero who moves on keeps the same march,
/// so this also compares the arrival times.
bool HasBeenSeenWaiting(const March& march) {
    const Ref<March> seen = RealmService::acknowledgedMarchesForBadging.Get(march.objectId);
    return seen && seen->arrivalTime == march.arrivalTime;
}

/// Returns the address of the small picture of the targeted hero.
Value TargetIconAddress(const March& target) {
    std::string address = target.PrimaryHeroTierDisplayedAsset();
    // The address of the full picture ends in "Full". The small picture has the same address, but ends in "Pin".
    const size_t suffixLength = std::min(address.size(), std::string_view("Full").size());
    address.resize(address.size() - suffixLength);
    return address + "Pin";
}

} // namespace

DictionaryRef MarchOverlayPopulator::GetMySoloMarchWidgetData(const Ref<March>& march) const {
    const Ref<HeroTier> tier = march->PrimaryHeroTier();
    const int heroType = tier ? tier->heroType : 0;
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    const float health = hero ? UserHeroExtension::GetHealthPercentage(*hero) : 1;
    const bool isInActivity = march->InActivity();
    const bool isAdversarial = IsAdversarial(*march);
    const bool attacksHeroInLobby = march->GetIntent() == Intent::IDLE_ATTACK;
    const Ref<March> target = MarchExtension::GetTargetMarch(*march);
    const ListRef params{march};

    const DictionaryRef row{
        {"data_identifier", march->objectId},
        {"roomy_name", tier ? tier->name : ""},
        {"roomy_img", march->PrimaryHeroTierDisplayedAsset()},
        {"roomy_hp_value", health},
        {"march_description", MarchExtension::GetMarchLongDescription(*march)},
        {"reward_img", MarchExtension::GetMarchRewardDetail(*march).value_or(Reward::Detail()).assetName},
        {"display_marching_emoji", !isInActivity && !march->InSite() && !attacksHeroInLobby && !target},
        {"enable_drama", isInActivity && isAdversarial},
        {"enable_collab", isInActivity && march->IsOffensivePve() && !isAdversarial},
        {"enable_collecting", isInActivity && march->IsGathering()},
        {"enable_dumping", isInActivity && march->IsDumping()},
        {"enable_stressed_out", health < STRESSED_OUT_HEALTH},
        {"bt_locate_param", params},
        {"bt_stop_activity_param", params},
        {"bt_recall_param", params},
        {"bt_cancel_param", params},
        {"view_loot_params",
         ViewLayerPairExtension::ToViewParams(InFrontOfThisView(marchLootPopup), MarchLootPopulator::BuildArgs(march))},
        {"enable_cancel", MarchExtension::Cancellable(*march)},
        {"enable_recall", MarchExtension::Recallable(*march)},
        {"has_loot", MarchExtension::HasLoot(*march)},
        {"is_overcap", MarchExtension::IsOverCap(*march)}, // Whether attackers can take any of the loot.
        {"should_badge", MarchExtension::IsIdling(*march) && !HasBeenSeenWaiting(*march)},
        {"navigation_link_params", DictionaryRef{{"hero_type", std::to_string(heroType)}}},
        {"get_more_march_slots_params", ListRef{/*isRaid=*/false}},
        {"is_targeting_march", attacksHeroInLobby && target},
        {"target_roomy_icon_address", attacksHeroInLobby && target ? TargetIconAddress(*target) : Value()},
    };
    PopulateTimerUnlessHidden(row, *march, /*isHidden=*/march->InSite() || march->IsInLeadersMarch());
    // Hides the time that is left for the extra march slot. `PopulateExtraSlot` may later show it in one of the rows.
    PopulateSlotTimer(row, /*showsTimer=*/false, /*isExpired=*/false, /*timer=*/nullptr);
    return row;
}

DictionaryRef MarchOverlayPopulator::GetEnemySoloMarchWidgetData(const Ref<March>& march) const {
    const Ref<March> target = MarchExtension::GetTargetMarch(*march);
    const Ref<HeroTier> hero = target ? target->PrimaryHeroTier() : nullptr;
    const DictionaryRef row{
        {"data_identifier", march->objectId},
        {"attacker_name_text", MarchExtension::GetLeaderName(*march)},
        {"attacker_group_tag_text", march->OwnerGroupTag()},
        {"attacker_status_text",
         Format(LocalizedString("is coming to {0}"), hero ? hero->name : LocalizedString("you").ToString())},
        {"avatar", MarchWidgetData::Avatar(march->InitiatorAvatarInfo(), /*tapArgument=*/march)},
        {"bt_locate_param", ListRef{march}},
    };
    PopulateTimerUnlessHidden(row, *march, /*isHidden=*/march->InSite());
    return row;
}

DictionaryRef MarchOverlayPopulator::GetOurRallyMarchWidgetData(const Ref<March>& march) const {
    return GetRallyMarchWidgetData(march, /*isOurRally=*/true);
}

DictionaryRef MarchOverlayPopulator::GetEnemyRallyMarchWidgetData(const Ref<March>& march) const {
    return GetRallyMarchWidgetData(march, /*isOurRally=*/false);
}

DictionaryRef MarchOverlayPopulator::GetRallyMarchWidgetData(const Ref<March>& march, bool isOurRally) const {
    const Ref<Site> site = march->DestinationSite();
    const Ref<WorldPve> pve = site ? site->Pve() : nullptr;
    const bool isPve = march->GetIntent() == Intent::RALLY_PVE;
    const auto joined = RealmService::GetOurJoinedMarchesByUserId(march, /*includeInitiator=*/true).Values();
    const DictionaryRef row{
        {"data_identifier", march->objectId},
        {"is_our_rally", isOurRally},
        {"rally_status_text", MarchExtension::GetMarchLongDescription(*march)},
        {"max_reinforcing_hero_count", HeroCount(*march, RealmComponentType::OFFENSIVE_REINFORCEMENT_CAP)},
        {"currently_reinforcing_hero_count", HeroCount(*march, RealmComponentType::OFFENSIVE_REINFORCEMENT_SIZE)},
        {"is_joined", std::ranges::any_of(joined, &March::OwnedByMe)},
        {"initiator_march_params", ListRef{march}},
        {"bt_locate_param", ListRef{march}},
        {"is_pve", isPve},
        {"pve_site_name_text", isPve ? march->TargetName() : ""},
        {"pve_site_level_number", site ? site->SiteTypeLevel() : 0},
        {"pve_avatar_address", pve ? pve->displayedAsset : ""},
    };
    PopulateSide(row, isOurRally ? "your_side" : "enemy_side", MarchExtension::GetLeaderName(*march),
                 march->OwnerGroupTag(), MarchWidgetData::Avatar(march->InitiatorAvatarInfo(), /*tapArgument=*/march));
    PopulateSide(row, isOurRally ? "enemy_side" : "your_side", march->TargetName(), march->TargetGroupTag(),
                 MarchWidgetData::Avatar(march->TargetAvatarInfo(), /*tapArgument=*/march));
    PopulateTimerUnlessHidden(row, *march, /*isHidden=*/march->InSite());
    return row;
}

} // namespace Pellory
