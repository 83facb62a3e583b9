#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/logging/logging.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/reward_description.h"
#include "game/common/records/reward_model_utility.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/unless_closed.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/records/other_user.h"
#include "game/core/stores/time_sync_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/march/march_display_setting.h"
#include "game/realm/ui/march/march_widget_data.h"
#include "game/realm/ui/march/resource_node_utils.h"
#include "game/realm/ui/march/site_preview_populator.h"
#include "game/realm/ui/march/site_widget_data.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

#include <cmath>

namespace Pellory {
namespace {

/// Shows a job in the city: its reward, how much of the reward is left, and whose heroes work there or are on the way.
class ResourceNodePreviewPopulator final : public SitePreviewPopulator {
public:
    static void Describe(Fields<ResourceNodePreviewPopulator>& fields);

protected:
    void AddCallbacks() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;
    void Refill() override;

private:
    void PopulateDefinition(const ResourceNode& node);
    void PopulateActionButton(const Ref<ResourceNode>& node);
    void PopulateTimer();
    void PopulateMarches();
    void PopulateTravellingMarch(const Ref<March>& march);
    void PopulateStationedMarch(const Ref<March>& march);
    void ShowOccupierStrength(const Value& power, const Value& health, const Value& healthRatio);
    void FetchOccupiersHero();
    void ForgetRequestAndRefill();
    void OnOccupiersHeroes(const Ref<OtherUsersHeroesInfo>& answer);
    void OnTick();
    void UpdateAmountsAndTimes();
    void UpdateResourcesLeft();
    void UpdateMarchCountdown();

    void OnItemClicked(const ListRef& args);
    void OnGatherClicked();
    void OnStopClicked(const ListRef& args);

    ViewLayerPair itemDetailViewLayerPair;
    Ref<MarchDisplaySetting> marchSettings;

    Ref<Activity> gatheringActivity;
    /// The player's march that works at the job, or is on the way there. Null if there is none.
    Ref<March> myMarch;
    /// The march of another player that works at the job. The player can attack it, unless it belongs to a crewmate.
    /// Null if there is none.
    Ref<March> targetMarch;
    /// The task of a hero whom the player sends from this view.
    Intent intentToSend = Intent::GATHERING;
    std::string resourceName;
    std::string gatheringHeroName;
    /// The view asks the server about another player's hero who works at the job. This and the next member describe the
    /// last request, so that it isn't repeated without need. `requestedVersions` contains the `rowVersion` of the site
    /// and that of the march.
    std::optional<int64_t> requestedActivityId;
    std::optional<std::pair<uint64_t, uint64_t>> requestedVersions;
    ObservationSet tickObservation;
};

double SecondsUntilArrival(const March& march) {
    return std::max(march.arrivalTime - TimeSyncStore::Instance().CurrentServerTimestamp(), 0.0);
}

} // namespace

void ResourceNodePreviewPopulator::AddCallbacks() {
    using Self = ResourceNodePreviewPopulator;
    AddCallback("on_reward_clicked", &Self::OnItemClicked);
    AddCallback("on_gather_clicked", &Self::OnGatherClicked);
    AddCallback("on_stop_clicked", &Self::OnStopClicked);
}

void ResourceNodePreviewPopulator::StartRuntimePopulating() {
    requestedVersions.reset();
    SitePreviewPopulator::StartRuntimePopulating();
}

void ResourceNodePreviewPopulator::StopRuntimePopulating() {
    tickObservation.Clear();
}

void ResourceNodePreviewPopulator::Refill() {
    const Ref<ResourceNode> node = targetSite->GetResourceNode();
    gatheringActivity = RealmService::GetOngoingGatheringActivity(targetSite->Key(), /*excludeEndedEarly=*/true);
    SiteWidgetData::PopulatePlace(widgetData, *targetSite);
    PopulateDefinition(node ? *node : ResourceNode());
    PopulateActionButton(node);
    widgetData["is_occupied"] = gatheringActivity != nullptr;
    widgetData["enable_your_occupied"] = gatheringActivity && gatheringActivity->OwnedByMe();
    widgetData["enable_other_occupied"] = gatheringActivity && !gatheringActivity->OwnedByMe();
    if (gatheringActivity)
        widgetData["occupier_name"] = gatheringActivity->ownerUsername;
    PopulateMarches();
    tickObservation.Clear();
    if (gatheringActivity || myMarch)
        tickObservation.Observe(TimerObservations::Ticks, {this, &ResourceNodePreviewPopulator::OnTick});
    PopulateTimer();
    UpdateAmountsAndTimes();
}

void ResourceNodePreviewPopulator::PopulateDefinition(const ResourceNode& node) {
    const auto detail = SiteWidgetData::RewardDetail(node.rewardType, node.rewardId);
    resourceName = detail ? detail->name : "";
    widgetData["name"] = node.name;
    widgetData["level"] = node.level;
    widgetData["banner_address"] = node.displayedPreviewBannerAsset;
    widgetData["resource_icon"] = detail ? Value(detail->assetName) : Value();
    // "bt_reward" is for other designs of this view. The present one uses "reward_args".
    widgetData["bt_reward"] = SiteWidgetData::RewardDetailParams(node.rewardType, node.rewardId);
    widgetData["reward_args"] = RewardModelUtility::BuildRewardDetailArgs(node.rewardType, node.rewardId);
    widgetData["reward_grid"] = RewardDescriptionGridChildPopulator::PopulateWidgetData(node.rewardDescriptions);
}

void ResourceNodePreviewPopulator::PopulateActionButton(const Ref<ResourceNode>& node) {
    const std::string textFromTables = node ? ResourceNodeExtension::GetActionName(*node) : "";
    const std::string text = LocalizedString(textFromTables.empty() ? "Collect" : textFromTables);
    // A crewmate at work can't be attacked, so the view disables the button then.
    widgetData["is_held_by_crewmate"] = gatheringActivity && gatheringActivity->OwnedByMyClanMember();
    const bool isHeldByEnemy = gatheringActivity && !gatheringActivity->OwnedByMeOrMyClanMember();
    widgetData["action_button_text"] = isHeldByEnemy ? Format(LocalizedString("Cause Drama and {0}"), text) : text;
    // While the level is locked, the button is grey.
    const bool isLevelUnlocked = node && ResourceNodeExtension::IsLevelUnlocked(*node);
    widgetData["actionable_value_doit"] = isLevelUnlocked;
}

void ResourceNodePreviewPopulator::PopulateTimer() {
    const Ref<AbstractTimerTracker> tracker =
        gatheringActivity ? ActivityExtension::GetActivityTimerTracker(*gatheringActivity) : nullptr;
    widgetData["gathering_timer"] = TimerWidgetPopulator::PopulateWidgetData(tracker);
}

void ResourceNodePreviewPopulator::PopulateMarches() {
    myMarch = nullptr;
    targetMarch = nullptr;
    intentToSend = Intent::GATHERING; // `PopulateStationedMarch` changes this for another player's march.
    widgetData["enable_your_marching"] = false;
    widgetData["enable_other_marching"] = false;
    widgetData["avatar"] = MarchWidgetData::Avatar(/*avatar=*/{});
    widgetData["occupier_razeze_name"] = "";
    widgetData["occupier_razeze_img"] = "";
    for (const Ref<March>& march : RealmService::GetMarchesToSite(targetSite->Key())) {
        if (!march->AtDestinationXY())
            PopulateTravellingMarch(march);
        // Shows the march of the hero who works here: it has the same owner as the activity. During a fight for the
        // job, the attacker's march is stationed here, too.
        else if (march->IsStationing() && gatheringActivity && march->ownerUserId == gatheringActivity->ownerUserId)
            PopulateStationedMarch(march);
    }
}

void ResourceNodePreviewPopulator::PopulateTravellingMarch(const Ref<March>& march) {
    if (!march->OwnedByMe()) {
        widgetData["enable_other_marching"] = true;
        return;
    }
    myMarch = march;
    widgetData["enable_your_marching"] = true;
    if (const Ref<HeroTier> hero = march->PrimaryHeroTier()) {
        widgetData["marching_razeze_name"] = hero->name;
        widgetData["marching_razeze_img"] = hero->displayedAsset;
    }
}

void ResourceNodePreviewPopulator::PopulateStationedMarch(const Ref<March>& march) {
    const Ref<HeroTier> tier = march->PrimaryHeroTier();
    widgetData["occupier_razeze_name"] = tier ? tier->name : "";
    widgetData["occupier_razeze_img"] = tier ? tier->displayedAsset : "";
    widgetData["avatar"] = MarchWidgetData::Avatar(march->InitiatorAvatarInfo());
    if (!gatheringActivity->OwnedByMe()) {
        // A hero sent from this view now attacks this march. If the march belongs to a crewmate, the view disables the
        // button.
        targetMarch = march;
        intentToSend = Intent::GATHERING_ATTACK;
        return FetchOccupiersHero();
    }
    myMarch = march;
    gatheringHeroName = tier ? tier->name : "";
    widgetData["stop_args"] = ListRef{march};
    if (const Ref<UserHero> hero = MarchExtension::GetMyHero(*march))
        ShowOccupierStrength(UserHeroExtension::GetTotalInfluenceStat(*hero), hero->health,
                             UserHeroExtension::GetHealthPercentage(*hero));
}

void ResourceNodePreviewPopulator::ShowOccupierStrength(const Value& power, const Value& health,
                                                        const Value& healthRatio) {
    widgetData["occupier_razeze_power"] = power;
    widgetData["occupier_razeze_hp_amount"] = health;
    widgetData["occupier_razeze_hp_value"] = healthRatio;
}

void ResourceNodePreviewPopulator::FetchOccupiersHero() {
    // Asks the server only if something has changed since the last request. It isn't enough to compare the activities:
    // when the hero wins a fight, their health changes, but the activity stays the same.
    const std::pair versions{targetSite->rowVersion, targetMarch->rowVersion};
    const int64_t activityId = gatheringActivity->objectId;
    const bool isSameActivity = requestedActivityId == activityId;
    if (isSameActivity && requestedVersions == versions)
        return;
    requestedActivityId = activityId;
    requestedVersions = versions;
    if (!isSameActivity)
        ShowOccupierStrength(/*power=*/{}, /*health=*/{}, /*healthRatio=*/{});
    const Callback<void(const Ref<OtherUsersHeroesInfo>&)> onAnswer{this,
                                                                    &ResourceNodePreviewPopulator::OnOccupiersHeroes};
    // After a failure, `RetryLater` usually fills the view again instead of repeating the same call, because another
    // hero may work here by then.
    WorldAPI::GetUserHeroesAtLocation({gatheringActivity->ownerUserId.value_or(0)}, targetSite->objectType,
                                      targetSite->objectId, UnlessClosed(onAnswer),
                                      RetryLater({this, &ResourceNodePreviewPopulator::ForgetRequestAndRefill}),
                                      /*retry=*/false);
}

void ResourceNodePreviewPopulator::ForgetRequestAndRefill() {
    requestedVersions.reset();
    Refill();
}

void ResourceNodePreviewPopulator::OnOccupiersHeroes(const Ref<OtherUsersHeroesInfo>& answer) {
    const Ref<UserHeroShallow> hero =
        targetMarch ? MarchExtension::FindHero(*targetMarch, answer->otherUsersHeroesShallowStats) : nullptr;
    if (!hero)
        return;
    const int maxHealth = hero->statsMap.Get(AbstractHeroStats::MAX_HEALTH);
    ShowOccupierStrength(UserHeroShallowExtension::GetTotalInfluenceStat(*hero), hero->health,
                         maxHealth > 0 ? static_cast<float>(hero->health) / static_cast<float>(maxHealth) : 0.0F);
    SetDirty();
}

void ResourceNodePreviewPopulator::OnTick() {
    // The store can have an activity that hasn't begun yet according to this client's clock. The store doesn't change
    // when it begins, so each tick checks for this.
    if (!gatheringActivity && RealmService::GetOngoingGatheringActivity(targetSite->Key(), /*excludeEndedEarly=*/true))
        return Refill();
    UpdateAmountsAndTimes();
}

void ResourceNodePreviewPopulator::UpdateAmountsAndTimes() {
    UpdateResourcesLeft();
    if (myMarch && !myMarch->IsStationing())
        UpdateMarchCountdown();
    SetDirty();
}

void ResourceNodePreviewPopulator::UpdateResourcesLeft() {
    const Ref<ResourceNode> node = targetSite->GetResourceNode();
    // While a hero works here, `RemainingAmount` stays the same.
    const auto amountBeforeWork = static_cast<float>(targetSite->RemainingAmount());
    const float available =
        gatheringActivity ? std::ceil(ActivityExtension::GetCurrentNodeAmount(gatheringActivity, amountBeforeWork))
                          : amountBeforeWork;
    const auto total = static_cast<float>(node ? node->amount : 0);
    widgetData["total_node_available_resources"] = available;
    widgetData["total_node_resources"] = total;
    widgetData["resource_left_bar"] = total > 0 ? available / total : 0.0F;
    if (gatheringActivity && gatheringActivity->OwnedByMe())
        widgetData["razeze_collect_stat_description"] =
            Format(LocalizedString("{0} has collected {1} {2}"), gatheringHeroName,
                   static_cast<int64_t>(amountBeforeWork - available), resourceName);
}

void ResourceNodePreviewPopulator::UpdateMarchCountdown() {
    const double remaining = SecondsUntilArrival(*myMarch);
    const int64_t total = myMarch->arrivalTime - myMarch->departureTime;
    widgetData["march_timer_countdown"] = LocalizationUtility::FormatTimeSpan(TimeSpan::FromSeconds(remaining));
    widgetData["march_timer_bar_value"] = total > 0 ? static_cast<float>(remaining / static_cast<double>(total)) : 0.0F;
}

void ResourceNodePreviewPopulator::OnItemClicked(const ListRef& args) {
    ViewManager::Instance().PresentView(itemDetailViewLayerPair, args);
}

void ResourceNodePreviewPopulator::OnGatherClicked() {
    if (useDesignerData)
        return PresentMarchSelection(/*conflictType=*/{}, intentToSend, targetMarch);
    const Ref<ResourceNode> node = targetSite->GetResourceNode();
    if (node && !ResourceNodeExtension::IsLevelUnlocked(*node))
        return ResourceNodeUtils::OpenResearchViewForResource(*node);
    if (!UIHeroService::ValidateSendableHeroesAvailable()) // Shows a toast if no hero has a room.
        return;
    const Callback<> chooseHero{this,
                                [this] { PresentMarchSelection(/*conflictType=*/{}, intentToSend, targetMarch); }};
    // An attack on another player ends the shield of the player's home, so the player must agree first.
    if (intentToSend == Intent::GATHERING_ATTACK)
        marchSettings->ConfirmIfShieldBreak(UnlessClosed(chooseHero));
    else
        chooseHero();
}

void ResourceNodePreviewPopulator::OnStopClicked(const ListRef& args) {
    if (useDesignerData) // A preview has no march to cancel, so this only logs the tap.
        return Logging::LogError("Pretending to call OnStopClicked");
    const Ref<March> march = args.Get(0).As<Ref<March>>();
    WorldService::CancelUserMarch(
        march->GetMarchType(), march->objectId, [](const Value&) { AudioController::Play("stinger.outing.cancel"); },
        [](const Value&, const std::string& message) {
            PelloryToastManager::Instance().ShowToastToPlayer(ToastType::MarchCancelError, message);
        });
    DismissView();
}

void ResourceNodePreviewPopulator::Describe(Fields<ResourceNodePreviewPopulator>& fields) {
    fields.Inherit<SitePreviewPopulator>()
        .Add("itemDetail", &ResourceNodePreviewPopulator::itemDetailViewLayerPair)
        .Add("marchSettings", &ResourceNodePreviewPopulator::marchSettings);
}

const Registration resourceNodePreviewPopulator([](TypeRegistry& types) { types.Add<ResourceNodePreviewPopulator>(); });

} // namespace Pellory
