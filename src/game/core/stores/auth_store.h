#pragma once

#include "app/stores/base_auth_store.h"
#include "foundation/singletons/derived_singleton.h"

namespace Pellory {

/// Keeps each deployment's refresh token under a key of its own.
class AuthStore : public DerivedSingleton<AuthStore, BaseAuthStore> {
protected:
    std::string RefreshTokenKey() const override;
};

} // namespace Pellory
