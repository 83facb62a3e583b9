#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "game/realm/records/realm_key.h"
#include "game/realm/scene/interior/timed_refresh.h"
#include "runtime/hash_set.h"
#include "ui/widgets/generic_widget_populator.h"

namespace Pellory {

struct MultiSite;
struct Site;
struct SiteConfig;

/// Shows the floors of a building from inside. The signs on the floors show what is there and, for example, how much
/// health a rival has left. The number of instanced floors that can be shown at once is limited.
class MultiSiteInteriorPopulator final : public GenericWidgetPopulator {
public:
    /// The kind of site on a floor.
    enum class SlotType { None, Lobby, Collaborative, Adversarial, ResourceNode, RewardDump };

    /// Moves the camera to the rival to whom the player is being guided, if this rival is in the building. While the
    /// target and its floor stay the same, further calls don't move the camera there again.
    void NavigateToSiteIfNeeded();

    static void Describe(Fields<MultiSiteInteriorPopulator>& fields);

protected:
    /// Reads the arguments: the building, its interior type and its zone.
    void RuntimeSetup(const ListRef& args) override;
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void OnMultiSiteUpdate(const Ref<MultiSite>& oldBuilding, const Ref<MultiSite>& newBuilding);
    void ObserveJobs();

    void PopulateSlots();
    void AddSlot(const ListRef& slots, int z);
    DictionaryRef GetSlotData(int z) const;
    static SlotType GetSlotType(const Site& site);
    void UpdateSlot(const DictionaryRef& slot, const Site& site) const;
    void UpdateJob(RealmKey siteKey);
    /// Updates the jobs at which somebody works, because the amount that is left there falls steadily.
    void OnTick();
    /// Returns the time at which the first invisible site becomes visible. Null if there is no such site.
    std::optional<DateTime> GetNextAppearance() const;

    Ref<Site> SiteAt(int z) const;
    void ShowSiteInfo(int z);

    int permanentFloorCount = 0;
    int instancedSiteSlotCount = 0;
    Ref<SiteConfig> siteConfig;

    Ref<MultiSite> multiSite;
    RealmCoordinate xy = RealmCoordinate::Empty();
    int interiorType = 0;
    int zone = 0;
    HashSet<int> instancedSiteSlots;
    Dictionary<RealmKey, DictionaryRef> slotsBySiteKey;
    ObservationSet jobObservations;
    TimedRefresh scheduledRefresh;
    /// The floor of the rival to whom the player is being guided, and to whom the camera has already moved. Null if
    /// there is no such rival in this building.
    std::optional<int> guidedRivalZ;
};

} // namespace Pellory
