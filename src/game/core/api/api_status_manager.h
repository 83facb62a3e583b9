#pragma once

#include "foundation/singletons/singleton.h"
#include "net/remote_callbacks.h"
#include "observation/observable_hash_set.h"
#include "runtime/date_time.h"

namespace Pellory {

/// Which server paths have a call in flight, for input blockers. It also reports slow resume calls.
class APIStatusManager : public Singleton<APIStatusManager> {
public:
    /// Of a folder, such as "game/hero/", whether one of its calls is that may change something.
    bool IsAPICallOnGoing(std::string_view url) const;
    /// Whatever only asks can be asked again.
    static bool MayChangeState(std::string_view url);

    /// The remote client's pre-hook and post-hook. Of two calls to one path, the first to end takes it out.
    void RegisterOnGoingCall(const std::string& url, const RemoteParameters& data);
    void UnregisterOnGoingCall(const std::string& url, const RemoteParameters& data);

    ObservableHashSet<std::string> onGoingAPICalls;

private:
    void ReportResumingCall(std::string_view complaint, double secondsAllowed) const;

    std::optional<DateTime> resumingCallStartTime;
};

} // namespace Pellory
