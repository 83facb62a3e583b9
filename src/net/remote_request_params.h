#pragma once

#include "net/exponential_backoff.h"
#include "net/remote_callbacks.h"
#include "runtime/time_span.h"

namespace Nuvo {

/// One request of either transport, across all its attempts. It never leaves the main thread.
struct RemoteRequestParams : Object {
    static constexpr int FAILURE_RETRY_TIMES = 3;
    static constexpr float POST_RETRY_BACKOFF_BASE = 2;
    static constexpr float POST_RETRY_BACKOFF_MAX = 10;

    /// A digest of the parameters as they were when first asked; empty without any.
    const std::string& EncodedData();
    /// The same for requests to one path with the same parameters in the same order.
    std::string GetRequestHash() { return path + EncodedData(); }

    bool CanRetry() const { return insists || (options.retry && retryAttempts < FAILURE_RETRY_TIMES); }
    /// Counts an attempt and draws the wait before the next.
    void SetupRetry();

    /// The whole URL over HTTP; over the WebSocket the path, with its leading slash.
    std::string path;
    RemoteParameters data;
    RemoteSuccessCallback<> success;
    RemoteFailureCallback<> failure;
    RemoteCallOptions options;
    /// It is sent until it is answered.
    bool insists = false;
    /// They were not sent, since they ask the same, and end as this one does.
    std::vector<Ref<RemoteRequestParams>> twins;
    /// One of several that count in their order, as joining and leaving a channel do. It is no repetition, even if it
    /// looks like one.
    bool isStep = false;

    TimeSpan timeout;
    /// On the monotonic clock: when it was made, or its last retry was set up.
    TimeSpan timestamp;
    std::optional<TimeSpan> retryDelay;
    int retryAttempts = 0;
    ExponentialBackoffWithJitter backoff{POST_RETRY_BACKOFF_BASE, 2, POST_RETRY_BACKOFF_MAX};

private:
    std::optional<std::string> encodedData;
};

} // namespace Nuvo
