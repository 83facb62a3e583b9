#pragma once

#include "engine/frame/routine.h"
#include "platform/network/http_client.h"
#include "runtime/time_span.h"

namespace Nuvo {

/// Checks the running HTTP transfers once a frame. It cancels those that exceed their timeout, and those that have
/// received no data within their abort delay. Time is measured with the `Clock`.
class HttpRequestTracker : public Object {
public:
    /// The minimum abort delay, in seconds.
    static constexpr double defaultTimeUntilDownloadStart = 20;

    void AddRequest(std::shared_ptr<HttpTransfer> transfer, TimeSpan timeout, double abortDelay);

    /// Checks the transfers now. This is for a caller that blocks the main thread, so that no frames run.
    void CheckNow();

private:
    struct HttpRequestTrackerEntry {
        /// Cancels the transfer if its time is up. Returns true if it no longer has to be checked.
        bool CheckRemoval(TimeSpan now) const;

        std::shared_ptr<HttpTransfer> transfer;
        TimeSpan timeoutAt;
        TimeSpan abortAt;
    };

    Routine CheckRequests();

    std::vector<HttpRequestTrackerEntry> requestsInProgress;
    Ref<RunningRoutine> checking;
};

} // namespace Nuvo
