/*
 * Drives the splash screen's loading text, progress bar, user name and new-user view through
 * setters. The loading text has two parts: `loadingTextString` holds the base, and a routine
 * started in `OnStart` appends a changing suffix to it. The bar moves through an animation routine
 * that reports each value to the one-argument `SetLoadingBarValue`.
 */
#include "game/boot/startup/splash_controller.h"

#include "engine/controls/slider.h"
#include "engine/data/type_registry.h"
#include "engine/text/text.h"
#include "foundation/localization/localized_string.h"
#include "game/common/scenes/simulated_progress_setting.h"
#include "game/core/records/discord_setting.h"
#include "platform/device/url_opener.h"
#include "runtime/fields.h"

namespace Pellory {

void SplashController::Describe(Fields<SplashController>& fields) {
    fields.Add("loadingBar", &SplashController::loadingBar)
        .Add("loadingText", &SplashController::loadingText)
        .Add("loadingProgress", &SplashController::loadingProgress)
        .Add("usernameDisplay", &SplashController::usernameDisplay)
        .Add("mainSafeAreaContent", &SplashController::mainSafeAreaContent)
        .Add("newUserContainer", &SplashController::newUserContainer)
        .Add("newUserMessagePanel", &SplashController::newUserMessagePanel)
        .Add("newUserMessage", &SplashController::newUserMessage)
        .Add("communityButton", &SplashController::communityButton)
        .Add("loadingStrings", &SplashController::loadingStrings)
        .Add("loadingStringInterval", &SplashController::loadingStringInterval)
        .Add("discordSetting", &SplashController::discordSetting)
        .Add("simulatedProgressSetting", &SplashController::simulatedProgressSetting);
}

void SplashController::OnStart() {
    if (communityButton)
        communityButton->SetActive(UrlOpener::HasPage(discordSetting->inviteUrl));
    // The base text must be read before the rotation starts, because afterwards the label also
    // contains a suffix.
    loadingTextString = loadingText->GetText();
    if (!loadingStrings.empty())
        StartRoutine(RotateLoadingString(loadingStringInterval));
}

Routine SplashController::RotateLoadingString(float waitDuration) {
    // Runs without end and needs at least one string, which `OnStart` checks, because the modulo
    // would otherwise divide by zero. With three strings, the indexes run 0, 1, 2, 0. The wait
    // comes first, so the plain text stays for one interval.
    for (size_t suffixIndex = 0;; ++suffixIndex) {
        co_await Seconds(waitDuration);
        loadingText->SetText(loadingTextString + loadingStrings[suffixIndex % loadingStrings.size()]);
    }
}

void SplashController::SetLoadingText(const std::string& text) {
    loadingTextString = text;
    // If there are `loadingStrings`, `RotateLoadingString` shows the new text.
    if (loadingStrings.empty())
        loadingText->SetText(text);
}

void SplashController::SetLoadingBarValue(float startValue, float targetValue) {
    // Stops the previous animation, because otherwise two routines would write to the bar in turn.
    StopRoutine(barRoutine);
    barRoutine = StartRoutine(simulatedProgressSetting->StartAnimation(
        startValue, targetValue, {this, [this](float value) { SetLoadingBarValue(value); }}));
}

void SplashController::SetLoadingBarValue(float value) {
    loadingBar->SetValue(value);
    // The value is a fraction: 0.256 is shown as 25.6 percent.
    loadingProgress->SetText(Format("{0:P1}", value));
}

void SplashController::SetUsername(const std::string& username) {
    usernameDisplay->SetText(Format(LocalizedString("Logged In As:\n {0}"), username));
}

// The new-user view and the main content exclude each other. Any state other than `NEW_USER` shows
// the main content.
void SplashController::SetState(SplashState state) {
    newUserContainer->SetActive(state == SplashState::NEW_USER);
    for (const Handle<SceneNode>& content : mainSafeAreaContent)
        content->SetActive(state != SplashState::NEW_USER);
}

void SplashController::SetNewUserMessage(const std::string& message) {
    newUserMessage->SetText(message);
    // An empty message hides the panel, so callers can pass an empty string to remove the message.
    newUserMessagePanel->SetActive(!message.empty());
}

void SplashController::OnDiscordClicked() {
    UrlOpener::Open(discordSetting->inviteUrl);
}

const Registration splashController([](TypeRegistry& types) {
    types.Add<SplashController>().Method("OnDiscordClicked", &SplashController::OnDiscordClicked);
});

} // namespace Pellory
