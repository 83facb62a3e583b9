#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

/// Returns the call's "message". `lengthSetting` is the key of the maximum length in `data/server/config/`. Refuses the
/// call if the text is empty or too long, or if clients could take it for a command or an announcement.
std::string ChatText(const Call& call, const char* lengthSetting);

} // namespace LocalServer
