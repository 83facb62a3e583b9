#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "net/exponential_backoff.h"
#include "runtime/date_time.h"
#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Nuvo {
struct SubscriptionResponse;
}

namespace Pellory {

struct RealmRange;
struct Subscription;

/// Keeps the subscription connection on the channels that concern the player: notices, chat, and the segments
/// of the map that are seen or visited. It belongs in a scene that is loaded after the login.
class SubscriptionController : public SingletonBehaviour<SubscriptionController> {
public:
    static constexpr double SEGMENT_EXPIRY_CHECK_PERIOD_SECONDS = 10;

    void StartSubscriptions(bool clearSubscriptionStates = true);
    void StopSubscriptions();
    /// Sends nothing.
    void ClearSubscriptionStates();

    /// These two return whether a new set was sent. A segment stays until nobody has asked for it for a while.
    bool SubscribeSegments(bool alwaysIncludeUserCity);
    /// Also polls what is new in the range.
    bool SubscribeSegments(const RealmRange& range);

    static void UpdateVisibilitySubscription();

    void PreSingletonInstanceClear() override { SetEnabled(false); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void ObserveConnection();
    void OnActiveGroupIdUpdate();
    void OnReceiveSubscriptions(const std::vector<Ref<Subscription>>& subscriptions);
    void OnReceiveUnsubscriptions(const std::vector<Ref<Subscription>>& subscriptions);

    Routine SubscribeSegmentsOnceSettled();
    bool InternalSubscribeSegments(const HashSet<int>& segmentIds);
    void LeaveSegments(const HashSet<int>& segmentIds);
    void SendSubscribedSegments();
    void OnSetSubscribedSegmentsSuccess(const Ref<SubscriptionResponse>& response);
    void OnSetSubscribedSegmentsFailure(const Value& data, const std::string& message);
    Routine RetrySegments();

    void RenewSegment(int segmentId);
    void ExpireSegments();
    Routine ExpireSegmentsRepeatedly();

    /// Tells the calls that are under way from those of a former connection.
    int clearCount = 0;
    std::optional<int> subscribedGroupId;
    /// As last sent to the server.
    HashSet<int> subscribedSegmentIds;
    /// To be left out of the next set.
    HashSet<int> pendingExpiredSegmentIds;
    Dictionary<int, DateTime> segmentsExpiry;
    Ref<RunningRoutine> expiryRoutine;
    Ref<RunningRoutine> retryRoutine;
    ExponentialBackoff subscriptionRetryBackoff{1, 2, 8};
};

} // namespace Pellory
