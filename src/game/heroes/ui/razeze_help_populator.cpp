/*
 * Shows a help view whose confirm button opens the dialog configured as `storeDialog`.
 */
#include "engine/data/type_registry.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/common/ui/view_widget_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {
namespace {

/// Explains how to meet heroes. A button opens the shop.
class RazezeHelpPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<RazezeHelpPopulator>& fields);

protected:
    // Registered once at initialization; the name must match the one that the view's button
    // triggers.
    void RuntimeInitialize() override { AddCallback("on_confirm", &RazezeHelpPopulator::OnConfirm); }

private:
    void OnConfirm();

    // Has no default here; its value comes through the field that `Describe` adds.
    ViewLayerPair storeDialog;
};

} // namespace

void RazezeHelpPopulator::OnConfirm() {
    // Reads `storeDialog` at the time of the tap and passes no arguments to the dialog.
    ViewPresentorUtility::PresentViewInFront(storeDialog);
}

void RazezeHelpPopulator::Describe(Fields<RazezeHelpPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("storeDialog", &RazezeHelpPopulator::storeDialog);
}

const Registration razezeHelpPopulator([](TypeRegistry& types) { types.Add<RazezeHelpPopulator>(); });

} // namespace Pellory
