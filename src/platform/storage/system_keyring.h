#pragma once

#include "platform/storage/storage_medium.h"

#include <filesystem>

namespace Engine {

/// The entry of one data folder in the desktop's keyring. Both operations throw `IoError` when no
/// keyring answers at once, as when it is locked and would ask for a password.
class SystemKeyring final : public StorageMedium {
public:
    explicit SystemKeyring(std::filesystem::path dataFolder) : dataFolder(std::move(dataFolder)) {}

    ValueDictionary Load() override;
    void Save(const ValueDictionary& secrets) override;

private:
    std::string EntryName() const;

    std::filesystem::path dataFolder;
};

} // namespace Engine
