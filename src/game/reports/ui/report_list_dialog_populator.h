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

/// What has become of the player's heroes in the city, newest first: their fights, gatherings and dumpings. A notice
/// tells of each, and what is missing of its report is asked for.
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
    void OnCellSelected(const ValueList& args);

    /// Null while the store lacks it, or when it is of something that has not ended.
    static Ref<Object> GetReportForNotice(const Notice& notice);
    ValueDictionary RowFor(const Notice& notice) const;
    ValueDictionary GetLoadingReportWidgetData(bool isErrandKnown) const;
    ValueDictionary ProcessEncounterReport(const Ref<EncounterReport>& report) const;
    ValueDictionary ProcessResourceGathering(const ResourceGathering& gathering) const;
    ValueDictionary ProcessRewardDumping(const RewardDumping& dumping) const;

    static std::string GetEncounterReportTitle(const EncounterReport& report, const std::string& attackerLabel);
    std::string GetIconAddress(const EncounterReport& report, std::optional<int> opponentGroupId,
                               EncounterParticipantType opponentType) const;

    ViewLayerPair encounterCellSelectionTarget;
    ViewLayerPair gatheringCellSelectionTarget;
    ViewLayerPair dumpingCellSelectionTarget;
    std::string adversarialEncounterIconAddress;
    std::string collaborativeEncounterDefaultIconAddress;
    std::string gatheringDefaultIconAddress;
    std::string reinforceReportDefaultIconAddress;
    std::string dumpingDefaultIconAddress;
    std::string defaultIconAddress;

    /// One for each row.
    std::vector<Ref<Notice>> notices;
    int callsUnderWay = 0;
    /// Of the last ones.
    bool hasCallFailed = false;
    int lastId = 0;
};

} // namespace Pellory
