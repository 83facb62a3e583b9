#pragma once

namespace Pellory {

class ForumUtility {
public:
    /// Opens the forum in the browser, signed in as the player. If the forum is unavailable, shows an alert instead.
    static void OpenForum();
};

} // namespace Pellory
