#pragma once

#include "runtime/namespaces.h"

#include <filesystem>

namespace Engine {

/// Returns the folder in which programs store their data for this user. It is `$XDG_DATA_HOME`, or `~/.local/share` if
/// that variable has no absolute path.
std::filesystem::path UserDataFolder();

} // namespace Engine
