#pragma once

namespace Pellory {

class GiftService {
public:
    /// Whether the player can send and receive gifts. `IsGiftingVisible` returns whether the buttons for gifts are
    /// shown at all.
    static bool IsGiftingUnfolded();
    static bool IsGiftingVisible();
    /// If the player can't send gifts yet, shows them a view about this, and returns true. The caller must
    /// then stop.
    static bool DisplayViewIfGiftingNotUnfolded();

    /// Whether the client has received all pending gifts.
    static bool HasFullGiftState();
    /// Whether one of the pending gifts that the client has received so far is from this user. If `HasFullGiftState`
    /// returns false, there may be others.
    static bool ExistsPendingGiftFromUser(int userId);
};

} // namespace Pellory
