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

    /// Whether the request may be repeated, according to `keepsTrying`, `options.retry` and the number of its attempts.
    bool HasAttemptsLeft() const { return keepsTrying || (options.retry && retryAttempts < FAILURE_RETRY_TIMES); }
    /// Counts the next attempt and chooses the delay before it. Does nothing if neither `options.retry` nor
    /// `keepsTrying` is set.
    void SetupRetry();

    /// Over HTTP, the whole URL. Over the WebSocket, only the path, with its leading slash.
    std::string path;
    RemoteParameters data;
    RemoteSuccessCallback<> success;
    RemoteFailureCallback<> failure;
    RemoteCallOptions options;
    /// Whether the request may be repeated more than `FAILURE_RETRY_TIMES` times.
    bool keepsTrying = false;
    /// Identical requests that were made while this one was waiting. They aren't sent, but receive the answer to this
    /// one.
    std::vector<Ref<RemoteRequestParams>> identicalRequests;
    /// Whether the request joins or leaves a channel. Such a request is sent even if an identical one is in progress,
    /// because the order of these requests matters.
    bool isChannelChange = false;

    TimeSpan timeout;
    /// The monotonic time at which the request was made, or at which its latest attempt failed. The timeout and the
    /// delay before the next attempt begin at this time. Only used over the WebSocket.
    TimeSpan timestamp;
    std::optional<TimeSpan> retryDelay;
    int retryAttempts = 0;
    ExponentialBackoffWithJitter backoff{POST_RETRY_BACKOFF_BASE, 2, POST_RETRY_BACKOFF_MAX};

private:
    std::optional<std::string> encodedData;
};

} // namespace Nuvo
