#pragma once

#include "foundation/logging/app_logger.h"
#include "runtime/console.h"

namespace Pellory {

/// Tells the crash-reporting service who plays which build, and everything that is logged.
class CrashReportHelper : public Object {
public:
    /// Hands the lines of the game's logger and of the console, from any thread, to the service.
    class CrashReportLogger : public Object, public IAppLogger {
    public:
        void Log(LogLevel level, const std::string& message, const Object* context) override;
        void LogException(const std::exception& error, const std::string& message, const Object* context) override;

        static void OnLogMessageReceived(const std::string& condition, LogType type);
    };

    /// Once the analytics service is ready. The log stays connected through a restart.
    void InitializeCrashReporting();
    bool IsCrashReportLoggingEnabled() const { return isLoggingEnabled; }

    void OnUserUpdated();

    /// Attaches a custom key to the reports, from any thread.
    static void SetKeyValue(const std::string& key, const std::string& value);
    /// The same on the main thread.
    static void InternalSetKeyValue(const std::string& key, const std::string& value);

private:
    bool isLoggingEnabled = false;
};

} // namespace Pellory
