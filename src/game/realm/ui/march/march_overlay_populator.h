#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/realm/model/realm_service.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class AbstractTimerTracker;

/// Lists the marches that concern the player. One tab has the player's own marches and those that attack the player,
/// and the other has the rallies of both sides. The first tab can also show an unused march slot, or how to get more
/// slots.
class MarchOverlayPopulator final : public TabMetricsViewPopulator {
public:
    static constexpr const char* MY_SOLO_MARCH_LIST_KEY = "march_list";
    static constexpr const char* INCOMING_SOLO_MARCH_LIST_KEY = "marching_incoming_list";
    static constexpr const char* CLAN_RALLY_MARCH_LIST_KEY = "rally_marching_list";
    static constexpr const char* ENEMY_RALLY_MARCH_LIST_KEY = "rally_incoming_list";

    static void Describe(Fields<MarchOverlayPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;
    void DropReferences() override;

private:
    using Marches = RealmService::Marches;
    using TabRef = Ref<MarchTabWidgetDataHelper>;
    using GetMarchWidgetData = DictionaryRef (MarchOverlayPopulator::*)(const Ref<March>&) const;
    using MarchPredicate = std::function<bool(const Ref<March>&)>;

    void PopulateTabs();
    /// Creates a tab with one subtab for the player's side and one for the enemies. If the tab exists already, only its
    /// badge is updated, so that the selected subtab stays.
    static void PopulateTab(TabRef& tab, const LocalizedString& title, const std::string& tabAddress,
                            const std::string& pageAddress, const TabRef& ourSubTab, const TabRef& enemySubTab);
    /// Fills the subtab with one cell for each of `marches`. Also saves whether one of them needs the player's
    /// attention, because this can decide which tab or subtab opens first.
    TabRef PopulateSubTab(const LocalizedString& tabTitle, const char* marchListKey,
                          const std::string& tabPagePrefabAddress, const Marches& marches,
                          GetMarchWidgetData getMarchWidgetData, const MarchPredicate& needsAttention);

    TabRef PopulateMySoloMarches();
    /// The player may have the extra slot for marches only for a limited time. Shows the remaining time in the cell of
    /// a free slot. If no slot is free, shows it in the cell of a march.
    void PopulateExtraSlot(MarchTabWidgetDataHelper& tab, const Marches& marches, int slots);
    static void PopulateSlotTimer(const DictionaryRef& cell, bool showsTimer, bool isExpired,
                                  const Ref<AbstractTimerTracker>& timer);
    void ObserveExtraSlotExpiry(const Ref<AbstractTimerTracker>& timer);

    // The next functions build the cells of the lists.

    DictionaryRef GetMySoloMarchWidgetData(const Ref<March>& march) const;
    DictionaryRef GetEnemySoloMarchWidgetData(const Ref<March>& march) const;
    DictionaryRef GetOurRallyMarchWidgetData(const Ref<March>& march) const;
    DictionaryRef GetEnemyRallyMarchWidgetData(const Ref<March>& march) const;
    DictionaryRef GetRallyMarchWidgetData(const Ref<March>& march, bool isOurRally) const;

    void OnLocateMarch(const Ref<March>& march);
    void OnCancelMarch(const Ref<March>& march);
    void OnRecallMarch(const Ref<March>& march);
    /// Marks the player's marches that wait in a lobby as seen, so that their cells have no badge any more.
    void AcknowledgeBadges();

    std::string tabWidgetPrefabSolo;
    std::string tabWidgetPrefabRally;
    std::string tabWidgetSubPrefab;
    std::string tabPageWidgetRazezePrefab;
    std::string tabPageWidgetRazezeMarchingPrefab;
    std::string tabPageWidgetRazezeIncomingPrefab;
    std::string tabPageWidgetRallyPrefab;
    std::string tabPageWidgetRallyMarchingPrefab;
    std::string tabPageWidgetRallyIncomingPrefab;
    LocalizedString soloMarchTabTitle;
    LocalizedString rallyMarchTabTitle;
    LocalizedString mySoloMarchTabTitle;
    LocalizedString incomingSoloMarchTabTitle;
    LocalizedString ourRallyMarchTabTitle;
    LocalizedString enemyRallyMarchTabTitle;
    ViewLayerPair marchLootPopup;
    ViewLayerPair rallyDetailViewLayerPair;
    ViewLayerPair insufficientMarchSlotViewLayerPair;
    Ref<SiteConfig> siteConfig;

    TabRef soloMarchTab;
    TabRef rallyMarchTab;
    /// Maps the key of each list, such as `MY_SOLO_MARCH_LIST_KEY`, to the subtab with this list.
    Dictionary<std::string, TabRef> subTabsByListKey;
    Ref<AbstractTimerTracker> extraSlotExpiryTimer;
    ObservationSet extraSlotExpiryObservation;
};

} // namespace Pellory
