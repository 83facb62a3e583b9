#pragma once

#include "app/auth/shared_auth_api.h"

namespace Nuvo {

class ILoginAuth {
public:
    virtual ~ILoginAuth() = default;

    template <class T>
    void Login(RemoteSuccessCallback<T> success, RemoteFailureCallback<> failure) const {
        SharedAuthAPI::OauthLogin(*this, BaseAPI::Wrap(success), failure);
    }

    /// Sets the grant type in `auth`, and adds the credentials that belong to it.
    virtual void AddCredentials(AuthParameters& auth) const = 0;
};

/// A login without credentials. The server recognises the device by the client information.
class TemporaryLogin final : public Object, public ILoginAuth {
public:
    void AddCredentials(AuthParameters& auth) const override;
};

class RefreshTokenLogin final : public Object, public ILoginAuth {
public:
    explicit RefreshTokenLogin(std::string refreshToken) : refreshToken(std::move(refreshToken)) {}

    void AddCredentials(AuthParameters& auth) const override;

private:
    std::string refreshToken;
};

class PasswordLogin final : public Object, public ILoginAuth {
public:
    PasswordLogin(std::string username, std::string password)
        : username(std::move(username)), password(std::move(password)) {}

    void AddCredentials(AuthParameters& auth) const override;

private:
    std::string username;
    std::string password;
};

class AppleLogin final : public Object, public ILoginAuth {
public:
    AppleLogin(std::string appleIdToken, std::string clientId)
        : appleIdToken(std::move(appleIdToken)), clientId(std::move(clientId)) {}

    void AddCredentials(AuthParameters& auth) const override;

private:
    std::string appleIdToken;
    std::string clientId;
};

} // namespace Nuvo
