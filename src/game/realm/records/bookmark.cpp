/*
 * Maps a bookmark and the packet that carries bookmarks to their data keys.
 */
#include "game/realm/records/bookmark.h"

#include "runtime/fields.h"

namespace Pellory {

// `world_id` belongs to the position: x and y alone don't tell which world is meant.
void Bookmark::Describe(Fields<Bookmark>& fields) {
    fields.Add("bookmark_id", &Bookmark::bookmarkId)
        .Add("world_id", &Bookmark::worldId)
        .Add("x", &Bookmark::x)
        .Add("y", &Bookmark::y)
        .Add("name", &Bookmark::name)
        .Add("bookmark_type", &Bookmark::bookmarkType);
}

void BookmarksPacket::Describe(Fields<BookmarksPacket>& fields) {
    fields.Add("bookmarks", &BookmarksPacket::bookmarks);
}

} // namespace Pellory
