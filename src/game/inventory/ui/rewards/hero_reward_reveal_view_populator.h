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

/// Shows the shards of one hero as they fill the bar, and the hero in close-up once the reward completes them.
class HeroRewardRevealViewPopulator final : public BaseRewardRevealViewPopulator {
public:
    enum class ShardsProgressBarState { Default, Locked, Unlocked, UpgradeAvailable };

    static void Describe(Fields<HeroRewardRevealViewPopulator>& fields);

protected:
    void RuntimeSetup(const ValueList& args) override;
    bool HasContent() const override;
    void PopulateContentDetails() override;
    void Reset() override;
    Routine StartContentAnimation() override;
    Routine PlayContentAnimation() override;
    void SkipToFinish() override;
    void Exit() override;

private:
    void CompareWithOwned();
    bool EndsWithHero() const { return isFullHeroUnlock || completesHero; }

    void PopulateHero();
    void LoadActor();
    void OnActorLoaded(const Handle<ConversationCloseupActor>& actor);
    void SetActorAlpha(float alpha) const;
    void PlayActor(int animation) const;
    void ShowExpression() const;

    /// How much of the reward has been counted, from 0 to 1.
    void SetShardsProgress(float progress);
    ShardsProgressBarState BarStateAt(float progress, float current, int required) const;
    void SetBarState(ShardsProgressBarState state);

    Routine CountShards();
    Routine TurnShardIntoHero();
    Routine ShowHero();
    void ShowFinishedHero();
    void ShowFinishedShards();
    void SetFlash(float intensity);

    Handle<CanvasGroup> backgroundCanvasGroup;
    Handle<CanvasGroup> animatedBackground;
    float backgroundFadeInDuration = 0.4f;

    // Relative positions are fractions of the content area.

    Vector3 initialCameraRenderPosition;
    Ref<ActorContentSettings> actorContentSettings;
    int heroActorAnimationCloseUp = 0;
    int heroActorAnimationDetails = 0;
    int heroActorExpressionCloseUp = 0;
    Handle<SceneNode> heroContainerTransform;
    float heroDetailsMoveDelay = 0.5f;
    Vector3 heroDetailsTargetPosition;
    Vector3 heroDetailsTargetScale = Vector3::One();
    float heroZoomOutDelay = 2;
    float heroZoomOutDuration = 1;
    float shardsToHeroTransitionDelay = 1;
    Handle<ParticleSystem> sparklesParticles;
    Handle<ParticleSystem> heroCloseUpParticles;

    Handle<HeroRewardShardAnimator> heroRewardShardAnimator;
    Handle<CanvasGroup> heroShardImageCanvasGroup;
    Handle<CanvasGroup> heroShardsBarCanvasGroup;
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
    /// Lies over the shard, and hides it in light.
    Handle<Graphic> shardFlash;
    Handle<Image> heroShardsProgressBarImage;
    Color heroShardsProgressBarImageProgressColor;
    Color heroShardsProgressBarImageFullColor;
    float heroShardsProgressBarSwitchDuration = 0.25f;

    Handle<CanvasGroup> heroHeaderCanvasGroup;
    Handle<CanvasGroup> heroDetailsCanvasGroup;
    Handle<Graphic> tapToContinueText;
    Handle<RectTransform> heroDetailsTransform;
    Vector2 heroDetailsCanvasStartPosition;
    Vector2 heroDetailsCanvasTargetPosition;

    Ref<Hero> hero;
    /// As it is with the reward; null when the player has no record of the hero.
    Ref<UserHero> userHero;
    int heroInstanceShardsRequired = 0;
    int currentShards = 0;
    int requiredShards = 0;
    bool wasLocked = false;
    /// The reward alone makes a whole new hero.
    bool isFullHeroUnlock = false;
    bool isDuplicateHero = false;
    bool completesHero = false;

    Handle<ConversationCloseupActor> heroActor;
    bool isActorRequested = false;
    /// It has arrived, or never will.
    bool isActorSettled = false;
    float shardsProgress = 0;
    ShardsProgressBarState shardsProgressBarState = ShardsProgressBarState::Default;
    bool onExitStarted = false;
};

} // namespace Pellory
