#include "runtime/files.h"

#include "runtime/error.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <memory>

namespace Engine {
namespace {

namespace fs = std::filesystem;

using File = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

/// `code` is a value of `errno`, and `action` is what has failed, such as "read".
IoError ErrorOf(int code, const std::string& action, const fs::path& path) {
    return IoError("Cannot " + action + " " + path.string() + ": " + std::generic_category().message(code));
}

bool WriteAndSync(int descriptor, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = write(descriptor, content.data(), content.size());
        if (written < 0 && errno != EINTR)
            return false;
        content.remove_prefix(written < 0 ? 0 : written);
    }
    return fsync(descriptor) == 0;
}

/// A file that only the game's data folder has. It distinguishes this folder from any other folder with the name
/// "data".
constexpr const char* landmark = "settings/remote_client.json";

fs::path FindShippedData() {
    const fs::path program = fs::read_symlink("/proc/self/exe");
    for (fs::path folder = program.parent_path(); folder.has_relative_path(); folder = folder.parent_path()) {
        for (const char* name : {"data", "share/pellory"}) {
            if (fs::is_regular_file(folder / name / landmark))
                return folder / name;
        }
    }
    throw IoError("The game's data folder is missing at and above " + program.string());
}

} // namespace

std::string ReadFile(const fs::path& path) {
    const File file(std::fopen(path.c_str(), "rbe"), std::fclose);
    if (!file)
        throw ErrorOf(errno, "read", path);
    std::string content;
    // Only regular files know their size in advance.
    if (struct stat status{}; fstat(fileno(file.get()), &status) == 0 && S_ISREG(status.st_mode))
        content.reserve(status.st_size);
    char buffer[1 << 16];
    while (const size_t count = std::fread(buffer, 1, sizeof buffer, file.get()))
        content.append(buffer, count);
    if (std::ferror(file.get()))
        throw ErrorOf(errno, "read", path);
    return content;
}

void WriteFileAtomically(const fs::path& path, std::string_view content, FileAccess access) {
    // If the folder can't be created, `mkostemps` fails, too, and this function reports that error.
    std::error_code ignored;
    fs::create_directories(path.parent_path(), ignored);
    std::string temporary = path.string() + ".XXXXXX" + halfWrittenExtension;
    const int descriptor = mkostemps(temporary.data(), std::string_view(halfWrittenExtension).size(), O_CLOEXEC);
    if (descriptor < 0)
        throw ErrorOf(errno, "write", path);
    const bool succeeded = fchmod(descriptor, access == FileAccess::OwnerOnly ? 0600 : 0644) == 0 &&
                           WriteAndSync(descriptor, content) && std::rename(temporary.c_str(), path.c_str()) == 0;
    const int errorCode = errno;
    close(descriptor);
    if (!succeeded) {
        unlink(temporary.c_str());
        throw ErrorOf(errorCode, "write", path);
    }
}

const fs::path& ShippedDataFolder() {
    static const fs::path folder = FindShippedData();
    return folder;
}

} // namespace Engine
