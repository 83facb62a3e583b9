#pragma once

#include "net/exponential_backoff.h"
#include "net/remote_callbacks.h"
#include "runtime/time_span.h"

namespace Nuvo {

/// A request over HTTP or the WebSocket, with all its attempts. It is only used on the main thread.
struct RemoteRequestParams : Object {
    static constexpr int FAILURE_RETRY_TIMES = 3;
    static constexpr float POST_RETRY_BACKOFF_BASE = 2;
    static constexpr float POST_RETRY_BACKOFF_MAX = 10;

    /// A hash of the parameters, or empty if there are none. It is computed once, so later changes don't affect it.
    const std::string& EncodedData();
    /// Requests with the same path and the same parameters, in the same order, have the same hash.
    std::string GetRequestHash() { return path + EncodedData(); }

    bool CanRetry() const { return insists || (options.retry && retryAttempts < FAILURE_RETRY_TIMES); }
    /// Counts the next attempt and chooses the delay before it.
    void SetupRetry();

    /// Over HTTP, the whole URL. Over the WebSocket, only the path, with its leading slash.
    std::string path;
    RemoteParameters data;
    RemoteSuccessCallback<> success;
    RemoteFailureCallback<> failure;
    RemoteCallOptions options;
    /// Whether the request is repeated until it is answered, not just a few times.
    bool insists = false;
    /// Identical requests that were made while this one was waiting. They aren't sent, and end in the same way as this
    /// one.
    std::vector<Ref<RemoteRequestParams>> twins;
    /// Whether the order of requests matters, as it does for joining and leaving a channel. The request is then always
    /// sent, even if an identical one is in progress.
    bool isStep = false;

    TimeSpan timeout;
    /// When the request was created or its last retry was prepared, on the monotonic clock.
    TimeSpan timestamp;
    std::optional<TimeSpan> retryDelay;
    int retryAttempts = 0;
    ExponentialBackoffWithJitter backoff{POST_RETRY_BACKOFF_BASE, 2, POST_RETRY_BACKOFF_MAX};

private:
    std::optional<std::string> encodedData;
};

} // namespace Nuvo
