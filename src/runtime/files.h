#pragma once

#include "runtime/namespaces.h"

#include <filesystem>
#include <string>
#include <string_view>

// These functions read and write whole files, for both the client and the local server. If they fail, they throw an
// `IoError` with the path.

namespace Engine {

enum class FileAccess { Everyone, OwnerOnly };

std::string ReadFile(const std::filesystem::path& path);

/// The extension of the unfinished file that `WriteFileAtomically` leaves behind if the program is killed. `FolderLock`
/// removes such files.
constexpr const char* halfWrittenExtension = ".part";

/// Writes a file, and replaces an old one in a single step. Even after a crash, the file has either the old content or
/// the new, never a part of it. Creates missing folders.
void WriteFileAtomically(const std::filesystem::path& path, std::string_view content,
                         FileAccess access = FileAccess::Everyone);

/// Returns the folder with the data that is delivered with the game. This is the nearest folder `data`, either beside
/// the running program or in a folder above it. For an installed game, it is `share/pellory`.
const std::filesystem::path& ShippedDataFolder();

} // namespace Engine
