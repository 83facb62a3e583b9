/*
 * Times how long the dialog with the list of reports takes to fill after it is presented, for 100
 * and for 1000 reports. The reports go straight into their store, and a message then delivers one
 * notice per report that refers to it by id. Frames run one at a time under a manual clock until
 * the view's data has the expected number of reports. Closing the dialog again happens while the
 * timer is paused.
 */
#include "benchmarks/benchmarked_game.h"
#include "engine/assets/assets.h"
#include "engine/frame/frame_loop.h"
#include "engine/scene/scene_manager.h"
#include "game/chat/model/notice_store.h"
#include "game/core/tables/tech_tree.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/reports/model/realm_activity_report_store.h"
#include "game/reports/ui/report_list_dialog_populator.h"
#include "runtime/clock.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

#include <benchmark/benchmark.h>

namespace Pellory {
namespace {

/// Creates the report of a fight against a rival, with five rounds.
Ref<EncounterReport> MakeReport(int id) {
    // The JSON is the same for all reports, so the id is set separately at the end.
    const auto report = FromJson<Ref<EncounterReport>>(R"({
        "conflict_type": 0, "attacker_id": 1, "attacker_name": "Tester", "defender_type": 1, "defender_id": 5, "defender_group_id": 1,
        "defender_name": "Noisy Neighbour", "site_type": 101, "result": 2, "attacker_victory": true,
        "encounter_participants": {"1": {"id": 1, "owner_id": 1, "encounter_heroes": {"1": {"id": 1, "participant_id": 1}}},
                                   "2": {"id": 2, "owner_type": 1, "owner_id": 5, "side": 1, "encounter_heroes": {"2": {"id": 2}}}},
        "encounter_loot": [{"reward_type": 2, "reward_id": 1, "amount": 100, "owner_id": 1}]})");
    for (int turn = 0; turn < 5; ++turn) {
        report->encounterTurns.push_back(New<EncounterTurn>());
        for (const int hero : {1, 2}) {
            const Ref<EncounterTurnHero> part = New<EncounterTurnHero>();
            part->heroId = hero;
            // Heroes are filed under the index of the round and then under their id. The ids 1 and
            // 2 are those of the two participants' heroes in the JSON above.
            report->encounterTurnHeroes[turn].Set(hero, {part});
        }
    }
    report->instanceId = id;
    return report;
}

void ReceiveReports(BenchmarkedGame& game, int count) {
    const ListRef notices;
    for (int id = 1; id <= count; ++id) {
        // The report is stored under the id that its notice carries as combat_instance_id, and
        // before the notices are received.
        RealmActivityReportStore::Instance().encounterReportsByInstanceId.Put(id, MakeReport(id));
        notices.Add(DictionaryRef{{"id", id},
                                  {"type", NoticeType::COMBAT},
                                  {"category", NoticeCategory::COMBAT},
                                  {"timestamp", id},
                                  {"data", DictionaryRef{{"combat_instance_id", id}}}});
    }
    game.Receive("notices_map", {{"1", notices}});
}

/// Measures the time from presenting the list of reports to the end of the first frame in which it is filled.
void Open(benchmark::State& state) {
    ManualClock clock;
    BenchmarkedGame game;
    Assets::Instantiate("Common/Interface");
    TechTreeStore::Instance().UpdateTechTree(New<TechTree>());
    const int count = static_cast<int>(state.range());
    ReceiveReports(game, count);
    const auto runFrame = [&] {
        clock.AdvanceSeconds(1.0 / 60);
        FrameLoop::RunFrame();
    };
    // A view that doesn't exist yet counts as not filled.
    const auto isFilled = [&] {
        const auto view = SceneManager::FindComponent<ReportListDialogPopulator>();
        return view && view->GetData().Get("reports").AsOrDefault<ListRef>().Count() == count;
    };
    for (auto _ : state) {
        ViewManager::Instance().PresentView("Realm/ReportListDialog", "dialog");
        // Stops after at most 60 frames, which is one second of game time. If the list is full
        // after the third frame, three frames are timed.
        for (int frame = 0; frame < 60 && !isFilled(); ++frame)
            runFrame();
        state.PauseTiming();
        if (!isFilled())
            state.SkipWithError("The list does not show every report");
        ViewManager::Instance().DismissAllViews();
        // Gives the dialog a second of game time to close. If the old view were still found with
        // its full list, the next iteration would stop at once without timing a frame.
        for (int frame = 0; frame < 60; ++frame)
            runFrame();
        state.ResumeTiming();
    }
}

BENCHMARK(Open)->Name("Reports/Open")->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Pellory
