#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Explains how to meet heroes, and leads to the store.
class RazezeHelpPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<RazezeHelpPopulator>& fields);

protected:
    void RuntimeInitialize() override { AddCallback("on_confirm", &RazezeHelpPopulator::OnConfirm); }

private:
    void OnConfirm();

    ViewLayerPair storeDialog;
};

} // namespace Pellory
