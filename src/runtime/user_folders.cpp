/*
 * Finds the folder for user data from the environment, or else from the user's home folder.
 */
#include "runtime/user_folders.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>

namespace Engine {
namespace {

namespace fs = std::filesystem;

fs::path FromEnvironment(const char* name) {
    const char* value = std::getenv(name);
    // A missing variable becomes an empty path. That isn't absolute, so the callers treat it like
    // an unusable one.
    return value ? value : "";
}

fs::path HomeFolder() {
    if (fs::path home = FromEnvironment("HOME"); home.is_absolute())
        return home;
    const passwd* user = getpwuid(getuid());
    return user ? user->pw_dir : fs::current_path();
}

} // namespace

fs::path UserDataFolder() {
    const fs::path chosen = FromEnvironment("XDG_DATA_HOME");
    return chosen.is_absolute() ? chosen : HomeFolder() / ".local" / "share";
}

} // namespace Engine
