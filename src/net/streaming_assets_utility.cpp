#include "net/streaming_assets_utility.h"

#include "runtime/files.h"

namespace Nuvo {

std::string StreamingAssetsUtility::GetTextStreamingAsset(const Path& path) {
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    std::string text = ReadFile(ShippedDataFolder() / path);
    if (text.starts_with(byteOrderMark))
        text.erase(0, byteOrderMark.size());
    return text;
}

Routine StreamingAssetsUtility::GetTextStreamingAssetAsync(Path path,
                                                           Completion<void(const std::string&)> successCallback,
                                                           FailureCallback failureCallback) {
    // Blocks while it reads the file, in spite of the name. `failureCallback` also receives the errors of
    // `successCallback`.
    try {
        if (!std::filesystem::exists(ShippedDataFolder() / path))
            throw IoError("File does not exist");
        successCallback(GetTextStreamingAsset(path));
    } catch (const std::exception& error) {
        failureCallback(error.what());
    }
    co_return;
}

} // namespace Nuvo
