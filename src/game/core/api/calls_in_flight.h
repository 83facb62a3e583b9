#pragma once

#include "runtime/hash_set.h"

namespace Pellory {

/// The ids that a call is under way for, so that a second tap does not send it again. It is a static, and a restart
/// clears it.
class CallsInFlight {
public:
    CallsInFlight();
    CallsInFlight(const CallsInFlight&) = delete;
    CallsInFlight& operator=(const CallsInFlight&) = delete;

    bool Contains(int64_t id) const { return ids.Contains(id); }

    /// The result wraps the call's callbacks: whichever runs ends it.
    auto Begin(int64_t id) {
        ids.Add(id);
        return [this, id](const auto& then) {
            return [this, id, then](const auto&... answer) {
                ids.Remove(id);
                then(answer...);
            };
        };
    }

private:
    HashSet<int64_t> ids;
};

} // namespace Pellory
