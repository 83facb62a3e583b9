#pragma once

#include "platform/storage/storage_medium.h"
#include "runtime/files.h"

namespace Engine {

/// Saves values as a JSON object in a file. The file is replaced in one step, so it can't remain half-written.
class JsonFile final : public StorageMedium {
public:
    JsonFile(std::filesystem::path path, FileAccess access) : path(std::move(path)), access(access) {}

    /// Returns an empty dictionary if there is no file, or if the file is damaged or can't be read. Such a file gets
    /// another name, so that the next `Save` doesn't overwrite it.
    DictionaryRef Load() override;
    /// Does the same as `Load`, but if the file is damaged or can't be read, throws `IoError` and doesn't rename the
    /// file.
    DictionaryRef LoadOrThrow() const;
    void Save(const DictionaryRef& values) override;
    void Delete();

private:
    void RenameDamagedFile();

    std::filesystem::path path;
    FileAccess access;
};

} // namespace Engine
