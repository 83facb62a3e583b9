#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

/// The call's "message", which a setting limits. Refuses the call when that is empty, too long, a command to
/// the server, or made to look like an announcement of the server's.
std::string ChatText(const Call& call, const char* lengthSetting);

} // namespace LocalServer
