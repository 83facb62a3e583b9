/*
 * Presents a view and keeps its hash, so that `Hide` can dismiss exactly that view.
 */
#include "game/home/scene/way_back.h"

#include "game/home/ui/ui_home_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void WayBack::Show() {
    const auto release = UIHomeService::ReleaseOfCurrentTarget();
    shown = ViewManager::Instance().PresentView(view, nullptr, release, {});
}

void WayBack::Hide() {
    // Empties `shown` before the dismissal, so a second `Hide` does nothing.
    if (const std::optional<ViewHash> view = std::exchange(shown, std::nullopt))
        ViewManager::Instance().DismissView(*view);
}

void WayBack::Describe(Fields<WayBack>& fields) {
    fields.Add("view", &WayBack::view);
}

} // namespace Pellory
