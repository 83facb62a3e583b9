/*
 * Asks the server to delete a bookmark, and tells the player its name in a toast once that has
 * succeeded.
 */
#include "game/realm/ui/coordinates/bookmark_removal.h"

#include "game/common/toasts/pellory_toast_manager.h"
#include "game/realm/model/calls/world_api.h"

namespace Pellory {

void BookmarkRemoval::Remove(const Ref<Bookmark>& bookmark) {
    // Captures a copy of the `Ref`, because the answer can come after this method has returned.
    const auto showToast = [bookmark](const Value&) {
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::BookmarkDeleted, {bookmark->name},
                                                          /*additionalWidgetData=*/{});
    };
    WorldAPI::DeleteBookmark(bookmark->bookmarkId, showToast, /*failure=*/{}, /*retry=*/true);
}

} // namespace Pellory
