#pragma once

#include "foundation/logging/app_logger.h"
#include "runtime/console.h"

namespace Pellory {

/// Passes the player's id, the build number and the log messages to the crash-reporting service.
class CrashReportHelper : public Object {
public:
    /// Passes the messages of the game's logger and of the console to the service. They may come from any thread.
    class CrashReportLogger : public Object, public IAppLogger {
    public:
        void Log(LogLevel level, const std::string& message, const Object* context) override;
        void LogException(const std::exception& error, const std::string& message, const Object* context) override;

        static void OnLogMessageReceived(const std::string& condition, LogType type);
    };

    /// Begins to pass data to the crash-reporting service. Call this after each start and restart of the game, as soon
    /// as the analytics service is ready.
    void InitializeCrashReporting();
    bool IsCrashReportLoggingEnabled() const { return isLoggingEnabled; }

    void OnUserUpdated();

    /// Adds a custom key to the crash reports. May be called on any thread.
    static void SetKeyValue(const std::string& key, const std::string& value);
    /// Does the same as `SetKeyValue`, but must be called on the main thread.
    static void InternalSetKeyValue(const std::string& key, const std::string& value);

private:
    bool isLoggingEnabled = false;
};

} // namespace Pellory
