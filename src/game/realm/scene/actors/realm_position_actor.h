#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "game/realm/records/realm_key.h"
#include "game/realm/scene/actors/site_actor.h"
#include "game/realm/scene/interior/timed_refresh.h"
#include "observation/observable_object.h"
#include "runtime/hash_set.h"
#include "ui/views/view_hash.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Engine {
class Camera;
}

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

class RealmSiteVisitor;
struct March;
struct MultiSite;
struct OverlayIconConfig;
struct Site;
struct SiteConfig;

/// A plot on the map. It shows the site that stands on it, and what the player's marches are doing there. In front of a
/// building with several floors, it also shows some of the heroes who are inside.
class RealmPositionActor final : public AbstractWidgetPopulator, public ISiteActor {
public:
    static constexpr const char* DEFAULT_MULTI_SITE_NAME = "Multisite";

    /// Shows the tile's sites, which `newSite` contains, on the plot. Null clears the plot.
    void UpdateModel(const Ref<MultiSite>& newSite);
    void SetZone(int zone);

    /// Returns the plot's tile, relative to the bottom left tile of its block of scenery. `Coordinate` returns the tile
    /// in the whole city.
    RealmCoordinate RelativeCoordinate() const { return {relativeCoordX, relativeCoordY}; }
    RealmCoordinate Coordinate() const;
    const Ref<MultiSite>& GetMultiSite() const { return multiSite; }
    /// Invoked whenever the site on the plot may have changed.
    SceneEvent<> onSiteChanged{this};

    /// Usually opens a view about this plot, such as the menu of its site. `releaseCamera` runs when the camera can
    /// leave the plot, for example after the view has closed. It no longer runs after `DismissSiteUI`.
    void ShowSiteUI(const Handle<Camera>& focusCamera, const Callback<>& releaseCamera);
    void DismissSiteUI();

    void StartPopulating() override;
    void StopPopulating() override;

    void ProcessAndObserveZoneData(const ObserverCallback<>& onZoneUpdated) override;
    void StopObservingZoneData(const ObserverCallback<>& onZoneUpdated) override;
    int GetInteriorType() const override { return interiorType; }
    std::optional<int> GetZone() const override { return zoneObservable.Val(); }

    /// Returns a name for log messages.
    std::string CreateSiteName() const;

    static void Describe(Fields<RealmPositionActor>& fields);
    static void Wire(RealmPositionActor& actor);

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    void Present(const ViewLayerPair& view, const ListRef& arguments, const Callback<>& releaseCamera);
    /// Whether the view that `ShowSiteUI` has opened may still release the camera.
    bool HasCameraFocus() const;

    void ShowSites();
    Routine ShowNewSitesAfterThisFrame();
    void LoadLabels();
    void UpdateSite();
    void UpdateBuilding();
    std::string CreateMultiSiteName() const;
    bool IsBuildingPlot() const { return interiorType != 0; }

    void OnUserMarchUpdate();
    void ShowNoMarches();
    /// Observes the leaders' marches of the rallies with which the player's heroes have left, because these heroes are
    /// shown where the leaders' marches go.
    void ObserveRallyLeaders();
    /// Writes what the march is doing on this plot into the widget data. Null stands for no march.
    void ShowMarchState(const Ref<March>& march);
    void DescribeFight(const March& march);

    void UpdateMultiSiteVisitors();
    void AssignVisitors(const std::vector<Ref<March>>& marches);
    Routine RefreshVisitorsAt(DateTime time);

    int relativeCoordX = 0;
    int relativeCoordY = 0;
    /// The interior type of the building with several floors on this plot. It determines the building's name and look.
    /// 0 if there is no such building.
    int interiorType = 0;
    Ref<SiteConfig> siteConfig;
    Ref<OverlayIconConfig> overlayIconConfig;
    /// The address of the node with the site's name and the icons for the player's marches.
    std::string labelsAddress;
    bool hasLabels = false;
    /// The child nodes in front of the building that show some of the heroes who are inside.
    std::vector<Handle<RealmSiteVisitor>> visitorRazezeSlots;

    Ref<MultiSite> multiSite;
    /// The site on this plot. Null if there is no site, or if there are several.
    Ref<Site> singleSite;
    TimedRefresh shieldRefresh;
    ObservableObject<std::optional<int>> zoneObservable;
    /// The view that `ShowSiteUI` has opened.
    std::optional<ViewHash> openSiteView;

    ObservationSet rallyObservations;
    HashSet<RealmKey> observedLeaderKeys;
    Ref<RunningRoutine> refreshRoutine;
    Dictionary<RealmKey, int> marchKeyToVisitorSlot;
};

} // namespace Pellory
