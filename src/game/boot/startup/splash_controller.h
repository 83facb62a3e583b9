#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Slider;
class Text;
} // namespace Engine

namespace Pellory {

class SimulatedProgressSetting;
struct DiscordSetting;

/// The screen that shows how far the login has come, or offers a new player their choices.
class SplashController : public Component {
public:
    enum class SplashState { NORMAL, NEW_USER };

    /// Lets the bar creep from one value towards the other.
    void SetLoadingBarValue(float startValue, float targetValue);
    void SetLoadingBarValue(float value);
    /// While suffixes rotate, it shows with the next of them.
    void SetLoadingText(const std::string& text);
    /// Above a new player's choices; none when empty.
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
    /// Suffixes that take turns behind the loading text, and the seconds that each lasts.
    std::vector<std::string> loadingStrings;
    float loadingStringInterval = 1;
    Ref<DiscordSetting> discordSetting;
    Ref<SimulatedProgressSetting> simulatedProgressSetting;

    /// Without its suffix.
    std::string loadingTextString;
    Ref<RunningRoutine> barRoutine;
};

} // namespace Pellory
