#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/realm/model/realm_service.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class AbstractTimerTracker;

/// Every march that concerns the player: their own and those that come at them, and the same for rallies. Under their
/// own it shows the march slots.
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
    using Tab = Ref<MarchTabWidgetDataHelper>;
    using GetMarchWidgetData = ValueDictionary (MarchOverlayPopulator::*)(const Ref<March>&) const;
    using TabFocusFilter = std::function<bool(const Ref<March>&)>;

    void PopulateTabs();
    /// Of the player's side and the other one. It is made only once, and so is the choice of what shows first.
    static void PopulateTab(Tab& tab, const LocalizedString& title, const std::string& tabAddress,
                            const std::string& pageAddress, const Tab& ours, const Tab& theirs);
    Tab PopulateMarchSubTabData(const LocalizedString& tabTitle, const char* marchListKey,
                                const std::string& tabPagePrefabAddress, const Marches& marches,
                                GetMarchWidgetData getMarchWidgetData, const TabFocusFilter& tabFocusFilter);

    Tab PopulateMySoloMarches();
    /// It shows until when the player has the slot: by itself, or with the march that uses it.
    void PopulateExtraSlot(MarchTabWidgetDataHelper& tab, const Marches& marches, int slots);
    static void PopulateSlotTimer(const ValueDictionary& cell, bool hasTimer, bool isExpired,
                                  const Ref<AbstractTimerTracker>& timer);
    void ObserveSlotTimer(const Ref<AbstractTimerTracker>& timer);

    // Their rows.

    ValueDictionary GetMySoloMarchWidgetData(const Ref<March>& march) const;
    ValueDictionary GetEnemySoloMarchWidgetData(const Ref<March>& march) const;
    ValueDictionary GetOurRallyMarchWidgetData(const Ref<March>& march) const;
    ValueDictionary GetEnemyRallyMarchWidgetData(const Ref<March>& march) const;
    ValueDictionary GetRallyMarchWidgetData(const Ref<March>& march, bool isOurRally) const;

    void OnLocateMarch(const Ref<March>& march);
    void OnCancelMarch(const Ref<March>& march);
    void OnRecallMarch(const Ref<March>& march);
    /// What the player has seen idling needs no badge any more.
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

    Tab soloMarchTabData;
    Tab rallyMarchTabData;
    /// By the keys of their lists.
    Dictionary<std::string, Tab> marchesSubTabData;
    Ref<AbstractTimerTracker> slotTimerTracker;
    ObservationSet slotTimerObservation;
};

} // namespace Pellory
