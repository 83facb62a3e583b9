#pragma once

#include "platform/device/stand_in.h"
#include "runtime/event.h"
#include "runtime/hash_set.h"
#include "runtime/value.h"

#include <future>

namespace Engine {

/// A kind of notification, which the player can silence in the system's settings.
struct NotificationChannel {
    static constexpr int DEFAULT_IMPORTANCE = 3;

    std::string id;
    std::string name;
    std::string description;
    int importance = DEFAULT_IMPORTANCE;
};

/// The local stand-in for push messaging and the system's leave to notify. It answers at once, and
/// its public fields make it refuse.
class PushService : public StandIn<PushService> {
public:
    void RegisterChannel(const NotificationChannel& channel) { channels.Set(channel.id, channel); }

    bool HasPermission(const std::string& permission) const { return grantedPermissions.Contains(permission); }
    void RequestPermission(const std::string& permission, const Completion<void(bool granted)>& onAnswer);

    /// The token is drawn once for each server.
    std::future<std::string> RequestToken() const;
    /// That of the default app, if there is one.
    std::optional<std::string> ProjectId() const { return projectId; }

    Event<const ValueDictionary&> messageReceived;

    /// The version of the system.
    int sdkLevel = 34;
    bool playerGrantsPermission = true;
    bool isReachable = true;
    std::optional<std::string> projectId = "local";
    HashSet<std::string> grantedPermissions;
    Dictionary<std::string, NotificationChannel> channels;
};

} // namespace Engine
