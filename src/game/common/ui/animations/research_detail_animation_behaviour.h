#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"
#include "engine/tween/sequence.h"

namespace Engine {
class CanvasGroup;
class Graphic;
class ParticleSystem;
} // namespace Engine

namespace Pellory {

/// Celebrates a finished research on an overlay. Before and after the celebration, the overlay is invisible and doesn't
/// block touches.
class ResearchDetailAnimationBehaviour : public Component {
public:
    void PlayDefaultCelebrationAnimation();
    /// Plays the celebration with an additional glow, a shake and beams of light.
    void PlaySpecialCelebrationAnimation();
    void TapToContinue() { Reset(); }
    /// Stops the animation that celebrates a finished research, and hides the overlay that shows it.
    void Reset();

    static void Describe(Fields<ResearchDetailAnimationBehaviour>& fields);

protected:
    void OnCreate() override;

private:
    void Setup();
    void BeginCelebration();
    void AppendTexts() const;
    void PlayBeamParticles();
    void FloatingResearchIconAnimation();

    Handle<CanvasGroup> mainCanvasGroup;
    Handle<Graphic> descriptionText;
    Handle<Graphic> tapToContinueText;
    Handle<CanvasGroup> researchIconCanvasGroup;
    Handle<SceneNode> researchIconTransform;
    Handle<Graphic> glowImage;
    Handle<ParticleSystem> beamParticleSystem;
    Handle<CanvasGroup> nameplate;

    float mainCanvasFadeInDuration = 0.5f;
    float researchIconCanvasFadeInDuration = 0.8f;
    float descriptionTextFadeInDuration = 0.5f;
    float tapToContinueTextFadeInDuration = 0.5f;
    float nameplateFadeInDuration = 0.5f;
    Vector2 researchIconTargetPosition;
    float researchIconMoveTargetDuration = 0.8f;

    Color glowInitialColor = Color::White().WithAlpha(0);
    float glowDuration = 1;
    float scaleGlowDuration = 1;
    Vector2 researchIconTargetScale = Vector2::One();
    float shakeDuration = 0.8f;
    float shakeStrength = 10;
    int shakeVibrato = 20;
    float scaleDelay = 0.5f;
    float glowReleaseDuration = 0.8f;
    float glowReleaseDelay = 0.8f;
    float beamParticlesDelay = 1;

    /// The time that the icon takes to float up, and also to float down again. In seconds.
    float floatingSeconds = 1;
    float floatingMoveDistance = 50;

    Vector3 researchIconInitialScale = Vector3::One();
    Sequence initialSequence;
    Tween finalIdleSequence;
};

} // namespace Pellory
