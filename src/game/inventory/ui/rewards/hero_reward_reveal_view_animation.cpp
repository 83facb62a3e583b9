#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/particles/particle_system.h"
#include "engine/tween/tweens.h"
#include "game/common/records/reward.h"
#include "game/inventory/ui/rewards/hero_reward_reveal_view_populator.h"
#include "game/inventory/ui/rewards/hero_reward_shard_animator.h"

namespace Pellory {
namespace {

constexpr float actorFadeInSeconds = 0.2f;
constexpr float shardFadeOutSeconds = 0.1f;
constexpr float flashFadeOutSeconds = 0.4f;

} // namespace

void HeroRewardRevealViewPopulator::Reset() {
    BaseRewardRevealViewPopulator::Reset();
    hasExitStarted = false;
    for (const auto& group : {backgroundCanvasGroup, animatedBackground, heroHeaderCanvasGroup, heroDetailsCanvasGroup,
                              heroShardImageCanvasGroup, heroShardsBarCanvasGroup})
        group->SetAlpha(0);
    SetFlash(0);
}

void HeroRewardRevealViewPopulator::SetFlash(float intensity) {
    shardFlash->SetAlpha(intensity);
}

Routine HeroRewardRevealViewPopulator::StartContentAnimation() {
    co_await Until([this] { return isActorLoadingFinished; });
    co_await BaseRewardRevealViewPopulator::StartContentAnimation();
}

// Shows either a whole hero (`isWholeHero`), or a hero who turns into shards (`isDuplicateHero`), or shards that
// complete a hero (`completesHero`), or just shards.
Routine HeroRewardRevealViewPopulator::PlayContentAnimation() {
    if (isAnimationFinished)
        co_return;
    PlayActor(heroActorAnimationCloseUp);
    SetActorAlpha(isDuplicateHero ? 1 : 0);
    animatedBackground->SetAlpha(1);
    Play(FadeCanvasGroup(backgroundCanvasGroup, 0, 1, backgroundFadeInDuration));
    Play(FadeCanvasGroup(heroHeaderCanvasGroup, 0, 1, heroShardIntroMoveDuration));
    if (!isWholeHero && !isDuplicateHero) {
        const float shardFadeInDuration = heroZoomOutDuration;
        Play(FadeCanvasGroup(heroShardImageCanvasGroup, 0, 1, shardFadeInDuration));
        Play(FadeCanvasGroup(heroShardsBarCanvasGroup, 0, 1, shardFadeInDuration));
    }
    // The shard stays invisible for a whole hero. For a duplicate hero, `CountShards` shows it. `GetAbsolutePosition`
    // converts its positions from fractions of the content area to units.
    SceneNode& shard = heroShardImageCanvasGroup->Node();
    shard.SetLocalScale(heroShardIntroStartScale);
    shard.SetLocalPosition(GetAbsolutePosition(heroShardIntroStartPosition));
    Play(Tweens::Scale(shard, heroShardIntroTargetScale, heroShardIntroScaleDuration).WithEase(Ease::OutBack));
    Play(Tweens::MoveLocal(shard, GetAbsolutePosition(heroShardIntroTargetPosition), heroShardIntroMoveDuration));
    co_await Seconds(heroShardIntroMoveDuration);

    EndTweens(Completing::Yes);
    if (!isWholeHero)
        co_await CountShards();
    if (completesHero)
        co_await TurnShardIntoHero();
    if (isWholeHero || completesHero)
        co_await ShowHero();
    isAnimationFinished = true;
}

Routine HeroRewardRevealViewPopulator::CountShards() {
    float delay = 0;
    float duration = heroShardsCountUpDefaultDuration;
    if (isDuplicateHero) {
        // The player already had enough shards for this hero, so the hero turns into shards, which are then counted.
        const float crossfadeDuration = heroZoomOutDuration;
        Play(Tweens::Between(1, 0, crossfadeDuration, {this, &HeroRewardRevealViewPopulator::SetActorAlpha}));
        for (const auto& group : {heroShardImageCanvasGroup, heroShardsBarCanvasGroup}) {
            Play(FadeCanvasGroup(group, 0, 1, crossfadeDuration));
            Play(Tweens::PunchScale(group->Node(), heroShardPunchScale, heroShardPunchDuration));
        }
        heroRewardShardAnimator->PlayFullHeroCountUp();
        delay = heroRewardShardAnimator->GetFullHeroCountUpDelay();
    } else {
        heroRewardShardAnimator->PlayShardsCountUp(reward->amount);
        duration = heroRewardShardAnimator->GetShardsCountUpDuration(reward->amount);
    }
    Play(Tweens::Between(0, 1, duration, {this, &HeroRewardRevealViewPopulator::PopulateShardsProgress})
             .WithEase(Ease::Linear)
             .WithDelay(delay));
    co_await Seconds(delay + duration);
    // Makes sure that the tweens that were passed to `Play` have reached their end.
    EndTweens(Completing::Yes);
}

Routine HeroRewardRevealViewPopulator::TurnShardIntoHero() {
    co_await Seconds(shardsToHeroTransitionDelay);
    heroShardsBarCanvasGroup->SetAlpha(0);
    Play(Tweens::Between(0, 1, heroShardZoomInDuration, {this, &HeroRewardRevealViewPopulator::SetFlash}));
    Play(Tweens::Scale(heroShardImageCanvasGroup->Node(), heroShardZoomInScale, heroShardZoomInDuration)
             .WithEase(Ease::InExpo));
    // Waits until the flash hides the shard, which then fades out. `ShowCloseUp` ends the flash.
    co_await Seconds(heroShardFlashFadeOutDelay);
    Play(Tweens::Fade(*heroShardImageCanvasGroup, 0, shardFadeOutSeconds));
    co_await Seconds(shardFadeOutSeconds);
}

Routine HeroRewardRevealViewPopulator::ShowHero() {
    co_await Seconds(closeUpDelay);
    EndTweens(Completing::Yes);
    HideChest();
    ShowCloseUp();
    co_await Seconds(heroZoomOutDelay);
    ZoomOutToDetails();
    co_await Seconds(heroZoomOutDuration);
    EndTweens(Completing::Yes);
}

void HeroRewardRevealViewPopulator::ShowCloseUp() {
    heroCloseUpParticles->Play();
    ShowFacialExpression();
    if (isWholeHero) {
        Play(Tweens::Between(0, 1, actorFadeInSeconds, {this, &HeroRewardRevealViewPopulator::SetActorAlpha}));
    } else {
        // Shards have completed the hero. The header still shows their name and number.
        heroHeaderCanvasGroup->SetAlpha(0);
        SetActorAlpha(1);
        // The flash has hidden the change from the shard to the hero. Now it fades out.
        Play(Tweens::Between(1, 0, flashFadeOutSeconds, {this, &HeroRewardRevealViewPopulator::SetFlash}));
    }
}

// `GetAbsolutePosition` converts the position from fractions of the content area to units.
void HeroRewardRevealViewPopulator::ZoomOutToDetails() {
    Play(Tweens::Fade(*heroHeaderCanvasGroup, 0, heroZoomOutDuration));
    Play(Tweens::Scale(*heroContainerTransform, zoomedOutHeroScale, heroZoomOutDuration).WithEase(Ease::InOutSine));
    Play(Tweens::MoveLocal(*heroContainerTransform, GetAbsolutePosition(zoomedOutHeroPosition), heroZoomOutDuration)
             .WithEase(Ease::InOutSine));
    sparklesParticles->Play();
    PlayActor(heroActorAnimationDetails);
    detailsPanel->SetAnchoredPosition(detailsPanelStartPosition);
    Play(Tweens::MoveAnchored(*detailsPanel, detailsPanelTargetPosition, heroZoomOutDuration));
    Play(FadeCanvasGroup(heroDetailsCanvasGroup, 0, 1, heroZoomOutDuration));
    // The text was transparent until now.
    Play(Tweens::Recolor(*tapToContinueText, Color::White(), heroZoomOutDuration));
}

void HeroRewardRevealViewPopulator::SkipToFinish() {
    BaseRewardRevealViewPopulator::SkipToFinish();
    animatedBackground->SetAlpha(1);
    backgroundCanvasGroup->SetAlpha(1);
    ShowFinalState();
}

void HeroRewardRevealViewPopulator::ShowFinalState() {
    const bool hasNewHero = isWholeHero || completesHero;
    hasNewHero ? ShowFinishedHero() : ShowFinishedShards();
}

void HeroRewardRevealViewPopulator::ShowFinishedHero() {
    heroRewardShardAnimator->Stop();
    heroShardImageCanvasGroup->SetAlpha(0);
    heroShardsBarCanvasGroup->SetAlpha(0);
    heroHeaderCanvasGroup->SetAlpha(0);
    SetFlash(0);
    HideChest();
    SetActorAlpha(1);
    PlayActor(heroActorAnimationDetails);
    ShowFacialExpression();
    heroContainerTransform->SetLocalScale(zoomedOutHeroScale);
    // Converts the position from fractions of the content area to units.
    heroContainerTransform->SetLocalPosition(GetAbsolutePosition(zoomedOutHeroPosition));
    heroDetailsCanvasGroup->SetAlpha(1);
    detailsPanel->SetAnchoredPosition(detailsPanelTargetPosition);
    // The hint to tap may still be invisible, so it fades in.
    Tweens::Recolor(*tapToContinueText, Color::White(), heroZoomOutDuration);
    sparklesParticles->Play();
}

void HeroRewardRevealViewPopulator::ShowFinishedShards() {
    heroRewardShardAnimator->Stop();
    PopulateShardsProgress(/*addedFraction=*/1);
    SetActorAlpha(0);
    // Unlike a hero, the shards don't replace the chest.
    ShowChestShadow(true);
    heroShardImageCanvasGroup->SetAlpha(1);
    heroShardsBarCanvasGroup->SetAlpha(1);
    heroHeaderCanvasGroup->SetAlpha(1);
    // Converts the position from fractions of the content area to units.
    heroShardImageCanvasGroup->Node().SetLocalPosition(GetAbsolutePosition(heroShardIntroTargetPosition));
    heroShardImageCanvasGroup->Node().SetLocalScale(heroShardIntroTargetScale);
}

void HeroRewardRevealViewPopulator::Exit() {
    const bool isFirstCall = !std::exchange(hasExitStarted, true);
    if (isFirstCall)
        BaseRewardRevealViewPopulator::Exit();
}

} // namespace Pellory
