/*
 * Presents the views of `viewsToBoot` one by one in list order through the shared view manager,
 * and can dismiss whatever views it shows.
 */
#include "game/common/ui/pellory_ui_booter.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void PelloryUIBooter::LoadViews() {
    for (const ViewLayerPair& view : viewsToBoot)
        ViewManager::Instance().PresentView(view);
}

void PelloryUIBooter::ClearViews() {
    ViewManager::Instance().DismissAllViews();
}

void PelloryUIBooter::Describe(Fields<PelloryUIBooter>& fields) {
    // Data refers to the list as "views", not by the name of the member.
    fields.Add("views", &PelloryUIBooter::viewsToBoot);
}

const Registration pelloryUiBooter([](TypeRegistry& types) {
    types.Add<PelloryUIBooter>()
        .Method("LoadViews", &PelloryUIBooter::LoadViews)
        .Method("ClearViews", &PelloryUIBooter::ClearViews);
});

} // namespace Pellory
