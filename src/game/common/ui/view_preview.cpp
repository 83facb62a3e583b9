#include "game/common/ui/view_preview.h"

#include "engine/assets/assets.h"
#include "engine/scene/scene_manager.h"
#include "foundation/logging/logging.h"
#include "game/common/pellory_view_constants.h"
#include "ui/views/view_controller.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/abstract_widget_populator.h"
#include "ui/widgets/view_names.h"

namespace Pellory {

void ViewPreview::Open(const std::string& address) {
    if (!Assets::Find<ViewController>(address))
        throw ArgumentError("There is no view at " + address);

    const Catalogue& catalogue = Catalogue::Current();
    const ViewNames dataKeysAndCallbacks(*catalogue.FindOfKind(address, EntryKind::Node));
    for (const auto& [name, place] : dataKeysAndCallbacks.UnknownNames())
        Logging::LogWarning("{0}: neither the preview data nor a populator has '{1}'", place, name);

    AbstractWidgetPopulator::useDesignerData = true;
    SceneManager::LoadScene("ViewPreview")->Then([address] {
        ViewManager::Instance().PresentView(address, PelloryViewConstants::LayerDialog());
    });
}

} // namespace Pellory
