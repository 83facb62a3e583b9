#pragma once

#include "engine/assets/text_asset.h"
#include "foundation/flatbuffers/flat_buffer_utility.h"
#include "foundation/logging/logging.h"
#include "ui/assets/asset_manager.h"

#include <map_tables.h>

// For the sources that read or write map files.

namespace Pellory {

/// The file's root table, which lives as long as the asset. Throws `DataError` for a damaged file.
template <class Table>
const Table& ReadMapFile(const TextAsset& file) {
    const std::string& content = file.Content();
    const std::span bytes(reinterpret_cast<const uint8_t*>(content.data()), content.size());
    return FlatBufferUtility::CreateByteBuffer(bytes).Root<Table>();
}

/// A reader for a file that has been loaded; null, once that is logged, for one that is missing or damaged.
template <class Wrapper, class... Args>
Ref<Wrapper> WrapMapFile(const Ref<TextAsset>& file, const Args&... args) {
    if (!file)
        return nullptr;
    try {
        return New<Wrapper>(file, args...);
    } catch (const DataError& error) {
        Logging::LogError(std::string("A map file cannot be read: ") + error.what());
        AssetManager::Release(file);
        return nullptr;
    }
}

} // namespace Pellory
