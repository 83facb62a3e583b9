#pragma once

#include "platform/device/stand_in.h"
#include "runtime/enum_names.h"
#include "runtime/value.h"

#include <deque>

namespace Engine {

NAMED_ENUM(AnalyticsStatus, Available, Unavailable);

/// The game as the analytics service knows it.
struct AnalyticsApp : Object {
    std::string name = "Local analytics";
};

/// The local stand-in for the analytics service, which only keeps what it is told.
class AnalyticsService : public StandIn<AnalyticsService> {
public:
    struct LoggedEvent {
        std::string name;
        /// Each a double, a 64-bit integer, a text or null.
        ValueDictionary parameters;
    };

    /// Answers at once.
    void CheckAndFixDependencies(const Completion<void(AnalyticsStatus)>& onDone) const { onDone(status); }
    Ref<AnalyticsApp> DefaultApp() const { return New<AnalyticsApp>(); }

    void SetCollectionEnabled(bool enabled) { isCollecting = enabled; }
    void SetUserId(std::string id) { userId = std::move(id); }
    void SetUserProperty(const std::string& name, std::string value) { userProperties.Set(name, std::move(value)); }
    /// Dropped unless collection is enabled.
    void LogEvent(std::string name, const ValueDictionary& parameters = {});

    AnalyticsStatus status = AnalyticsStatus::Available;
    std::string userId;
    Dictionary<std::string, std::string> userProperties;
    /// The latest, oldest first.
    std::deque<LoggedEvent> events;

private:
    bool isCollecting = false;
};

} // namespace Engine
