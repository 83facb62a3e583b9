/*
 * Makes the view types known to the type registry, among them the manager, the layer table, the
 * input mask, the transition selectors and the safe area handlers. The layer table also brings two
 * address schemes, through which other data can refer to a single layer or to a group.
 */
#include "ui/views/view_registration.h"

#include "engine/data/type_registry.h"
#include "ui/views/input_mask.h"
#include "ui/views/safe_area_handlers.h"
#include "ui/views/still_beneath_views.h"
#include "ui/views/transition_selectors.h"
#include "ui/views/view_backdrop.h"
#include "ui/views/view_manager.h"
#include "ui/views/view_manager_layer_config.h"
#include "ui/views/view_manager_layer_handle.h"

namespace Nuvo {

void RegisterViewTypes(TypeRegistry& registry) {
    registry.Add<ViewManager>().Add<ViewManagerLayerHandle>().Add<ViewController>().Add<ViewLayerPairAsset>();
    // The schemes differ by one letter but yield different types. A key without a row throws in
    // the loader.
    registry.Add<ViewLayerTable>()
        .Scheme("layer:", &ViewLayerTable::LoadLayer)
        .Scheme("layers:", &ViewLayerTable::LoadGroup);
    registry.Add<CanvasRaycastTarget>().Add<InputMask>().Add<ViewBackdrop>().Add<StillBeneathViews>();
    registry.Add<TransitionActionStatic>()
        .Add<TransitionActionSelectorActionType>()
        .Add<TransitionActionSelectorStack>();
    registry.Add<SafeAreaLayoutGroupPadder>()
        .Add<SafeAreaRectTransformBounder>()
        .Add<SafeAreaTransformWithBackground>();
}

} // namespace Nuvo
