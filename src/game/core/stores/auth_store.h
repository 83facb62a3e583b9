#pragma once

#include "app/stores/base_auth_store.h"
#include "foundation/singletons/derived_singleton.h"

namespace Pellory {

/// Keeps each deployment's refresh token under a key of its own.
///
/// Earlier builds kept it, and the device's identifiers, under names that did not say who had issued them. A server
/// without a login tries what it finds there, and has it for its own once it has accepted it.
class AuthStore : public DerivedSingleton<AuthStore, BaseAuthStore> {
public:
    /// Whether the login that is tried may as well be that of another server on the same host.
    bool IsLoginBorrowed() const;
    /// Turns to a login that was made while the one in use could not be read. False when there is none.
    bool TryOtherLogin();
    void DropRefreshToken() override;
    bool ProcessLoginPacket(const BaseLoginPacket& packet) override;

protected:
    void OnConstructed() override;
    std::string RefreshTokenKey() const override;

private:
    void TryFormerLogin();
    void KeepFormerLogin();

    /// Under which the login that is tried is kept; empty once it is this server's own.
    std::string formerName;
    /// Where the token is kept after `TryOtherLogin`.
    std::string otherTokenKey;
};

} // namespace Pellory
