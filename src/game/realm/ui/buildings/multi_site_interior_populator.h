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

/// Fills the floors of a building as it is seen from inside: what is on each, and how much of that is left. The floors
/// that only this player has share a few slots after the others.
class MultiSiteInteriorPopulator final : public GenericWidgetPopulator {
public:
    /// What stands on a floor.
    enum class SlotType { None, Lobby, Collaborative, Adversarial, ResourceNode, RewardDump };

    /// Takes the camera to the rival whom the player is being led to.
    void NavigateToSiteIfNeeded();

    static void Describe(Fields<MultiSiteInteriorPopulator>& fields);

protected:
    /// The building, its interior type and its zone.
    void RuntimeSetup(const ValueList& args) override;
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void OnMultiSiteUpdate(const Ref<MultiSite>& oldBuilding, const Ref<MultiSite>& newBuilding);
    void ObserveNodes();

    void PopulateSlots();
    void AddSlot(const ValueList& slots, int z);
    ValueDictionary GetSlotData(int z) const;
    static SlotType GetSlotType(const Site& site);
    void UpdateSite(const Site& site, const ValueDictionary& slot) const;
    void OnActivitiesOnNodeUpdate(RealmKey nodeKey);
    /// Whoever does a job leaves less and less of it.
    void OnTick();
    /// When a floor that is still hidden will show.
    std::optional<DateTime> GetNextAppearance() const;

    Ref<Site> SiteAt(int z) const;
    void ShowSiteInfo(int z);

    int interiorSpecSlotCount = 0;
    int instancedSiteSlotCount = 0;
    Ref<SiteConfig> siteConfig;

    Ref<MultiSite> multiSite;
    RealmCoordinate xy = RealmCoordinate::Empty();
    int interiorType = 0;
    int zone = 0;
    HashSet<int> instancedSiteSlots;
    Dictionary<RealmKey, ValueDictionary> siteDataBySiteKey;
    ObservationSet nodeObservations;
    TimedRefresh refresh;
    /// The floor that the camera was last taken to.
    std::optional<int> targetTutorialPveZ;
};

} // namespace Pellory
