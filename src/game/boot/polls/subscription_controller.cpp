#include "game/boot/polls/subscription_controller.h"

#include "app/base_application.h"
#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/boot/polls/poll_controller.h"
#include "game/chat/records/chat_message.h"
#include "game/common/timers/timer_api.h"
#include "game/core/api/subscription_api.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/connectivity_store.h"
#include "game/core/stores/user_store.h"
#include "game/groups/model/group_store.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "net/remote_client.h"

namespace Pellory {
namespace {

int CurrentWorldId() {
    const Ref<World> world = RealmStore::Instance().CurrentWorld();
    return world ? world->worldId : 0;
}

HashSet<int> RelevantSegmentIds(bool alwaysIncludeUserCity) {
    HashSet<int> segmentIds = RealmService::GetRelevantSegmentIds(alwaysIncludeUserCity);
    if (ConfigStore::Config().subscribeToWonderSiteSegments)
        segmentIds.AddAll(RealmService::GetWonderSiteSegments());
    return segmentIds;
}

RemoteParameters ParametersOf(const Subscription& subscription) {
    return subscription.parameters ? RemoteParameters(*subscription.parameters) : RemoteParameters();
}

/// Returns the id in the parameter `key`. Returns null if the subscription is for another channel, or if it lacks this
/// parameter.
std::optional<int> FindId(const Subscription& subscription, std::string_view channel, std::string_view key) {
    if (subscription.channel != channel || !subscription.parameters)
        return std::nullopt;
    return TryParse<int>(subscription.parameters->Get(key).ToString());
}

std::optional<int> GroupIdOf(const Subscription& subscription) {
    return FindId(subscription, SubscriptionAPI::CHANNEL_GROUP_CHAT, "group_id");
}

std::optional<int> SegmentIdOf(const Subscription& subscription) {
    return FindId(subscription, SubscriptionAPI::CHANNEL_SEGMENT, "segment_id");
}

/// Polls the earlier messages of a channel that the client has just joined, because the channel only delivers later
/// ones.
void PollEarlierMessages(const Ref<SubscriptionResponse>&) {
    if (PollController* polls = PollController::TryInstance())
        polls->PollMessages();
}

} // namespace

void SubscriptionController::OnCreate() {
    if (HasInstance() && TryInstance() != this)
        Node().Destroy();
    else
        SetInstance(this);
}

void SubscriptionController::OnStart() {
    if (TryInstance() != this)
        return;
    RemoteClient& client = BaseApplication::Instance().GetRemoteClient();
    client.AddResponseHook("subscribe", {this, &SubscriptionController::OnReceiveSubscriptions});
    client.AddResponseHook("unsubscribe", {this, &SubscriptionController::OnReceiveUnsubscriptions});
    GroupStore::Instance().activeGroupId.Observe({this, &SubscriptionController::UpdateGroupSubscription});
    // The client needs the segments around the player's home, which is one of these sites.
    RealmStore::Instance().userSites.Observe({this, [this] { StartRoutine(SubscribeSegmentsSoon()); }});
    IRealmScene::OnRangeNeeded.Add({this, [this](const RealmRange& range) { SubscribeSegments(range); }});
    StartSubscriptions(/*clearSubscriptionStates=*/false);
    ObserveConnection();
}

void SubscriptionController::OnEnable() {
    expiryRoutine = StartRoutine(ExpireSegmentsRepeatedly());
}

void SubscriptionController::OnDisable() {
    StopRoutine(expiryRoutine);
    StopRoutine(retryRoutine);
}

void SubscriptionController::ObserveConnection() {
    BaseApplication& application = BaseApplication::Instance();
    application.OnApplicationResumed.Add({this, [this] { StartSubscriptions(); }});
    application.OnApplicationPaused.Add({this, &SubscriptionController::ClearSubscriptionStates});

    const auto onInternetUpdate = [this] {
        if (!ConnectivityStore::Instance().InternetConnected())
            ClearSubscriptionStates();
    };
    const auto onSubscriptionUpdate = [this] {
        if (ConnectivityStore::Instance().SubscriptionConnected())
            StartSubscriptions();
    };
    ConnectivityStore::Instance().internet.Observe({this, onInternetUpdate});
    ConnectivityStore::Instance().subscription.Observe({this, onSubscriptionUpdate});
}

void SubscriptionController::StartSubscriptions(bool clearSubscriptionStates) {
    if (clearSubscriptionStates)
        ClearSubscriptionStates();
    // Joins the chat of the current world, and the chat across all worlds.
    SubscriptionAPI::SubscribeGlobalMessage(CurrentWorldId());
    SubscriptionAPI::SubscribeGlobalMessage(ChatMessageExtension::CROSS_GLOBAL_CHAT_REGION_ID);
    UpdateVisibilitySubscription();
    UpdateGroupSubscription();
    StartRoutine(SubscribeSegmentsSoon());
    // This request follows those for the chat channels, because `PollEarlierMessages` runs when it has succeeded. The
    // client should have joined these channels by then, so that it misses no message.
    SubscriptionAPI::SubscribeNotices(/*success=*/&PollEarlierMessages);
}

void SubscriptionController::StopSubscriptions() {
    SubscriptionAPI::UnsubscribeNotices();
    SubscriptionAPI::UnsubscribeGlobalMessage(CurrentWorldId());
    // An empty list ends the subscription, and so does the empty list of segments below.
    SubscriptionAPI::SetSubscribedVisibilities(CurrentWorldId(), SubscriptionAPI::Visibilities());
    GroupStore::Instance().activeGroupId.RemoveObservation({this, &SubscriptionController::UpdateGroupSubscription});
    // This forgets which channels the client has joined, but sends nothing to the server.
    ClearSubscriptionStates();
    SubscriptionAPI::SetSubscribedSegments(CurrentWorldId(), std::vector<int>());
}

void SubscriptionController::ClearSubscriptionStates() {
    // With this, `SendSubscribedSegments` recognises the failures of calls from before.
    ++clearCount;
    subscribedGroupId.reset();
    // This also lets the segments be polled again. It passes a copy, because `RemoveSubscribedSegments` removes the ids
    // from `subscribedSegmentIds`.
    RemoveSubscribedSegments(HashSet<int>(subscribedSegmentIds));
    segmentsExpiry.Clear();
    segmentIdsToLeave.Clear();
    StopRoutine(retryRoutine);
}

// Subscribes to the sites that only the player or their crew can see.
void SubscriptionController::UpdateVisibilitySubscription() {
    SubscriptionAPI::Visibilities visibilities{{SiteExtension::VISIBILITY_TYPE_USER, UserStore::Instance().UserId()}};
    if (const std::optional<int> groupId = GroupStore::Instance().activeGroupId.Val())
        visibilities.push_back({SiteExtension::VISIBILITY_TYPE_GROUP, *groupId});
    SubscriptionAPI::SetSubscribedVisibilities(CurrentWorldId(), visibilities);
}

void SubscriptionController::UpdateGroupSubscription() {
    if (subscribedGroupId)
        SubscriptionAPI::UnsubscribeGroupChat(*subscribedGroupId);
    UpdateVisibilitySubscription();
    subscribedGroupId = GroupStore::Instance().activeGroupId.Val();
    if (subscribedGroupId) {
        // The client may have missed earlier requests for help.
        TimerAPI::GetTimerHelpRequests(/*success=*/{}, /*failure=*/{}, /*retry=*/true);
        SubscriptionAPI::SubscribeGroupChat(*subscribedGroupId, /*success=*/&PollEarlierMessages);
    }
}

// Joins the channels that the server has named in an answer or a push. The next function leaves such channels.
void SubscriptionController::OnReceiveSubscriptions(const std::vector<Ref<Subscription>>& subscriptions) {
    for (const Ref<Subscription>& subscription : subscriptions) {
        SubscriptionAPI::Subscribe(subscription->channel, ParametersOf(*subscription));
        if (const std::optional<int> groupId = GroupIdOf(*subscription)) {
            subscribedGroupId = groupId;
        } else if (const std::optional<int> segmentId = SegmentIdOf(*subscription)) {
            subscribedSegmentIds.Add(*segmentId);
            PostponeExpiry(*segmentId);
        }
    }
}

void SubscriptionController::OnReceiveUnsubscriptions(const std::vector<Ref<Subscription>>& subscriptions) {
    // The server asks the client to leave these channels.
    for (const Ref<Subscription>& subscription : subscriptions) {
        SubscriptionAPI::Unsubscribe(subscription->channel, ParametersOf(*subscription));
        if (GroupIdOf(*subscription) == subscribedGroupId)
            subscribedGroupId.reset();
        if (const std::optional<int> segmentId = SegmentIdOf(*subscription)) {
            RemoveSubscribedSegments({*segmentId});
            segmentIdsToLeave.Remove(*segmentId);
            segmentsExpiry.Remove(*segmentId);
        }
    }
}

bool SubscriptionController::SubscribeSegments(bool alwaysIncludeUserCity) {
    return InternalSubscribeSegments(RelevantSegmentIds(alwaysIncludeUserCity));
}

Routine SubscriptionController::SubscribeSegmentsSoon() {
    // The client doesn't subscribe to map segments while the camera is moving fast.
    co_await Until(&RealmService::ShouldPollRealm);
    SubscribeSegments(/*alwaysIncludeUserCity=*/true);
}

bool SubscriptionController::SubscribeSegments(const RealmRange& range) {
    const Ref<World> world = RealmStore::Instance().CurrentWorld();
    if (!world || !range.IsValid())
        return false;
    PollController::Instance().PerformWorldPoll(range, /*bypassPolledSegments=*/true);
    return InternalSubscribeSegments(world->GetSegmentIds(range.left, range.bottom, range.right, range.top));
}

// Subscribes to the given segments, and ends the subscription to the others in `segmentIdsToLeave`. Does nothing while
// the camera moves too fast. Returns whether it made a request.
bool SubscriptionController::InternalSubscribeSegments(const HashSet<int>& segmentIds) {
    if (!RealmService::ShouldPollRealm())
        return false;
    bool hasChanged = false;
    for (const int id : segmentIds) {
        PostponeExpiry(id);
        segmentIdsToLeave.Remove(id);
        hasChanged |= subscribedSegmentIds.Add(id);
    }
    hasChanged |= !segmentIdsToLeave.IsEmpty();
    RemoveSubscribedSegments(std::exchange(segmentIdsToLeave, {}));
    // The server forgets the list when the WebSocket closes. So while it is closed, this makes the request even if the
    // list hasn't changed. Its message then waits for the next connection.
    const bool isConnected = BaseApplication::Instance().GetRemoteClient().IsSubscribing();
    if (!hasChanged && isConnected)
        return false;
    SendSubscribedSegments();
    return true;
}

void SubscriptionController::RemoveSubscribedSegments(const HashSet<int>& segmentIds) {
    for (const int id : segmentIds)
        subscribedSegmentIds.Remove(id);
    // The server no longer pushes what happens in these segments. So they must be polled again when they are needed.
    if (PollController* polls = PollController::TryInstance())
        polls->ExpirePolledSegments(segmentIds);
}

void SubscriptionController::SendSubscribedSegments() {
    // Ignores the failure if the subscriptions have been cleared since this call, for example because the connection
    // was lost. The client then subscribes to everything again.
    const auto onFailure = [this, clearCountAtCall = clearCount](const Value& data, const std::string& message) {
        if (clearCountAtCall == clearCount)
            OnSetSubscribedSegmentsFailure(data, message);
    };
    SubscriptionAPI::SetSubscribedSegments(CurrentWorldId(), subscribedSegmentIds.ToVector(),
                                           {this, &SubscriptionController::OnSetSubscribedSegmentsSuccess},
                                           {this, onFailure});
}

void SubscriptionController::OnSetSubscribedSegmentsSuccess(const Ref<SubscriptionResponse>& response) {
    if (response && response->success)
        subscriptionRetryBackoff.Reset();
    else
        OnSetSubscribedSegmentsFailure(/*data=*/{}, "Internal Server Error");
}

void SubscriptionController::OnSetSubscribedSegmentsFailure(const Value&, const std::string& message) {
    const BaseApplication& application = BaseApplication::Instance();
    if (!IsActiveAndEnabled() || application.Pausing())
        return;
    // There is no retry without a connection, because the client subscribes to everything again when the connection
    // comes back.
    const bool isConnected = application.GetRemoteClient().IsSubscribing();
    if (!isConnected)
        return;
    StopRoutine(retryRoutine);
    Logging::LogError("Failed to subscribe to segments: {0}", message);
    retryRoutine = StartRoutine(RetrySegments());
}

Routine SubscriptionController::RetrySegments() {
    co_await Seconds(subscriptionRetryBackoff.Current());
    subscriptionRetryBackoff.MoveNext();
    // `subscribedSegmentIds` can be empty, for example after the server has asked the client to leave all segments.
    // Then this subscribes to the segments that the client needs now.
    if (subscribedSegmentIds.IsEmpty())
        co_await SubscribeSegmentsSoon();
    else
        SendSubscribedSegments();
}

void SubscriptionController::PostponeExpiry(int segmentId) {
    const int period = ConfigStore::Config().worldSegmentSubscriptionExpiryPeriod;
    segmentsExpiry.Set(segmentId, DateTime::UtcNow() + TimeSpan::FromSeconds(period));
}

void SubscriptionController::ExpireSegments() {
    const HashSet<int> relevantSegmentIds = RelevantSegmentIds(/*alwaysIncludeUserCity=*/true);
    const DateTime now = DateTime::UtcNow();
    for (const int id : segmentsExpiry.Keys()) {
        if (segmentsExpiry.At(id) > now)
            continue;
        if (relevantSegmentIds.Contains(id)) {
            PostponeExpiry(id);
        } else {
            segmentsExpiry.Remove(id);
            segmentIdsToLeave.Add(id);
        }
    }
    // Unless the camera is moving fast, this also ends the subscription to the other segments in `segmentIdsToLeave`.
    if (!segmentIdsToLeave.IsEmpty())
        InternalSubscribeSegments(relevantSegmentIds);
}

Routine SubscriptionController::ExpireSegmentsRepeatedly() {
    while (true) {
        co_await Seconds(SEGMENT_EXPIRY_CHECK_PERIOD_SECONDS);
        try {
            ExpireSegments();
        } catch (const std::exception& error) {
            Logging::LogError("Failed to update subscribed segments: {0}", error);
        }
    }
}

const Registration subscriptionController([](TypeRegistry& types) { types.Add<SubscriptionController>(); });

} // namespace Pellory
