#pragma once

#include "platform/device/stand_in.h"
#include "runtime/enum_names.h"
#include "runtime/value.h"

#include <deque>

namespace Engine {

NAMED_ENUM(AnalyticsStatus, Available, Unavailable);

/// Identifies the game at the analytics service.
struct AnalyticsApp : Object {
    std::string name = "Local analytics";
};

/// A local stand-in for the analytics service. It sends nothing, and only stores what the game reports.
class AnalyticsService : public StandIn<AnalyticsService> {
public:
    struct LoggedEvent {
        std::string name;
        /// Each value is a double, a 64-bit integer, a text or null.
        DictionaryRef parameters;
    };

    /// Passes `status` to `onDone` at once.
    void CheckAndFixDependencies(const Completion<void(AnalyticsStatus)>& onDone) const { onDone(status); }
    Ref<AnalyticsApp> DefaultApp() const { return New<AnalyticsApp>(); }

    void SetCollectionEnabled(bool enabled) { isCollecting = enabled; }
    void SetUserId(std::string id) { userId = std::move(id); }
    void SetUserProperty(const std::string& name, std::string value) { userProperties.Set(name, std::move(value)); }
    /// Stores the event in `events` if collection is enabled.
    void LogEvent(std::string name, const DictionaryRef& parameters = {});

    AnalyticsStatus status = AnalyticsStatus::Available;
    std::string userId;
    Dictionary<std::string, std::string> userProperties;
    /// The latest events. The oldest of them is the first.
    std::deque<LoggedEvent> events;

private:
    bool isCollecting = false;
};

} // namespace Engine
