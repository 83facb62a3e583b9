#pragma once

#include "runtime/ref.h"

namespace Pellory {

struct Bookmark;

/// Removes one of the player's bookmarks, and shows a toast when the server has done so.
class BookmarkRemoval {
public:
    static void Remove(const Ref<Bookmark>& bookmark);
};

} // namespace Pellory
