#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Slider;
class Text;
} // namespace Engine

namespace Pellory {

class SimulatedProgressSetting;
struct DiscordSetting;

/// The splash screen. Shows the progress of the login, or lets the player choose between a new game and signing in.
class SplashController : public Component {
public:
    enum class SplashState { NORMAL, NEW_USER };

    /// Moves the loading bar slowly from `startValue` towards `targetValue`.
    void SetLoadingBarValue(float startValue, float targetValue);
    void SetLoadingBarValue(float value);
    /// Changes the loading text. If `loadingStrings` contains suffixes, they are shown one after another behind the
    /// loading text. The new text then only appears together with the next suffix.
    void SetLoadingText(const std::string& text);
    /// Shows a message above the buttons "Play" and "Sign In". An empty text hides it.
    void SetNewUserMessage(const std::string& message);
    void SetUsername(const std::string& username);
    void SetState(SplashState state);

    void OnDiscordClicked();

    static void Describe(Fields<SplashController>& fields);

protected:
    void OnStart() override;

private:
    Routine RotateLoadingString(float waitDuration);

    Handle<Slider> loadingBar;
    Handle<Text> loadingText;
    Handle<Text> loadingProgress;
    Handle<Text> usernameDisplay;
    std::vector<Handle<SceneNode>> mainSafeAreaContent;
    Handle<SceneNode> newUserContainer;
    Handle<SceneNode> newUserMessagePanel;
    Handle<Text> newUserMessage;
    Handle<SceneNode> communityButton;
    /// The suffixes that are shown one after another behind the loading text. Each is shown for `loadingStringInterval`
    /// seconds.
    std::vector<std::string> loadingStrings;
    float loadingStringInterval = 1;
    Ref<DiscordSetting> discordSetting;
    Ref<SimulatedProgressSetting> simulatedProgressSetting;

    /// The loading text without its suffix.
    std::string loadingTextString;
    Ref<RunningRoutine> barRoutine;
};

} // namespace Pellory
