#pragma once

#include "game/chat/records/notice.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/realm/records/world_pve.h"
#include "runtime/hash_set.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

enum class EncounterParticipantType;
struct EncounterReport;
struct ResourceGathering;
struct RewardDumping;

/// Lists the player's reports from the city, the latest first: about fights, and about visits to jobs and funds. Each
/// cell belongs to a notice. If the client lacks the report for a notice, it requests the report from the server.
class ReportListDialogPopulator final : public ViewWidgetPopulator {
public:
    static const HashSet<NoticeType> REPORTABLE_NOTICE_TYPES;

    static void Describe(Fields<ReportListDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void OnNoticesUpdate();
    void FetchMissingReports();
    void OnReportsUpdate();
    void OnCellSelected(const ListRef& args);

    /// Returns the report to which the notice belongs. Null if the store lacks it, or if the hero's visit to the job or
    /// fund has not ended.
    static Ref<Object> GetReportForNotice(const Notice& notice);
    DictionaryRef CellFor(const Notice& notice) const;
    DictionaryRef GetLoadingReportWidgetData(bool isVisitInStore) const;
    DictionaryRef ProcessEncounterReport(const Ref<EncounterReport>& report) const;
    DictionaryRef ProcessResourceGathering(const ResourceGathering& gathering) const;
    DictionaryRef ProcessRewardDumping(const RewardDumping& dumping) const;

    static std::string GetEncounterReportTitle(const EncounterReport& report, const std::string& attackerLabel);
    std::string GetIconAddress(const EncounterReport& report, std::optional<int> opponentGroupId,
                               EncounterParticipantType opponentType) const;

    ViewLayerPair encounterCellSelectionTarget;
    ViewLayerPair gatheringCellSelectionTarget;
    ViewLayerPair dumpingCellSelectionTarget;
    std::string adversarialEncounterIconAddress;
    std::string collaborativeEncounterDefaultIconAddress;
    std::string gatheringDefaultIconAddress;
    std::string rallyIconAddress;
    std::string dumpingDefaultIconAddress;
    std::string defaultIconAddress;

    /// The notices of the cells, in the same order.
    std::vector<Ref<Notice>> notices;
    int callsUnderWay = 0;
    /// Whether any of the calls that `FetchMissingReports` made last has failed.
    bool hasCallFailed = false;
    int lastId = 0;
};

} // namespace Pellory
