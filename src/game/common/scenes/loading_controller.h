#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"
#include "game/common/scenes/overlay_camera_config.h"
#include "ui/scenes/scene_contracts.h"

namespace Engine {
class CanvasGroup;
class Slider;
class Text;
} // namespace Engine

namespace Pellory {

class LoadingDisplaySetting;
class SimulatedProgressSetting;
struct DiscordSetting;

/// The loading screen. It is shown during the last stage of the start-up, and during each later change of scene.
class LoadingController final : public Component, public ISceneTransitionController {
public:
    /// How far the bar may lag behind the progress when the loading begins, as a fraction of the bar's length. The
    /// limit shrinks to 0 as the progress approaches 1.
    static constexpr float MIN_PROGRESS_DELTA = 0.05f;

    bool DoesSupportActiveTransition() const override { return false; }
    Ref<Task> PlayDismiss() override { return StartRoutine(Cover()); }
    Ref<Task> PlayPresent() override { return StartRoutine(Uncover()); }
    Ref<Task> PrepActiveTransition() override;
    Ref<Task> PlayActiveTransition() override;
    void UpdateTransitionProgress(float progress) override;
    void UpdateTransitionText(const std::string& text, const std::vector<std::string>& args) override;

    void StartLoadingFinalStage();
    void FinishLoadingFinalStage();
    /// Shows the error, and counts down the seconds to the next attempt. The caller has to make this attempt.
    void ShowRetryCountdown(const std::string& errorMessage, float retryDelay);
    void OnDiscordClicked();

    static void Describe(Fields<LoadingController>& fields);

protected:
    void OnStart() override;

private:
    Routine Cover();
    Routine Uncover();
    Routine FadeTo(float alpha, float seconds);
    void EndActiveTween() { activeTween.Kill(Completing::Yes); }

    static float MaxLagBehindTargetAt(float progress) { return (1 - progress) * MIN_PROGRESS_DELTA; }
    float PositionOnBar(float progress, float minProgress) const;
    void SetTransitionProgress(float value);

    void ShowText(const std::string& text);
    Routine CountdownLoadingText(std::string message, float duration);
    void OnUserUpdate();

    Handle<Slider> loadingBar;
    Handle<CanvasGroup> canvasGroup;
    Handle<Text> loadingText;
    Handle<Text> loadingProgress;
    Handle<Text> usernameDisplay;
    Handle<SceneNode> communityButton;
    Handle<SceneNode> narrativeIntro;
    float appearFadeDuration = 0.1f;
    float disappearFadeDuration = 0.4f;
    Ref<DiscordSetting> discordSetting;
    Ref<LoadingDisplaySetting> loadingDisplaySetting;
    Ref<SimulatedProgressSetting> simulatedProgressSetting;
    std::vector<OverlayCameraConfig> cameraStack;

    Tween activeTween;
    bool isStartingUp = true;
    float currentProgressBarValue = 0;
    float targetProgressBarValue = 0;
    Ref<RunningRoutine> barRoutine;
    Ref<RunningRoutine> countdownRoutine;
};

} // namespace Pellory
