#pragma once

#include "game/inventory/ui/rewards/base_reward_reveal_view_populator.h"

namespace Engine {
class Graphic;
class Image;
class ParticleSystem;
} // namespace Engine

namespace Pellory {

class ActorContentSettings;
class ConversationCloseupActor;
class HeroRewardShardAnimator;
struct Hero;
struct UserHero;

/// Reveals a hero, or shards of a hero. The shards fill a progress bar. If they complete the hero, the hero then
/// appears in close-up.
class HeroRewardRevealViewPopulator final : public BaseRewardRevealViewPopulator {
public:
    enum class ShardsProgressBarState { Default, Locked, Unlocked, UpgradeAvailable };

    static void Describe(Fields<HeroRewardRevealViewPopulator>& fields);

protected:
    void RuntimeSetup(const ListRef& args) override;
    bool HasContent() const override;
    void PopulateContentDetails() override;
    void Reset() override;
    Routine StartContentAnimation() override;
    Routine PlayContentAnimation() override;
    void SkipToFinish() override;
    void Exit() override;

private:
    void DetermineKindOfReward();

    void PopulateHero();
    void LoadActor();
    void OnActorLoaded(const Handle<ConversationCloseupActor>& actor);
    void SetActorAlpha(float alpha) const;
    void PlayActor(int animation) const;
    void ShowFacialExpression() const;

    /// Updates the progress bar. `addedFraction` is the fraction of the reward's shards that the bar already includes,
    /// from 0 to 1.
    void PopulateShardsProgress(float addedFraction);
    ShardsProgressBarState BarStateAt(float addedFraction, float shardsInBar, int required) const;
    void SetBarState(ShardsProgressBarState state);

    Routine CountShards();
    Routine TurnShardIntoHero();
    Routine ShowHero();
    void ShowCloseUp();
    void ZoomOutToDetails();
    /// Shows the end of the animation: the hero if the player gets a new one, and otherwise the shards.
    void ShowFinalState();
    void ShowFinishedHero();
    void ShowFinishedShards();
    void SetFlash(float intensity);

    Handle<CanvasGroup> backgroundCanvasGroup;
    Handle<CanvasGroup> animatedBackground;
    float backgroundFadeInDuration = 0.4f;

    Vector3 initialCameraRenderPosition;
    Ref<ActorContentSettings> actorContentSettings;
    int heroActorAnimationCloseUp = 0;
    int heroActorAnimationDetails = 0;
    int heroActorExpressionCloseUp = 0;
    Handle<SceneNode> heroContainerTransform;
    float closeUpDelay = 0.5f;
    /// The x and the y are fractions of the content area's width and height.
    Vector3 zoomedOutHeroPosition;
    Vector3 zoomedOutHeroScale = Vector3::One();
    float heroZoomOutDelay = 2;
    float heroZoomOutDuration = 1;
    float shardsToHeroTransitionDelay = 1;
    Handle<ParticleSystem> sparklesParticles;
    Handle<ParticleSystem> heroCloseUpParticles;

    Handle<HeroRewardShardAnimator> heroRewardShardAnimator;
    Handle<CanvasGroup> heroShardImageCanvasGroup;
    Handle<CanvasGroup> heroShardsBarCanvasGroup;
    /// In this and the next position, the x and the y are fractions of the content area's width and height.
    Vector3 heroShardIntroStartPosition;
    Vector3 heroShardIntroTargetPosition;
    float heroShardIntroMoveDuration = 0.5f;
    Vector3 heroShardIntroStartScale;
    Vector3 heroShardIntroTargetScale = Vector3::One();
    float heroShardIntroScaleDuration = 0.5f;
    float heroShardsCountUpDefaultDuration = 2;
    Vector3 heroShardPunchScale{0.05f, 0.05f, 0.05f};
    float heroShardPunchDuration = 0.25f;
    float heroShardZoomInDuration = 0.5f;
    float heroShardZoomInScale = 12;
    float heroShardFlashFadeOutDelay = 1;
    /// A flash of light over the shard. It hides the change from the shard to the hero.
    Handle<Graphic> shardFlash;
    Handle<Image> heroShardsProgressBarImage;
    Color heroShardsProgressBarImageProgressColor;
    Color heroShardsProgressBarImageFullColor;
    float heroShardsProgressBarSwitchDuration = 0.25f;

    Handle<CanvasGroup> heroHeaderCanvasGroup;
    Handle<CanvasGroup> heroDetailsCanvasGroup;
    Handle<Graphic> tapToContinueText;
    Handle<RectTransform> detailsPanel;
    Vector2 detailsPanelStartPosition;
    Vector2 detailsPanelTargetPosition;

    Ref<Hero> hero;
    /// The player's record of the hero, which already includes the reward. Null if there is none.
    Ref<UserHero> userHero;
    int shardsForNewHero = 0;
    int currentShards = 0;
    int requiredShards = 0;
    bool wasHeroMissing = false;
    /// Whether the reward is a whole hero. This can be the hero itself, or exactly the shards that a new hero needs.
    bool isWholeHero = false;
    bool isDuplicateHero = false;
    bool completesHero = false;

    Handle<ConversationCloseupActor> heroActor;
    bool isActorRequested = false;
    /// Whether the hero's character has been loaded, or can't be loaded.
    bool isActorLoadingFinished = false;
    float shardsProgress = 0;
    ShardsProgressBarState shardsProgressBarState = ShardsProgressBarState::Default;
    bool hasExitStarted = false;
};

} // namespace Pellory
