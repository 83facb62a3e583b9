#include "net/remote_request_params.h"

#include "foundation/utility/base_utility.h"
#include "net/idempotent_request_manager.h"
#include "platform/network/url.h"
#include "runtime/clock.h"
#include "runtime/json.h"

#include <algorithm>

namespace Nuvo {

const std::string& RemoteRequestParams::EncodedData() {
    if (!encodedData && data) {
        // Leaves out the idempotency key, so that requests that differ only in this key count as the same.
        const ValueDictionary asked = data->Clone();
        asked.Remove(std::string(IdempotentRequestManager::IDEMPOTENCY_KEY));
        std::string text = Json::Write(asked, {.objectsAsText = true});
        // The hash function can't tell characters beyond ASCII apart, so a text that has some is escaped first.
        if (std::ranges::any_of(text, [](unsigned char c) { return c >= 0x80; }))
            text = Url::EscapeData(text);
        encodedData = BaseUtility::CalculateMD5Hash(text);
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
