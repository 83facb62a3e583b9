/*
 * Runs the loading screen: its fades, progress bar, texts and the introduction for new players.
 * Reported progress goes to `UpdateTransitionProgress`, which converts it to a position on the bar
 * and starts an animation that moves the bar through `SetTransitionProgress`. Texts go through
 * `ShowText`. `isStartingUp` is shared by these paths: until `FinishLoadingFinalStage` clears it,
 * the bar begins partly filled, the texts are those of the start-up, and the introduction may
 * appear.
 */
#include "game/common/scenes/loading_controller.h"

#include "engine/canvas/canvas_group.h"
#include "engine/controls/slider.h"
#include "engine/data/type_registry.h"
#include "engine/text/text.h"
#include "engine/tween/tweens.h"
#include "game/common/scenes/loading_display_setting.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/common/scenes/simulated_progress_setting.h"
#include "game/core/records/discord_setting.h"
#include "game/core/stores/user_store.h"
#include "platform/device/url_opener.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// The loading screen has no active transitions, so the tasks for them only wait for a moment.
Routine WaitAMoment() {
    co_await RealSeconds(0.001);
}

} // namespace

void LoadingController::OnStart() {
    // The button is hidden if the invitation has no page to open.
    communityButton->SetActive(UrlOpener::HasPage(discordSetting->inviteUrl));
    narrativeIntro->SetActive(false);
    SceneTransitionController::Instance().RegisterOverlayCameras(cameraStack);
    UserStore::Instance().observableGameUser.Observe({this, &LoadingController::OnUserUpdate});
    // Handles a user who was already there before the observer was added.
    OnUserUpdate();
}

void LoadingController::OnUserUpdate() {
    const Ref<User> user = UserStore::Instance().GetGameUser();
    // Without a user, the display stays as it is until the next update.
    if (!user)
        return;
    usernameDisplay->SetText(Format(LocalizedString("Logged In As:\n {0}"), user->username));
    const bool isNewPlayer = user->avatarId == 0;
    // After the start-up, nothing would deactivate the introduction again.
    if (isStartingUp && isNewPlayer)
        narrativeIntro->SetActive(true);
}

void LoadingController::OnDiscordClicked() {
    UrlOpener::Open(discordSetting->inviteUrl);
}

// Touches are blocked before the fade begins, and `Uncover` allows them only after its fade has
// ended. The player therefore can't touch the scene below while the screen is partly transparent.
Routine LoadingController::Cover() {
    canvasGroup->SetBlocksRaycasts(true);
    co_await FadeTo(1, appearFadeDuration);
}

Routine LoadingController::Uncover() {
    co_await FadeTo(0, disappearFadeDuration);
    canvasGroup->SetBlocksRaycasts(false);
}

Routine LoadingController::FadeTo(float alpha, float seconds) {
    // An earlier fade must end first, or two tweens would set the alpha at the same time.
    EndActiveTween();
    // With a duration of 0 or less, the alpha is set at once and the routine ends without waiting.
    if (seconds > 0) {
        activeTween = Tweens::Fade(*canvasGroup, alpha, seconds);
        co_await Seconds(seconds);
    } else {
        canvasGroup->SetAlpha(alpha);
    }
}

Ref<Task> LoadingController::PrepActiveTransition() {
    return StartRoutine(WaitAMoment());
}

Ref<Task> LoadingController::PlayActiveTransition() {
    return StartRoutine(WaitAMoment());
}

void LoadingController::StartLoadingFinalStage() {
    // Must be set before `ShowText`, which otherwise shows the text without its stage.
    isStartingUp = true;
    // Puts the bar where `PositionOnBar` begins during the start-up, so the first animation
    // continues from there.
    SetTransitionProgress(loadingDisplaySetting->stageLoadPersistentSceneCompletedPercentage);
    ShowText(loadingDisplaySetting->LoadHomeSceneText());
}

void LoadingController::FinishLoadingFinalStage() {
    narrativeIntro->SetActive(false);
    isStartingUp = false;
}

// Example after the start-up: progress 0 gives a lag of 0.05 and a target of 0.05, so an empty bar
// runs from 0 to 0.05. Progress 0.5 then gives a lag of 0.025 and a target of 0.5, so the bar
// continues from 0.475. At progress 1 the lag is 0, and the bar is full at once.
void LoadingController::UpdateTransitionProgress(float progress) {
    const float maxLagBehindTarget = MaxLagBehindTargetAt(progress);
    // Counts the progress as at least `minProgress`, so that the bar fills a little even without any progress.
    const float target = PositionOnBar(progress, /*minProgress=*/maxLagBehindTarget);
    // Repeated reports of the same progress let the running animation continue instead of starting
    // it again.
    if (target == targetProgressBarValue)
        return;
    targetProgressBarValue = target;
    // If the bar is too far behind the target, it first jumps closer to it.
    const float start = std::min(std::max(currentProgressBarValue, target - maxLagBehindTarget), 1.0f);
    // Two running animations would both set the bar, and it would jump between their values.
    StopRoutine(barRoutine);
    barRoutine = StartRoutine(
        simulatedProgressSetting->StartAnimation(start, target, {this, &LoadingController::SetTransitionProgress}));
}

// Maps the progress to the part of the bar that is still free. If earlier stages had filled 0.6,
// progress 0.5 would give 0.6 + 0.5 * 0.4 = 0.8. Progress above 1 counts as 1.
float LoadingController::PositionOnBar(float progress, float minProgress) const {
    const float trimmed = std::min(std::max(progress, minProgress), 1.0f);
    // During the start-up, earlier stages have already filled a part of the bar.
    const float filledBefore = isStartingUp ? loadingDisplaySetting->stageLoadPersistentSceneCompletedPercentage : 0;
    return filledBefore + trimmed * (1 - filledBefore);
}

void LoadingController::SetTransitionProgress(float value) {
    // Records each animation step, so that the next animation can start from the value now on the
    // bar.
    currentProgressBarValue = value;
    loadingBar->SetValue(value);
    loadingProgress->SetText(Format("{0:P1}", value));
}

void LoadingController::UpdateTransitionText(const std::string& text, const std::vector<std::string>& args) {
    const std::vector<Value> values(args.begin(), args.end());
    // The start-up has texts of its own. `args` are the loaded and the total amount, if the text shows them.
    if (!isStartingUp)
        ShowText(FormatValues(text, values));
    else if (args.empty())
        ShowText(loadingDisplaySetting->LoadHomeSceneText());
    else
        ShowText(FormatValues(loadingDisplaySetting->LoadHomeSceneProgressText(), values));
}

void LoadingController::ShowText(const std::string& text) {
    constexpr int stage = LoadingDisplaySetting::STAGE_LOAD_HOME_SCENE;
    loadingText->SetText(isStartingUp ? loadingDisplaySetting->StageText(stage, text) : text);
}

void LoadingController::ShowRetryCountdown(const std::string& errorMessage, float retryDelay) {
    // A new error replaces the earlier countdown, as both would write to the same text.
    StopRoutine(countdownRoutine);
    countdownRoutine = StartRoutine(CountdownLoadingText(errorMessage, retryDelay));
}

// Takes the message by value, because the routine continues after the caller's string may be gone.
// The count includes 0: a duration of 3 shows 3, 2, 1 and 0 for a second each. A negative duration
// shows nothing.
Routine LoadingController::CountdownLoadingText(std::string message, float duration) {
    for (float remaining = duration; remaining >= 0; --remaining) {
        ShowText(Format(loadingDisplaySetting->retryLoadingHomeScene, message, remaining));
        co_await Seconds(1);
    }
}

// Lists the references and settings, but not the running state, such as the bar's values. The
// methods use these references without null checks, so they must be assigned before use.
void LoadingController::Describe(Fields<LoadingController>& fields) {
    fields.Add("loadingBar", &LoadingController::loadingBar)
        .Add("canvasGroup", &LoadingController::canvasGroup)
        .Add("loadingText", &LoadingController::loadingText)
        .Add("loadingProgress", &LoadingController::loadingProgress)
        .Add("usernameDisplay", &LoadingController::usernameDisplay)
        .Add("communityButton", &LoadingController::communityButton)
        .Add("narrativeIntro", &LoadingController::narrativeIntro)
        .Add("appearFadeDuration", &LoadingController::appearFadeDuration)
        .Add("disappearFadeDuration", &LoadingController::disappearFadeDuration)
        .Add("discordSetting", &LoadingController::discordSetting)
        .Add("loadingDisplaySetting", &LoadingController::loadingDisplaySetting)
        .Add("simulatedProgressSetting", &LoadingController::simulatedProgressSetting)
        .Add("cameraStack", &LoadingController::cameraStack);
}

const Registration loadingController([](TypeRegistry& types) {
    // The string is independent of the method's name in C++, so renaming the method doesn't change
    // the registered name.
    types.Add<LoadingController>().Method("OnDiscordClicked", &LoadingController::OnDiscordClicked);
});

} // namespace Pellory
