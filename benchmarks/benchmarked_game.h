#pragma once

#include "platform/storage/device_storage.h"
#include "runtime/value.h"

namespace Pellory {

/// The real application and stores, with a player who has logged in. There is neither a server nor a scene.
class BenchmarkedGame {
public:
    BenchmarkedGame();
    ~BenchmarkedGame();

    /// An answer with that member, and the frame in which the stores' observers hear of it.
    void Receive(const std::string& key, const ValueDictionary& member);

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
