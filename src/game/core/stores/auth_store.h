#pragma once

#include "app/stores/base_auth_store.h"
#include "foundation/singletons/derived_singleton.h"

namespace Pellory {

/// Keeps each deployment's refresh token under a key of its own.
///
/// Earlier builds named every server by its host alone, so those on one host shared a login. Each that has none yet
/// tries that one, and whichever accepts it takes it over, with the device's identifiers.
class AuthStore : public DerivedSingleton<AuthStore, BaseAuthStore> {
public:
    bool ProcessLoginPacket(const BaseLoginPacket& packet) override;

protected:
    void OnConstructed() override;
    std::string RefreshTokenKey() const override;
};

} // namespace Pellory
