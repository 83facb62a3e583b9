#pragma once

#include "runtime/callback.h"

namespace Pellory {

/// What screens do to the player's home, with the sounds and alerts that go with it.
class UIHomeService {
public:
    /// Does nothing unless the land has a construction.
    static void ConstructionSpeedupRewardedVideo(const std::string& ticketId, int landId, Completion<> onSuccess = {});

    // TODO(UIHomeService): going to a layer or a room, the other calls of a construction, and explorations.
};

} // namespace Pellory
