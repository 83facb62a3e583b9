#pragma once

#include "game/realm/records/realm_key.h"
#include "net/exponential_backoff.h"
#include "runtime/clock.h"
#include "runtime/hash_set.h"
#include "runtime/ref.h"

#include <deque>

namespace Pellory {

struct Activity;
struct March;

/// Polls marches or activities whose countdown has ended, until the store shows that they have changed. Each call asks
/// for several of them, the player's own first.
template <class T>
class RealmObjectBatchPoll : public Object {
public:
    void Add(const Ref<T>& realmObject);
    /// Makes the next call if it is due. Call this function every frame.
    void Poll();

    /// Returns the time between two calls in seconds, including the current back-off.
    float BatchPollPeriod() const { return batchPollPeriod + currentBackoff; }
    /// Ignores the value unless it is positive, because 0 would mean a call in every frame.
    void SetBatchPollPeriod(float seconds) { batchPollPeriod = seconds > 0 ? seconds : batchPollPeriod; }
    void SetMaxObjectsPerBatch(int count) { maxObjectsPerBatchPoll = std::max(count, 1); }

private:
    using Batch = std::vector<Ref<T>>;

    void BatchPoll(const Batch& batch);
    void OnBatchAnswered(const Batch& batch);
    void ApplyBackoff();
    void ResetBackoff();

    float currentBackoff = 0;
    ExponentialBackoff batchPollBackoff{1, 2, 8};
    float batchPollPeriod = 2;
    int maxObjectsPerBatchPoll = 10;
    Stopwatch timeSinceLastPoll = Stopwatch::StartNew();
    HashSet<RealmKey> realmObjectKeysToPoll;
    std::deque<Ref<T>> priorityQueue;
};

using MarchBatchPoll = RealmObjectBatchPoll<March>;
using ActivityBatchPoll = RealmObjectBatchPoll<Activity>;

} // namespace Pellory
