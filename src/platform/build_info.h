#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Engine {

/// The name under which the system knows the installed app, as in "org.example.game".
std::string ApplicationIdentifier();
std::string ApplicationVersion();
/// The commit that a release was built from; otherwise "development".
std::string BuildCommit();

/// Whether this is a build for developers rather than players.
bool IsDebugBuild();

} // namespace Engine
