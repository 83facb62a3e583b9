#pragma once

namespace Pellory {

class ForumUtility {
public:
    /// In the browser, signed in as the player; or else an alert says that there is no forum.
    static void OpenForum();
};

} // namespace Pellory
