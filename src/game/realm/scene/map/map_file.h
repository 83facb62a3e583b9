#pragma once

#include "engine/assets/text_asset.h"
#include "foundation/flatbuffers/flat_buffer_utility.h"
#include "foundation/logging/logging.h"
#include "ui/assets/asset_manager.h"

#include <map_tables.h>

// Include this header only in `.cpp` files that read or write map files.

namespace Pellory {

/// Reads a map file, which has the FlatBuffers format, and returns its root object. The reference is valid as long as
/// the asset exists. Throws `DataError` if the file is damaged.
template <class Table>
const Table& ReadMapFile(const TextAsset& file) {
    const std::string& content = file.Content();
    const std::span bytes(reinterpret_cast<const uint8_t*>(content.data()), content.size());
    return FlatBufferUtility::CreateByteBuffer(bytes).Root<Table>();
}

/// Creates a `Wrapper`, which reads the loaded file. Returns null if the file is missing or damaged. A damaged file is
/// logged.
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
