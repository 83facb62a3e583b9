/*
 * Creates a text asset that holds a file's whole content.
 */
#include "engine/assets/text_asset.h"

#include "runtime/files.h"

namespace Engine {

Ref<TextAsset> TextAsset::Load(const std::filesystem::path& path) {
    return New<TextAsset>(ReadFile(path));
}

} // namespace Engine
