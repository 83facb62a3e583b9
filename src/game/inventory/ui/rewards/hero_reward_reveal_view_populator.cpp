#include "game/inventory/ui/rewards/hero_reward_reveal_view_populator.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/data/type_registry.h"
#include "engine/particles/particle_system.h"
#include "engine/tween/tweens.h"
#include "game/common/characters/actor_content_settings.h"
#include "game/common/characters/conversation_closeup_actor.h"
#include "game/common/records/reward.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/inventory/ui/rewards/hero_reward_shard_animator.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {
namespace {

using BarState = HeroRewardRevealViewPopulator::ShardsProgressBarState;

constexpr float expressionTarget = 100;
constexpr float expressionSeconds = 1;

/// Whether the reward is the hero itself, or exactly the shards that a new hero needs. Shards only count if the player
/// had none of this hero before.
bool IsWholeHero(const Reward& reward) {
    return SequentialRewardRevealFactory::GetSortingRewardType(reward) ==
           SequentialRewardRevealFactory::SortingRewardType::FullRazeze;
}

/// Whether the progress bar contains all shards that a new hero or the next rank requires.
bool IsFull(BarState state) {
    return state == BarState::Unlocked || state == BarState::UpgradeAvailable;
}

} // namespace

void HeroRewardRevealViewPopulator::RuntimeSetup(const ListRef& args) {
    BaseRewardRevealViewPopulator::RuntimeSetup(args);
    hero = HeroService::GetHeroTechTree(reward->rewardId);
    userHero = HeroStore::Instance().userHeroes.Get(reward->rewardId);
    // A hero is complete with this many shards.
    shardsForNewHero = HeroService::GetShardsRequiredForRank(reward->rewardId, /*heroRank=*/1).value_or(0);
    DetermineKindOfReward();
    rewardsRenderCamera->Node().SetLocalPosition(initialCameraRenderPosition);
    StartRoutine(PlayIntroAnimation());
}

void HeroRewardRevealViewPopulator::DetermineKindOfReward() {
    const int amount = SaturatingCast<int>(reward->amount);
    // The hero's record exists from the first shard on. It already includes the reward, so this subtracts it.
    wasHeroMissing = !userHero || userHero->shards - amount < shardsForNewHero;
    currentShards = userHero ? UserHeroExtension::GetShardsAtCurrentRank(*userHero) : amount;
    requiredShards = userHero ? UserHeroExtension::GetRequiredShardsAtCurrentRank(*userHero) : shardsForNewHero;
    isWholeHero = IsWholeHero(*reward);
    // If the player already had enough shards for a hero, exactly the shards of a new hero are shown as a second copy.
    isDuplicateHero = !isWholeHero && !wasHeroMissing && amount == shardsForNewHero;
    completesHero = !isWholeHero && wasHeroMissing && currentShards >= requiredShards;
}

bool HeroRewardRevealViewPopulator::HasContent() const {
    return hero && HeroService::GetHeroTier(hero->heroType, 1) && HeroService::GetHeroRank(hero->heroType, 1);
}

void HeroRewardRevealViewPopulator::PopulateContentDetails() {
    BaseRewardRevealViewPopulator::PopulateContentDetails();
    PopulateHero();
    PopulateShardsProgress(shardsProgress);
    const bool isFirstCall = !std::exchange(isActorRequested, true);
    if (isFirstCall)
        LoadActor();
}

void HeroRewardRevealViewPopulator::PopulateHero() {
    const int heroType = hero->heroType;
    const std::string name = HeroExtension::GetName(*hero);
    const auto rewardDetail = ICloneableRewardInfoExtensions::GetDetail(*reward);
    widgetData["hero_full_name_text"] = name;
    widgetData["hero_name_text"] =
        isWholeHero || !rewardDetail || rewardDetail->name.empty() ? name : rewardDetail->name;
    widgetData["shards_text"] = isWholeHero ? "" : Format("x{0}", reward->amount);
    widgetData["tagline"] = HeroService::GetHeroTier(heroType, /*heroTier=*/1)->tagline;
    PopulateRarity(hero->rarity);
    HeroWidgetDataFactory::PopulateHeroTagData(widgetData, *hero);

    // The view shows the picture of the hero's shards on the large shard, and the hero's pin at the left end of the
    // progress bar. No view uses "hero_image_address" at present.
    const auto shard = RewardService::GetRewardTypeDetailFactory(RewardType::HERO_SHARD).GetDetail(heroType);
    widgetData["shard_address"] = shard ? shard->assetName : "";
    widgetData["shard_progress_address"] = HeroExtension::GetPinOrDefault(hero);
    widgetData["hero_image_address"] = HeroExtension::GetShardAddress(*hero);

    const bool isHired = userHero && userHero->active;
    widgetData["power_number"] = isHired ? UserHeroExtension::GetTotalInfluenceStat(*userHero)
                                         : UserHeroStats::GetTotalInfluenceStat(heroType, /*tier=*/1, /*level=*/1);
    // With `getAll`, the list also contains the skills that the hero doesn't have yet, as locked ones. `locked` would
    // lock all of them.
    const ListRef abilities;
    HeroWidgetDataFactory::PopulateHeroAbilityIconList(abilities, heroType, isHired ? userHero->heroTier : 1,
                                                       isHired ? userHero->heroRank : 1, /*locked=*/false,
                                                       /*getAll=*/true);
    widgetData["abilities"] = abilities;
}

// The following functions load and animate the hero's character.

void HeroRewardRevealViewPopulator::LoadActor() {
    const std::optional<std::string> asset = HeroExtension::GetRewardCharacterAsset(*hero);
    if (asset)
        AssetManager::Instantiate<ConversationCloseupActor>(*asset, /*releaseOnDestroy=*/true,
                                                            {this, &HeroRewardRevealViewPopulator::OnActorLoaded},
                                                            heroContainerTransform);
    else
        isActorLoadingFinished = true;
}

void HeroRewardRevealViewPopulator::OnActorLoaded(const Handle<ConversationCloseupActor>& actor) {
    if (IsDestroyed())
        return;
    isActorLoadingFinished = true;
    if (!actor)
        return;
    heroActor = actor;
    heroActor->Initialize(actorContentSettings);
    ShowOnStage(heroActor->Node());
    SetActorAlpha(0);
    // The animation may have been skipped before the hero's character was loaded.
    if (isAnimationFinished)
        ShowFinalState();
}

void HeroRewardRevealViewPopulator::SetActorAlpha(float alpha) const {
    if (heroActor)
        heroActor->SetAlpha(alpha);
}

void HeroRewardRevealViewPopulator::PlayActor(int animation) const {
    if (heroActor)
        heroActor->SetAnimation(animation);
}

void HeroRewardRevealViewPopulator::ShowFacialExpression() const {
    if (heroActor)
        heroActor->SetExpression(heroActorExpressionCloseUp, expressionTarget, expressionSeconds);
}

// The following functions update the progress bar.

void HeroRewardRevealViewPopulator::PopulateShardsProgress(float addedFraction) {
    shardsProgress = addedFraction;
    const float amount = static_cast<float>(reward->amount);
    // Without `userHero`, the player had no shards of this hero. `currentShards` only counts those beyond the current
    // rank. So `shardsBefore` can be negative, if the hero needed some of the new shards to reach this rank.
    const float shardsBefore = userHero ? static_cast<float>(currentShards) - amount : 0;
    const float shardsInBar = std::fmax(shardsBefore + amount * addedFraction, 0.0f);
    const int displayedShards = static_cast<int>(shardsInBar);
    const bool isAtTopRank = requiredShards < 1;
    widgetData["is_at_top_rank"] = isAtTopRank;
    widgetData["shards_progress_text"] =
        isAtTopRank ? Format("{0}", displayedShards) : Format("{0}/{1}", displayedShards, requiredShards);
    widgetData["shards_progress_bar"] =
        DictionaryRef{{"shards_progress_value", isAtTopRank ? 1 : shardsInBar / static_cast<float>(requiredShards)}};
    SetBarState(BarStateAt(addedFraction, shardsInBar, requiredShards));
    SetDirty();
}

BarState HeroRewardRevealViewPopulator::BarStateAt(float addedFraction, float shardsInBar, int required) const {
    // Before this reward, the player had too few shards for the hero, so a full bar unlocks the hero.
    if (!userHero || wasHeroMissing)
        return shardsInBar < static_cast<float>(required) ? BarState::Locked : BarState::Unlocked;
    const auto amount = static_cast<float>(reward->amount);
    // `GetRankShardsEnd` is a total, but `shardsInBar` only counts the shards beyond the current rank. The total in
    // `userHero->shards` already includes the whole reward, so this subtracts what the bar doesn't show yet.
    const int shardsStillToAdd = static_cast<int>(amount - std::floor(amount * addedFraction));
    const int totalShards = userHero->shards - shardsStillToAdd;
    const std::optional<int> shardsForNextRank = UserHeroExtension::GetRankShardsEnd(*userHero);
    return shardsForNextRank && totalShards >= *shardsForNextRank ? BarState::UpgradeAvailable : BarState::Default;
}

void HeroRewardRevealViewPopulator::SetBarState(BarState state) {
    const BarState previousState = std::exchange(shardsProgressBarState, state);
    if (!IsFull(state))
        heroShardsProgressBarImage->SetColor(heroShardsProgressBarImageProgressColor);
    else if (!IsFull(previousState))
        Tweens::Recolor(*heroShardsProgressBarImage, heroShardsProgressBarImageFullColor,
                        heroShardsProgressBarSwitchDuration);
    widgetData["lock_enabled"] = state == BarState::Locked;
    widgetData["unlock_enabled"] = state == BarState::Unlocked;
    widgetData["upgrade_available"] = state == BarState::UpgradeAvailable;
}

void HeroRewardRevealViewPopulator::Describe(Fields<HeroRewardRevealViewPopulator>& fields) {
    using Self = HeroRewardRevealViewPopulator;
    fields.Inherit<BaseRewardRevealViewPopulator>()
        .Add("background", &Self::backgroundCanvasGroup)
        .Add("animatedBackground", &Self::animatedBackground)
        .Add("backgroundFadeInDuration", &Self::backgroundFadeInDuration)
        .Add("cameraPosition", &Self::initialCameraRenderPosition)
        .Add("actorContentSettings", &Self::actorContentSettings)
        .Add("closeUpAnimation", &Self::heroActorAnimationCloseUp)
        .Add("detailsAnimation", &Self::heroActorAnimationDetails)
        .Add("closeUpExpression", &Self::heroActorExpressionCloseUp)
        .Add("heroContainer", &Self::heroContainerTransform)
        .Add("heroDetailsMoveDelay", &Self::closeUpDelay)
        .Add("heroDetailsTargetPosition", &Self::zoomedOutHeroPosition)
        .Add("heroDetailsTargetScale", &Self::zoomedOutHeroScale)
        .Add("heroZoomOutDelay", &Self::heroZoomOutDelay)
        .Add("heroZoomOutDuration", &Self::heroZoomOutDuration)
        .Add("shardsToHeroTransitionDelay", &Self::shardsToHeroTransitionDelay)
        .Add("sparkles", &Self::sparklesParticles)
        .Add("closeUpParticles", &Self::heroCloseUpParticles)
        .Add("shardAnimator", &Self::heroRewardShardAnimator)
        .Add("shard", &Self::heroShardImageCanvasGroup)
        .Add("shardsBar", &Self::heroShardsBarCanvasGroup)
        .Add("shardIntroStartPosition", &Self::heroShardIntroStartPosition)
        .Add("shardIntroTargetPosition", &Self::heroShardIntroTargetPosition)
        .Add("shardIntroMoveDuration", &Self::heroShardIntroMoveDuration)
        .Add("shardIntroStartScale", &Self::heroShardIntroStartScale)
        .Add("shardIntroTargetScale", &Self::heroShardIntroTargetScale)
        .Add("shardIntroScaleDuration", &Self::heroShardIntroScaleDuration)
        .Add("shardsCountUpDefaultDuration", &Self::heroShardsCountUpDefaultDuration)
        .Add("shardPunchScale", &Self::heroShardPunchScale)
        .Add("shardPunchDuration", &Self::heroShardPunchDuration)
        .Add("shardZoomInDuration", &Self::heroShardZoomInDuration)
        .Add("shardZoomInScale", &Self::heroShardZoomInScale)
        .Add("shardFlashFadeOutDelay", &Self::heroShardFlashFadeOutDelay)
        .Add("shardFlash", &Self::shardFlash)
        .Add("progressBar", &Self::heroShardsProgressBarImage)
        .Add("progressColor", &Self::heroShardsProgressBarImageProgressColor)
        .Add("fullColor", &Self::heroShardsProgressBarImageFullColor)
        .Add("progressBarSwitchDuration", &Self::heroShardsProgressBarSwitchDuration)
        .Add("header", &Self::heroHeaderCanvasGroup)
        .Add("details", &Self::heroDetailsCanvasGroup)
        .Add("tapToContinue", &Self::tapToContinueText)
        .Add("detailsPanel", &Self::detailsPanel)
        .Add("detailsStartPosition", &Self::detailsPanelStartPosition)
        .Add("detailsTargetPosition", &Self::detailsPanelTargetPosition);
}

const Registration heroRewardRevealViewPopulator([](TypeRegistry& types) {
    types.Add<HeroRewardRevealViewPopulator>();
});

} // namespace Pellory
