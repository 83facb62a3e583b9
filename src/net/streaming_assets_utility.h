#pragma once

#include "engine/frame/routine.h"
#include "runtime/fields.h"

#include <filesystem>

namespace Nuvo {

/// Reads files that ship with the build. A relative path starts at the shipped data folder.
class StreamingAssetsUtility {
public:
    using Path = std::filesystem::path;
    using FailureCallback = Completion<void(const std::string& error)>;

    /// Returns the text of the file without its byte-order mark. Throws `IoError` if it can't be read.
    static std::string GetTextStreamingAsset(const Path& path);

    template <class T>
    static T GetJsonStreamingAsset(const Path& path) {
        return FromJson<T>(GetTextStreamingAsset(path), path.string());
    }

    /// Passes the text of the file to `successCallback`. If the file can't be read, or `successCallback` throws,
    /// `failureCallback` runs.
    static Routine GetTextStreamingAssetAsync(Path path, Completion<void(const std::string& text)> successCallback,
                                              FailureCallback failureCallback = {});

    template <class T>
    static Routine GetJsonStreamingAssetAsync(const Path& path, Completion<void(const T&)> successCallback,
                                              FailureCallback failureCallback = {}) {
        const auto onText = [=](const std::string& text) { successCallback(FromJson<T>(text, path.string())); };
        return GetTextStreamingAssetAsync(path, onText, std::move(failureCallback));
    }
};

} // namespace Nuvo
