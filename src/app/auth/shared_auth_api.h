#pragma once

#include "app/auth/auth_parameters.h"
#include "net/base_api.h"

namespace Nuvo {

class ILoginAuth;

/// The calls for logging in and for creating a game user. `T` is a `Ref` to the record of the game's login answer.
class SharedAuthAPI : public BaseAPI {
public:
    /// In seconds.
    static constexpr int LOGIN_TIMEOUT = 300;

    /// Logs in with `BaseAuthStore::overrideLogin` if that is set, otherwise with `BaseAuthStore::RefreshToken`. If
    /// there is neither, it makes a temporary login for this device.
    template <class T>
    static void Login(RemoteSuccessCallback<T> success, RemoteFailureCallback<> failure) {
        LogInWithChosenLogin(Wrap(success), failure);
    }

    template <class T>
    static void CreateGameUser(const std::optional<std::string>& refreshToken,
                               const std::optional<std::string>& username, RemoteSuccessCallback<T> success,
                               RemoteFailureCallback<> failure, bool retry) {
        Call("game/auth/create_user/", BuildUserParameters(refreshToken, username), success, failure,
             {.retry = retry, .overwriteTimeout = LOGIN_TIMEOUT});
    }

protected:
    /// Creates the parameters of all logins. A game can replace this factory before the first login, to add its own
    /// parameters.
    static Ref<IAuthParametersFactory> authParametersFactory;

private:
    friend class ILoginAuth;

    static Ref<ILoginAuth> ChooseLogin();
    static void LogInWithChosenLogin(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure);
    static void OauthLogin(const ILoginAuth& login, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure);
    static DictionaryRef BuildUserParameters(const std::optional<std::string>& refreshToken,
                                             const std::optional<std::string>& username);
};

} // namespace Nuvo
