#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Engine {

/// Returns the name by which the system identifies the installed app, such as "org.example.game".
std::string ApplicationIdentifier();
std::string ApplicationVersion();
/// Returns the commit from which a release was built. For all other builds, returns "development".
std::string BuildCommit();

/// Whether this is a build for developers rather than players.
bool IsDebugBuild();

} // namespace Engine
