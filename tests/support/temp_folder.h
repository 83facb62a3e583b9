#pragma once

#include <filesystem>

namespace Engine {

/// A new, empty folder that is deleted with everything in it at the end of the test.
class TempFolder {
public:
    TempFolder();
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;
    ~TempFolder();

    const std::filesystem::path& Path() const { return path; }

private:
    std::filesystem::path path;
};

} // namespace Engine
