#include "net/http_request_tracker.h"

#include "runtime/clock.h"

namespace Nuvo {

void HttpRequestTracker::AddRequest(std::shared_ptr<HttpTransfer> transfer, TimeSpan timeout, double abortDelay) {
    const TimeSpan now = Clock::Current().Monotonic();
    const TimeSpan timeUntilDownloadStart = TimeSpan::FromSeconds(std::max(abortDelay, defaultTimeUntilDownloadStart));
    requestsInProgress.push_back({std::move(transfer), now + timeout, now + timeUntilDownloadStart});
    if (!checkRoutine || checkRoutine->IsDone())
        checkRoutine = RunningRoutine::Start(this, CheckRequests());
}

void HttpRequestTracker::CancelLateRequests() {
    const TimeSpan now = Clock::Current().Monotonic();
    std::erase_if(requestsInProgress, [now](const HttpRequestTrackerEntry& entry) {
        const bool hasEnded = entry.CancelIfLate(now);
        return hasEnded;
    });
}

Routine HttpRequestTracker::CheckRequests() {
    while (!requestsInProgress.empty()) {
        co_await NextFrame();
        CancelLateRequests();
    }
}

// Returns true if the transfer was cancelled or had already ended. The outcome of a cancelled transfer only decides
// which error is reported.
bool HttpRequestTracker::HttpRequestTrackerEntry::CancelIfLate(TimeSpan now) const {
    const HttpProgress progress = transfer->Progress();
    if (progress == HttpProgress::Ended)
        return true;
    if (now >= mustEndBy)
        transfer->Cancel(progress == HttpProgress::Connecting ? HttpOutcome::ConnectionTimedOut
                                                              : HttpOutcome::TimedOut);
    else if (now >= mustBeginDownloadBy && progress != HttpProgress::Downloading)
        transfer->Cancel(HttpOutcome::Aborted);
    else
        return false;
    return true;
}

} // namespace Nuvo
