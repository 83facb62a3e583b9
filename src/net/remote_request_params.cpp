#include "net/remote_request_params.h"

#include "foundation/utility/base_utility.h"
#include "runtime/clock.h"
#include "runtime/json.h"

namespace Nuvo {

const std::string& RemoteRequestParams::EncodedData() {
    if (!encodedData)
        encodedData = data ? BaseUtility::CalculateMD5Hash(Json::Write(*data, {.objectsAsText = true})) : "";
    return *encodedData;
}

void RemoteRequestParams::SetupRetry() {
    if (!options.retry && !insists)
        return;
    ++retryAttempts;
    timestamp = Clock::Current().Monotonic();
    retryDelay = TimeSpan::FromSeconds(backoff.MoveNext());
}

} // namespace Nuvo
