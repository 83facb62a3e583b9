#include "net/remote_request_params.h"

#include "foundation/utility/base_utility.h"
#include "net/idempotent_request_manager.h"
#include "platform/network/url.h"
#include "runtime/clock.h"
#include "runtime/json.h"

namespace Nuvo {

// Returns a hash of `data`, or an empty text if `data` is null. The result only serves to compare requests.
const std::string& RemoteRequestParams::EncodedData() {
    if (encodedData)
        return *encodedData;
    if (!data)
        return encodedData.emplace();
    // Leaves out the idempotency key, so that requests that differ only in this key count as the same.
    const DictionaryRef dataWithoutKey = data->Clone();
    dataWithoutKey.Remove(std::string(IdempotentRequestManager::IDEMPOTENCY_KEY));
    // With `objectsAsText`, the data may also contain C++ objects. The hash function treats all characters beyond ASCII
    // as the same character, so the text is escaped first.
    const std::string escapedText = Url::EscapeData(Json::Write(dataWithoutKey, {.objectsAsText = true}));
    return encodedData.emplace(BaseUtility::CalculateMD5Hash(escapedText));
}

void RemoteRequestParams::SetupRetry() {
    if (!options.retry && !keepsTrying)
        return;
    ++retryAttempts;
    timestamp = Clock::Current().Monotonic();
    retryDelay = TimeSpan::FromSeconds(backoff.MoveNext());
}

} // namespace Nuvo
