#include "game/boot/startup/login_controller.h"

#include "app/auth/login_auth.h"
#include "app/storage/base_user_key_value_storage.h"
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/account/ui/nuvo_id_populator.h"
#include "game/boot/pellory_application.h"
#include "game/boot/startup/notice_controller.h"
#include "game/boot/startup/splash_controller.h"
#include "game/common/player_facing_errors.h"
#include "game/common/scenes/loading_display_setting.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/core/records/login_packet.h"
#include "game/core/records/startup_notice.h"
#include "game/core/split_tests/split_test_asset_manager.h"
#include "game/core/stores/auth_store.h"
#include "net/client_information_utility.h"
#include "net/remote_client.h"
#include "net/remote_client_configuration.h"
#include "net/remote_client_utility.h"
#include "platform/storage/device_storage.h"
#include "runtime/clock.h"
#include "ui/utility/sprite_atlas_loader.h"
#include "ui/views/view_layer_pair_extension.h"
#include "ui/views/view_manager.h"

// The functions of `LoginController` that find out who is playing. Those that load data are in
// `login_controller_loading.cpp`.

namespace Pellory {
namespace {

constexpr float clientInformationUtilityMaxWaitTime = 10;
constexpr int loginStage = LoadingDisplaySetting::STAGE_LOGIN;

const LocalizedString unsavedLoginWarning =
    "Your login couldn't be saved on this device. Before you leave the game, delete some files to make space, or open "
    "“Settings” and link your home to an account. Otherwise you can't return to your home.";

} // namespace

void LoginController::Describe(Fields<LoginController>& fields) {
    fields.Add("splashController", &LoginController::splashController)
        .Add("noticeController", &LoginController::noticeController)
        .Add("narrativeIntro", &LoginController::narrativeIntro)
        .Add("loadingDisplaySetting", &LoginController::loadingDisplaySetting)
        .Add("splitTestAddressableConfig", &LoginController::splitTestAddressableConfig)
        .Add("nuvoIdSigninViewPair", &LoginController::nuvoIdSigninViewPair);
}

Routine LoginController::AttemptLogin() {
    if (const float wait = loginBackoff.Current(); wait > 0) {
        Logging::Log("Starting to wait on login backoff for {0}", TimeSpan::FromSeconds(wait));
        co_await Seconds(wait);
        Logging::Log("End waiting on login backoff");
    }
    StopRoutine(retryCountdownRoutine);
    ShowLoginText();
    loginBackoff.MoveNext();

    Logging::Log("Starting to initialize client information utility.");
    co_await ClientInformationUtility::InitializeAsync(clientInformationUtilityMaxWaitTime);
    Logging::Log("Ending initialize client information utility.");
    SharedAuthAPI::Login(CreatePacketCallback(&LoginController::OnLoggedIn),
                         CreateFailureCallback(&LoginController::OnLoginFailed));
}

void LoginController::OnLoggedIn(const Ref<LoginPacket>& packet) {
    loginBackoff.Reset();
    ProcessLoginPacket(packet);
}

void LoginController::OnLoginFailed(const Value& data, const std::string& message) {
    const std::string reason = RemoteClientUtility::GetErrorMessage(data, message);
    AuthStore& store = AuthStore::Instance();
    const bool isLoginInvalid = data.Get("code") == Value(LoginFailurePacket::INVALID_GRANT);
    const bool hasTriedStoredLogin = !AuthStore::overrideLogin && store.RefreshToken();
    if (isLoginInvalid && hasTriedStoredLogin) {
        store.DropRefreshToken();
        return OfferNewGameOrSignIn(reason);
    }
    // If the server has refused the login in `overrideLogin` for good, the next attempt uses the stored login.
    if (isLoginInvalid || RemoteClientUtility::IsRefusedForGood(data))
        AuthStore::overrideLogin = nullptr;
    RetryLoginAfterCountdown(loadingDisplaySetting->retryLogin, reason);
}

void LoginController::RetryLoginAfterCountdown(const LocalizedString& text, const std::string& message) {
    StopRoutine(retryCountdownRoutine);
    retryCountdownRoutine = StartRoutine(CountDown(text, message, loginBackoff.Current()));
    StartRoutine(AttemptLogin());
}

// If the player has no home, but has already chosen to sign in with a Nuvo ID, this doesn't ask them again.
void LoginController::ProcessLoginPacket(const Ref<LoginPacket>& packet) {
    PelloryApplication::Instance().gameStateTime = Clock::Current().Monotonic();
    Callback<> continueLogin;
    AuthStore::Instance().ProcessLoginPacket(*packet);
    if (packet->HasHome()) {
        loginPacket = packet;
        const Ref<RemoteClientConfiguration> server = PelloryApplication::Instance().ServerConfiguration();
        // Registers itself as the singleton. `techTreeCacheDesignation` keeps the data of different servers apart.
        New<BaseUserKeyValueStorage>(server->techTreeCacheDesignation, packet->user->userId);
        splashController->SetUsername(packet->user->username);
        continueLogin = {this, &LoginController::OnLoginPacketProcessed};
    } else {
        isNewAccount = true;
        const auto continueWithoutHome = [this] {
            if (hasNuvoIdLoginBegun)
                StartAccountCreation();
            else
                OfferNewGameOrSignIn(/*reason=*/std::exchange(accountCreationError, ""));
        };
        continueLogin = {this, continueWithoutHome};
    }

    Ref<StartupNotice> notice = packet->startupNotice;
    // Warns the player if the login could not be saved. `loginPacket` is only set for a player with a home. Others have
    // nothing to lose yet.
    if (!notice && loginPacket && DeviceStorage::Secrets().HasUnsavedChanges()) {
        notice = New<StartupNotice>();
        notice->text = unsavedLoginWarning;
    }
    if (!notice)
        return continueLogin();
    splashController->SetLoadingText("");
    noticeController->ShowStartupNotice(*notice, continueLogin);
}

bool LoginController::TryNextStoredLogin() {
    if (!AuthStore::Instance().TryNextStoredLogin())
        return false;
    isNewAccount = false;
    loginBackoff.Reset();
    splashController->SetState(SplashController::SplashState::NORMAL);
    ShowLoginText();
    StartRoutine(AttemptLogin());
    return true;
}

void LoginController::OfferNewGameOrSignIn(const std::string& reason) {
    // Only tries another stored login if `reason` is empty. Otherwise the player must first read the reason, for
    // example that a login on another device has ended this one.
    if (reason.empty() && TryNextStoredLogin())
        return;
    hasNuvoIdLoginBegun = false;
    StopRoutine(retryCountdownRoutine);
    splashController->SetState(SplashController::SplashState::NEW_USER);
    splashController->SetNewUserMessage(reason);
    // Carries out the waiting requests for sprites, in case this screen needs some. At present, the game makes no such
    // requests.
    if (SpriteAtlasLoader* atlases = SpriteAtlasLoader::TryInstance())
        atlases->OnAssetSystemInitialized();
}

void LoginController::EnterLoginState() {
    splashController->SetState(SplashController::SplashState::NORMAL);
    SetLoadingText(loadingDisplaySetting->createAccount, loginStage);
}

void LoginController::StartAccountCreation() {
    EnterLoginState();
    StartRoutine(CreateAccount());
}

Routine LoginController::CreateAccount() {
    const float wait = accountCreationBackoff.Current();
    if (!accountCreationError.empty())
        retryCountdownRoutine =
            StartRoutine(CountDown(/*text=*/loadingDisplaySetting->createAccountFailure,
                                   /*message=*/std::exchange(accountCreationError, ""), /*secondsLeft=*/wait));
    co_await Seconds(wait);
    accountCreationBackoff.MoveNext();
    SharedAuthAPI::CreateGameUser(/*refreshToken=*/std::nullopt, /*username=*/std::nullopt,
                                  CreatePacketCallback(&LoginController::OnAccountCreated),
                                  CreateFailureCallback(&LoginController::OnAccountCreationFailed), /*retry=*/true);
}

void LoginController::OnAccountCreated(const Ref<LoginPacket>& packet) {
    accountCreationBackoff.Reset();
    ProcessLoginPacket(packet);
}

// Tries to log in again, because the server may have created the account although the call has failed.
void LoginController::OnAccountCreationFailed(const Value& data, const std::string& message) {
    accountCreationError = RemoteClientUtility::GetErrorMessage(data, message);
    RetryLoginAfterCountdown(loadingDisplaySetting->createAccountFailure, accountCreationError);
}

void LoginController::OnNewUserPlayClicked() {
    if (!TryNextStoredLogin())
        StartAccountCreation();
}

void LoginController::OnNewUserSignInClicked() {
    const ListRef args = NuvoIdPopulator::BuildArgs(/*signInOnly=*/true, {this, &LoginController::NuvoIdLogin});
    ViewPresentorUtility::PresentView(ViewLayerPairExtension::ToViewParams(*nuvoIdSigninViewPair, args));
}

void LoginController::NuvoIdLogin(const Ref<PasswordLogin>& passwordLogin) {
    // A second login would end the session of the first one. So further attempts are ignored until this one has failed.
    const bool isLoginUnderWay = std::exchange(hasNuvoIdLoginBegun, true);
    if (isLoginUnderWay)
        return;
    // Hides the buttons "Play" and "Sign In". Otherwise the player could close the sign-in view and begin a new game
    // while the login is under way.
    splashController->SetState(SplashController::SplashState::NORMAL);
    ShowLoginText();
    passwordLogin->Login(CreatePacketCallback(&LoginController::OnNuvoIdLoggedIn),
                         GetPlayerFacingFailureCallback(CreateFailureCallback(&LoginController::OnNuvoIdLoginFailed)));
}

void LoginController::OnNuvoIdLoggedIn(const Ref<LoginPacket>& packet) {
    ViewManager::Instance().DismissAllViewsInLayerGroup("close_all_dialogs");
    EnterLoginState();
    OnLoggedIn(packet);
}

void LoginController::OnNuvoIdLoginFailed(const Value&, const std::string&) {
    hasNuvoIdLoginBegun = false;
    splashController->SetState(SplashController::SplashState::NEW_USER);
}

RemoteSuccessCallback<Ref<LoginPacket>> LoginController::CreatePacketCallback(PacketHandler handler) {
    return [handle = Callback<void(const Ref<LoginPacket>&)>(this, handler)](const Ref<LoginPacket>& packet) {
        // For a player without a home, the answer needn't contain a user.
        if (!packet || (packet->HasHome() && !packet->user))
            throw UnreadableAnswerError("The login answer names no user");
        try {
            handle(packet);
        } catch (const std::exception& error) {
            // The remote client turns this error into a failure of the call.
            throw UnreadableAnswerError(error.what());
        }
    };
}

RemoteFailureCallback<> LoginController::CreateFailureCallback(void (LoginController::*handler)(const Value&,
                                                                                                const std::string&)) {
    return [handle = Callback<void(const Value&, const std::string&)>(this, handler)](
               const Value& data, const std::string& message) { handle(data, message); };
}

void LoginController::ShowLoginText() {
    SetLoadingText(loadingDisplaySetting->StartLoginText(), loginStage);
}

void LoginController::SetLoadingText(const std::string& text, int stage) {
    splashController->SetLoadingText(loadingDisplaySetting->StageText(stage, text));
}

Routine LoginController::CountDown(std::string text, std::string message, float secondsLeft) {
    for (; secondsLeft >= 0; --secondsLeft) {
        SetLoadingText(Format(text, message, secondsLeft), loginStage);
        co_await Seconds(1);
    }
}

const Registration loginController([](TypeRegistry& types) {
    types.Add<LoginController>()
        .Method("OnNewUserPlayClicked", &LoginController::OnNewUserPlayClicked)
        .Method("OnNewUserSignInClicked", &LoginController::OnNewUserSignInClicked);
});

} // namespace Pellory
