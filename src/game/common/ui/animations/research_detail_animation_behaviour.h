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

/// Celebrates a finished research on an overlay, which is invisible and lets touches through until then.
class ResearchDetailAnimationBehaviour : public Component {
public:
    void PlayDefaultCelebrationAnimation();
    /// With a glow, a shake and beams.
    void PlaySpecialCelebrationAnimation();
    void TapToContinue() { Reset(); }
    /// Hides the overlay.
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

    /// In seconds for each way.
    float floatingSpeed = 1;
    float floatingMoveDistance = 50;

    Vector3 researchIconInitialScale = Vector3::One();
    Sequence initialSequence;
    Tween finalIdleSequence;
};

} // namespace Pellory
