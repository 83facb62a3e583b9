#include "game/account/ui/apple_login_controller.h"

#include "app/auth/login_auth.h"
#include "engine/data/type_registry.h"
#include "game/account/model/link_api.h"
#include "game/account/model/link_authentication.h"
#include "game/account/model/link_packets.h"
#include "game/account/ui/link_display_setting.h"
#include "game/account/ui/ui_link_service.h"
#include "game/common/player_facing_errors.h"
#include "platform/device/apple_sign_in.h"

namespace Pellory {

void AppleLoginController::Describe(Fields<AppleLoginController>& fields) {
    fields.Add("settings", &AppleLoginController::settings)
        .Add("serviceName", &AppleLoginController::serviceName)
        .Add("loginFailureErrorMessage", &AppleLoginController::loginFailureErrorMessage)
        .Add("loginFailureErrorMessageFormat", &AppleLoginController::loginFailureErrorMessageFormat);
}

void AppleLoginController::OnUpdate() {
    AppleSignIn::Current().DispatchAnswers();
}

void AppleLoginController::AppleLogin(bool isLogin) {
    // Tries the quick login first, because it doesn't ask the player anything.
    if (AppleSignIn& service = AppleSignIn::Current(); service.isSupported)
        service.QuickLogin(CreateSignInCallback(isLogin),
                           {this, [this, isLogin](const std::string&) { FullAppleLogin(isLogin); }});
}

void AppleLoginController::FullAppleLogin(bool isLogin) {
    if (AppleSignIn& service = AppleSignIn::Current(); service.isSupported)
        service.Login(CreateSignInCallback(isLogin), {this, &AppleLoginController::OnAppleLoginFailure});
}

Ref<ILoginAuth> AppleLoginController::GetAuthenticator(const AppleIdAuthentication& authentication) {
    return New<Nuvo::AppleLogin>(authentication.appleIdToken, authentication.clientId);
}

AppleSignIn::Success AppleLoginController::CreateSignInCallback(bool isLogin) {
    return {this, [this, isLogin](const Ref<SignInCredential>& result) { OnAppleLoginSuccess(result, isLogin); }};
}

void AppleLoginController::OnAppleLoginSuccess(const Ref<SignInCredential>& credential, bool isLogin) {
    const auto* appleId = dynamic_cast<const AppleIdCredential*>(credential.Get());
    if (!appleId)
        return ShowErrorMessageToPlayer(loginFailureErrorMessage);
    const AppleIdAuthentication authentication(*appleId);
    // Players also sign in with Apple to link that account to their home.
    if (isLogin)
        UILinkService::RestartWithLogin(GetAuthenticator(authentication));
    else
        Link(authentication);
}

void AppleLoginController::OnAppleLoginFailure(const std::string& reason) {
    ShowErrorMessageToPlayer(Format(loginFailureErrorMessageFormat, reason));
}

void AppleLoginController::Link(const AppleIdAuthentication& authentication) {
    const auto offerLink = [this, authentication](const Ref<LinkSelectionPacket>& linkablePlayers) {
        UILinkService::AttemptLinkingUser(
            linkablePlayers, [authentication](int gameId, int userId) { LinkUsers(gameId, userId, authentication); },
            serviceName, *settings);
    };
    AppleLinkAPI::GetSelections(authentication, {this, offerLink}, GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void AppleLoginController::LinkUsers(int selectedGameId, int selectedUserId,
                                     const AppleIdAuthentication& authentication) {
    AppleLinkAPI::LinkUsers(
        authentication, {{selectedGameId, selectedUserId}},
        [login = GetAuthenticator(authentication)](const Value&) { UILinkService::RestartWithLogin(login); },
        GetPlayerFacingFailureCallback(), /*retry=*/true);
}

const Registration appleLoginController([](TypeRegistry& types) {
    types.Add<AppleLoginController>()
        .Method("AttemptLink", &AppleLoginController::AttemptLink)
        .Method("AppleLogin", &AppleLoginController::AppleLogin);
});

} // namespace Pellory
