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

/// A plot of the map: what stands there, how the player's own marches are doing there, and who can be seen before a
/// building of several floors. It comes with its block, and shows nothing until it is given a site.
class RealmPositionActor final : public AbstractWidgetPopulator, public ISiteActor {
public:
    static constexpr const char* DEFAULT_MULTI_SITE_NAME = "Multisite";

    /// Null clears the plot.
    void UpdateModel(const Ref<MultiSite>& newSite);
    void SetZone(int zone);

    /// Its tile, counted from the block's bottom left one, and then in the realm.
    RealmCoordinate RelativeCoordinate() const { return {relativeCoordX, relativeCoordY}; }
    RealmCoordinate Coordinate() const;
    const Ref<MultiSite>& GetMultiSite() const { return multiSite; }
    /// Raised after `UpdateModel`, and when the only site is replaced.
    SceneEvent<> onSiteChanged{this};

    /// Opens the view for what stands here. `releaseCamera` is called when it closes.
    void ShowSiteUI(const Handle<Camera>& focusCamera, const Callback<>& releaseCamera);
    void DismissSiteUI();

    void StartPopulating() override;
    void StopPopulating() override;

    void ProcessAndObserveZoneData(const ObserverCallback<>& onZoneUpdated) override;
    void StopObservingZoneData(const ObserverCallback<>& onZoneUpdated) override;
    int GetInteriorType() const override { return interiorType; }
    std::optional<int> GetZone() const override { return zoneObservable.Val(); }

    /// For logs.
    std::string CreateSiteName() const;

    static void Describe(Fields<RealmPositionActor>& fields);
    static void Wire(RealmPositionActor& actor);

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    void Present(const ViewLayerPair& view, const ValueList& arguments, const Callback<>& releaseCamera);

    void ShowSites();
    Routine ReplaceSites();
    void LoadLabels();
    void UpdateSite();
    void UpdateBuilding();
    std::string CreateMultiSiteName() const;

    void OnUserMarchUpdate();
    void ShowNoMarches();
    /// Ours change with the leader of the rally that they have joined.
    void ObserveRallyLeaders();
    void Classify(const Ref<March>& march);
    void DescribeFight(const March& march);

    void UpdateMultiSiteVisitors();
    void AssignVisitors(const std::vector<Ref<March>>& marches);
    Routine RefreshVisitorsAt(DateTime time);

    int relativeCoordX = 0;
    int relativeCoordY = 0;
    /// Of a building of several floors.
    int interiorType = 0;
    Ref<SiteConfig> siteConfig;
    Ref<OverlayIconConfig> overlayIconConfig;
    /// The address of what shows the site's name and the news from it.
    std::string labels;
    bool hasLabels = false;
    /// Those beneath its node.
    std::vector<Handle<RealmSiteVisitor>> visitorRazezeSlots;

    Ref<MultiSite> multiSite;
    /// The only one here; null for a building.
    Ref<Site> singleSite;
    TimedRefresh shieldRefresh;
    ObservableObject<std::optional<int>> zoneObservable;
    std::optional<ViewHash> citySiteViewHash;

    ObservationSet rallyObservations;
    HashSet<RealmKey> observedInitiatorMarches;
    Ref<RunningRoutine> refreshRoutine;
    Dictionary<RealmKey, int> marchKeyToVisitorSlot;
};

} // namespace Pellory
