#pragma once

#include "engine/assets/asset.h"
#include "runtime/ref.h"

#include <filesystem>

namespace Engine {

/// The unchanged content of a file. It may also be binary.
class TextAsset : public Asset {
public:
    explicit TextAsset(std::string content) : content(std::move(content)) {}

    static Ref<TextAsset> Load(const std::filesystem::path& path);

    const std::string& Content() const { return content; }

private:
    std::string content;
};

} // namespace Engine
