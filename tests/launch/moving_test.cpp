/*
 * Moves players between plots and cities and checks what the mover and those who look on get to
 * see. Moves are made either through the interface or by letting the server act for a user, and
 * the tests then wait until the client's store of sites agrees. Moving needs an item first: 502
 * for another plot, 504 for another city.
 */
#include "engine/frame/frame_loop.h"
#include "game/boot/pellory_application.h"
#include "game/groups/model/group_service.h"
#include "game/inventory/model/item_store.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/world.h"
#include "tests/launch/city_fixture.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

constexpr int hazel = 900001;
constexpr RealmCoordinate library{26, 32}, freePlot{32, 29};

class MovingLaunch : public CityLaunchTest {
protected:
    static Ref<Site> Home() { return RealmStore::Instance().UserCitySite(); }
    // There may be no home in the store for a while, which counts as not living there.
    static bool LivesAt(RealmCoordinate plot) { return Home() && Home()->Coordinate() == plot; }

    // Builds a site with nothing but coordinates to tap at, so it also works for a free plot,
    // where the store may have no site.
    void Open(const char* view, RealmCoordinate tile) {
        Site place;
        place.x = tile.x;
        place.y = tile.y;
        TapInCity(place);
        player.WaitForView(view);
    }
    void OpenCities() {
        player.Tap("Menu");
        player.Tap("Settings");
        player.WaitForView("Hud/SettingsDialog");
        player.ScrollTo("Sound", "Other Cities");
        player.Tap("Other Cities");
        player.WaitForView("Realm/ViewCitiesDialog");
    }
};

TEST_F(MovingLaunch, ALibraryIsVisitedAndThenLivedNextTo) {
    StartNewGame({.livingRoom = 3});
    server.ChangePlayer(R"({"user_items": {"502": {"counter_unit_id": 502, "count": 1}}})");
    EnterCity();
    Await([] { return RealmService::GetSiteAt(library.x, library.y, 0) != nullptr; });
    // Hazel is sent to stay in the library, so that its floors and its list of visitors have
    // somebody to show besides the player's hero.
    server.Perform(hazel, "game/world/send_user_reusable_march",
                   MarchTo(*RealmService::GetSiteAt(library.x, library.y, 0), Intent::IDLE));
    Open("Realm/BuildingPreview", library);
    player.SaveScreenshot("library_preview");
    player.Tap("Go Inside");
    player.WaitForView("Realm/MultiSiteDialog");
    Await([&] { return player.Sees("Hazel"); });
    player.SaveScreenshot("library_floors");

    player.TapInCell("Coffee Cart", "Open");
    player.WaitForView("Realm/ResourceNodePreview");
    player.Tap("Go");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.Tap("Send");
    Await([] { return !IsEverybodyHome(); });
    player.Settle();
    Open("Realm/BuildingPreview", library);
    player.Tap("Go Inside");
    player.Tap("Go See");
    player.SaveScreenshot("library_on_the_way");
    // Waits until the hero has arrived at their job. The camera follows them into the building.
    AwaitText("is collecting!");
    player.SaveScreenshot("library_hero");
    player.Tap("Have a Look");
    player.WaitForView("Realm/LobbyPreview");
    player.Tap("All Visitors");
    player.WaitForView("Realm/VisitorListDialog");
    player.SaveScreenshot("library_visitors");
    player.Tap("Meet");
    player.WaitForView("Realm/PlayerMarchPreview");
    player.PressBack();
    player.Tap("Recall");
    // The button goes at once, while the hero needs a while longer to be home. That is why the two
    // are checked in this order.
    EXPECT_FALSE(player.Sees("Recall")) << "they still pack";
    Await(IsEverybodyHome);
    for (int view = 0; view < 3; ++view)
        player.PressBack();

    Open("Realm/EmptyPlotOverlay", freePlot);
    player.SaveScreenshot("move_free_plot");
    player.Tap("Move Here");
    player.Tap("OK");
    Await([] { return LivesAt(freePlot); });
    AwaitCity();
    player.SaveScreenshot("move_new_plot");
}

TEST_F(MovingLaunch, WhoeverMovesAwayOrIsCalledBackLeavesTheMapOfThoseWhoLookOn) {
    // `nextDoor` is 3 tiles from `ours` in both directions, 44 to 41 and 38 to 41, while
    // `otherDistrict` is 21 and 15 tiles away.
    constexpr RealmCoordinate ours{44, 38}, nextDoor{41, 41}, otherDistrict{23, 23};
    // Gives the user item 502 and then casts the spell of the same number, in that order, because
    // the move uses up what was given. It works for the player and for Ben alike, as it goes
    // through the server and needs no open view.
    const auto moveTo = [&](int userId, RealmCoordinate plot) {
        server.ChangePlayer(R"({"user_items": {"502": {"counter_unit_id": 502, "count": 1}}})", userId);
        server.Perform(userId, "game/world/apply_instant_spell",
                       {{"spell_id", 502}, {"target_x", plot.x}, {"target_y", plot.y}});
    };
    StartNewGame({.livingRoom = 3});
    const int ben = server.CreatePlayer().userId;
    const auto benLivesAt = [&](RealmCoordinate plot) {
        const Ref<Site> home = FindHomeOf(ben);
        return home && home->Coordinate() == plot;
    };
    moveTo(1, ours);
    moveTo(ben, nextDoor);
    EnterCity();
    // Also waits for the building at 35, 35, because Ben's march below dereferences it.
    Await([&] { return benLivesAt(nextDoor) && RealmService::GetSiteAt(35, 35, 0); });
    player.SaveScreenshot("onlooker_next_door");

    moveTo(ben, otherDistrict);
    Await([&] { return benLivesAt(otherDistrict); });
    Play(1);
    player.SaveScreenshot("onlooker_moved_away");

    const auto& marches = RealmStore::Instance().marches;
    server.Perform(ben, "game/world/send_user_reusable_march",
                   MarchTo(*RealmService::GetSiteAt(35, 35, 0), Intent::IDLE));
    Await([&] { return marches.Count() == 1; });
    // The id of Ben's march is read from the client's store. The wait before it makes sure that
    // his is the one march there.
    server.Perform(ben, "game/world/recall_user_march",
                   {{"march_type", MarchType::USER_REUSABLE}, {"march_id", marches.begin()->key.objectId}});
    Await([&] { return marches.IsEmpty(); });

    server.ChangePlayer(R"({"user_items": {"504": {"counter_unit_id": 504, "count": 1}}})", ben);
    server.Perform(ben, "game/shard/transfer_user/", {{"target_shard_id", 2}, {"counter_unit_id", 504}});
    // Ben now lives in another city, so his home leaves the map altogether instead of changing its
    // plot.
    Await([&] { return !FindHomeOf(ben); });

    // Expects that the client fetches the map's sites again when the player closes the minimap. The client forgets
    // these sites when it receives the whole game state, which happens here while the minimap is open.
    const auto isStreetKnown = [] { return RealmService::GetSiteAt(29, 32) != nullptr; };
    RealmService::GoToRealmLocation(29, 32);
    AwaitCity();
    // The first pass pauses and resumes the frame loop. In the second the loop is not paused at
    // all, and CatchUp is called directly; both have to make the client forget the street.
    for (const bool isPaused : {true, false}) {
        ASSERT_TRUE(isStreetKnown());
        player.Tap("Minimap");
        Play(3);
        FrameLoop::SetPaused(isPaused);
        FrameLoop::SetPaused(false);
        if (!isPaused)
            PelloryApplication::Instance().CatchUp();
        // Waits until the street is forgotten before closing the minimap. Otherwise the last check
        // could pass with the sites from before.
        Await([&] { return !isStreetKnown() && !RealmStore::Instance().Paused(); });
        player.Tap("Close");
        AwaitCity();
        EXPECT_TRUE(isStreetKnown());
    }
    player.SaveScreenshot("onlooker_after_minimap");
}

TEST_F(MovingLaunch, APlayerMovesToAnotherCityAndPlaysOn) {
    StartNewGame({.livingRoom = 3, .crew = 1});
    OpenCities();
    player.WaitFor("Maplewick");
    player.ScrollTo("Cities", "Maplewick");
    player.TapInCell("Maplewick", "Move");
    player.WaitFor("No Ticket Yet");
    player.Tap("Get a Ticket");
    player.SaveScreenshot("cities_ticket");
    player.PressBack();
    // Makes the player leader of crew 1, which is what stands in the way of the next attempt to
    // move.
    server.Perform(hazel, "game/group/change_group_owner/", {{"group_id", 1}, {"new_owner_id", 1}});
    server.ChangePlayer(R"({"user_items": {"504": {"counter_unit_id": 504, "count": 1}}})");
    // The client must know of the ticket first, or the tap below could ask for one again.
    Await([] { return ItemStore::Instance().userItems.Contains(504); });
    player.TapInCell("Maplewick", "Move");
    player.WaitFor("You Lead a Crew");
    player.Tap("Okay");
    player.WaitForView("Social/GroupInfoDialog");
    player.Tap("Members");
    player.TapInCell("Hazel", "Change Rank");
    player.TapInCell("Leader", "Choose");
    player.Tap("OK");
    AwaitText("Hazel is now Leader");
    // Several dialogs may be open by now. OpenCities begins at the menu button, so they are closed
    // together.
    ViewManager::Instance().DismissAllNavigableViews();
    player.Settle();
    OpenCities();
    player.WaitFor("Little Fernside");
    player.SaveScreenshot("cities");
    player.Scroll("Cities", 400);
    player.TapInCell("Little Fernside", "Move");
    player.WaitFor("Over the Limit");
    player.Tap("Okay");
    player.TapInCell("Maplewick", "Move");
    player.WaitFor("Move to a New City?");
    player.SaveScreenshot("cities_move");
    player.Tap("Move");
    player.WaitFor("Welcome to Your New City!");
    player.SaveScreenshot("cities_moved");
    player.Tap("Continue");
    AwaitGame();

    EXPECT_EQ(RealmStore::Instance().CurrentWorld()->name, "Maplewick");
    EXPECT_FALSE(GroupService::IsInGroup());
    EnterCity();
    Await([] { return FindSite(SiteType::WORLD_PVE) != nullptr; });
    // Hazel stayed behind. A rival is awaited first, because without loaded sites her absence
    // would prove nothing.
    EXPECT_FALSE(FindHomeOf(hazel));
    player.SaveScreenshot("cities_new");
    TapInCity(*FindSite(SiteType::WORLD_PVE));
    player.WaitForView("Realm/PvePreview");
    player.Tap("Go");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.Tap("Send");
    Await([] { return !IsEverybodyHome(); });
    Await(IsEverybodyHome);
    player.Tap("Home");
    AwaitGame();
    OpenCities();
    player.WaitFor("Little Fernside");
    player.SaveScreenshot("cities_cooldown");
}

} // namespace
} // namespace Pellory
