/*
 * Follows the changes of the layer stack while it is enabled, and holds its node still whenever a
 * configured layer contains a view.
 */
#include "ui/views/still_beneath_views.h"

#include "runtime/fields.h"
#include "ui/views/view_manager.h"
#include "ui/views/view_manager_layer_config.h"

#include <algorithm>

namespace Nuvo {

void StillBeneathViews::OnEnable() {
    if (ViewManager* views = ViewManager::TryInstance()) {
        views->onLayerStackChanged.Observe({this, &StillBeneathViews::Update});
        // Accounts for views that were presented before this component was enabled.
        Update();
    }
}

void StillBeneathViews::OnDisable() {
    if (ViewManager* views = ViewManager::TryInstance())
        views->onLayerStackChanged.RemoveObservation({this, &StillBeneathViews::Update});
}

void StillBeneathViews::Update() {
    const ViewManager& views = ViewManager::Instance();
    // With an empty list of layers this is false, so the node is not held still.
    Node().SetStill(std::ranges::any_of(
        layers->layerNames, [&](const std::string& layer) { return views.GetViewCountInLayer(layer) > 0; }));
}

void StillBeneathViews::Describe(Fields<StillBeneathViews>& fields) {
    fields.Add("layers", &StillBeneathViews::layers);
}

} // namespace Nuvo
