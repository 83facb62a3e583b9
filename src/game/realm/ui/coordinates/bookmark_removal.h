#pragma once

#include "runtime/ref.h"

namespace Pellory {

struct Bookmark;

/// Removes a pin and tells the player once it is gone.
class BookmarkRemoval {
public:
    static void Remove(const Ref<Bookmark>& bookmark);
};

} // namespace Pellory
