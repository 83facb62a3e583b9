#include "runtime/folder_lock.h"

#include "runtime/error.h"
#include "runtime/files.h"
#include "runtime/format.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

namespace Engine {
namespace {

namespace fs = std::filesystem;

constexpr const char* lockName = ".lock";

void RemoveHalfWrittenFiles(const fs::path& folder) {
    std::error_code ignored;
    for (fs::recursive_directory_iterator entry(folder, ignored), end; entry != end; entry.increment(ignored)) {
        if (entry->path().extension() == halfWrittenExtension)
            fs::remove(entry->path(), ignored);
        // Skips a folder that has its own lock file, because another program may be using it.
        else if (entry->is_directory(ignored) && fs::exists(entry->path() / lockName, ignored))
            entry.disable_recursion_pending();
    }
}

} // namespace

FolderLock::FolderLock(const fs::path& folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    if (!error) {
        descriptor = open((folder / lockName).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
        if (descriptor < 0)
            error.assign(errno, std::generic_category());
    }
    if (error)
        throw IoError(Format("Cannot use the folder {0}: {1}", folder.string(), error.message()));
    // Ignores other errors of `flock`, because some file systems don't support locks.
    if (flock(descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        close(descriptor);
        throw IoError(Format("The folder {0} is in use by another running program", folder.string()));
    }
    RemoveHalfWrittenFiles(folder);
}

FolderLock::~FolderLock() {
    close(descriptor);
}

} // namespace Engine
