#pragma once

#include "game/core/tables/tech_tree_run.h"

#include <filesystem>

namespace Pellory {

/// The tables on the device: a folder with a file for each field, and one of their checksums. That
/// is written last, so neither a write that was cut short nor later damage can pass for a cache.
class TechTreeCache {
public:
    explicit TechTreeCache(std::filesystem::path folder) : folder(std::move(folder)) {}

    const std::filesystem::path& Folder() const { return folder; }
    std::filesystem::path FileOf(const std::string& fieldName) const { return folder / (fieldName + ".bytes"); }
    bool Exists() const;

    Ref<TechTreeRun> Read() const;
    /// Into an empty folder. It logs its failures, and goes on to its end even through a restart.
    Ref<Task> Write(Ref<TechTree> tables) const;

private:
    std::filesystem::path ChecksumFile() const { return folder / "checksums.json"; }

    std::filesystem::path folder;
};

} // namespace Pellory
