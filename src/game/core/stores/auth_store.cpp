#include "game/core/stores/auth_store.h"

#include "app/base_application.h"
#include "net/remote_client_configuration.h"
#include "runtime/format.h"

namespace Pellory {

std::string AuthStore::RefreshTokenKey() const {
    const std::string prefix = BaseApplication::Instance().ServerConfiguration()->refreshTokenPrefix;
    return prefix.empty() ? BaseAuthStore::RefreshTokenKey() : Format("{0}_refresh_token", prefix);
}

} // namespace Pellory
