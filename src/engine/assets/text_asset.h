#pragma once

#include "engine/assets/asset.h"
#include "runtime/ref.h"

#include <filesystem>

namespace Engine {

/// A file's bytes as they are, text or not.
class TextAsset : public Asset {
public:
    explicit TextAsset(std::string content) : content(std::move(content)) {}

    static Ref<TextAsset> Load(const std::filesystem::path& path);

    const std::string& Content() const { return content; }

private:
    std::string content;
};

} // namespace Engine
