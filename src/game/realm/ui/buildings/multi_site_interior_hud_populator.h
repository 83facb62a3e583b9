#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/scene/interior/timed_refresh.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct MultiSite;

/// The controls that lie over the interior of a building. They show the building's name, its visitors, and whether
/// heroes of the player are on the way there. A button takes the player back to the city.
class MultiSiteInteriorHudPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<MultiSiteInteriorHudPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    /// Reads the arguments. The only one is the building.
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void ExitToRealm();
    void OnSeeVisitors();
    void OnMarchPreview(const ListRef& args);

    void RefreshVisitors();
    void PopulateIncomingMarches();

    ViewLayerPair allVisitorsViewPair;
    ViewLayerPair marchPreviewPair;

    Ref<MultiSite> multiSite;
    RealmCoordinate xy = RealmCoordinate::Empty();
    TimedRefresh scheduledRefresh;
    bool isLeaving = false;
};

} // namespace Pellory
