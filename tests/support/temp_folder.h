#pragma once

#include <filesystem>

namespace Engine {

/// A new, empty folder. The destructor deletes it with everything in it.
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
