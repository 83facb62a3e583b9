#include "game/heroes/scene/razeze_detail_content.h"

#include "engine/camera/camera.h"
#include "engine/canvas/image.h"
#include "engine/data/type_registry.h"
#include "engine/particles/particle_system.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/layers.h"
#include "engine/tween/tweens.h"
#include "foundation/collections/list_extension.h"
#include "foundation/ui/transform_extension.h"
#include "game/common/characters/actor_content_settings.h"
#include "game/common/characters/conversation_closeup_actor.h"
#include "game/common/ui/sliding_interface.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/scene/i_razeze_content_state.h"
#include "runtime/fields.h"
#include "runtime/random.h"
#include "ui/assets/asset_manager.h"
#include "ui/widgets/widget_model.h"

namespace Pellory {
namespace {

constexpr float resetPositionSeconds = 0.5f;

template <class T>
T RandomElementOrDefault(const std::vector<T>& choices) {
    return choices.empty() ? T() : ListExtension::GetRandomElement(choices);
}

} // namespace

void RazezeDetailContent::OnStart() {
    cameraInitialPosition = razezeDetailsCamera->Node().LocalPosition();
    cameraInitialRotation = razezeDetailsCamera->Node().Rotation();
    heroContainerTransform->SetLocalEulerAngles(characterInitialRotation);

    mainUi->Open();

    GetComponentInParent<WidgetModel>()->AddObserverOnKey(
        "hero_params", {this, [this](const Value&, const Value& params) { CharacterViewSetup(params); }});
}

void RazezeDetailContent::OnEnable() {
    StartRoutine(UpdateFaceExpressionsWait());
    CreateCharacter();
}

void RazezeDetailContent::OnDisable() {
    observations.Clear();
    // Ends the running animations for a new level, tier or rank, because this page may show another hero next.
    ResetTweens();
    SetGlow(0);
}

// The hero's model

/// This page keeps its hero while the level-up view is open.
void RazezeDetailContent::CharacterViewSetup(const Value& heroParams) {
    if (isLevelUpViewOpen)
        return;
    observations.Clear();
    if (const ListRef params = heroParams.AsOrDefault<ListRef>(); params.Count() >= 2) {
        heroType = params[0].As<int>();
        carousel = params[1].As<Handle<IRazezeContentState>>();
        // Adding the handler twice has no effect.
        carousel->AddModelAvailableHandler({this, &RazezeDetailContent::CreateCharacter});
    }
    observations.ObserveKey(HeroStore::Instance().userHeroes, heroType, {this, &RazezeDetailContent::OnUserHeroUpdate});

    // Hides the previous hero's model only if it is still on this page. Another page may have taken it.
    if (heroActor && heroActor->Node().Parent() == heroContainerTransform)
        HideActor(heroActor);
    heroActor = nullptr;
    CreateCharacter();
}

void RazezeDetailContent::CreateCharacter() {
    // There is only one 3D model of each hero. An inactive page must not take it from the page that shows the hero now.
    if (heroActor || !IsActiveAndEnabled() || !carousel || !carousel->CanCreateCharacter(heroType))
        return;
    const bool hasBegunToLoad = carousel->IsCharacterCreated(heroType);
    if (hasBegunToLoad) {
        if (const auto actor = carousel->GetActorCharacter(heroType))
            ShowActor(actor);
        return;
    }
    const Ref<Hero> hero = HeroService::GetHeroTechTree(heroType);
    const std::optional<std::string> asset = hero ? HeroExtension::GetRewardCharacterAsset(*hero) : std::nullopt;
    if (!asset)
        return;
    // Marks the model as loading, so that no other page loads it, too.
    carousel->AddActorCharacter(heroType, /*actor=*/nullptr);
    AssetManager::Instantiate<ConversationCloseupActor>(
        *asset, /*releaseOnDestroy=*/true,
        {this, [this, type = heroType](Handle<ConversationCloseupActor> actor) { OnCharacterLoaded(type, actor); }},
        heroContainerTransform);
}

void RazezeDetailContent::OnCharacterLoaded(int loadedHeroType, const Handle<ConversationCloseupActor>& actor) {
    if (!actor || IsDestroyed())
        return;
    actor->Initialize(actorContentSettings);
    TransformExtension::RecursiveSetLayer(actor->Node(), Layers::IndexOf("Details"));
    // Hides the model first, because this page may show another hero by now. `AddActorCharacter` notifies all pages,
    // and the one that shows the hero takes the model.
    HideActor(actor);
    carousel->AddActorCharacter(loadedHeroType, actor);
}

void RazezeDetailContent::ShowActor(const Handle<ConversationCloseupActor>& actor) {
    heroActor = actor;
    SceneNode& node = actor->Node();
    node.SetParent(heroContainerTransform, Keep::Local);
    node.SetActive(true);
    node.SetLocalPosition(HeroPosition());
    node.SetLocalEulerAngles({});
    StartIdling();
}

/// Hides a hero's model and moves it from this page back to the carousel. If the page itself has been removed from the
/// carousel to be reused later, the model is only hidden.
void RazezeDetailContent::HideActor(const Handle<ConversationCloseupActor>& actor) const {
    if (const auto carouselWidget = GetComponentInParent<WidgetModel>(Inactive::Include)->parentWidgetModel)
        actor->Node().SetParent(&carouselWidget->Node(), Keep::Local);
    actor->Node().SetActive(false);
}

Vector3 RazezeDetailContent::HeroPosition() const {
    if (heroType != BEAR_CHARACTER_INDEX || !mainUi->IsOpen())
        return {};
    return Vector3::Up() * (extraHeightOfBear / heroContainerTransform->LocalScale().y);
}

void RazezeDetailContent::MoveHeroIntoPosition() {
    if (heroActor)
        RememberForReset(Tweens::MoveLocal(heroActor->Node(), HeroPosition(), resetPositionSeconds));
}

// Idle animations and expressions

void RazezeDetailContent::StartIdling() {
    StopRoutine(idleRoutine);
    idleRoutine = StartRoutine(HeroSwapIdleAnimationsWait());
}

Routine RazezeDetailContent::HeroSwapIdleAnimationsWait() {
    for (size_t i = 0; heroActor && !idleAnimation.empty(); ++i) {
        heroActor->SetAnimation(idleAnimation.at(i % idleAnimation.size()));
        MoveHeroIntoPosition();
        co_await Seconds(Random::Shared().Range(idleAnimationMinInterval, idleAnimationMaxInterval));
    }
}

Routine RazezeDetailContent::UpdateFaceExpressionsWait() {
    while (true) {
        co_await Seconds(Random::Shared().Range(idleExpressionMinInterval, idleExpressionMaxInterval));
        SetExpression(OPEN_MOUTH_EXPRESSION_INDEX, RandomElementOrDefault(idleMouthOpenings), expressionDuration);
        SetExpression(SMILE_EXPRESSION_INDEX, RandomElementOrDefault(idleSmileStrengths), expressionDuration);
    }
}

void RazezeDetailContent::SetExpression(int index, float target, float duration) {
    if (heroActor)
        heroActor->SetExpression(index, target, duration);
}

Tween RazezeDetailContent::FadeActor(float from, float to, float duration, const Callback<>& onComplete) {
    return Tweens::Between(from, to, duration, {heroActor, &ConversationCloseupActor::SetAlpha}).OnComplete(onComplete);
}

// Animations for a new level, tier or rank

void RazezeDetailContent::OnUserHeroUpdate(const Ref<UserHero>& previous, const Ref<UserHero>& current) {
    if (!previous || !current)
        return;
    // Plays the effects that celebrate the hero's progress.
    if (current->level > previous->level)
        LevelUp();
    else if (current->heroTier > previous->heroTier)
        TierUp();
    else if (current->heroRank > previous->heroRank)
        RankUp();
}

void RazezeDetailContent::PlayLevelUpFx(const ProgressionFx& fx) {
    using Self = RazezeDetailContent;
    if (!heroActor)
        return;
    StopRoutine(idleRoutine);
    ResetTweens();
    glow->SetColor(fx.glowColor.WithAlpha(0));
    heroActor->SetAnimation(fx.animation);
    SetExpression(SMILE_EXPRESSION_INDEX, celebrationSmileStrength, expressionDuration);
    // `ResetLevelUpFx` lets the glow fade out again.
    RememberForReset(Tweens::Between(0, glowIntensity, glowInDuration, {this, &Self::SetGlow})
                         .WithDelay(glowInDelay)
                         .OnComplete({this, &Self::ResetLevelUpFx}));
    if (fx.particles)
        fx.particles->Play();
    // `ResetTweens` may have stopped the hero on the way to this position.
    RememberForReset(Tweens::After(resetPositionSeconds, {this, &Self::MoveHeroIntoPosition}));
}

void RazezeDetailContent::ResetLevelUpFx() {
    const auto fadeOut = [this] {
        RememberForReset(Tweens::Between(glowIntensity, 0, glowOutDuration, {this, &RazezeDetailContent::SetGlow}));
    };
    RememberForReset(Tweens::After(glowOutDelay, {this, fadeOut}, TimeBase::Real));
    StartIdling();
}

void RazezeDetailContent::SetGlow(float intensity) {
    glow->SetColor(glow->GetColor().WithAlpha(intensity));
}

void RazezeDetailContent::RememberForReset(const Tween& tween) {
    // Forgets the tweens that have already ended. They convert to false.
    std::erase_if(finishTweens, std::logical_not());
    finishTweens.push_back(tween);
}

void RazezeDetailContent::ResetTweens() {
    for (const Tween& tween : std::exchange(finishTweens, {}))
        tween.Kill();
}

// Entering and leaving the level-up view

/// Prepares the whole page for the level-up view. `ShowMainScreen` reverses it.
void RazezeDetailContent::HideMainUi() {
    isLevelUpViewOpen = true;
    mainUi->Close();
    MoveCamera(cameraLevelUpPosition->LocalPosition(), cameraLevelUpPosition->Rotation());
    Tweens::RotateLocal(*heroContainerTransform, characterFinalRotation, characterRotateDuration)
        .WithEase(characterRotateCurve);
    MoveHeroIntoPosition();
    // For the level-up view, the carousel's background appears behind the hero. It gets the same picture as this page,
    // and this page's camera draws it.
    carousel->SetBackground(currentImageBackground->GetSprite());
    carousel->SetupCanvas(razezeDetailsCamera);
    Tweens::Scale(*backgroundTransform, backgroundFinalScale, backgroundScaleDuration)
        .WithEase(cameraMovementCurve)
        .OnComplete({this, [this] { carousel->SetBackgroundActive(isLevelUpViewOpen); }});
}

void RazezeDetailContent::ShowMainScreen() {
    carousel->SetBackgroundActive(false);
    mainUi->Open();
    // This page must not change to another hero before the camera is back, so `isLevelUpViewOpen` stays true until
    // then.
    MoveCamera(cameraInitialPosition, cameraInitialRotation, {this, [this] { isLevelUpViewOpen = false; }});
    Tweens::RotateLocal(*heroContainerTransform, characterInitialRotation, characterRotateDuration)
        .WithEase(characterRotateCurve);
    MoveHeroIntoPosition();
    Tweens::Scale(*backgroundTransform, backgroundStartScale, backgroundScaleDuration).WithEase(cameraMovementCurve);
}

void RazezeDetailContent::MoveCamera(Vector3 position, Quaternion rotation, const Callback<>& onComplete) {
    SceneNode& camera = razezeDetailsCamera->Node();
    Tweens::KillAllOf(camera);
    Tweens::Rotate(camera, rotation.EulerAngles(), cameraMovementDuration).WithEase(cameraMovementCurve);
    Tweens::MoveLocal(camera, position, cameraMovementDuration).WithEase(cameraMovementCurve).OnComplete(onComplete);
}

void RazezeDetailContent::ProgressionFx::Describe(Fields<ProgressionFx>& fields) {
    fields.Add("particles", &ProgressionFx::particles)
        .Add("glowColor", &ProgressionFx::glowColor)
        .Add("animation", &ProgressionFx::animation);
}

void RazezeDetailContent::Describe(Fields<RazezeDetailContent>& fields) {
    using Self = RazezeDetailContent;
    fields.Add("camera", &Self::razezeDetailsCamera)
        .Add("cameraLevelUpPosition", &Self::cameraLevelUpPosition)
        .Add("cameraMovementDuration", &Self::cameraMovementDuration)
        .Add("cameraMovementCurve", &Self::cameraMovementCurve)
        .Add("heroContainer", &Self::heroContainerTransform)
        .Add("characterInitialRotation", &Self::characterInitialRotation)
        .Add("characterFinalRotation", &Self::characterFinalRotation)
        .Add("characterRotateDuration", &Self::characterRotateDuration)
        .Add("characterRotateCurve", &Self::characterRotateCurve)
        .Add("background", &Self::currentImageBackground)
        .Add("backgroundTransform", &Self::backgroundTransform)
        .Add("backgroundStartScale", &Self::backgroundStartScale)
        .Add("backgroundFinalScale", &Self::backgroundFinalScale)
        .Add("backgroundScaleDuration", &Self::backgroundScaleDuration)
        .Add("actorContentSettings", &Self::actorContentSettings)
        .Add("bearUpOffset", &Self::extraHeightOfBear)
        .Add("smileExpressionTarget", &Self::celebrationSmileStrength)
        .Add("openExpressionTargets", &Self::idleMouthOpenings)
        .Add("smileExpressionTargets", &Self::idleSmileStrengths)
        .Add("expressionDuration", &Self::expressionDuration)
        .Add("idleExpressionMinInterval", &Self::idleExpressionMinInterval)
        .Add("idleExpressionMaxInterval", &Self::idleExpressionMaxInterval)
        .Add("idleAnimation", &Self::idleAnimation)
        .Add("idleAnimationMinInterval", &Self::idleAnimationMinInterval)
        .Add("idleAnimationMaxInterval", &Self::idleAnimationMaxInterval)
        .Add("levelUp", &Self::levelUpFx)
        .Add("tierUp", &Self::tierUpFx)
        .Add("rankUp", &Self::rankUpFx)
        .Add("glow", &Self::glow)
        .Add("glowIntensity", &Self::glowIntensity)
        .Add("glowInDuration", &Self::glowInDuration)
        .Add("glowInDelay", &Self::glowInDelay)
        .Add("glowOutDuration", &Self::glowOutDuration)
        .Add("heroOutGlowDelay", &Self::glowOutDelay)
        .Add("mainUi", &Self::mainUi);
}

const Registration razezeDetailContent([](TypeRegistry& types) { types.Add<RazezeDetailContent>(); });

} // namespace Pellory
