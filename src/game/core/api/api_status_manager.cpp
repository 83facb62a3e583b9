#include "game/core/api/api_status_manager.h"

#include "game/boot/pellory_application.h"
#include "game/core/api/auth_api.h"
#include "platform/device/crash_reporter.h"
#include "runtime/format.h"
#include "runtime/text.h"

#include <algorithm>

namespace Pellory {
namespace {

constexpr double slowResumeSeconds = 9;
constexpr double lostResumeSeconds = 30;

} // namespace

bool APIStatusManager::IsAPICallOnGoing(std::string_view url) const {
    return onGoingAPICalls.Contains(url) ||
           (url.ends_with('/') && std::ranges::any_of(onGoingAPICalls, [url](const std::string& path) {
                return path.starts_with(url) && MayChangeState(path);
            }));
}

bool APIStatusManager::MayChangeState(std::string_view url) {
    constexpr std::string_view folders[] = {"game/auth/", "game/metrics/", "game/nonessential/", "game/poll/"};
    constexpr std::string_view questions[] = {"/get_", "/poll_", "/search_", "/gamestate/"};
    return std::ranges::none_of(folders, [url](std::string_view folder) { return url.starts_with(folder); }) &&
           std::ranges::none_of(questions, [url](std::string_view question) { return Contains(url, question); });
}

void APIStatusManager::RegisterOnGoingCall(const std::string& url, const RemoteParameters&) {
    onGoingAPICalls.Add(url);
    if (url == AuthAPI::resumeConnectionPath)
        resumingCallStartTime = DateTime::UtcNow();
}

void APIStatusManager::UnregisterOnGoingCall(const std::string& url, const RemoteParameters&) {
    onGoingAPICalls.Remove(url);
    if (url == AuthAPI::resumeConnectionPath) {
        ReportResumingCall("Long resuming call: ", slowResumeSeconds);
        resumingCallStartTime.reset();
    } else {
        ReportResumingCall("Resuming call not returned: ", lostResumeSeconds);
    }
}

// Reports an error if the call that resumes the session takes longer than `secondsAllowed`. The report doesn't contain
// the parameters of the call, because they include the client secret and identifiers of the device.
void APIStatusManager::ReportResumingCall(std::string_view complaint, double secondsAllowed) const {
    const PelloryApplication* application = PelloryApplication::TryInstance();
    if (!resumingCallStartTime || !application || !application->IsAnalyticsServiceEnabled())
        return;
    const double seconds = (DateTime::UtcNow() - *resumingCallStartTime).TotalSeconds();
    if (seconds > secondsAllowed)
        CrashReporter::Instance().RecordException(Format("{0}{1:F1} s", complaint, seconds));
}

} // namespace Pellory
