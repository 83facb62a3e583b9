#pragma once

#include "runtime/hash_set.h"

namespace Pellory {

/// Remembers the ids for which a call is under way, so that a second tap, for example, doesn't repeat the call. Objects
/// of this class must exist until the program ends, because the class keeps pointers to them.
class CallsInFlight {
public:
    CallsInFlight();
    CallsInFlight(const CallsInFlight&) = delete;
    CallsInFlight& operator=(const CallsInFlight&) = delete;

    bool Contains(int64_t id) const { return ids.Contains(id); }

    /// Remembers that a call is under way for the thing with this id, such as a quest. Returns a function: wrap both
    /// callbacks of the call with it, so that the id is removed when one of them runs.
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
