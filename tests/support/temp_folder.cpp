/*
 * Makes a uniquely named folder for a test and deletes it with its contents afterwards.
 */
#include "tests/support/temp_folder.h"

#include "runtime/error.h"

#include <cstdlib>

namespace Engine {

TempFolder::TempFolder() {
    std::string name = std::filesystem::temp_directory_path() / "pellory-test-XXXXXX";
    // mkdtemp fills in the Xs in place, so name then holds the real path.
    if (!mkdtemp(name.data()))
        throw IoError("Cannot create " + name);
    path = name;
}

TempFolder::~TempFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
}

} // namespace Engine
