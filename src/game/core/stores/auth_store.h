#pragma once

#include "app/stores/base_auth_store.h"
#include "foundation/singletons/derived_singleton.h"

namespace Pellory {

/// Stores a separate refresh token for each server.
class AuthStore : public DerivedSingleton<AuthStore, BaseAuthStore> {
public:
    /// Switches to another login that is stored on the device. There can be several: if the device could not read the
    /// login for some time, and the player has logged in again, both are kept. Returns false if there is no other
    /// login, or if `overrideLogin` is set.
    bool TryNextStoredLogin();

protected:
    std::string RefreshTokenKey() const override;

private:
    /// The key of the stored refresh token that was loaded last. New tokens are always stored under `RefreshTokenKey`.
    std::string currentLoginKey = RefreshTokenKey();
};

} // namespace Pellory
