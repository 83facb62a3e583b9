/*
 * Plays the story against the server, to show that it can be finished and that its tasks don't ask
 * for what is already done. Each pass refills the player's means, does upgrades and repeatable
 * deeds, and then completes stages until none is ready. Refused calls are normal here: the helpers
 * turn them into false, which ends their loops. A second test checks that the rewards of one stage
 * are enough for hiring a hero.
 */
#include "localserver/common/rewards.h"
#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/research/requirements.h"
#include "runtime/format.h"
#include "tests/localserver/realm_fixture.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace LocalServer {
namespace {

// The quests that the test starts and completes. Other runs in the saved state are passed over,
// and the result of quest 40 marks the end.
constexpr int chapters[] = {1, 3, 8, 9, 40};

/// Plays the story. The functions below do what its tasks can ask for.
class LocalServerStory : public LocalServerRealm {
protected:
    bool Succeeds(std::string_view path, const DictionaryRef& parameters) {
        return !Post(path, parameters).AsDictionary().Contains("exception");
    }

    // Asks for one level more than the saved one, then finishes the work at once, so that the next
    // call can go on from there. Returns false if the server refuses either step.
    bool RaiseRoom(const std::string& id) {
        const Value land = server.Saved("user_lands." + id);
        const DictionaryRef room{{"land_id", land.Get("land_id")},
                                 {"building_id", land.Get("building_id")},
                                 {"building_level", land.Get("building_level").As<int>() + 1}};
        return Succeeds("city/start_building_construction/", room) &&
               Succeeds("city/speedup_building_construction/", room);
    }

    bool CompleteResearch(const std::string& id) {
        // A subject without a saved level counts as 0, so its first study asks for level 1. Beyond
        // the last level the table has no row, and the method returns false without making a call.
        const int level = server.Saved(Format("user_requirements.{0}.level", id)).AsOr(0) + 1;
        const Value& row = World::Table("requirements").Get(id).Get("levels").Get(ToText(level));
        const DictionaryRef costs;
        for (const char* resource : {"1", "2"})
            costs[resource] = row.Get(Format("cost_res{0}", resource));
        const DictionaryRef study{{"research_id", id}, {"level", level}, {"resources", Json::Write(costs)}};
        return !row.IsNull() && Succeeds("requirement/start_research/", study) &&
               Succeeds("requirement/complete_research_with_points/", study);
    }

    bool ImproveFurniture(const std::string& id, const char* track) {
        const Value piece = server.Saved("user_equipment_instances." + id);
        const Value& level = piece.Get(track == std::string("A") ? "a_progression" : "b_progression");
        return Succeeds("equipment/land/apply_xp_and_upgrade_progression_level",
                        {{"user_equipment_instance_id", piece.Get("instance_id")},
                         {"progression_type", track},
                         {"resource_type", 0},
                         {"amount", 0},
                         {"expected_target_xp", 0},
                         {"expected_target_level", level.As<int>() + 1},
                         {"idempotency_key", ToText(++keys)}});
    }

    /// Does everything that can be done only a limited number of times, such as upgrades. Stops where the Living Room's
    /// level doesn't allow more.
    void DoAllUpgrades() {
        for (const std::string& id : server.Saved("user_lands").AsDictionary().Keys()) {
            while (RaiseRoom(id)) {
            }
        }
        // Each pass raises a subject by at most one level, and the passes go on until one learns
        // nothing, so subjects that were refused get another try. `|=` evaluates its right side
        // even when `hasLearnt` is already true, so one success doesn't cut the pass short.
        for (bool hasLearnt = true; hasLearnt;) {
            hasLearnt = false;
            for (const auto& [id, research] : World::Table("requirements").AsDictionary())
                hasLearnt |= research.Get("type") == Value(researchType) && CompleteResearch(id);
        }
        for (const std::string& id : server.Saved("user_equipment_instances").AsDictionary().Keys()) {
            // Track B is tried only when A is refused, so A first goes as far as it can.
            while (ImproveFurniture(id, "A") || ImproveFurniture(id, "B")) {
            }
        }
        Post("hero/choose_starting_hero", {{"starting_hero_type", 3}});
        Post("hero/hire/", {{"hero_type", 4}});
        for (const int hero : {3, 4})
            Post("hero/assign_hero", {{"hero_type", hero}, {"post_id", 10 + hero}, {"defending", true}});
        server.WithState([&](State& state) {
            for (const int hero : {1, 2, 3, 4})
                SetHeroLevel({state, player.userId}, hero, 15);
        });
    }

    /// Does everything once that can be repeated without limit, such as buying furniture.
    void DoRepeatableDeeds() {
        Post("equipment/land/buy", {{"equipment_id", 1001}, {"product_id", "standard"}});
        ImproveFurniture(server.Saved("user_equipment_instances").AsDictionary().Keys().back(), "A");
        const Value errands = Post("duration_quests/get_city_quests/", {}).Get("duration_quests").Get("city_quests");
        const DictionaryRef errand{{"quest_instance_id", errands.AsOrDefault<ListRef>().Get(0).Get("id")}};
        Post("duration_quests/start_city_quest/", errand);
        Send(Site(101), 1);
        // Gives the errand, the party sent out and the production time to run, so the collecting
        // below must stay after this wait.
        Wait(200);
        server.RunDueEvents();
        Post("duration_quests/collect_city_quest/", errand);
        Post("resource/collect_produced_resources/", {{"resource_type", 1}});
        const Value contests = Post("poll/competitions/", {{"existing_competition_instance_ids", ListRef()}});
        for (const auto& [id, contest] : contests.Get("competition_progresses").AsOrDefault<DictionaryRef>())
            Post("competition/collect_rewards/", {{"competition_instance_id", id}, {"participant_id", player.userId}});
    }

    /// Starts new chapters, and completes the stages whose tasks are done. Returns the ids of these stages.
    std::vector<int> CompleteReadyStages() {
        std::vector<int> done;
        for (const int chapter : chapters)
            Post("quests/start_story_quest/",
                 {{"entity_type", "USER"}, {"entity_id", player.userId}, {"quest_id", chapter}});
        // `Saved` returns a copy, so completing a stage doesn't disturb this loop. A run therefore
        // advances by at most one stage per call, and the caller repeats the call until it returns
        // nothing.
        for (const auto& [id, run] : server.Saved("story_quests.instances").AsOrDefault<DictionaryRef>()) {
            const Value stage =
                server.Saved(Format("story_quests.stage_instances.{0}.stage_id", run.Get("stage_instance_id")));
            const bool isChoice = !World::RequireRow("story_quest_stages", stage.As<int>()).Get("choices").IsNull();
            // The call comes last in the condition, so the server is asked only about unfinished
            // runs of these chapters.
            if (run.Get("end_date").IsNull() && std::ranges::count(chapters, run.Get("quest_id").As<int>()) > 0 &&
                Succeeds(isChoice ? "quests/choose_choice/" : "quests/complete_story_quest_stage/",
                         {{"quest_instance_id", run.Get("instance_id")},
                          {"stage_instance_id", run.Get("stage_instance_id")},
                          {"choice_id", 1031},
                          {"complete_stage", true}}))
                done.push_back(stage.As<int>());
        }
        return done;
    }

    // Gives each furniture upgrade an idempotency key of its own, so that it can't pass for a
    // repeat of an earlier request.
    int keys = 0;
};

TEST_F(LocalServerStory, ComesToItsEndForWhoeverHasDoneEverythingBeforeItIsAskedFor) {
    const auto isOver = [&] { return server.Saved("story_quests.results.40.completed_count") == Value(1); };
    std::vector<int> done;
    // `idle` counts passes in a row without a completed stage. Progress sets it to -1, which the
    // increment turns into 0, so the test gives up after 12 fruitless passes.
    for (int idle = 0; idle < 12 && !isOver(); ++idle) {
        server.ChangePlayer(R"({"bank_account": {"points": 100000}, "user_items": {"701": {"count": 50}},
            "user_energy": {"1": {"last_update_amount": 100}}, "user_heroes": {"1": {"health": 200}, "4": {"shards": 50}}, "resources": {"1": {"amount": 900000},
            "2": {"amount": 900000}, "3": {"amount": 900000}, "4": {"amount": 9999}}})");
        // Until the first stage is done, each pass tries all upgrades. After that, they are tried
        // again only when the Living Room has risen, because its level limits the others.
        if (done.empty() || RaiseRoom("1"))
            DoAllUpgrades();
        DoRepeatableDeeds();
        // True only for the first batch of stages after the deeds. If that batch completes one
        // task and the next batch, with no deeds in between, completes another, then the second
        // task asked for something already done, and the check fails.
        bool hasDoneSomething = true;
        for (std::vector<int> steps = CompleteReadyStages(); !steps.empty(); steps = CompleteReadyStages()) {
            done.insert(done.end(), steps.begin(), steps.end());
            for (const int stage : steps) {
                // Each task must ask for something that the player hasn't done yet. The exception is the first task,
                // stage 102, because the tutorial leads newcomers through it.
                const bool isTask = World::RequireRow("story_quest_stages", stage).Get("stage_type") == Value("TASK");
                EXPECT_TRUE(hasDoneSomething || !isTask || stage == 102) << stage << " asks only for what is done";
            }
            hasDoneSomething = false;
            idle = -1;
        }
    }
    EXPECT_TRUE(isOver()) << "stuck after " << done.back();
    // Sorting brings equal ids together, so 102, 103, 103 would be found as a pair of neighbours.
    std::ranges::sort(done);
    EXPECT_EQ(std::ranges::adjacent_find(done), done.end()) << "a step comes twice";
}

TEST_F(LocalServerStory, BringsWhatWrenNeedsBeforeItAsksForHer) {
    // Hands over the rewards of stage 4004 without playing up to it. Together with what a new
    // player has, they must be enough for the hiring.
    server.WithState([&](State& state) {
        GrantAll({state, player.userId}, World::RequireRow("story_quest_stages", 4004).Get("rewards").AsList());
    });
    EXPECT_TRUE(Succeeds("hero/hire/", {{"hero_type", 4}}));
}

} // namespace
} // namespace LocalServer
