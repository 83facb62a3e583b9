#pragma once

#include "runtime/namespaces.h"

#include <filesystem>

namespace Engine {

/// Where this user's programs keep their data: `$XDG_DATA_HOME`, or else `~/.local/share`.
std::filesystem::path UserDataFolder();

} // namespace Engine
