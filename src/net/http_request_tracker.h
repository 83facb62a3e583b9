#pragma once

#include "engine/frame/routine.h"
#include "platform/network/http_client.h"
#include "runtime/time_span.h"

namespace Nuvo {

/// Checks the running HTTP transfers once a frame. It cancels those that exceed their timeout, and those that have
/// received no data in time. Time is measured with the `Clock`.
class HttpRequestTracker : public Object {
public:
    /// A transfer is cancelled if it has received no data after this many seconds. A call can set a longer time, but
    /// not a shorter one.
    static constexpr double defaultTimeUntilDownloadStart = 20;

    void AddRequest(std::shared_ptr<HttpTransfer> transfer, TimeSpan timeout, double abortDelay);

    /// Cancels the transfers that have taken too long. This normally happens once a frame. Call it only while you block
    /// the main thread, because no frames run then.
    void CancelLateRequests();

private:
    struct HttpRequestTrackerEntry {
        /// Cancels the transfer if its time is up. Returns true if it was cancelled or had already ended.
        bool CancelIfLate(TimeSpan now) const;

        std::shared_ptr<HttpTransfer> transfer;
        TimeSpan mustEndBy;
        /// The time at which the first data must have arrived.
        TimeSpan mustBeginDownloadBy;
    };

    Routine CheckRequests();

    std::vector<HttpRequestTrackerEntry> requestsInProgress;
    Ref<RunningRoutine> checkRoutine;
};

} // namespace Nuvo
