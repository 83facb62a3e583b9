#pragma once

#include "platform/device/stand_in.h"
#include "runtime/event.h"
#include "runtime/hash_set.h"
#include "runtime/value.h"

#include <future>

namespace Engine {

/// A kind of notification. The player can turn it off in the settings of the system.
struct NotificationChannel {
    static constexpr int DEFAULT_IMPORTANCE = 3;

    std::string id;
    std::string name;
    std::string description;
    int importance = DEFAULT_IMPORTANCE;
};

/// A local stand-in for push messages, and for the player's permission to show notifications. Its requests end at once.
/// Tests can make them fail with the public fields.
class PushService : public StandIn<PushService> {
public:
    void RegisterChannel(const NotificationChannel& channel) { channels.Set(channel.id, channel); }

    bool HasPermission(const std::string& permission) const { return grantedPermissions.Contains(permission); }
    void RequestPermission(const std::string& permission, const Completion<void(bool granted)>& onAnswer);

    /// Returns the token by which the service identifies this device. It is random, and different for each game server.
    std::future<std::string> RequestToken() const;
    /// Returns the id of the game's project at the push service, or nothing if there is none.
    std::optional<std::string> ProjectId() const { return projectId; }

    Event<const DictionaryRef&> messageReceived;

    /// The version of the Android API on the device.
    int sdkLevel = 34;
    bool playerGrantsPermission = true;
    bool isReachable = true;
    std::optional<std::string> projectId = "local";
    HashSet<std::string> grantedPermissions;
    Dictionary<std::string, NotificationChannel> channels;
};

} // namespace Engine
