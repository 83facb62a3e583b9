/*
 * Dismisses a held toast's view on release, and treats a shown view that no longer has a layer as
 * closed.
 */
#include "game/common/toasts/toast_hold.h"

#include "ui/views/view_manager.h"

namespace Pellory {

void ToastHold::Release() {
    isReleased = true;
    if (ViewManager* views = ViewManager::TryInstance(); views && view)
        views->DismissView(*view);
}

// False until `OnShown` has stored the view; afterwards also true without a view manager.
bool ToastHold::IsClosed() const {
    const ViewManager* views = ViewManager::TryInstance();
    return view && !(views && views->GetLayerFromView(*view));
}

} // namespace Pellory
