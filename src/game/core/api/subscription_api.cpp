/*
 * Passes requests to join or leave channels on to the application's remote client. `Subscribe`
 * joins one channel and asks for a retry, while the `SetSubscribed...` methods send a whole list
 * with "replace", so that the caller doesn't have to leave the earlier segments one by one.
 * Nothing is remembered here about the current subscriptions, so the caller has to know which ones
 * to end.
 */
#include "game/core/api/subscription_api.h"

#include "app/base_application.h"
#include "net/remote_client.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

RemoteClient& Client() {
    return BaseApplication::Instance().GetRemoteClient();
}

/// Returns the parameters of a subscription that replaces the client's earlier ones to the same channel. `list`
/// contains all map segments or visibilities to which the client wants to be subscribed.
template <class List>
DictionaryRef ParametersThatReplace(int worldId, std::string_view key, const std::optional<List>& list) {
    const DictionaryRef parameters{{"replace", true}, {"world_id", worldId}};
    // A null list leaves the key out altogether, whereas an empty list is sent as an empty list.
    // For example, null segments for world 3 give only "replace" and "world_id".
    if (list)
        parameters.Set(key, ToValue(*list));
    return parameters;
}

} // namespace

void Subscription::Describe(Fields<Subscription>& fields) {
    fields.Add("channel", &Subscription::channel).Add("parameters", &Subscription::parameters);
}

void SubscriptionAPI::Subscribe(const std::string& channel, const RemoteParameters& query, Success success) {
    // The failure callback is empty, so a caller of `Subscribe` isn't told about failures.
    Client().Subscribe(channel, query, std::move(success), /*failure=*/{}, {.retry = true});
}

void SubscriptionAPI::Unsubscribe(const std::string& channel, const RemoteParameters& query) {
    Client().Unsubscribe(channel, query);
}

void SubscriptionAPI::SubscribeGlobalMessage(int worldId) {
    Subscribe(CHANNEL_GLOBAL_MESSAGE, {{"world_id", worldId}});
}

void SubscriptionAPI::UnsubscribeGlobalMessage(int worldId) {
    Unsubscribe(CHANNEL_GLOBAL_MESSAGE, {{"world_id", worldId}});
}

void SubscriptionAPI::SubscribeGroupChat(int groupId, Success success) {
    Subscribe(CHANNEL_GROUP_CHAT, {{"group_id", groupId}}, std::move(success));
}

void SubscriptionAPI::UnsubscribeGroupChat(int groupId) {
    Unsubscribe(CHANNEL_GROUP_CHAT, {{"group_id", groupId}});
}

void SubscriptionAPI::SubscribeSegment(int worldId, int segmentId) {
    // Names a single segment and has no "replace", unlike `SetSubscribedSegments`.
    Subscribe(CHANNEL_SEGMENT, {{"world_id", worldId}, {"segment_id", segmentId}});
}

void SubscriptionAPI::UnsubscribeSegment(int worldId, int segmentId) {
    Unsubscribe(CHANNEL_SEGMENT, {{"world_id", worldId}, {"segment_id", segmentId}});
}

void SubscriptionAPI::SetSubscribedSegments(int worldId, const std::optional<std::vector<int>>& segmentIds,
                                            Success success, RemoteFailureCallback<> failure) {
    // Goes to the client directly, because `Subscribe` takes no failure callback and always asks
    // for a retry.
    Client().Subscribe(CHANNEL_SEGMENT, ParametersThatReplace(worldId, "segment_ids", segmentIds), success, failure);
}

void SubscriptionAPI::SetSubscribedVisibilities(int worldId, const std::optional<Visibilities>& visibilities,
                                                Success success, RemoteFailureCallback<> failure) {
    Client().Subscribe(CHANNEL_VISIBILITY, ParametersThatReplace(worldId, "visibilities", visibilities), success,
                       failure, {.retry = true});
}

} // namespace Pellory
