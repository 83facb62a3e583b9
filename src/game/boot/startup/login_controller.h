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

/// Starts the game. Loads the cached tables, logs in or creates an account, downloads newer tables, and loads the
/// mappings of the assets. Then loads the persistent scene, which exists until the game restarts.
class LoginController : public Component {
public:
    static constexpr const char* ADDRESSABLE_MAPPING_LABEL = "addressable_mapping";

    void OnNewUserPlayClicked();
    void OnNewUserSignInClicked();
    /// Logs in with the e-mail address and the password from the sign-in view. If the login fails, the view stays open.
    void NuvoIdLogin(const Ref<PasswordLogin>& passwordLogin);

    /// Writes the tables and the player's items to the log, to help developers find errors.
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
    void RetryLoginAfterCountdown(const LocalizedString& text, const std::string& message);

    void ProcessLoginPacket(const Ref<LoginPacket>& packet);
    bool TryNextStoredLogin();
    /// Lets the player choose between a new game and signing in. Shows them `reason`, for example why their login has
    /// ended. If `reason` is empty and another login is stored, tries that login first.
    void OfferNewGameOrSignIn(const std::string& reason);
    void EnterLoginState();
    void StartAccountCreation();
    Routine CreateAccount();
    void OnAccountCreated(const Ref<LoginPacket>& packet);
    void OnAccountCreationFailed(const Value& data, const std::string& message);

    void OnLoginPacketProcessed();
    Routine PreloadHome();
    /// Loads the tables and the assets after a login. If anything fails, the login is tried again.
    Routine CompleteLogin();
    Routine DownloadTables();
    Routine FetchTechTreeBranch(int index);
    Routine UpdateAssets();
    void FinishLoginProcess();

    /// This and the next function return callbacks that don't run `handler` if this component no longer exists, for
    /// example after a restart.
    RemoteSuccessCallback<Ref<LoginPacket>> CreatePacketCallback(PacketHandler handler);
    RemoteFailureCallback<> CreateFailureCallback(void (LoginController::*handler)(const Value&, const std::string&));

    void ShowLoginText();
    void SetLoadingText(const std::string& text, int stage);
    Routine CountDown(std::string text, std::string message, float secondsLeft);

    Handle<SplashController> splashController;
    Handle<NoticeController> noticeController;
    Handle<SceneNode> narrativeIntro;
    Ref<LoadingDisplaySetting> loadingDisplaySetting;
    Ref<SplitTestAddressableConfig> splitTestAddressableConfig;
    Ref<ViewLayerPairAsset> nuvoIdSigninViewPair;

    ExponentialBackoff loginBackoff{0, 2, 60};
    /// The delay before the client logs in again because the tables or the assets could not be loaded after a login. A
    /// successful login resets `loginBackoff`, but not this delay.
    ExponentialBackoff completionBackoff{0, 2, 60};
    ExponentialBackoff accountCreationBackoff{0, 2, 60};
    ExponentialBackoff branchFetchBackoff{0, 2, 60};
    Ref<RunningRoutine> retryCountdownRoutine;

    /// The last `LoginPacket` of a player with a home. Null until there is one, and after `FinishLoginProcess`.
    Ref<LoginPacket> loginPacket;
    /// Why the account could not be created. The client then logs in again, in case the server has created the account
    /// after all. If it hasn't, the player sees this text.
    std::string accountCreationError;
    bool isNewAccount = false;
    bool hasNuvoIdLoginBegun = false;
};

} // namespace Pellory
