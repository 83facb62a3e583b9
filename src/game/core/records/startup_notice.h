#pragma once

#include "runtime/callback.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// A message that the player sees after a login, or when the session is resumed.
struct StartupNotice : Object {
    enum class Type { EMERGENCY = 1, GENERAL };

    Type type{};
    std::string text;
    std::string url;
    std::string actionText;
    std::string contentUrl;

    static void Describe(Fields<StartupNotice>& fields);
};

class StartupNoticeExtension {
public:
    static constexpr const char* DEFAULT_ACTION_TEXT = "View";

    static bool IsBlocking(const StartupNotice& notice) { return notice.type == StartupNotice::Type::EMERGENCY; }
    static std::string GetSafeActionText(const StartupNotice& notice);
    /// Returns a callback that opens the notice's web page, or null if it has no page.
    static Callback<> GetAction(const StartupNotice& notice);
};

} // namespace Pellory
