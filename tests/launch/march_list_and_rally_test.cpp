/*
 * Plays marches and rallies through the real screens against a local server. The player's own
 * marches go through a preview, the hero dialog and "Send", while crewmates skip the screens and
 * give their orders straight to the server. Both end up in the stores of the client, so the tests
 * wait on those or on visible text before the next step. A rally has to be joined before its
 * waiting time is skipped, and a march has to be in the store before it is read.
 */
#include "engine/frame/frame_loop.h"
#include "game/boot/pellory_application.h"
#include "game/core/stores/time_sync_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/march.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/realm/ui/march/site_preview_populator.h"
#include "game/reports/model/realm_activity_report_store.h"
#include "localserver/realm/shields.h"
#include "tests/launch/city_fixture.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

constexpr const char* sendCall = "game/world/send_user_reusable_march";
constexpr int hazel = 900001, bramble = 900011;

/// Tests the list of the player's marches, and rallies with the crew.
class MarchListAndRallyLaunch : public CityLaunchTest {
protected:
    static int CountOut() { return RealmStore::Instance().userMarches.Count(); }
    // Needs at least one march, because it reads the first entry unchecked. Wait until CountOut()
    // is 1 before calling it.
    static Ref<March> FirstMarch() { return RealmStore::Instance().userMarches.begin()->value; }

    void OpenMarches() {
        player.Tap("Marches");
        player.WaitForView("Realm/MarchOverlay");
    }

    /// Lets a crewmate join the player's rally.
    void JoinRally(int userId, const March& rally) {
        // The joiner marches to the home of player 1, where the rally gathers, and not to the
        // target of the rally. The fields added below tie the order to that rally. The home must
        // already be loaded, and the rally must have an activity as its target, since both are
        // dereferenced.
        const DictionaryRef order = MarchTo(*FindHomeOf(1), Intent::OFFENSIVE_REINFORCE_PVE_RALLY);
        order["target_march_id"] = rally.objectId;
        order["activity_model_type"] = 1;
        order["activity_model_id"] = *rally.TargetActivityId();
        server.Perform(userId, sendCall, order);
    }

    /// Waits until somebody has joined the only rally, and then skips the time until it sets out.
    void AwaitDeparture() {
        const RealmStore& store = RealmStore::Instance();
        // The joiner must have arrived before time is skipped, or the rally could set out while
        // they are still on the way.
        Await([&] {
            return std::ranges::any_of(store.marches, [](const auto& march) {
                return march.value->JoinsRally() && march.value->IsStationing();
            });
        });
        // Takes the first leader, so a second rally would make this time ambiguous. If the rally
        // leaves in 60 seconds and 15 have passed on the server's clock, 45 are skipped.
        const DateTime leaves = store.rallyLeaders.begin()->value->SourceDateTime();
        Skip((leaves - TimeSyncStore::Instance().CurrentServerTime()).TotalSeconds());
    }

    /// Opens the preview of a site, and from there the dialog in which the player chooses heroes and sends them.
    void ChooseSomebodyFor(const char* view, SiteType type, const char* action, int definition = 1) {
        // The arguments of the preview are built from the site, so it must have reached the client
        // first.
        Await([=] { return FindSite(type, definition) != nullptr; });
        ViewManager::Instance().PresentView(view, "dialog",
                                            SitePreviewPopulator::BuildArgs(FindSite(type, definition)));
        player.WaitForView(view);
        player.Tap(action);
        player.WaitForView("Realm/MarchSelectionDialog");
    }
};

TEST_F(MarchListAndRallyLaunch, MarchesAreFollowedAndCalledHomeAndAnotherSlotIsBought) {
    StartNewGame({.livingRoom = 3});
    // The points must be there before the player buys something further down.
    server.ChangePlayer(R"({"bank_account": {"points": 300}})");
    ChooseSomebodyFor("Realm/ResourceNodePreview", SiteType::RESOURCE_NODE, "Serve");
    player.Tap("Send");
    Await([] { return CountOut() == 1; });
    AwaitCity();
    OpenMarches();
    player.SaveScreenshot("outings_on_the_way");
    // Looks the march up again at each check, so the wait still works if the store replaces the
    // record.
    Await([] { return FirstMarch()->IsStationing(); });
    player.SaveScreenshot("outings_at_work");
    player.Tap("Locate");
    AwaitCity();
    player.SaveScreenshot("outings_located");

    // The first march still occupies the only slot, so "Send" leads to a popup and CountOut()
    // stays at 1.
    ChooseSomebodyFor("Realm/PvePreview", SiteType::WORLD_PVE, "Go");
    player.Tap("Send");
    player.WaitForView("Realm/InsufficientMarchSlotPopup");
    player.SaveScreenshot("outings_no_slot");
    player.Tap("My Razezes in the City");
    player.WaitForView("Realm/MarchOverlay");
    // The hero dialog was open below the popup, and the way to the list must have closed it too.
    EXPECT_FALSE(player.SeesView("Realm/MarchSelectionDialog"));
    player.Tap("Get More");
    player.WaitForView("Realm/InsufficientMarchSlotPopup");
    player.SaveScreenshot("outings_more_slots");
    player.Tap("Research");
    player.WaitFor("Shared Calendar");
    player.SaveScreenshot("outings_research");
    player.PressBack();
    player.Tap("Get More");
    player.Tap("Buy");
    player.WaitFor("Borrowed Scooter");
    player.SaveScreenshot("outings_buy_slot");
    player.Tap("Yes");
    Await([&] { return player.Sees("You can send another Razeze"); });
    player.SaveScreenshot("outings_free_slot");
    player.PressBack();

    ChooseSomebodyFor("Realm/LobbyPreview", SiteType::LOBBY, "Wait Here");
    player.Tap("Send");
    // The march at the first site is still out, so the new one makes two.
    Await([] { return CountOut() == 2; });
    OpenMarches();
    AwaitText("at Corner Café");
    player.SaveScreenshot("outings_both");
    // Two marches are listed with different buttons, so each tap names the cell it belongs to.
    player.TapInCell("Otto", "Recall");
    player.TapInCell("Mabel", "Cancel");
    Await(IsEverybodyHome);
    AwaitText("All your Razezes are at home");
    player.SaveScreenshot("outings_all_home");
}

TEST_F(MarchListAndRallyLaunch, ACrewGathersForARallyAndSharesWhatItWins) {
    StartNewGame({.livingRoom = 3, .crew = 1});
    TapInCity(*FindHomeOf(bramble));
    player.WaitForView("Realm/PlayerHomeOverlay");
    player.Tap("Group Drama");
    player.WaitFor("Unlock Group Drama");
    player.SaveScreenshot("rally_locked");
    player.Tap("Go to Pellory Academy");
    player.WaitForView("Research/ResearchListDialog");
    player.PressBack();
    player.PressBack();

    // Comes after the locked rally has been checked, because these entries unlock it.
    server.ChangePlayer(R"({"user_requirements": {"101": {"requirement_id": 101, "level": 2},
                                                  "105": {"requirement_id": 105, "level": 1}}})");
    ChooseSomebodyFor("Realm/PvePreview", SiteType::WORLD_PVE, "Go", 3);
    player.Tap("Send");
    player.WaitForView("Realm/RallyDurationPopup");
    player.Tap("1 minute");
    player.SaveScreenshot("rally_duration");
    player.Tap("Continue");
    Await([] { return CountOut() == 1; });
    // Kept because the crewmate's order needs the id of this march and of its target.
    const Ref<March> rally = FirstMarch();

    OpenMarches();
    player.Tap("Rallies");
    player.SaveScreenshot("rally_list");
    player.Tap("Party Crashers");
    player.WaitForView("Realm/RallyDetailDialog");
    // Pauses and resumes with the rally on screen. The dialog must still show Hazel when she joins
    // afterwards.
    FrameLoop::SetPaused(true);
    FrameLoop::SetPaused(false);
    Await([] { return !PelloryApplication::Instance().Pausing(); });
    Play(2);
    JoinRally(hazel, *rally);
    Await([&] { return player.CanTap("Hazel"); });
    player.SaveScreenshot("rally_joined");
    player.Tap("Hazel");
    player.WaitForView("Realm/ReinforcerInfoDialog");
    player.SaveScreenshot("rally_member");
    player.PressBack();
    AwaitDeparture();
    Await([] { return RealmActivityReportStore::Instance().encounterReports.Count() == 1; });
    const Ref<EncounterReport> report = RealmActivityReportStore::Instance().encounterReports[0];
    EXPECT_TRUE(report->attackerVictory);

    // Waits until the heroes are on their way home. From then on, the player can look at what they have won.
    Await([] { return FirstMarch()->Returning(); });
    player.Settle();
    // Nobody has closed the dialog, so it must have gone by itself once the rally was over.
    EXPECT_FALSE(player.SeesView("Realm/RallyDetailDialog"));
    // The list still shows the rallies chosen earlier, so the player switches back to the marches
    // first.
    player.Tap("Razezes");
    player.Tap("Loot");
    player.Tap("Coins");
    AwaitText("Protected from attacks");
    player.SaveScreenshot("rally_loot");
    Await(IsEverybodyHome);
    player.Settle();
    // The popup was left open on purpose and must close when its march ends.
    EXPECT_FALSE(player.SeesView("Realm/MarchLootPopup"));
}

TEST_F(MarchListAndRallyLaunch, ACrewmatesRallyIsJoinedAndAnotherCalledOff) {
    StartNewGame({.livingRoom = 3, .crew = 1});
    server.ChangePlayer(R"({"user_requirements": {"105": {"requirement_id": 105, "level": 1}}})");
    Await([] { return FindHomeOf(bramble) != nullptr; });
    // Hazel leads this rally, and the player joins it later through the screens.
    const DictionaryRef order = MarchTo(*FindHomeOf(bramble), Intent::RALLY_PVP);
    order["rally_duration"] = 60;
    server.Perform(hazel, sendCall, order);
    player.WaitFor("Marches");
    OpenMarches();
    player.SaveScreenshot("rally_of_a_crewmate_list");
    player.Tap("Bramble");
    player.WaitForView("Realm/RallyDetailDialog");
    player.SaveScreenshot("rally_of_a_crewmate");
    player.Tap("Locate");
    AwaitCity();
    const RealmCoordinate shown = RealmSceneController::Current()->GetCameraController().CurrentCenter();
    // "Locate" must show the target, not Hazel's home. One tile of difference is allowed on each
    // axis: for x = 40, the centre may be at 39 to 41.
    EXPECT_LE(std::abs(shown.x - FindHomeOf(bramble)->x), 1);
    EXPECT_LE(std::abs(shown.y - FindHomeOf(bramble)->y), 1);
    player.SaveScreenshot("rally_located");
    OpenMarches();
    player.Tap("Bramble");
    player.WaitForView("Realm/RallyDetailDialog");
    player.Tap("Join");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.SaveScreenshot("rally_who_joins");
    player.Tap("Send");
    Await([] { return CountOut() == 1; });
    // This time the player's own march is the one that joins, and Hazel's is the leader.
    AwaitDeparture();
    // Read before the march is home, so that the later wait sees what it brings back. With 500
    // coins here, 501 are enough.
    const int64_t coins = ResourceStore::Instance().GetDisplayedAmount(1);
    Await(IsEverybodyHome);
    Await([=] { return ResourceStore::Instance().GetDisplayedAmount(1) > coins; });

    // Bramble is the target a second time, so any shield has to go before the next rally.
    server.WithState([](LocalServer::State& state) { LocalServer::DropShield({state, bramble}); });
    TapInCity(*FindHomeOf(bramble));
    player.WaitForView("Realm/PlayerHomeOverlay");
    player.Tap("Group Drama");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.Tap("Send");
    player.WaitForView("Realm/RallyDurationPopup");
    player.Tap("Continue");
    Await([] { return CountOut() == 1; });
    OpenMarches();
    player.Tap("Rallies");
    player.Tap("Bramble");
    player.WaitForView("Realm/RallyDetailDialog");
    // Called off while it is still gathering, so no departure is awaited. The march must come home
    // and the dialog must close by itself.
    player.Tap("Cancel Rally");
    AwaitText("Drama with Bramble did not go through!");
    Await(IsEverybodyHome);
    EXPECT_FALSE(player.SeesView("Realm/RallyDetailDialog"));
}

} // namespace
} // namespace Pellory
