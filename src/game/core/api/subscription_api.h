#pragma once

#include "net/remote_callbacks.h"
#include "runtime/fields_fwd.h"

namespace Nuvo {
struct SubscriptionResponse;
}

namespace Pellory {

/// A channel that the server tells the client to join or to leave.
struct Subscription : Object {
    std::string channel;
    std::optional<DictionaryRef> parameters;

    static void Describe(Fields<Subscription>& fields);
};

/// Joins and leaves the channels of the subscription connection. `SubscriptionController` decides which channels are
/// needed.
class SubscriptionAPI {
public:
    using Success = RemoteSuccessCallback<Ref<SubscriptionResponse>>;
    /// Selects sites that only certain players may see. Each inner list contains two numbers: a
    /// `SiteExtension::VISIBILITY_TYPE_...`, and the id of the user or the group that may see the sites.
    using Visibilities = std::vector<std::vector<int>>;

    static constexpr const char* CHANNEL_NOTICES = "/game/subscribe/notices/";
    static constexpr const char* CHANNEL_GLOBAL_MESSAGE = "/game/subscribe/global_message/";
    static constexpr const char* CHANNEL_GROUP_CHAT = "/game/subscribe/group_chat/";
    static constexpr const char* CHANNEL_SEGMENT = "/game/subscribe/segment/";
    static constexpr const char* CHANNEL_VISIBILITY = "/game/subscribe/segment/visibility/";

    /// Joins a channel. The request is repeated if it fails.
    static void Subscribe(const std::string& channel, const RemoteParameters& query = {}, Success success = {});
    static void Unsubscribe(const std::string& channel, const RemoteParameters& query = {});

    static void SubscribeNotices(Success success = {}) { Subscribe(CHANNEL_NOTICES, {}, std::move(success)); }
    static void UnsubscribeNotices() { Unsubscribe(CHANNEL_NOTICES); }
    static void SubscribeGlobalMessage(int worldId);
    static void UnsubscribeGlobalMessage(int worldId);
    static void SubscribeGroupChat(int groupId, Success success = {});
    static void UnsubscribeGroupChat(int groupId);
    static void SubscribeSegment(int worldId, int segmentId);
    static void UnsubscribeSegment(int worldId, int segmentId);

    /// Replaces the list of map segments whose changes the server pushes. A failed request isn't repeated, because the
    /// client may need other segments by then.
    static void SetSubscribedSegments(int worldId, const std::optional<std::vector<int>>& segmentIds,
                                      Success success = {}, RemoteFailureCallback<> failure = {});
    static void SetSubscribedVisibilities(int worldId, const std::optional<Visibilities>& visibilities,
                                          Success success = {}, RemoteFailureCallback<> failure = {});
};

} // namespace Pellory
