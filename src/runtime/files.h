#pragma once

#include "runtime/namespaces.h"

#include <filesystem>
#include <string>
#include <string_view>

// Whole files, for the client and the local server alike. Failures throw `IoError` with the path.

namespace Engine {

enum class FileAccess { Everyone, OwnerOnly };

std::string ReadFile(const std::filesystem::path& path);

/// What `WriteFileAtomically` leaves if the program is killed half-way; see `FolderLock`.
constexpr const char* halfWrittenExtension = ".part";

/// Replaces the file in one step, so that a reader, or a launch after a crash, finds either the
/// old content or the new. Creates the folders above it.
void WriteFileAtomically(const std::filesystem::path& path, std::string_view content,
                         FileAccess access = FileAccess::Everyone);

/// The shipped data: the nearest folder `data` at or above the running program, or `share/pellory` once installed.
const std::filesystem::path& ShippedDataFolder();

} // namespace Engine
