#pragma once

namespace Pellory {

class GiftService {
public:
    /// Whether the gift buttons work, and whether they are shown at all.
    static bool IsGiftingUnfolded();
    static bool IsGiftingVisible();
    /// True when gifting is folded and the caller must stop.
    static bool DisplayViewIfGiftingNotUnfolded();

    /// Whether every pending gift is loaded.
    static bool HasFullGiftState();
    /// Among those that are loaded.
    static bool ExistsPendingGiftFromUser(int userId);
};

} // namespace Pellory
