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

/// Subscribes to the channels that concern the player: notices, chat, and the map segments that the player sees or
/// visits. This component belongs in a scene that is loaded after the login.
class SubscriptionController : public SingletonBehaviour<SubscriptionController> {
public:
    static constexpr double SEGMENT_EXPIRY_CHECK_PERIOD_SECONDS = 10;

    void StartSubscriptions(bool clearSubscriptionStates = true);
    void StopSubscriptions();
    /// Makes the client forget its subscriptions to map segments and to the crew's chat. Sends nothing to the server.
    void ClearSubscriptionStates();

    /// This and the next function subscribe to map segments. They return whether they made a request for this.
    bool SubscribeSegments(bool alwaysIncludeUserCity);
    /// Subscribes to the map segments in the range, and polls those that aren't up to date.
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
    void UpdateGroupSubscription();
    void OnReceiveSubscriptions(const std::vector<Ref<Subscription>>& subscriptions);
    void OnReceiveUnsubscriptions(const std::vector<Ref<Subscription>>& subscriptions);

    Routine SubscribeSegmentsSoon();
    bool InternalSubscribeSegments(const HashSet<int>& segmentIds);
    void RemoveSubscribedSegments(const HashSet<int>& segmentIds);
    void SendSubscribedSegments();
    void OnSetSubscribedSegmentsSuccess(const Ref<SubscriptionResponse>& response);
    void OnSetSubscribedSegmentsFailure(const Value& data, const std::string& message);
    Routine RetrySegments();

    void PostponeExpiry(int segmentId);
    void ExpireSegments();
    Routine ExpireSegmentsRepeatedly();

    /// Grows by 1 whenever the subscriptions are cleared. This shows whether a call was made on an earlier connection.
    int clearCount = 0;
    std::optional<int> subscribedGroupId;
    /// The map segments to which the client has subscribed.
    HashSet<int> subscribedSegmentIds;
    /// The map segments that the client no longer needs. It unsubscribes from them with its next request.
    HashSet<int> segmentIdsToLeave;
    Dictionary<int, DateTime> segmentsExpiry;
    Ref<RunningRoutine> expiryRoutine;
    Ref<RunningRoutine> retryRoutine;
    ExponentialBackoff subscriptionRetryBackoff{1, 2, 8};
};

} // namespace Pellory
