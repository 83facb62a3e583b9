#include "net/remote_request_params.h"

#include "foundation/utility/base_utility.h"
#include "net/idempotent_request_manager.h"
#include "platform/network/url.h"
#include "runtime/clock.h"
#include "runtime/json.h"

namespace Nuvo {

const std::string& RemoteRequestParams::EncodedData() {
    if (!encodedData && data) {
        // Requests that differ only in their idempotency key count as the same.
        const ValueDictionary asked = data->Clone();
        asked.Remove(std::string(IdempotentRequestManager::IDEMPOTENCY_KEY));
        // The text is escaped first, because the hash function can't tell characters beyond ASCII apart.
        encodedData = BaseUtility::CalculateMD5Hash(Url::EscapeData(Json::Write(asked, {.objectsAsText = true})));
    }
    return encodedData ? *encodedData : encodedData.emplace();
}

void RemoteRequestParams::SetupRetry() {
    if (!options.retry && !insists)
        return;
    ++retryAttempts;
    timestamp = Clock::Current().Monotonic();
    retryDelay = TimeSpan::FromSeconds(backoff.MoveNext());
}

} // namespace Nuvo
