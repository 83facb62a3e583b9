#pragma once

#include "foundation/singletons/singleton.h"
#include "net/remote_callbacks.h"
#include "observation/observable_hash_set.h"
#include "runtime/date_time.h"

namespace Pellory {

/// Knows which calls are under way, so that views can block taps during certain calls. Also reports an error if it
/// takes too long to resume the session.
class APIStatusManager : public Singleton<APIStatusManager> {
public:
    /// Returns whether a call with this path is under way. If `url` is a folder, such as "game/hero/", this includes
    /// all calls in it that may change the player's state.
    bool IsAPICallOnGoing(std::string_view url) const;
    /// Whether a call with this path may change the player's state. Calls that only request data, log in or report
    /// metrics don't.
    static bool MayChangeState(std::string_view url);

    /// Adds the path of a call to `onGoingAPICalls`. `UnregisterOnGoingCall` removes it when the call has ended or is
    /// delayed; see `RemoteClient::SetDelayedCallCallback`. If two calls with the same path overlap, the first
    /// removal counts for both.
    void RegisterOnGoingCall(const std::string& url, const RemoteParameters& data);
    void UnregisterOnGoingCall(const std::string& url, const RemoteParameters& data);

    ObservableHashSet<std::string> onGoingAPICalls;

private:
    void ReportIfResumingTakesLongerThan(double secondsAllowed, std::string_view complaint) const;

    std::optional<DateTime> resumingCallStartTime;
};

} // namespace Pellory
