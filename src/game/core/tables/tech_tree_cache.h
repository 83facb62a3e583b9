#pragma once

#include "game/core/tables/tech_tree_fields_task.h"

#include <filesystem>

namespace Pellory {

/// The tables that are stored on the device: one file for each field of `TechTree`, and a file with their checksums.
/// The checksums show whether a file is damaged or incomplete.
class TechTreeCache {
public:
    explicit TechTreeCache(std::filesystem::path folder) : folder(std::move(folder)) {}

    const std::filesystem::path& Folder() const { return folder; }
    std::filesystem::path FileOf(const std::string& fieldName) const { return folder / (fieldName + ".bytes"); }
    bool Exists() const;

    Ref<TechTreeFieldsTask> Read() const;
    /// Writes the tables into the folder, which must not contain any files yet. Errors are only logged.
    Ref<Task> Write(Ref<TechTree> tables) const;

private:
    std::filesystem::path ChecksumFile() const { return folder / "checksums.json"; }

    std::filesystem::path folder;
};

} // namespace Pellory
