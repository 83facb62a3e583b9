/*
 * Maps a startup notice to its keys and supplies the label and action for its button, with
 * fallbacks for empty fields.
 */
#include "game/core/records/startup_notice.h"

#include "platform/device/url_opener.h"
#include "runtime/fields.h"

namespace Pellory {

void StartupNotice::Describe(Fields<StartupNotice>& fields) {
    fields.Add("type", &StartupNotice::type)
        .Add("text", &StartupNotice::text)
        .Add("url", &StartupNotice::url)
        .Add("action_text", &StartupNotice::actionText)
        .Add("content_url", &StartupNotice::contentUrl);
}

std::string StartupNoticeExtension::GetSafeActionText(const StartupNotice& notice) {
    return notice.actionText.empty() ? DEFAULT_ACTION_TEXT : notice.actionText;
}

// Returns a null callback if there is no URL, so test the result before calling it.
Callback<> StartupNoticeExtension::GetAction(const StartupNotice& notice) {
    if (notice.url.empty())
        return nullptr;
    // Captures a copy of the URL, so the callback still works after the notice is gone.
    return [url = notice.url] { UrlOpener::Open(url); };
}

} // namespace Pellory
