#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/realm/records/realm_coordinate.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// A free plot, to which the player can move their home.
class TeleportUsePopulator final : public ViewWidgetPopulator {
public:
    /// The action runs once the view has closed.
    static ValueList BuildArgs(int x, int y, const Callback<>& dismissAction = {});

    static void Describe(Fields<TeleportUsePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    static constexpr int REQUIRED_TELEPORT_COUNT = 1;

    void Refill();
    void OnTeleport();
    void Teleport();
    void OnItemDetail();
    void OnDidTransition(TransitionType transition);

    ViewLayerPair itemDetailView;
    LocalizedString confirmTeleportTitle;
    LocalizedString confirmTeleportMessage;

    RealmCoordinate destination = RealmCoordinate::Empty();
    Callback<> dismissAction;
    /// 0 when the tables have no such item.
    int teleportCounterUnitId = 0;
};

} // namespace Pellory
