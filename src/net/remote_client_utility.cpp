/*
 * Classifies failed remote calls by HTTP status and picks the error text, which the logging
 * function both writes and returns.
 */
#include "net/remote_client_utility.h"

#include "foundation/logging/logging.h"

namespace Nuvo {

bool RemoteClientUtility::IsRefusedForGood(const Value& data) {
    constexpr int badRequest = 400, conflict = 409, tooManyRequests = 429, serverError = 500;
    // Without a status, 0 is below 400, so such a failure doesn't count as final.
    const int status = data.Get(STATUS_KEY).AsOr(0);
    // For example, 404 gives true, but 409, 429 and 503 give false.
    return status >= badRequest && status < serverError && status != conflict && status != tooManyRequests;
}

std::string RemoteClientUtility::GetErrorMessage(const Value& data, const std::string& message) {
    const Value& exception = data.Get("exception");
    // An "exception" that is present but null also yields `message`.
    return exception.IsNull() ? message : exception.ToString();
}

std::string RemoteClientUtility::LogFailure(const Value& data, const std::string& message) {
    std::string text = GetErrorMessage(data, message);
    Logging::LogError("Remote call failed: {0}", text);
    return text;
}

} // namespace Nuvo
