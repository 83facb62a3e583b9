#pragma once

#include "engine/scene/component.h"
#include "net/exponential_backoff.h"
#include "net/remote_callbacks.h"

namespace Nuvo {
class LocalizedString;
class PasswordLogin;
struct ViewLayerPairAsset;
} // namespace Nuvo

namespace Pellory {

class LoadingDisplaySetting;
class NoticeController;
class SplashController;
struct LoginPacket;
struct SplitTestAddressableConfig;

/// Carries the client from a cold start to the persistent scene: the cached tables, the login, a new
/// player's account, the tables' download, the assets' mappings. Every step that needs the server is
/// tried until it succeeds, at growing intervals.
class LoginController : public Component {
public:
    static constexpr const char* ADDRESSABLE_MAPPING_LABEL = "addressable_mapping";

    void OnNewUserPlayClicked();
    void OnNewUserSignInClicked();
    /// For the sign-in view, which stays open when this fails.
    void NuvoIdLogin(const Ref<PasswordLogin>& passwordLogin);

    /// A diagnostic: the tables and the player's items.
    void LogUserState();

    static void Describe(Fields<LoginController>& fields);

protected:
    void OnStart() override { StartRoutine(Begin()); }

private:
    using PacketHandler = void (LoginController::*)(const Ref<LoginPacket>&);

    Routine Begin();
    Routine LoadTables();

    Routine AttemptLogin();
    void OnLoggedIn(const Ref<LoginPacket>& packet);
    void OnLoginFailed(const Value& data, const std::string& message);
    void OnNuvoIdLoggedIn(const Ref<LoginPacket>& packet);
    void OnNuvoIdLoginFailed(const Value& data, const std::string& message);
    void RetryLogin(const LocalizedString& text, const std::string& message);

    void ProcessLoginPacket(const Ref<LoginPacket>& packet);
    bool TryOtherLogin();
    /// Offers to play or to sign in, and says why. Without a reason, another login is tried first if there is one.
    void EnterNewUserState(const std::string& reason);
    void EnterLoginState();
    void StartAccountCreation();
    Routine CreateAccount();
    void OnAccountCreated(const Ref<LoginPacket>& packet);
    void OnAccountCreationFailed(const Value& data, const std::string& message);

    void OnLoginPacketProcessed();
    Routine PreloadHome();
    /// Makes a failed attempt of whatever goes wrong.
    Routine CompleteLogin();
    Routine DownloadConfiguration();
    Routine FetchTechTreeBranch(int index);
    Routine UpdateAssets();
    void FinishLoginProcess();

    /// An answer may outlast the scene, as when a restart has begun; it is then dropped.
    RemoteSuccessCallback<Ref<LoginPacket>> OnPacket(PacketHandler handler);
    RemoteFailureCallback<> OnFailure(void (LoginController::*handler)(const Value&, const std::string&));

    void SetLoadingText(const std::string& text, int stage);
    Routine CountDown(std::string text, std::string message, float duration);

    Handle<SplashController> splashController;
    Handle<NoticeController> noticeController;
    Handle<SceneNode> narrativeIntro;
    Ref<LoadingDisplaySetting> loadingDisplaySetting;
    Ref<SplitTestAddressableConfig> splitTestAddressableConfig;
    Ref<ViewLayerPairAsset> nuvoIdSigninViewPair;

    ExponentialBackoff loginBackoff{0, 2, 60};
    /// After a login that could not be completed, in place of the above.
    ExponentialBackoff completionBackoff{0, 2, 60};
    ExponentialBackoff accountCreationBackoff{0, 2, 60};
    ExponentialBackoff branchFetchBackoff{0, 2, 60};
    Ref<RunningRoutine> countdownLoadingTextRoutine;

    /// The accepted one, until the finish.
    Ref<LoginPacket> loginPacket;
    /// Why there is no account yet, until the player has been told: the login that follows covers the countdown.
    std::string creationFailure;
    bool isNewAccount = false;
    bool nuvoIdLoggedIn = false;
};

} // namespace Pellory
