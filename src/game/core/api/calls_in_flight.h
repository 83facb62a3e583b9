#pragma once

#include "runtime/hash_set.h"

namespace Pellory {

/// The ids that a call is under way for, so that a second tap does not send it again.
class CallsInFlight {
public:
    bool Contains(int id) const { return ids.Contains(id); }
    void Clear() { ids.Clear(); }

    /// The result wraps the call's callbacks: whichever runs ends it.
    auto Begin(int id) {
        ids.Add(id);
        return [this, id](const auto& then) {
            return [this, id, then](const auto&... answer) {
                ids.Remove(id);
                then(answer...);
            };
        };
    }

private:
    HashSet<int> ids;
};

} // namespace Pellory
