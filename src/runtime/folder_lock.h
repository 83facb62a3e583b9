#pragma once

#include <filesystem>

namespace Engine {

/// Reserves a folder for one running program. The operating system ends the lock when the program ends, even if it is
/// killed. If the file system does not support locks, the folder is not protected.
class FolderLock {
public:
    /// Creates the folder if it is missing, and removes the unfinished files that a killed program has left there.
    /// Throws `IoError` if another program has reserved the folder, or if the folder cannot be used.
    explicit FolderLock(const std::filesystem::path& folder);
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;
    ~FolderLock();

private:
    int descriptor;
};

} // namespace Engine
