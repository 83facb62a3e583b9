#pragma once

#include "runtime/callback.h"

namespace Pellory {

class UIBlockService {
public:
    /// Asks the player to confirm the blocking if there may be unaccepted gifts from the user, which are then rejected.
    /// Otherwise runs `onConfirmBlock` at once.
    static void DisplayBlockConfirmationIfNeeded(int blockedUserId, const Completion<>& onConfirmBlock);
};

} // namespace Pellory
