#pragma once

#include "platform/storage/storage_medium.h"
#include "runtime/files.h"

namespace Engine {

/// One JSON object in one file, written atomically.
class JsonFile final : public StorageMedium {
public:
    JsonFile(std::filesystem::path path, FileAccess access) : path(std::move(path)), access(access) {}

    /// A damaged file reads as empty. It is set aside under another name, so that saving cannot destroy it.
    ValueDictionary Load() override;
    /// Throws `IoError` instead, and leaves a damaged file where it is.
    ValueDictionary LoadOrThrow() const;
    void Save(const ValueDictionary& values) override;
    void Delete();

private:
    void SetAside();

    std::filesystem::path path;
    FileAccess access;
};

} // namespace Engine
