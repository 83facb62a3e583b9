#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/scene/interior/timed_refresh.h"
#include "observation/observable_object.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct MultiSite;

/// Shows the name and the visitors of a building. From here, the player can go inside or send a hero to the lobby.
class BuildingPreviewPopulator final : public ViewWidgetPopulator {
public:
    using ZoneObservable = ObservableObject<std::optional<int>>;

    /// Builds the arguments of the view. The view follows changes of `zone`, which may be destroyed while the view is
    /// open. `onDisappear` runs when the view has been covered or dismissed.
    static ListRef BuildArgs(int interiorType, const Handle<ZoneObservable>& zone, const Ref<MultiSite>& building,
                             const Callback<>& onDisappear);

    static void Describe(Fields<BuildingPreviewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void OnMultiSiteUpdate(const Ref<MultiSite>& oldBuilding, const Ref<MultiSite>& newBuilding);
    void RefreshMultiSiteInfo();
    std::optional<int> Zone() const { return zoneObservable ? zoneObservable->Val() : std::nullopt; }

    void MarchToLobby();
    void GoInside();
    void OnDidTransition(TransitionType transition);

    ViewLayerPair multiSiteListViewLayerPair;
    ViewLayerPair marchSelectViewLayerPair;
    int maxVisitorsDisplayed = 6;

    int interiorType = 0;
    Handle<ZoneObservable> zoneObservable;
    Ref<MultiSite> multiSite;
    RealmCoordinate xy = RealmCoordinate::Empty();
    Callback<> onDisappear;
    TimedRefresh scheduledRefresh;
    /// Whether the interior is being loaded while the view is open, in case the player goes inside.
    bool isPreloading = false;
    bool multiSiteEntered = false;
};

} // namespace Pellory
