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

/// Asks for marches or activities whose countdown has ended, several at a time and the player's own first,
/// until the store shows that they have moved on. The pause grows while the answers bring nothing new.
template <class T>
class RealmObjectBatchPoll : public Object {
public:
    void Add(const Ref<T>& realmObject);
    /// Sends a batch if one is due. Call it every frame.
    void Poll();

    /// Seconds, with the present back-off.
    float BatchPollPeriod() const { return batchPollPeriod + currentBackoff; }
    /// Nothing changes by 0, which would mean a call in every frame.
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
