#pragma once

#include "app/stores/base_auth_store.h"
#include "foundation/singletons/derived_singleton.h"

namespace Pellory {

/// Keeps each server's refresh token under a key of its own.
class AuthStore : public DerivedSingleton<AuthStore, BaseAuthStore> {
public:
    /// Turns to a login that was made while the one in use could not be read. False when there is none.
    bool TryOtherLogin();

protected:
    std::string RefreshTokenKey() const override;

private:
    /// Of the login that is tried. Whatever the server issues takes the place of the first.
    std::string triedKey = RefreshTokenKey();
};

} // namespace Pellory
