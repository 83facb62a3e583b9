/*
 * Builds the address of the forum from the configured endpoint, the player's access token and the
 * device's offset from UTC, and passes it to the browser.
 */
#include "game/account/model/forum_utility.h"

#include "app/stores/base_auth_store.h"
#include "foundation/localization/localized_string.h"
#include "game/common/player_facing_errors.h"
#include "game/core/records/pellory_config.h"
#include "game/core/stores/config_store.h"
#include "net/remote_client_configuration.h"
#include "platform/device/url_opener.h"
#include "platform/network/url.h"
#include "runtime/clock.h"

namespace Pellory {
namespace {

bool IsHttps(const std::string& address) {
    // An address that can't be parsed gives no `Url`, so it counts as not being HTTPS.
    const std::optional<Url> url = Url::TryParse(address);
    return url && url->scheme == "https";
}

} // namespace

void ForumUtility::OpenForum() {
    const std::string token = BaseAuthStore::Instance().accessToken.value_or("");
    const std::string& endpoint = PelloryConfig::Instance().ServerConfiguration()->forumEndpoint;
    // Opens the forum only over HTTPS, because the address contains the access token. For the same reason, the address
    // must not be logged.
    if (!ConfigStore::Config().forumEnabled || token.empty() || !IsHttps(endpoint))
        return ShowErrorMessageToPlayer(LocalizedString("Forum unavailable"));
    const Clock& clock = Clock::Current();
    // The offset is the one at this moment, in whole seconds: two hours give 7200.
    const int secondsFromUtc = static_cast<int>(clock.UtcOffset(clock.UtcNow()).TotalSeconds());
    // The token's prefix contains a space and `=`, so it is escaped to remain one parameter.
    UrlOpener::Open(Format("{0}?plover_authorization={1}&seconds_from_gmt={2}", endpoint,
                           Url::EscapeData("Bearer id=" + token), std::to_string(secondsFromUtc)));
}

} // namespace Pellory
