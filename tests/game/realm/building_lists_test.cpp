/*
 * Checks the rows that the dialog of a multi-floor building lists for its visitors and floors.
 * SetUp sends three site records with the same coordinates, and the store groups them into one
 * building. Tests then send marches, deletions or newer records, and read the rows back from the
 * widget model of the open dialog. Reading runs frames first, so that what was sent has reached
 * the list. The rows are checked by index, and those indices move as soon as visitors add a
 * section of their own above the floors.
 */
#include "engine/frame/frame_loop.h"
#include "game/realm/ui/buildings/multi_site_populator.h"
#include "game/realm/ui/buildings/visitor_list_populator.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/widgets/widget_model.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;

const RealmKey lobby(SiteType::LOBBY, 1), rival(SiteType::WORLD_PVE, 2), job(SiteType::RESOURCE_NODE, 3);
// All sites and marches here use these coordinates, and z alone tells the floors apart.
constexpr int x = 7, y = 5;

/// In these tests, the city has a building with three sites: a lobby, a rival and a job.
class BuildingLists : public WithInterface<RealmTest> {
protected:
    void SetUp() override {
        WithInterface::SetUp();
        Send({OnFloor(lobby, 0), OnFloor(rival, 1, {{"components", ListRef{Hero(101, 30)}}}),
              OnFloor(job, 2, {{"size", 250}})});
    }

    // The given members are written last and so replace the defaults. A test can thus raise the
    // row version or set a level that doesn't exist.
    static DictionaryRef OnFloor(RealmKey site, int z, const DictionaryRef& members = {}) {
        const DictionaryRef record = Record(site, {{"x", x}, {"y", y}, {"z", z}, {"level", 1}, {"name", "Café"}});
        for (const auto& [key, value] : members)
            record[key] = value;
        return record;
    }
    static DictionaryRef Hero(int type, int health) {
        return {{"model_type", 2}, {"component_type", 2}, {"component_id", type}, {"size", health}};
    }
    // The journey takes 20 seconds and ends secondsToArrival from now. With 30 it starts in 10
    // seconds, while with -1 it started 21 seconds ago and ended a second ago.
    static DictionaryRef MarchToFloor(RealmKey site, int z, int ownerId, int id, const char* description,
                                      int secondsToArrival, bool hasArrived, int version = 1) {
        const DictionaryRef march = MarchTo(site, ownerId, {220, id}, description,
                                            {{"destination_x", x},
                                             {"destination_y", y},
                                             {"destination_z", z},
                                             {"source_time", Now() + secondsToArrival - 20},
                                             {"destination_time", Now() + secondsToArrival},
                                             {"arrival_time", Now() + secondsToArrival},
                                             {"owner_username", Format("<b>Player {0}", id)},
                                             {"components", ListRef{Hero(2, 80)}},
                                             {"row_version", version}});
        // The times alone don't station a march. One that has arrived also names the site where it
        // stays, so callers should pass a flag that agrees with the sign of secondsToArrival.
        if (hasArrived) {
            march["stationing_model_type"] = 1;
            march["stationing_object_type"] = site.objectType;
            march["stationing_object_id"] = site.objectId;
        }
        return march;
    }
    static DictionaryRef VisitorInLobby(int ownerId, int id, int secondsToArrival) {
        return MarchToFloor(lobby, 0, ownerId, id, "Café,1,,,,,104,,5,", secondsToArrival, /*hasArrived=*/true);
    }

    // Looks the building up at each call, so at least one of its sites must be in the store at
    // that moment.
    static Ref<MultiSite> Building() { return Store().sitesByCoordinateMap.At({x, y}); }
    void Open() {
        model = Present({"Realm/MultiSiteDialog", "dialog"}, MultiSitePopulator::BuildArgs(Building()))
                    ->GetComponent<WidgetModel>();
    }
    // Fetches the list anew after running frames. Rows that a test took earlier wouldn't show what
    // it has sent since.
    ListRef Rows(const char* list = "multisite_list") {
        RunFrames();
        return model->Item(list).AsOrDefault<ListRef>();
    }
    std::vector<std::string> RowKinds() {
        std::vector<std::string> kinds;
        for (const Value& row : Rows())
            kinds.push_back(row.Get("cell_identifier").ToString());
        return kinds;
    }

    Handle<WidgetModel> model;
};

TEST_F(BuildingLists, AFewVisitorsComeBeforeTheFloors) {
    Open();
    EXPECT_THAT(RowKinds(), ElementsAre("head", "lobby_site", "pve_site", "gather_site"));
    // The rival's hero has 30 health, which shows as half a bar. The job has 250 left of 300.
    EXPECT_EQ(Rows().Get(2).Get("site_hp_value"), 0.5F);
    EXPECT_EQ(Rows().Get(3).Get("site_hp_value"), 250 / 300.0F);

    // The player's own march comes first although it arrived last. Of the strangers, those who
    // have waited longest follow: number 3 after 30 seconds and number 4 after 20. The other three
    // are left to the row that leads to the full list, whose count of 6 includes the visitors
    // already shown.
    Send({VisitorInLobby(playerId, 1, -1), VisitorInLobby(strangerId, 2, -9), VisitorInLobby(strangerId, 3, -30),
          VisitorInLobby(strangerId, 4, -20), VisitorInLobby(strangerId, 5, -5), VisitorInLobby(strangerId, 6, -7)});
    EXPECT_THAT(RowKinds(), ElementsAre("head", "visitor", "visitor", "visitor", "see_visitors", "head", "lobby_site",
                                        "pve_site", "gather_site"));
    EXPECT_EQ(Rows().Get(1).Get("is_my_march"), true);
    EXPECT_EQ(Rows().Get(2).Get("player_name"), "<b>Player 3");
    EXPECT_EQ(Rows().Get(3).Get("player_name"), "<b>Player 4");
    EXPECT_EQ(Rows().Get(4).Get("total_visitor_count"), 6);
    player.Tap("Recall");
    ExpectCall("game/world/recall_user_march", {{"march_type", 220}, {"march_id", 1}}).Answer();
    player.Tap("All Visitors");
    player.WaitForView("Realm/VisitorListDialog");
    EXPECT_TRUE(player.Sees("<b>Player 6"));
    player.Tap("Recall");
    EXPECT_EQ(TakeCall("game/world/recall_user_march").Field("march_id"), "1");
}

TEST_F(BuildingLists, ABuildingThatHasGoneMayComeBackAfterAnotherScreen) {
    Open();
    Send({Deletion(lobby, 2), Deletion(rival, 2), Deletion(job, 2)});
    EXPECT_THAT(RowKinds(), ElementsAre("head"));
    // The building has no sites left, so this dialog is opened by coordinate and not through
    // Building().
    Present({"Realm/VisitorListDialog", "dialog"},
            VisitorListPopulator::BuildArgs(RealmCoordinate{x, y}, /*onlyShowLobbyMarches=*/false));
    player.PressBack();
    player.Settle();
    // The rival returns with row version 3, above the 2 of its deletion. The dialog below has been
    // covered and uncovered in the meantime and must still take up the change.
    Send({OnFloor(rival, 1, {{"components", ListRef{Hero(101, 30)}}, {"row_version", 3}})});
    EXPECT_THAT(RowKinds(), ElementsAre("head", "pve_site"));
}

TEST_F(BuildingLists, ARowTellsWhatThePlayersOwnDoThere) {
    Send({VisitorInLobby(strangerId, 5, -9)});
    Open();
    // The second march ends its description with 5, the id of the waiting visitor it has come to
    // challenge. Its text therefore belongs in that visitor's row and not in the lobby's. With one
    // visitor the rows are a heading, the visitor, another heading, then lobby, rival and job at
    // 3, 4 and 5.
    Send({MarchToFloor(job, 2, playerId, 1, "Cart,1,,,,,102,,6,", 30, false),
          MarchToFloor(lobby, 0, playerId, 2, "Café,1,,,,,104,,14,5", 40, false)});
    EXPECT_EQ(Rows().Get(1).Get("razeze_action_text"), "Otto is on the way!") << "after the visitor";
    EXPECT_EQ(Rows().Get(3).Get("is_razeze_coming_or_here"), false) << "not to the lobby itself";
    EXPECT_EQ(Rows().Get(5).Get("is_razeze_coming"), true);
    EXPECT_EQ(Rows().Get(5).Get("razeze_action_text"), "Otto is on the way!");
    // The same march id with row version 2 updates the march already on its way, so the row
    // changes from coming to being there.
    Send({MarchToFloor(job, 2, playerId, 1, "Cart,1,,,,,102,,6,", -1, true, 2)});
    EXPECT_EQ(Rows().Get(5).Get("is_razeze_here"), true);
    EXPECT_EQ(Rows().Get(5).Get("razeze_action_text"), "Otto is collecting!");
    Send({MarchToFloor(rival, 1, playerId, 3, "Loud,1,,,,,101,,5,", -1, true)});
    EXPECT_EQ(Rows().Get(4).Get("razeze_action_text"), "Otto is arguing!");

    // A frame passes while the loop is paused, so the dialog goes through both the pause and the
    // return from it.
    FrameLoop::SetPaused(true);
    RunFrames();
    FrameLoop::SetPaused(false);
    EXPECT_EQ(Rows().Count(), 6) << "a pause takes nobody away";
}

TEST_F(BuildingLists, AHiddenFloorShowsInTimeAndAnOddOneCostsItsRowAlone) {
    constexpr int invisible = 6;
    // Three floors are out of the ordinary: the rival is hidden for 90 seconds, the lobby has an
    // unknown level, and the fourth floor is of a type without a row of its own. The last one gets
    // a placeholder, and the others keep their rows.
    Send({OnFloor(rival, 1, {{"state", invisible}, {"state_expiry_time", Now() + 90}, {"row_version", 2}}),
          OnFloor(lobby, 0, {{"level", 99}, {"row_version", 2}}), OnFloor({SiteType::REWARD_DUMP, 4}, 3)});
    Open();
    EXPECT_THAT(RowKinds(), ElementsAre("head", "lobby_site", "gather_site", "placeholder"));
    // No new record is sent. The rival must appear because its state has expired, one second
    // before this wait ends.
    RunSeconds(91);
    EXPECT_THAT(RowKinds(), ElementsAre("head", "lobby_site", "pve_site", "gather_site", "placeholder"));
    // The two odd floors may each be reported. An error about anything else fails the test.
    for (const std::string& error : log.TakeErrors())
        EXPECT_THAT(error, testing::AnyOf(testing::HasSubstr("does not have a lobby of id 99"),
                                          testing::HasSubstr("No view set up for site type")));
}

} // namespace
} // namespace Pellory
