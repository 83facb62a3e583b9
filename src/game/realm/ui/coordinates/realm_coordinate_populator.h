#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/scene/realm_display_mode.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class RealmCameraController;

/// The city's own controls: the tile in the middle of the screen, which leads to the pins, and the minimap's button.
class RealmCoordinatePopulator : public ViewWidgetPopulator {
public:
    static void Describe(Fields<RealmCoordinatePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void UpdateCoordinate();
    void UpdateChatHitbox();
    void OnDisplayModeChanged(RealmDisplayMode mode);
    void OnMinimap();

    ViewLayerPair realmCoordInputView;
    Handle<RealmCameraController> realmCameraController;
    /// As last shown; at first, no tile that there could be.
    RealmCoordinate previous{INT32_MIN, INT32_MIN};
};

} // namespace Pellory
