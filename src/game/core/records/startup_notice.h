#pragma once

#include "runtime/callback.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// A message that the server wants shown before play begins.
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
    /// Opens the notice's web page; not set when it has none.
    static Callback<> GetAction(const StartupNotice& notice);
};

} // namespace Pellory
