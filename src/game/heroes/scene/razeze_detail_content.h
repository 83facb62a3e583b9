#pragma once

#include "engine/math/animation_curve.h"
#include "engine/math/color.h"
#include "engine/scene/component.h"
#include "engine/tween/tween.h"
#include "observation/observation_set.h"
#include "runtime/value.h"

namespace Engine {
class Camera;
class Image;
class ParticleSystem;
class SpriteRenderer;
} // namespace Engine

namespace Pellory {

class ActorContentSettings;
class ConversationCloseupActor;
class IRazezeContentState;
class SlidingInterface;
struct UserHero;

/// The 3D scene on a page of the heroes' carousel. It shows the hero in close-up, plays idle animations, and celebrates
/// when the hero gains a level, tier or rank.
class RazezeDetailContent final : public Component {
public:
    // Indices into the expressions of `actorContentSettings`.
    static constexpr int SMILE_EXPRESSION_INDEX = 7;
    static constexpr int OPEN_MOUTH_EXPRESSION_INDEX = 5;
    /// A hero of this type is a bear, who stands higher than the other heroes, except in the level-up view.
    /// `extraHeightOfBear` says by how much.
    static constexpr int BEAR_CHARACTER_INDEX = 21;

    /// The effects that celebrate a higher level, tier or rank.
    struct ProgressionFx {
        /// The particle systems below this one in the scene play together with it.
        Handle<ParticleSystem> particles;
        Color glowColor = Color::White();
        int animation = 0;

        static void Describe(Fields<ProgressionFx>& fields);
    };

    /// Prepares this page of the carousel for the level-up view: hides the page's controls and moves the camera.
    /// `ShowMainScreen` reverses it.
    void HideMainUi();
    void ShowMainScreen();

    void LevelUp() { PlayLevelUpFx(levelUpFx); }
    void TierUp() { PlayLevelUpFx(tierUpFx); }
    void RankUp() { PlayLevelUpFx(rankUpFx); }
    void SetExpression(int index, float target, float duration);
    Tween FadeActor(float from, float to, float duration, const Callback<>& onComplete = {});

    static void Describe(Fields<RazezeDetailContent>& fields);

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void CharacterViewSetup(const Value& heroParams);
    void CreateCharacter();
    void OnCharacterLoaded(int loadedHeroType, const Handle<ConversationCloseupActor>& actor);
    void ShowActor(const Handle<ConversationCloseupActor>& actor);
    void HideActor(const Handle<ConversationCloseupActor>& actor) const;
    Vector3 HeroPosition() const;
    void MoveHeroIntoPosition();

    void StartIdling();
    Routine HeroSwapIdleAnimationsWait();
    Routine UpdateFaceExpressionsWait();

    void OnUserHeroUpdate(const Ref<UserHero>& previous, const Ref<UserHero>& current);
    void PlayLevelUpFx(const ProgressionFx& fx);
    void ResetLevelUpFx();
    void SetGlow(float intensity);

    void MoveCamera(Vector3 position, Quaternion rotation, const Callback<>& onComplete = {});
    /// Remembers the running tween, so that `ResetTweens` stops it.
    void RememberForReset(const Tween& tween);
    void ResetTweens();

    Handle<Camera> razezeDetailsCamera;
    /// Where the camera goes for the level-up view.
    Handle<SceneNode> cameraLevelUpPosition;
    float cameraMovementDuration = 0.5f;
    AnimationCurve cameraMovementCurve;

    Handle<SceneNode> heroContainerTransform;
    Vector3 characterInitialRotation;
    Vector3 characterFinalRotation;
    float characterRotateDuration = 0.5f;
    AnimationCurve characterRotateCurve;

    Handle<Image> currentImageBackground;
    Handle<SceneNode> backgroundTransform;
    float backgroundStartScale = 1;
    float backgroundFinalScale = 1;
    float backgroundScaleDuration = 0.5f;

    Ref<ActorContentSettings> actorContentSettings;
    float extraHeightOfBear = 150;

    float celebrationSmileStrength = 60;
    std::vector<float> idleMouthOpenings{0, 40, 90};
    std::vector<float> idleSmileStrengths{0, 60, 90};
    float expressionDuration = 0.4f;
    float idleExpressionMinInterval = 1;
    float idleExpressionMaxInterval = 2;

    std::vector<int> idleAnimation;
    float idleAnimationMinInterval = 1;
    float idleAnimationMaxInterval = 4;

    ProgressionFx levelUpFx;
    ProgressionFx tierUpFx;
    ProgressionFx rankUpFx;
    /// A light behind the hero, which shines when the hero gains a level, tier or rank. Each of these has its own
    /// colour.
    Handle<SpriteRenderer> glow;
    float glowIntensity = 1;
    float glowInDuration = 1;
    float glowInDelay = 1;
    float glowOutDuration = 2;
    float glowOutDelay = 1;

    Handle<SlidingInterface> mainUi;

    int heroType = 0;
    Handle<IRazezeContentState> carousel;
    Handle<ConversationCloseupActor> heroActor;
    ObservationSet observations;

    Vector3 cameraInitialPosition;
    Quaternion cameraInitialRotation;
    bool isLevelUpViewOpen = false;
    Ref<RunningRoutine> idleRoutine;
    std::vector<Tween> finishTweens;
};

} // namespace Pellory
