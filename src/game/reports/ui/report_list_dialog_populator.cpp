/*
 * Turns the notices of the combat category into the cells of a list, and opens a report when its
 * cell is tapped. A change of the notices runs `OnNoticesUpdate`, which collects and sorts them,
 * requests the reports that the store lacks, and has `OnReportsUpdate` build the cells. Answers to
 * these calls and changes in the store run `OnReportsUpdate` again. Cells and taps share
 * `notices`: a cell's index is that of its notice. `callsUnderWay` and `hasCallFailed` decide what
 * a cell without a report says, so they must be up to date before the cells are built.
 */
#include "game/reports/ui/report_list_dialog_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/chat/model/notice_store.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/reward_dump.h"
#include "game/reports/model/encounter_api.h"
#include "game/reports/model/realm_activity_report_store.h"
#include "game/reports/ui/encounter_report_ui_utility.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Facts = EncounterModelExtensions;
using ReportUI = EncounterReportUIUtility;
using Ids = HashSet<int64_t>;

/// How many reports one call requests at most.
constexpr size_t idsPerCall = 50;

const LocalizedString withdrawFromRivalTitle("You chickened out on collaboration!");
// {0} is the attacker's label. If the player is the main attacker, that is "You", which gives "You
// chickened out on drama!".
const LocalizedString adversarialWithdrawTitle("{0} chickened out on drama!");
constexpr const char* successTitleColor = "#D63EC6";
constexpr const char* failureTitleColor = "#638075";
/// The view spells this key in the same way.
constexpr const char* viewedColorKey = "viewd_colour";
constexpr const char* viewedReportColor = "#e4e3e7";
constexpr const char* unviewedReportColor = "#ffffff";

/// The titles of reports about fights. The three indexes say whether the fight was a rally, whether the player's side
/// attacked, and whether it won.
constexpr const char* defaultAdversarialEncounterTitle[2][2][2] = {
    {{"You were in drama and lost!", "You were in drama and won!"},
     {"You caused drama and lost!", "You caused drama and won!"}},
    {{"You were in crew drama and lost!", "You were in crew drama and won!"},
     {"You caused crew drama and lost!", "You caused crew drama and won!"}}};

// Splits the ids into consecutive batches and runs `call` on each before it returns. 120 ids give
// batches of 50, 50 and 20, and an empty set gives no call.
template <class Call>
void CallInBatches(const Ids& ids, Call call) {
    const std::vector<int64_t> allIds = ids.ToVector();
    for (size_t start = 0; start < allIds.size(); start += idsPerCall) {
        const size_t end = std::min(start + idsPerCall, allIds.size());
        // The round brackets matter. With braces, the deduced vector would hold the two iterators
        // instead of the ids between them.
        const std::vector batch(allIds.begin() + static_cast<ptrdiff_t>(start),
                                allIds.begin() + static_cast<ptrdiff_t>(end));
        call(batch);
    }
}

template <class Report>
Ref<Report> IfEnded(const Ref<Report>& report) {
    return report && report->IsEnded() ? report : nullptr;
}

/// Whether the notice is about a hero's visit to a job or fund, and the store has a record of this visit. The visit may
/// not have ended yet.
bool IsVisitInStore(const Notice& notice) {
    // Unlike `GetReportForNotice`, this doesn't ask whether the visit has ended. If this is true
    // while that returns null, the store's record is of a visit without an end.
    const RealmActivityReportStore& store = RealmActivityReportStore::Instance();
    switch (notice.type) {
    case NoticeType::GATHERING: return store.resourceGatheringsByInstanceId.Contains(notice.GatheringInstanceId());
    case NoticeType::DUMPING: return store.rewardDumpingsByInstanceId.Contains(notice.DumpingInstanceId());
    default: return false;
    }
}

std::string LocationText(int x, int y) {
    return Format(LocalizedString("Location: {0}, {1}"), x, y);
}

/// Returns the widget data that cells for visits to jobs and cells for visits to funds have in common.
DictionaryRef CellOfVisit(const std::string& activity, bool isSuccess, const std::string& place) {
    // The callers still have to add the icon, the time, the location and the viewed colour, which
    // the cells of fights have too.
    return {{"report_title", ReportUI::GetSummaryCaption(activity, ReportUI::GetResultBasedOnSuccess(isSuccess))},
            {"title_color", isSuccess ? successTitleColor : failureTitleColor},
            {"report_subtitle", Format(LocalizedString("at {0}"), place)},
            {"enable_pve_tier_rewards", false},
            {"reward_tier", 0},
            {"enable_reward_icon", false},
            {"enable_negative_reward_icon", false},
            {"enable_lost", !isSuccess},
            {"is_pvp", false}};
}

} // namespace

// The first three types share the `default` and `else` branches below, which read the combat
// instance id. A new type with another kind of id needs its own branch in `GetReportForNotice` and
// in `FetchMissingReports`.
const HashSet<NoticeType> ReportListDialogPopulator::REPORTABLE_NOTICE_TYPES{
    NoticeType::COMBAT, NoticeType::DEFENDED_CITY_UNDER_ATTACK, NoticeType::OFFENSIVE_REINFORCEMENT,
    NoticeType::GATHERING, NoticeType::DUMPING};

void ReportListDialogPopulator::RuntimeInitialize() {
    widgetData["PageTitle"] = LocalizedString("Reports");
    widgetData["reports"] = ListRef();
    AddCallback("on_cell_selected", &ReportListDialogPopulator::OnCellSelected);
}

void ReportListDialogPopulator::StartRuntimePopulating() {
    RealmActivityReportStore& reports = RealmActivityReportStore::Instance();
    // The three containers share one callback, because their changes only require new cells. The
    // notices need more: `OnNoticesUpdate` also requests reports. It runs at once here, so the
    // first list doesn't wait for a change.
    const ObserverCallback<> onReports{this, &ReportListDialogPopulator::OnReportsUpdate};
    observations.Observe(reports.encounterReports, onReports);
    observations.Observe(reports.resourceGatheringsByInstanceId, onReports);
    observations.Observe(reports.rewardDumpingsByInstanceId, onReports);
    CallNowAndOnChange(&ReportListDialogPopulator::OnNoticesUpdate,
                       NoticeStore::Instance().notices.at(NoticeCategory::COMBAT));
}

// Starts from an empty list at each change, so notices that have gone lose their cells. `lastId`,
// in contrast, is kept between runs and can only grow.
void ReportListDialogPopulator::OnNoticesUpdate() {
    notices.clear();
    for (const auto& [id, notice] : NoticeStore::Instance().notices.at(NoticeCategory::COMBAT)) {
        // `lastId` marks all notices up to this one as seen. It includes notices that have no report, because they
        // would otherwise stay unread, and the badge would never disappear.
        lastId = std::max(lastId, id);
        if (REPORTABLE_NOTICE_TYPES.Contains(notice->type))
            notices.push_back(notice);
    }
    // The arguments are swapped to put the latest first: timestamps 100, 300, 200 become 300, 200,
    // 100.
    Sort(notices, [](const Ref<Notice>& a, const Ref<Notice>& b) { return Compare(b->timestamp, a->timestamp); });
    // This must come before `OnReportsUpdate`. It raises `callsUnderWay`, without which the cells
    // of missing fights would say that the reports have been deleted while they are being
    // requested.
    FetchMissingReports();
    NoticeStore::Instance().SetLastViewedId(NoticeCategory::COMBAT, lastId);
    OnReportsUpdate();
}

// Requests the report of each notice for which `GetReportForNotice` returns null. That includes
// visits which the store has but which hadn't ended, so a new answer can bring their end. The sets
// drop duplicates: two notices about the same fight lead to one request for its id.
void ReportListDialogPopulator::FetchMissingReports() {
    Ids encounters, gatherings, dumpings;
    for (const Ref<Notice>& notice : notices) {
        if (GetReportForNotice(*notice))
            continue;
        if (notice->type == NoticeType::GATHERING)
            gatherings.Add(notice->GatheringInstanceId());
        else if (notice->type == NoticeType::DUMPING)
            dumpings.Add(notice->DumpingInstanceId());
        else
            encounters.Add(notice->CombatInstanceId());
    }
    // Otherwise one failure would make cells say "This report couldn't be loaded." even after all
    // later calls have succeeded.
    hasCallFailed = false;
    // When this runs, the store has already received the reports in the answer. If it still lacks a report although the
    // call has succeeded, the server has deleted the report.
    const auto onCallEnded = [this](const auto&...) {
        // The count must fall first. After the last answer it is then 0 when the cells are built,
        // and a fight without a report stops showing "Loading report...".
        --callsUnderWay;
        OnReportsUpdate();
    };
    // Holds a copy of `onCallEnded`, because the answer can arrive after this method has returned
    // and its local variables are gone.
    const auto onCallFailed = [this, onCallEnded](const auto&...) {
        // Set before `onCallEnded`, which builds the cells from this flag.
        hasCallFailed = true;
        onCallEnded();
    };
    CallInBatches(encounters, [&](const std::vector<int64_t>& ids) {
        // Counted before the call, so that the count is right even if a callback runs at once. It
        // returns to 0 only if each call ends in exactly one of its two callbacks.
        ++callsUnderWay;
        EncounterAPI::GetEncounterReports(ids, /*limit=*/idsPerCall, {this, onCallEnded}, {this, onCallFailed},
                                          /*retry=*/true);
    });
    CallInBatches(gatherings, [&](const std::vector<int64_t>& ids) {
        ++callsUnderWay;
        WorldAPI::GetResourceGatherings(ids, {this, onCallEnded}, {this, onCallFailed}, /*retry=*/true);
    });
    CallInBatches(dumpings, [&](const std::vector<int64_t>& ids) {
        ++callsUnderWay;
        WorldAPI::GetRewardDumpings(ids, {this, onCallEnded}, {this, onCallFailed}, /*retry=*/true);
    });
}

// Builds one cell per notice, whether or not its report is there, in the order of `notices`.
// `OnCellSelected` depends on this to find the notice of a cell, so nothing may be left out or
// moved here.
void ReportListDialogPopulator::OnReportsUpdate() {
    const ListRef cells;
    for (const Ref<Notice>& notice : notices)
        cells.Add(CellFor(*notice));
    widgetData["reports"] = cells;
    widgetData["is_empty"] = cells.IsEmpty();
    SetDirty();
}

Ref<Object> ReportListDialogPopulator::GetReportForNotice(const Notice& notice) {
    const RealmActivityReportStore& store = RealmActivityReportStore::Instance();
    switch (notice.type) {
    case NoticeType::GATHERING: return IfEnded(store.resourceGatheringsByInstanceId.Get(notice.GatheringInstanceId()));
    case NoticeType::DUMPING: return IfEnded(store.rewardDumpingsByInstanceId.Get(notice.DumpingInstanceId()));
    default: return store.encounterReportsByInstanceId.Get(notice.CombatInstanceId());
    }
}

DictionaryRef ReportListDialogPopulator::CellFor(const Notice& notice) const {
    // The type of the report chooses the method that builds the cell. A null report matches none
    // of the types and gets the cell for missing reports.
    const Ref<Object> report = GetReportForNotice(notice);
    if (const auto encounter = report.As<EncounterReport>())
        return ProcessEncounterReport(encounter);
    if (const auto gathering = report.As<ResourceGathering>())
        return ProcessResourceGathering(*gathering);
    if (const auto dumping = report.As<RewardDumping>())
        return ProcessRewardDumping(*dumping);
    // If the store contains the visit, the record says that it hasn't ended yet. `GetReportForNotice` leaves out such
    // visits.
    return GetLoadingReportWidgetData(IsVisitInStore(notice));
}

DictionaryRef ReportListDialogPopulator::GetLoadingReportWidgetData(bool isVisitInStore) const {
    // A hero's visit to a job or fund has no report until it ends. After a failed call, the store may not know that the
    // visit has ended.
    const bool isVisitStillGoingOn = isVisitInStore && !hasCallFailed;
    // With 2 calls under way, the text is "Loading report..." even if a third has failed. With
    // none, a visit that the store has without an end still shows as loading, unless a call
    // failed. A fight missing from the store then shows as failed or deleted, depending on
    // `hasCallFailed`.
    const bool showsLoading = callsUnderWay > 0 || isVisitStillGoingOn;
    return {{"action_type_img", defaultIconAddress},
            {"report_title", LocalizedString(showsLoading    ? "Loading report..."
                                             : hasCallFailed ? "This report couldn't be loaded."
                                                             : "This report has been deleted.")},
            {"title_color", showsLoading ? successTitleColor : failureTitleColor},
            {"report_subtitle", !showsLoading && hasCallFailed ? LocalizedString("Try Again").ToString() : ""},
            {"enable_pve_tier_rewards", false},
            {"reward_tier", 0},
            {"report_time", ""},
            {"report_location_txt", ""},
            {"enable_reward_icon", false},
            {"enable_negative_reward_icon", false},
            {"enable_lost", false},
            {viewedColorKey, unviewedReportColor},
            {"is_pvp", false}};
}

DictionaryRef ReportListDialogPopulator::ProcessEncounterReport(const Ref<EncounterReport>& report) const {
    const LocalizedString you("You");
    // A player who isn't the main participant of a side sees the name from the report for that
    // side, even after fighting on it.
    const std::string attacker = Facts::AmIMainAttacker(*report) ? you.ToString() : report->attackerName;
    const std::string defender = Facts::AmIMainDefender(*report) ? you.ToString() : report->defenderName;
    const bool playerAttacked = Facts::AmIAttacking(*report), playerWon = Facts::IsPlayerVictorious(*report);
    // The opponent is the side that the player isn't on. If the player doesn't count as attacking,
    // the attacker's data are used.
    const auto opponentGroupId = playerAttacked ? report->defenderGroupId : report->attackerGroupId;
    const auto opponentAvatarId = playerAttacked ? report->defenderAvatarId : report->attackerAvatarId;
    const EncounterParticipantType opponentType = playerAttacked ? report->defenderType : report->attackerType;
    const auto loots = Facts::GetUserEncounterLoots(*report, UserStore::Instance().UserId());
    // Both icons can show at once: amounts of 30 and -10 make both checks true. An amount of 0
    // counts for neither, and without loot both are false.
    const auto hasLootWithAmount = [&](auto predicate) {
        return std::ranges::any_of(loots, [&](const Ref<EncounterLoot>& loot) { return predicate(loot->amount); });
    };
    return {{"action_type_img", GetIconAddress(*report, opponentGroupId, opponentType)},
            {"report_title", GetEncounterReportTitle(*report, attacker)},
            {"title_color", playerWon ? successTitleColor : failureTitleColor},
            {"report_subtitle", Format(LocalizedString("with {0}"), playerAttacked ? defender : attacker)},
            {"enable_pve_tier_rewards", true}, // Also for a fight between players, whose "reward_tier" is 0.
            {"reward_tier", Facts::GetHighestTierAwarded(*report)},
            {"report_time", ReportUI::FormatTime(report->endTime)},
            {"report_location_txt", LocationText(report->x, report->y)},
            {"enable_reward_icon", hasLootWithAmount([](int64_t amount) { return amount > 0; })},
            {"enable_negative_reward_icon", hasLootWithAmount([](int64_t amount) { return amount < 0; })},
            {"enable_lost", !playerWon},
            {viewedColorKey, report->viewed ? viewedReportColor : unviewedReportColor},
            {"is_pvp", opponentType == EncounterParticipantType::User},
            {"avatar", DictionaryRef{{"avatar_id", opponentAvatarId.value_or(0)}, {"context", report}}}};
}

DictionaryRef ReportListDialogPopulator::ProcessResourceGathering(const ResourceGathering& gathering) const {
    // A resource node is a job.
    const Ref<ResourceNode> definition = TechTreeStore::Tables().resourceNodes[gathering.resNodeId];
    // If the tables lack the node, a default-constructed one stands in, so the rest needs no null
    // checks and the cell is still built.
    const ResourceNode job = definition ? *definition : ResourceNode();
    const auto& textsOfJob = job.copy; // The tables call texts "copy".
    const std::string activity =
        textsOfJob.Get("activity", LocalizedString(ReportUI::DEFAULT_GATHERING_ACTIVITY).ToString());
    const DictionaryRef cell = CellOfVisit(activity, /*isSuccess=*/gathering.amountGathered > 0, job.name);
    const Value& icon = job.style.Get("icon");
    cell["action_type_img"] = icon.IsNull() ? Value(gatheringDefaultIconAddress) : icon;
    cell["report_time"] = ReportUI::FormatTime(gathering.endTime);
    cell["report_location_txt"] = LocationText(gathering.x, gathering.y);
    cell[viewedColorKey] = gathering.viewed ? viewedReportColor : unviewedReportColor;
    return cell;
}

DictionaryRef ReportListDialogPopulator::ProcessRewardDumping(const RewardDumping& dumping) const {
    const Ref<RewardDump> fund =
        dumping.rewardDumpId ? TechTreeStore::Tables().rewardDumps[*dumping.rewardDumpId] : nullptr;
    // Without the name of the fund, the report is shown as one that hasn't been loaded. `isVisitInStore` prevents the
    // text "This report has been deleted."
    if (!fund)
        return GetLoadingReportWidgetData(/*isVisitInStore=*/true);
    // Any amount except 0 is a success here, even a negative one, whereas a visit to a job needs
    // more than 0.
    const DictionaryRef cell = CellOfVisit(LocalizedString(ReportUI::DEFAULT_DUMPING_ACTIVITY),
                                           /*isSuccess=*/dumping.amountDumped != 0, fund->name);
    cell["action_type_img"] = dumpingDefaultIconAddress;
    cell["report_time"] = ReportUI::FormatTime(dumping.endTime);
    cell["report_location_txt"] = LocationText(dumping.x, dumping.y);
    cell[viewedColorKey] = dumping.viewed ? viewedReportColor : unviewedReportColor;
    return cell;
}

// The order of the checks matters. A withdrawal comes first, so it has its own title also in a
// fight with a rival. Other fights with rivals and interrupted fights must not reach the table,
// whose texts only tell of drama won or lost.
std::string ReportListDialogPopulator::GetEncounterReportTitle(const EncounterReport& report,
                                                               const std::string& attackerLabel) {
    const bool playerAttacked = Facts::AmIAttacking(report);
    const bool playerAttackedRival = playerAttacked && Facts::IsPveEncounter(report);
    if (EncounterReport::WITHDRAW_RESULTS.Contains(report.result))
        return playerAttackedRival ? std::string(withdrawFromRivalTitle)
                                   : Format(adversarialWithdrawTitle, attackerLabel);
    if (Facts::IsPveEncounter(report) || Facts::IsInterrupted(report))
        return ReportUI::GetEncounterResultSummaryCaption(report);
    // The flags serve as indexes 0 or 1. No rally, attacked and lost is [0][1][0], "You caused
    // drama and lost!".
    return LocalizedString(
        defaultAdversarialEncounterTitle[report.isRally][playerAttacked][Facts::IsPlayerVictorious(report)]);
}

std::string ReportListDialogPopulator::GetIconAddress(const EncounterReport& report, std::optional<int> opponentGroupId,
                                                      EncounterParticipantType opponentType) const {
    // A rally has its own icon whatever the type of conflict, so this check must stay first. After
    // it, a report without a conflict type counts as adversarial.
    if (report.isRally)
        return rallyIconAddress;
    if (report.conflictType.value_or(ConflictType::ADVERSARIAL) == ConflictType::ADVERSARIAL)
        return adversarialEncounterIconAddress;
    // If the opponent is a rival, `opponentGroupId` is the rival's id in the tables.
    const Ref<WorldPve> pve = opponentType == EncounterParticipantType::PVE && opponentGroupId
                                  ? TechTreeStore::Tables().pves[*opponentGroupId]
                                  : nullptr;
    // The default serves in two cases: there is no entry for the opponent, or the entry's style
    // has no icon.
    return pve ? pve->style.Get("icon", collaborativeEncounterDefaultIconAddress)
               : collaborativeEncounterDefaultIconAddress;
}

void ReportListDialogPopulator::OnCellSelected(const ListRef& args) {
    // The list passes the index of the tapped cell as the last argument.
    const size_t index = args.Get(args.Count() - 1).AsOr<size_t>(notices.size());
    // If the last argument is no index, `notices.size()` stands in for it, which is out of range
    // and gives null.
    const Ref<Object> report = index < notices.size() ? GetReportForNotice(*notices[index]) : nullptr;
    // If the report is missing, a tap requests all missing reports again, unless a call is still under way. The list
    // then shows that they are loading.
    if (!report && callsUnderWay == 0) {
        // The request raises `callsUnderWay`, so the rebuilt cells say that they are loading. The
        // other way round, they would keep the old text until something else changed.
        FetchMissingReports();
        OnReportsUpdate();
    }
    if (!report)
        return;
    const ViewLayerPair& target = report.As<ResourceGathering>() ? gatheringCellSelectionTarget
                                  : report.As<RewardDumping>()   ? dumpingCellSelectionTarget
                                                                 : encounterCellSelectionTarget;
    ViewManager::Instance().PresentView(target, {report});
}

// The strings are separate from the members' names, so renaming a member leaves them as they are.
void ReportListDialogPopulator::Describe(Fields<ReportListDialogPopulator>& fields) {
    using Self = ReportListDialogPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("encounterTarget", &Self::encounterCellSelectionTarget)
        .Add("gatheringTarget", &Self::gatheringCellSelectionTarget)
        .Add("dumpingTarget", &Self::dumpingCellSelectionTarget)
        .Add("adversarialIcon", &Self::adversarialEncounterIconAddress)
        .Add("collaborativeIcon", &Self::collaborativeEncounterDefaultIconAddress)
        .Add("gatheringIcon", &Self::gatheringDefaultIconAddress)
        .Add("rallyIcon", &Self::rallyIconAddress)
        .Add("dumpingIcon", &Self::dumpingDefaultIconAddress)
        .Add("defaultIcon", &Self::defaultIconAddress);
}

// Nothing here reads this constant. It exists for its construction, which hands over the function
// that adds the type to the registry.
const Registration reportListDialogPopulator([](TypeRegistry& types) { types.Add<ReportListDialogPopulator>(); });

} // namespace Pellory
