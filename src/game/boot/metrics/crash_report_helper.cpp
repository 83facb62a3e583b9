/*
 * Forwards log lines, exceptions, the user id and custom keys to the crash reporter.
 * InitializeCrashReporting connects two sources, the application's logger and the console
 * listener, whose messages both end in SendLine or SendException. Those two move the call to the
 * main thread. The connection is shared by the whole process through connectedLogger and is undone
 * at shutdown.
 */
#include "game/boot/metrics/crash_report_helper.h"

#include "app/stores/base_user_store.h"
#include "engine/frame/frame_loop.h"
#include "engine/frame/main_thread.h"
#include "foundation/logging/logging.h"
#include "game/boot/pellory_application.h"
#include "platform/device/crash_reporter.h"
#include "runtime/console_listener.h"

namespace Pellory {
namespace {

// Non-null while the log is connected. StartSendingLog relies on this to avoid adding a second
// logger, which would send each line twice.
Ref<IAppLogger> connectedLogger;

void StartSendingLog() {
    if (connectedLogger)
        return;
    SetConsoleListener(&CrashReportHelper::CrashReportLogger::OnLogMessageReceived);
    connectedLogger = New<CrashReportHelper::CrashReportLogger>();
    Logging::AddLogger(connectedLogger);
}

void StopSendingLog() {
    SetConsoleListener(nullptr);
    Logging::RemoveLogger(std::exchange(connectedLogger, nullptr));
}

// The variable exists only so that its initialiser runs at program start and registers the
// shutdown handler.
[[maybe_unused]] const bool disconnectsAtShutdown = FrameLoop::OnShutdown().Add(StopSendingLog);

void SendLine(const std::string& line) {
    // The line is captured by value, so the task doesn't depend on the caller's string if it runs
    // later.
    MainThread::Run([line] { CrashReporter::Instance().Log(line); });
}

void SendException(const std::string& message) {
    MainThread::Run([message] { CrashReporter::Instance().RecordException(message); });
}

} // namespace

void CrashReportHelper::CrashReportLogger::Log(LogLevel, const std::string& message, const Object*) {
    SendLine(message);
}

void CrashReportHelper::CrashReportLogger::LogException(const std::exception& error, const std::string&,
                                                        const Object*) {
    SendException(error.what());
}

void CrashReportHelper::CrashReportLogger::OnLogMessageReceived(const std::string& condition, LogType type) {
    // The order must match the values of LogType, which serve as indices. Index 1 with the
    // condition "low memory" gives "Warning: low memory" and a line break; a value beyond the last
    // entry makes at() throw.
    static constexpr std::array typeNames{"Log", "Warning", "Error", "Exception"};
    const std::string text = typeNames.at(static_cast<size_t>(type)) + (": " + condition) + "\n";
    type == LogType::Exception ? SendException(text) : SendLine(text);
}

void CrashReportHelper::InitializeCrashReporting() {
    if (!PelloryApplication::Instance().IsAnalyticsServiceEnabled()) {
        Logging::LogError("{0}: The analytics service was not initialised", Logging::GetLogPrefix(this));
        return;
    }
    StartSendingLog();
    isLoggingEnabled = true;
    // Called directly for a user who is already known; the observer below takes care of later
    // changes.
    OnUserUpdated();
    BaseUserStore::Instance().observableGameUser.Observe({this, &CrashReportHelper::OnUserUpdated});
}

void CrashReportHelper::OnUserUpdated() {
    if (const Ref<GameUser>& user = BaseUserStore::Instance().GetGameUser()) {
        CrashReporter::Instance().SetUserId(std::to_string(user->userId));
        InternalSetKeyValue("BuildNumber", BaseApplication::Instance().ClientVersion());
    }
}

void CrashReportHelper::SetKeyValue(const std::string& key, const std::string& value) {
    MainThread::Run([key, value] { InternalSetKeyValue(key, value); });
}

void CrashReportHelper::InternalSetKeyValue(const std::string& key, const std::string& value) {
    // An empty key is ignored, while an empty value is stored as "None", so the key still shows up
    // in the report.
    if (!key.empty())
        CrashReporter::Instance().SetCustomKey(key, value.empty() ? "None" : value);
}

} // namespace Pellory
