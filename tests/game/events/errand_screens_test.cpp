/*
 * Checks the errand list dialog against server answers built by Errands. Errands that are ready
 * get collected one at a time, and each answer lists those that remain, which decides what the
 * dialog shows next.
 */
#include "tests/game/groups/social_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

constexpr const char* collectPath = "game/duration_quests/collect_city_quest/";

class ErrandScreens : public WithInterface<SocialTest> {
protected:
    /// Returns an answer with the errands from `first` to 4. Errands 1 and 2 can be collected. `nextRefresh` is null if
    /// the server doesn't say when there are new errands.
    static std::string Errands(int first, const Value& nextRefresh) {
        const ListRef errands;
        for (int id = first; id <= 4; ++id) {
            const DictionaryRef errand{
                {"id", id}, {"quest_type", 6}, {"quest", DictionaryRef{{"title", Format("Errand {0}", id)}}}};
            // Both dates lie long in the past, so these errands are finished, while 3 and 4 have
            // no dates.
            if (id <= 2)
                errand["start_date"] = 1, errand["completion_date"] = 2;
            errands.Add(errand);
        }
        const DictionaryRef packet{
            {"last_updated", first},
            {"city_quests", errands},
            {"city_quest_update", DictionaryRef{{"unlocked", true}, {"next_refresh", nextRefresh}}}};
        return ToJson(DictionaryRef{{"duration_quests", packet}});
    }
};

TEST_F(ErrandScreens, EachErrandIsCollectedOnlyOnce) {
    const int nextRefresh = Now() + 600;
    Receive(Errands(1, nextRefresh));
    Present({"Events/DurationQuestListDialog", "dialog"});
    EXPECT_TRUE(player.Sees("New errands in"));
    for (const int id : {1, 2}) {
        const std::string name = Format("Errand {0}", id);
        player.TapInCell(name, "Collect");
        TakeCall(collectPath).Answer(Errands(id + 1, nextRefresh));
        // The answer has dropped the errand, but its cell is tapped once more, which must not send
        // another call.
        player.TapInCell(name, "Collect");
        EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains(collectPath)));
    }
    player.Advance(5);
    for (const char* name : {"Errand 3", "Errand 4"})
        EXPECT_TRUE(player.Sees(name)) << name;
}

TEST_F(ErrandScreens, ErrandsAreShownEvenWithoutADateForTheNextOnes) {
    Present({"Events/DurationQuestListDialog", "dialog"});
    // Nothing was received before, so the dialog asks for the errands itself.
    TakeCall("game/duration_quests/get_city_quests/").Answer(Errands(1, nullptr));
    player.Settle();
    EXPECT_TRUE(player.Sees("Errand 1"));
    EXPECT_FALSE(player.Sees("New errands in"));
}

} // namespace
} // namespace Pellory
