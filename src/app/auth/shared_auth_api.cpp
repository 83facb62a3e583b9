#include "app/auth/shared_auth_api.h"

#include "app/auth/login_auth.h"
#include "app/stores/base_auth_store.h"

namespace Nuvo {

Ref<IAuthParametersFactory> SharedAuthAPI::authParametersFactory = New<BaseAuthParametersFactory>();

Ref<ILoginAuth> SharedAuthAPI::ChooseLogin() {
    if (BaseAuthStore::overrideLogin)
        return BaseAuthStore::overrideLogin;
    if (const std::optional<std::string>& token = BaseAuthStore::Instance().RefreshToken())
        return New<RefreshTokenLogin>(*token);
    return New<TemporaryLogin>();
}

void SharedAuthAPI::LogInWithChosenLogin(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) {
    OauthLogin(*ChooseLogin(), std::move(success), std::move(failure));
}

void SharedAuthAPI::OauthLogin(const ILoginAuth& login, RemoteSuccessCallback<> success,
                               RemoteFailureCallback<> failure) {
    AuthParameters loginParams = authParametersFactory->CreateAuthParameters();
    login.AddCredentials(loginParams);
    Call("game/auth/oauth/", loginParams.Build(), success, failure,
         {.overwriteTimeout = LOGIN_TIMEOUT, .removeProcessedKeys = true});
}

DictionaryRef SharedAuthAPI::BuildUserParameters(const std::optional<std::string>& refreshToken,
                                                 const std::optional<std::string>& username) {
    const AuthParameters auth = authParametersFactory->CreateAuthParameters();
    auth.parameters.Set("refresh_token", refreshToken);
    auth.parameters.Set("username", username);
    return auth.Build();
}

} // namespace Nuvo
