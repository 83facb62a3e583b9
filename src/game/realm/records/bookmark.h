#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// A pin: a place in the city that the player has saved under a name.
struct Bookmark : Object {
    enum class Type { DEFAULT, OPPONENT, CLAN_MATE, PVE, MARCH };

    int bookmarkId = 0;
    int worldId = 0;
    int x = 0;
    int y = 0;
    std::string name;
    Type bookmarkType = Type::DEFAULT;

    static void Describe(Fields<Bookmark>& fields);
};

struct BookmarksPacket : Object {
    Dictionary<int, Ref<Bookmark>> bookmarks;

    static void Describe(Fields<BookmarksPacket>& fields);
};

} // namespace Pellory
