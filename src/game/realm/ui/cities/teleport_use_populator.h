#pragma once

#include "foundation/localization/localized_string.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/ui/closing_view_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Shows a free plot in the city, to which the player can move their home.
class TeleportUsePopulator final : public ClosingViewPopulator {
public:
    /// Builds the arguments of the view. `onDismissed` runs when the view has closed.
    static ListRef BuildArgs(int x, int y, const Callback<>& onDismissed = {});

    static void Describe(Fields<TeleportUsePopulator>& fields);

protected:
    void AddCallbacks() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    static constexpr int REQUIRED_TELEPORT_COUNT = 1;

    void Refill();
    void OnTeleport();
    void Teleport();
    void OnItemDetail();

    ViewLayerPair itemDetailView;
    LocalizedString confirmTeleportTitle;
    LocalizedString confirmTeleportMessage;

    RealmCoordinate destination = RealmCoordinate::Empty();
    /// The id of the item that moves a home. 0 if the tables have no such item.
    int teleportCounterUnitId = 0;
};

} // namespace Pellory
