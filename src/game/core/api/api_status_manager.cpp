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
    if (onGoingAPICalls.Contains(url))
        return true;
    // `url` can also be a folder, such as "game/hero/". Of the calls in a folder, only those count that may change the
    // player's state, so that polls, for example, don't block a screen.
    const auto isChangeInFolder = [url](const std::string& path) {
        return path.starts_with(url) && MayChangeState(path);
    };
    return url.ends_with('/') && std::ranges::any_of(onGoingAPICalls, isChangeInFolder);
}

bool APIStatusManager::MayChangeState(std::string_view url) {
    constexpr std::string_view readOnlyFolders[] = {"game/auth/", "game/metrics/", "game/nonessential/", "game/poll/"};
    constexpr std::string_view readOnlyNames[] = {"/get_", "/poll_", "/search_", "/gamestate/"};
    return std::ranges::none_of(readOnlyFolders, [url](std::string_view folder) { return url.starts_with(folder); }) &&
           std::ranges::none_of(readOnlyNames, [url](std::string_view name) { return Contains(url, name); });
}

void APIStatusManager::RegisterOnGoingCall(const std::string& url, const RemoteParameters&) {
    onGoingAPICalls.Add(url);
    if (url == AuthAPI::resumeConnectionPath)
        resumingCallStartTime = DateTime::UtcNow();
}

void APIStatusManager::UnregisterOnGoingCall(const std::string& url, const RemoteParameters&) {
    onGoingAPICalls.Remove(url);
    if (url == AuthAPI::resumeConnectionPath) {
        ReportIfResumingTakesLongerThan(slowResumeSeconds, "Long resuming call: ");
        resumingCallStartTime.reset();
    } else {
        // This is another call. If the one that resumes the session is still under way after a long time, its answer
        // may be lost.
        ReportIfResumingTakesLongerThan(lostResumeSeconds, "Resuming call not returned: ");
    }
}

// Reports an error if the call that resumes the session takes longer than `secondsAllowed`. The report doesn't contain
// the parameters of the call, because they include the client secret and identifiers of the device.
void APIStatusManager::ReportIfResumingTakesLongerThan(double secondsAllowed, std::string_view complaint) const {
    const PelloryApplication* application = PelloryApplication::TryInstance();
    if (!resumingCallStartTime || !application || !application->IsAnalyticsServiceEnabled())
        return;
    const double seconds = (DateTime::UtcNow() - *resumingCallStartTime).TotalSeconds();
    if (seconds > secondsAllowed)
        CrashReporter::Instance().RecordException(Format("{0}{1:F1} s", complaint, seconds));
}

} // namespace Pellory
