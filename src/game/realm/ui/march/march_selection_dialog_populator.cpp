#include "game/realm/ui/march/march_selection_dialog_populator.h"

#include "foundation/logging/logging.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/core/stores/time_sync_store.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/pve_hero.h"
#include "game/inventory/model/resource_store.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/reward_dump.h"
#include "game/realm/ui/march/site_widget_data.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

// The target, and the life of the screen. The heroes and the sending have files of their own.

namespace Pellory {
ValueList MarchSelectionDialogPopulator::BuildArgs(const Ref<Site>& targetSite,
                                                   std::optional<ConflictType> conflictType, Intent intent,
                                                   const Ref<March>& targetMarch) {
    return {targetSite, conflictType, intent, targetMarch};
}

void MarchSelectionDialogPopulator::RuntimeInitialize() {
    using Self = MarchSelectionDialogPopulator;
    widgetData["is_titan"] = false;
    widgetData["enable_value_difficulty"] = false;
    widgetData["gathering_timer"] = TimerWidgetPopulator::PopulateWidgetData(nullptr);
    AddCallback("select_hero_btn", &Self::OpenHeroSelection);
    AddCallback("move_prev_hero_btn", &Self::MovePrevHero);
    AddCallback("move_next_hero_btn", &Self::MoveNextHero);
    AddCallback("on_cost_button_clicked", &Self::OnCostButtonClicked);
}

void MarchSelectionDialogPopulator::AddCallbacks() {
    AddCallback("power_breakdown_btn", &MarchSelectionDialogPopulator::OnPowerBreakdownClicked);
    AddCallback("on_ability_detail", &MarchSelectionDialogPopulator::OnAbilityDetail);
}

void MarchSelectionDialogPopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    AddCallback("select_hero_btn", &MarchSelectionDialogPopulator::OpenHeroSelection);
    AddCallback("send_march_btn", [this] { ViewManager::Instance().DismissAllViewsInLayer(CurrentLayer()); });
}

void MarchSelectionDialogPopulator::RuntimeSetup(const ValueList& args) {
    ReadArguments(args, targetSite, Optional(conflictType, ConflictType::ADVERSARIAL), intent, targetMarch);
    interiorId.reset();
    heroLooper.reset();
    isSending = false;
    heroComparer = {GetTargetCoordinate()};
}

void MarchSelectionDialogPopulator::StartRuntimePopulating() {
    using Self = MarchSelectionDialogPopulator;
    RealmStore& store = RealmStore::Instance();
    if (targetSite) {
        observations.ObserveKey(store.sites, targetSite->Key(), {this, &Self::OnSiteUpdate});
        if (const Ref<RewardDump> dump = targetSite->GetRewardDump())
            observations.Observe(RewardService::AmountOf(dump->rewardType, dump->rewardId),
                                 {this, &Self::PopulateSendMarchButton});
    }
    if (targetMarch)
        observations.ObserveKey(store.marches, targetMarch->Key(), {this, &Self::OnTargetMarchUpdate});
    observations.Observe(ResourceStore::Instance().userEnergy, {this, &Self::PopulateSendMarchButton});
    ObserveHeroes();
    OnUserHeroUpdate();
    OnTargetUpdate();
    SiteWidgetData::FetchInteriorId(GetTargetCoordinate(), {this, [this](int id) {
                                                                interiorId = id;
                                                                UpdateWithHero();
                                                            }});
    // They may have changed, or gone, while another screen covered this one.
    if (targetSite)
        OnSiteUpdate(nullptr, store.sites.Get(targetSite->Key()));
    if (targetMarch)
        OnTargetMarchUpdate(nullptr, store.marches.Get(targetMarch->Key()));
}

void MarchSelectionDialogPopulator::StopRuntimePopulating() {
    heroObservations.Clear();
    StopRoutine(std::exchange(checkMarchTimeCoroutine, nullptr));
}

RealmCoordinate MarchSelectionDialogPopulator::GetTargetCoordinate() const {
    if (targetSite)
        return targetSite->Coordinate();
    return targetMarch ? MarchExtension::GetCurrentCoordinate(*targetMarch) : RealmCoordinate::Empty();
}

RealmKey MarchSelectionDialogPopulator::GetTargetKey() const {
    if (targetSite)
        return targetSite->Key();
    return MarchExtension::GetSiteKey(*targetMarch, TimeSyncStore::Instance().CurrentServerTime()).value_or(RealmKey());
}

int MarchSelectionDialogPopulator::TargetZ() const {
    return targetSite ? targetSite->z : 0;
}

void MarchSelectionDialogPopulator::OnSiteUpdate(const Ref<Site>&, const Ref<Site>& newSite) {
    // A pause empties the store, but not the city. Nor does it matter any more once the target was given up.
    if (!targetSite || (!newSite && RealmStore::Instance().Paused()))
        return;
    if (!newSite)
        return GiveUpTarget();
    // Who works at a job may change, but a home's tile can pass to somebody else.
    const bool isSameOwner =
        newSite->ownerUserId == targetSite->ownerUserId || newSite->GetSiteType() == SiteType::RESOURCE_NODE;
    if (newSite->Coordinate() == targetSite->Coordinate() && newSite->z == targetSite->z && isSameOwner) {
        targetSite = newSite;
        heroComparer = {GetTargetCoordinate()};
    }
    OnTargetUpdate();
    UpdateWithHero();
}

void MarchSelectionDialogPopulator::OnTargetMarchUpdate(const Ref<March>&, const Ref<March>& newMarch) {
    if (!targetMarch || (!newMarch && RealmStore::Instance().Paused()))
        return;
    targetMarch = newMarch;
    if (!targetMarch)
        return GiveUpTarget();
    OnTargetUpdate();
}

void MarchSelectionDialogPopulator::GiveUpTarget() {
    // A question that is still open must not send anyone there.
    targetSite = nullptr;
    targetMarch = nullptr;
    DismissView();
}

void MarchSelectionDialogPopulator::OnTargetUpdate() {
    widgetData["target_name"] = targetMarch ? targetMarch->DisplayName() : targetSite ? targetSite->DisplayName() : "";
    for (const char* flag : {"has_subname", "has_level", "has_target_img", "is_adversarial", "is_collaborative",
                             "is_target_resource_node", "is_titan", "enable_value_difficulty", "has_rally_left"})
        widgetData[flag] = false;
    isJoiningOffensiveRally = targetMarch && RealmUtility::offensiveReinforceIntents.Contains(intent);
    widgetData["is_rally"] = isJoiningOffensiveRally;
    widgetData["navigation_link_params"] =
        targetSite ? Value(SiteExtension::GetNavigationLinkParams(*targetSite)) : Value();

    if (targetMarch)
        PopulateTargetMarch();
    else if (targetSite)
        PopulateTargetSite();
    PopulateAvatar();
    PopulateSendMarchButton();
    SetDirty();
}

void MarchSelectionDialogPopulator::PopulateTargetSite() {
    switch (targetSite->GetSiteType()) {
    case SiteType::RESOURCE_NODE: return PopulateResourceNode();
    case SiteType::WORLD_PVE: return PopulatePve();
    case SiteType::LOBBY: return;
    case SiteType::USER_CITY: return PopulateUserCity();
    case SiteType::REWARD_DUMP: return PopulateRewardDump();
    default: Logging::LogError("This site type is not implemented {0}", targetSite->GetSiteType());
    }
}

void MarchSelectionDialogPopulator::PopulateAvatar() {
    std::optional<AvatarInfo> avatar;
    if (intent == Intent::SOLO_PVP || intent == Intent::RALLY_PVP || intent == Intent::GATHERING_ATTACK)
        avatar = targetSite ? targetSite->OwnerAvatarInfo() : std::nullopt;
    else if (intent == Intent::IDLE_ATTACK)
        avatar = targetMarch ? targetMarch->InitiatorAvatarInfo() : std::nullopt;
    widgetData["avatar"] = avatar ? Value(AvatarWidgetPopulator::PopulateWidgetData(avatar->avatarId)) : Value();
}

void MarchSelectionDialogPopulator::ShowTargetImage(const Value& address) {
    widgetData["target_img"] = address;
    widgetData["has_target_img"] = true;
}

void MarchSelectionDialogPopulator::ShowSubname(const std::string& subname) {
    widgetData["target_subname"] = subname;
    widgetData["has_subname"] = true;
}

void MarchSelectionDialogPopulator::ShowLevel(int level) {
    widgetData["level"] = level;
    widgetData["has_level"] = true;
}

void MarchSelectionDialogPopulator::PopulateTargetMarch() {
    ShowTargetImage(targetMarch->PrimaryHeroTierDisplayedAsset());
    widgetData["is_adversarial"] = RealmUtility::pvpIntents.Contains(intent);
    if (isJoiningOffensiveRally) {
        widgetData["rally_timer"] =
            TimerWidgetPopulator::PopulateWidgetData(MarchExtension::GetActivityOrMarchTimerTracker(*targetMarch));
        widgetData["has_rally_left"] = !MarchExtension::IsInInitialDepartureDelay(*targetMarch);
    }
    const LocalizedString state = RealmUtility::reinforceIntents.Contains(intent) ? "Going to" : "At";
    ShowSubname(Format("{0} {1}", state, targetMarch->TargetName()));
}

void MarchSelectionDialogPopulator::PopulateResourceNode() {
    const Ref<ResourceNode> node = targetSite->GetResourceNode();
    if (targetSite->HasOwner()) {
        if (intent == Intent::GATHERING)
            intent = Intent::GATHERING_ATTACK;
        const Ref<Activity> work = RealmService::GetOngoingGatheringActivity(targetSite->Key(), true);
        const Ref<RealmComponent> hero = targetSite->GetRealmComponent(RealmComponentType::HERO);
        const Ref<HeroTier> tier = hero ? HeroService::GetHeroTier(hero->componentId, 1) : nullptr;
        widgetData["is_adversarial"] = true;
        widgetData["target_name"] = work ? work->ownerUsername : targetSite->ownerUsername;
        ShowSubname(targetSite->DisplayName());
        ShowTargetImage(tier ? tier->displayedAsset : std::string(UserHeroExtension::DEFAULT_ROOMY_FULL));
    } else if (intent == Intent::GATHERING_ATTACK) {
        intent = Intent::GATHERING;
    }
    widgetData["is_target_resource_node"] = true;
    if (!node)
        return;
    ShowLevel(node->level);
    widgetData["reward_image"] = SiteWidgetData::RewardIcon(node->rewardType, node->rewardId);
}

void MarchSelectionDialogPopulator::PopulatePve() {
    const Ref<WorldPve> pve = targetSite->Pve();
    if (!pve)
        return;
    const Ref<WorldPveHero> first = FirstPveHero();
    const Ref<PveHero> hero = first ? WorldPveHeroExtension::GetHero(*first) : nullptr;
    ShowTargetImage(hero ? PveHeroExtension::GetDisplayedAsset(*hero) : std::nullopt);
    ShowLevel(pve->level);
    widgetData["is_titan"] = WorldPveExtension::IsTitan(*pve);
    widgetData["is_adversarial"] = pve->conflictType == ConflictType::ADVERSARIAL;
    widgetData["is_collaborative"] = pve->conflictType != ConflictType::ADVERSARIAL;
    widgetData["opponent_tags_list"] = SiteWidgetData::TagList(pve->pveTags);
}

void MarchSelectionDialogPopulator::PopulateUserCity() {
    if (!RealmUtility::pvpIntents.Contains(intent))
        return;
    widgetData["is_adversarial"] = true;
    ShowTargetImage(UserHeroExtension::DEFAULT_ROOMY_FULL);
}

void MarchSelectionDialogPopulator::PopulateRewardDump() {
    widgetData["is_target_reward_dump"] = true;
    const Ref<RewardDump> dump = targetSite->GetRewardDump();
    if (!dump)
        return;
    ShowLevel(dump->level);
    widgetData["reward_image"] = SiteWidgetData::RewardIcon(dump->rewardType, dump->rewardId);
}

void MarchSelectionDialogPopulator::Describe(Fields<MarchSelectionDialogPopulator>& fields) {
    using Self = MarchSelectionDialogPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("heroSelection", &Self::roomySelectPair)
        .Add("powerBreakdown", &Self::powerBreakdownPair)
        .Add("rallyDuration", &Self::rallyDurationSetupViewLayerPair)
        .Add("heal", &Self::razezeHealViewLayerPair)
        .Add("insufficientMarchSlot", &Self::insufficientMarchSlotViewLayerPair)
        .Add("abilityDetail", &Self::abilityDetailView)
        .Add("icons", &Self::iconConfig)
        .Add("maxDifficultyNumber", &Self::maxDifficultyNumber)
        .Add("lateForRallyMessage", &Self::lateForRallyErrorMessage);
}

} // namespace Pellory
