/*
 * Plays the celebration of a finished research as one timeline, `initialSequence`. Both variants
 * let `BeginCelebration` reset the overlay and build the common opening, then add their own steps,
 * and finish with `AppendTexts`. A callback in the timeline starts the floating of the icon, which
 * runs in `finalIdleSequence` beside it. `Reset` kills both sequences before `Setup` writes the
 * hidden state.
 */
#include "game/common/ui/animations/research_detail_animation_behaviour.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/particles/particle_system.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

// Each pass floats up and down once. With the default `floatingSeconds` of 1, the icon floats for
// 10 * 2 = 20 seconds and then rests at its target position.
constexpr int floatingPasses = 10;

} // namespace

void ResearchDetailAnimationBehaviour::PlayDefaultCelebrationAnimation() {
    BeginCelebration();
    // The nameplate fades in while the icon rises. The callback comes after the rise, because the
    // floating moves the same node. It takes no time itself, so the description starts to fade in
    // at the same moment.
    initialSequence.Join(Tweens::Fade(*nameplate, 1, nameplateFadeInDuration))
        .AppendCallback({this, &ResearchDetailAnimationBehaviour::FloatingResearchIconAnimation});
    AppendTexts();
}

void ResearchDetailAnimationBehaviour::PlaySpecialCelebrationAnimation() {
    BeginCelebration();
    SceneNode& icon = *researchIconTransform;
    const Vector3 swollen = Vector3::FromXY(researchIconTargetScale, 1);
    // The icon glows, shakes and swells. When it shrinks again, the glow fades.
    initialSequence.Append(Tweens::Fade(*glowImage, 1, glowDuration).WithEase(Ease::InExpo))
        .Join(Tweens::Shake(icon, shakeStrength, shakeDuration, shakeVibrato).WithEase(Ease::InExpo))
        .Insert(scaleDelay, Tweens::Scale(icon, swollen, scaleGlowDuration).WithEase(Ease::InExpo))
        .InsertCallback(beamParticlesDelay, {this, &ResearchDetailAnimationBehaviour::PlayBeamParticles})
        .Insert(glowReleaseDelay,
                Tweens::Scale(icon, researchIconInitialScale, glowReleaseDuration).WithEase(Ease::OutExpo))
        .Join(Tweens::Fade(*glowImage, 0, glowDuration).WithEase(Ease::OutExpo))
        .Append(Tweens::Fade(*nameplate, 1, nameplateFadeInDuration));
    AppendTexts();
}

// The sequences must end first. A fade that is still running would overwrite the values that
// `Setup` writes.
void ResearchDetailAnimationBehaviour::Reset() {
    initialSequence.Kill();
    finalIdleSequence.Kill();
    Setup();
}

void ResearchDetailAnimationBehaviour::Describe(Fields<ResearchDetailAnimationBehaviour>& fields) {
    using Self = ResearchDetailAnimationBehaviour;
    // In spite of its name, "floatingSpeed" is a duration.
    fields.Add("mainCanvasGroup", &Self::mainCanvasGroup)
        .Add("descriptionText", &Self::descriptionText)
        .Add("tapToContinueText", &Self::tapToContinueText)
        .Add("researchIconCanvasGroup", &Self::researchIconCanvasGroup)
        .Add("researchIconTransform", &Self::researchIconTransform)
        .Add("glowImage", &Self::glowImage)
        .Add("beamParticleSystem", &Self::beamParticleSystem)
        .Add("nameplate", &Self::nameplate)
        .Add("mainCanvasFadeInDuration", &Self::mainCanvasFadeInDuration)
        .Add("researchIconCanvasFadeInDuration", &Self::researchIconCanvasFadeInDuration)
        .Add("descriptionTextFadeInDuration", &Self::descriptionTextFadeInDuration)
        .Add("tapToContinueTextFadeInDuration", &Self::tapToContinueTextFadeInDuration)
        .Add("nameplateFadeInDuration", &Self::nameplateFadeInDuration)
        .Add("researchIconTargetPosition", &Self::researchIconTargetPosition)
        .Add("researchIconMoveTargetDuration", &Self::researchIconMoveTargetDuration)
        .Add("glowInitialColor", &Self::glowInitialColor)
        .Add("glowDuration", &Self::glowDuration)
        .Add("scaleGlowDuration", &Self::scaleGlowDuration)
        .Add("researchIconTargetScale", &Self::researchIconTargetScale)
        .Add("shakeDuration", &Self::shakeDuration)
        .Add("shakeStrength", &Self::shakeStrength)
        .Add("shakeVibrato", &Self::shakeVibrato)
        .Add("scaleDelay", &Self::scaleDelay)
        .Add("glowReleaseDuration", &Self::glowReleaseDuration)
        .Add("glowReleaseDelay", &Self::glowReleaseDelay)
        .Add("beamParticlesDelay", &Self::beamParticlesDelay)
        .Add("floatingSpeed", &Self::floatingSeconds)
        .Add("floatingMoveDistance", &Self::floatingMoveDistance);
}

void ResearchDetailAnimationBehaviour::OnCreate() {
    // This must come before `Setup`, which writes the stored scale back to the icon. In the other
    // order, the icon would lose its own scale and get the member's default of 1.
    researchIconInitialScale = researchIconTransform->LocalScale();
    Setup();
}

void ResearchDetailAnimationBehaviour::Setup() {
    mainCanvasGroup->SetAlpha(0);
    // Transparency alone doesn't stop a canvas group from catching touches, so the hidden overlay
    // must also let them through.
    mainCanvasGroup->SetBlocksRaycasts(false);
    descriptionText->SetAlpha(0);
    tapToContinueText->SetAlpha(0);
    nameplate->SetAlpha(0);
    // The beam is optional. The other handles are used without a check and must be set.
    if (beamParticleSystem)
        beamParticleSystem->Stop();
    glowImage->SetColor(glowInitialColor);
    // Parks the icon one overlay height below its parent's origin, for example at y = -1920 if the
    // overlay is 1920 high. The rise in `BeginCelebration` starts from here.
    researchIconTransform->SetLocalPosition({0, -mainCanvasGroup->GetRectTransform().Height(), 0});
    researchIconTransform->SetLocalScale(researchIconInitialScale);
}

// Call this before adding any steps, because it replaces `initialSequence`. With the default
// values, the overlay fades in from 0 to 0.5 seconds, and the icon rises and fades in from 0.5 to
// 1.3 seconds.
void ResearchDetailAnimationBehaviour::BeginCelebration() {
    Reset();
    // Touches are blocked from the start, and not only once the overlay has become visible.
    mainCanvasGroup->SetBlocksRaycasts(true);
    const Tween rise = Tweens::MoveLocal(*researchIconTransform, Vector3::FromXY(researchIconTargetPosition),
                                         researchIconMoveTargetDuration);
    initialSequence = Tweens::NewSequence()
                          .Append(Tweens::Fade(*mainCanvasGroup, 1, mainCanvasFadeInDuration))
                          .Append(rise.WithEase(Ease::OutBack))
                          .Join(Tweens::Fade(*researchIconCanvasGroup, 1, researchIconCanvasFadeInDuration));
}

// Call this last, so that the texts appear one after the other when the steps before them are
// over. The target ties the whole sequence to this component.
void ResearchDetailAnimationBehaviour::AppendTexts() const {
    initialSequence.Append(Tweens::Fade(*descriptionText, 1, descriptionTextFadeInDuration))
        .Append(Tweens::Fade(*tapToContinueText, 1, tapToContinueTextFadeInDuration))
        .WithTarget(*this);
}

// The special celebration starts the floating here, even if there is no particle system.
void ResearchDetailAnimationBehaviour::PlayBeamParticles() {
    if (beamParticleSystem)
        beamParticleSystem->Play();
    FloatingResearchIconAnimation();
}

// The heights are absolute and based on the target position. With a target y of 100 and a distance
// of 50, the icon moves to 150 and back to 100, so each pass ends at the height where the next one
// begins. As part of `initialSequence`, the floating would hold up the texts until its last pass.
void ResearchDetailAnimationBehaviour::FloatingResearchIconAnimation() {
    const auto floatTo = [this](float height) {
        return Tweens::MoveLocalY(*researchIconTransform, researchIconTargetPosition.y + height, floatingSeconds)
            .WithEase(Ease::InOutSine);
    };
    // As its target is this component, the animation ends when the component is destroyed.
    finalIdleSequence = Tweens::NewSequence()
                            .Append(floatTo(floatingMoveDistance))
                            .Append(floatTo(0))
                            .WithLoops(floatingPasses)
                            .WithTarget(*this);
}

const Registration researchDetailAnimationBehaviour([](TypeRegistry& types) {
    types.Add<ResearchDetailAnimationBehaviour>().Method("TapToContinue",
                                                         &ResearchDetailAnimationBehaviour::TapToContinue);
});

} // namespace Pellory
