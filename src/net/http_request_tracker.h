#pragma once

#include "engine/frame/routine.h"
#include "platform/network/http_client.h"
#include "runtime/time_span.h"

namespace Nuvo {

/// Watches HTTP transfers by the `Clock`, once a frame, and cancels those that outlast their time-out
/// or have had no part of an answer by their abort delay.
class HttpRequestTracker : public Object {
public:
    /// The least abort delay, in seconds.
    static constexpr double defaultTimeUntilDownloadStart = 20;

    void AddRequest(std::shared_ptr<HttpTransfer> transfer, TimeSpan timeout, double abortDelay);

    /// For a caller that holds up the frames.
    void CheckNow();

private:
    struct HttpRequestTrackerEntry {
        /// Cancels the transfer if it is due. True when it needs no more watching.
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
