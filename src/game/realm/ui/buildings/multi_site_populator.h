#pragma once

#include "foundation/localization/localized_string.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/scene/interior/timed_refresh.h"
#include "game/realm/ui/closing_view_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct March;
struct MultiSite;
struct SiteConfig;

/// Shows a building that has no interior scene, as a list of the visitors in its lobby and the sites on its floors.
class MultiSitePopulator final : public ClosingViewPopulator {
public:
    /// Builds the arguments of the view. `onDismissed` runs once, when the view closes.
    static ListRef BuildArgs(const Ref<MultiSite>& building, const Callback<>& onDismissed = {});

    static void Describe(Fields<MultiSitePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void OnMultiSiteUpdate();
    void OnSitesUpdate();
    void OnVisitorsUpdate();
    void OnUserMarchUpdate();

    void PopulateVisitors();
    void PopulateSites();
    void UpdateHeroActivity();
    void UpdateList();

    void OpenSite(const ListRef& args);
    void OnSeeAllVisitors();
    void OnGoSee(const Ref<March>& march);

    Ref<SiteConfig> siteConfig;
    int visitorCountToDisplay = 3;
    LocalizedString visitorSectionTitle;
    LocalizedString sitesSectionTitle;
    ViewLayerPair allVisitorsViewPair;
    ViewLayerPair visitorPreviewView;

    /// Null if the building has no sites any more.
    Ref<MultiSite> multiSite;
    RealmCoordinate xy = RealmCoordinate::Empty();
    ObservationSet buildingObservations;
    TimedRefresh scheduledRefresh;

    ListRef siteList;
    ListRef visitorList;
    // This and the next member contain the cells that show a site or a visitor.
    Dictionary<int, DictionaryRef> siteRowsByFloor;
    Dictionary<int64_t, DictionaryRef> visitorsByMarchId;
};

} // namespace Pellory
