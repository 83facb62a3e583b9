#pragma once

#include "platform/storage/device_storage.h"
#include "runtime/value.h"

namespace Pellory {

/// The real application and its stores, with a player who is logged in. There is no server, and no scene is loaded.
class BenchmarkedGame {
public:
    BenchmarkedGame();
    ~BenchmarkedGame();

    /// Handles an answer that contains this member, and runs the frame in which the stores notify their observers.
    void Receive(const std::string& key, const DictionaryRef& member);

private:
    struct Folder {
        Folder();
        ~Folder();

        std::filesystem::path path;
    };

    Folder folder;
    DeviceStorage storage{folder.path};
};

} // namespace Pellory
