/*
 * Makes the shared interface types known to a registry in a single call, together with the wiring
 * and the methods that can be reached by name. Several of these types are also added by a
 * `Registration` object in their own source file, so a change to how such a type is registered
 * concerns both places.
 */
#include "game/common/ui/common_ui_types.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/bubble_popover_widget_populator.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/input_blocker.h"
#include "game/common/ui/input_validators.h"
#include "game/common/ui/pellory_button_child_widget_populator.h"
#include "game/common/ui/pellory_ui_booter.h"
#include "game/common/ui/pellory_view_constants.h"
#include "game/common/ui/search_item_popup_populator.h"
#include "game/common/ui/subview_widget_populator.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/common/ui/view_layer_pair_presenter.h"
#include "game/core/api/input_blocker_handle.h"

namespace Pellory {

void RegisterCommonUiTypes(TypeRegistry& registry) {
    // `Wire` and `Method` follow the `Add` of the type whose members they name, so keep these
    // chains together when adding a type.
    registry.Add<ViewWidgetPopulator>()
        .Wire(&ViewWidgetPopulator::Wire)
        .Method("StartViewPopulating", &ViewWidgetPopulator::StartViewPopulating)
        .Method("StopViewPopulating", &ViewWidgetPopulator::StopViewPopulating);
    registry.Add<SubviewWidgetPopulator>().Wire(&SubviewWidgetPopulator::Wire);
    registry.Add<TabMetricsViewPopulator>()
        .Add<BubblePopoverWidgetPopulator>()
        .Add<PelloryButtonChildWidgetPopulator>();

    registry.Add<PelloryViewConstants>();
    registry.Add<ViewLayerPairPresenter>().Method("PresentViewLayerPair",
                                                  &ViewLayerPairPresenter::PresentViewLayerPair);
    registry.Add<PelloryUIBooter>()
        .Method("LoadViews", &PelloryUIBooter::LoadViews)
        .Method("ClearViews", &PelloryUIBooter::ClearViews);

    registry.Add<AlertPopupController>().Add<AlertPopupPopulator>();
    registry.Add<ConfirmationPopupController>().Add<ConfirmationPopupPopulator>().Add<ConfirmationPopupTemplate>();
    registry.Add<SearchItemPopupPopulator>()
        .Method("DoSearch", &SearchItemPopupPopulator::DoSearch)
        .Method("ClearInputField", &SearchItemPopupPopulator::ClearInputField);
    // `AbstractInputBlocker` can't be created because its `BlockInput` is pure virtual, so only
    // the two concrete blockers are added, along with the type that their "handle" field holds.
    registry.Add<InputBlocker>().Add<InputBlockerGlobal>().Add<InputBlockerHandle>();
    registry.Scheme("validator:", &LoadInputValidator);
}

} // namespace Pellory
