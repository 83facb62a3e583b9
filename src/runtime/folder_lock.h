#pragma once

#include <filesystem>

namespace Engine {

/// Keeps a folder to one running program. The system lets go of it when the program ends, even when it is killed.
class FolderLock {
public:
    /// Creates the folder if need be, and removes the half-written files that a killed program left there.
    /// Throws `IoError` when another holds it.
    explicit FolderLock(const std::filesystem::path& folder);
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;
    ~FolderLock();

private:
    int descriptor;
};

} // namespace Engine
