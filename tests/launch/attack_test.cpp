/*
 * Sends the player's heroes from the city map against neighbours, and shares places with the crew.
 * The client taps sites on the map and goes through their views, while neighbours are moved by
 * server.Perform. Marches and fights take time, so the tests wait on RealmStore, on the encounter
 * reports and on whether everybody is home. A site must be known to the client before it is
 * tapped, and the heroes must be back before they are sent again.
 */
#include "game/realm/model/realm_store.h"
#include "game/reports/model/realm_activity_report_store.h"
#include "localserver/heroes/heroes.h"
#include "tests/launch/city_fixture.h"

namespace Pellory {
namespace {

constexpr int self = 1, olive = 900006, bramble = 900011;

class AttackLaunch : public CityLaunchTest {
protected:
    static bool IsShielded() {
        // There is no home until the client knows the realm. This counts as not shielded, so
        // waiting for the shield goes on until both are there.
        const Ref<Site> home = RealmStore::Instance().UserCitySite();
        return home && home->IsShielded();
    }

    void SendNeighbour(int neighbour, const Site& site, Intent intent) {
        server.Perform(neighbour, "game/world/send_user_reusable_march", MarchTo(site, intent));
    }
    // Relies on the dialog to open with somebody chosen already. Everybody must be home
    // beforehand, or the wait would end before these heroes have left.
    void SendWhoeverIsChosen() {
        player.WaitForView("Realm/MarchSelectionDialog");
        player.Tap("Send");
        Await([] { return !IsEverybodyHome(); });
    }
    // Expects exactly this many reports and looks at the last: for 2, at index 1. The count is
    // asserted first, because the index may not exist otherwise. ASSERT_EQ leaves only this
    // function, not the test.
    static void ExpectVictory(int reportCount) {
        const auto& reports = RealmActivityReportStore::Instance().encounterReports;
        ASSERT_EQ(reports.Count(), reportCount);
        EXPECT_TRUE(reports[reportCount - 1]->attackerVictory);
    }
};

TEST_F(AttackLaunch, ANeighbourIsLookedUpAndThenAttackedFromBehindAShield) {
    StartNewGame({.livingRoom = 3});
    // The player must own the item before the Security view opens, because "Use" raises the shield
    // with it.
    server.ChangePlayer(R"({"user_items": {"501": {"counter_unit_id": 501, "count": 1}}})");
    TapInCity(*RealmStore::Instance().UserCitySite());
    player.WaitForView("Realm/PlayerHomeOverlay");
    player.SaveScreenshot("attack_own_home");
    player.Tap("Security");
    player.WaitForView("Realm/SecurityDialog");
    player.SaveScreenshot("attack_security");
    player.Tap("Signs");
    player.SaveScreenshot("attack_shields");
    player.Tap("Use");
    Await(IsShielded);
    // The dialog closes by itself. The back press must come after that, so that it closes the
    // overlay beneath.
    Await([&] { return !player.SeesView("Realm/SecurityDialog"); });
    player.PressBack();
    EXPECT_FALSE(player.Sees("Drama Cooldown"));

    // Neighbours' homes become known some time after the map has opened, and the next line
    // dereferences the result.
    Await([] { return FindHomeOf(bramble) != nullptr; });
    TapInCity(*FindHomeOf(bramble));
    player.WaitForView("Realm/PlayerHomeOverlay");
    Await([&] { return player.CanTap("Visit"); });
    player.SaveScreenshot("attack_home");
    player.Tap("Add Friend");
    player.WaitFor("Withdraw");
    player.Tap("Owner");
    player.WaitFor("Mind the thorns");
    player.SaveScreenshot("attack_profile");
    player.PressBack();
    player.Tap("Manage");
    player.WaitFor("Withdraw Request");
    player.SaveScreenshot("attack_manage");
    player.Tap("Withdraw Request");
    player.WaitFor("Add Friend");
    player.Tap("Close");
    player.Tap("Who's Home");
    player.WaitFor("1/2");
    player.Tap("Next");
    player.WaitFor("2/2");
    player.SaveScreenshot("attack_heroes");
    player.PressBack();
    // A visit replaces the city by the inside of the home. So the way back needs AwaitCity before
    // the map can be tapped, and the overlay must be opened again.
    player.Tap("Visit");
    AwaitText("Bramble's Home");
    Await([&] { return player.CanTap("Leave"); });
    player.Tap("Leave");
    AwaitCity();
    player.SaveScreenshot("attack_after_visit");
    TapInCity(*FindHomeOf(bramble));
    player.WaitForView("Realm/PlayerHomeOverlay");

    // The question comes because the player is shielded and an attack gives the shield up.
    player.Tap("Cause Drama");
    player.WaitFor("Break Shield?");
    player.SaveScreenshot("attack_break_shield");
    player.Tap("Continue");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.SaveScreenshot("attack_who_goes");
    player.Tap("Send");
    Await([] { return !IsEverybodyHome(); });
    EXPECT_FALSE(player.SeesView("Realm/PlayerHomeOverlay"));
    // The shield must fall when the heroes leave, not when they arrive.
    EXPECT_FALSE(IsShielded());
    player.SaveScreenshot("attack_sent");
    player.Tap("Menu");
    player.Tap("Security");
    player.WaitFor("Drama Cooldown");
    player.Tap("About Cooldowns");
    player.WaitForView("Realm/ShieldPreventionDetail");
    player.SaveScreenshot("attack_cooldowns");
    player.PressBack();
    // The report comes with the fight, the return takes longer. Waiting for both ends the test
    // with no march under way.
    Await([] { return RealmActivityReportStore::Instance().encounterReports.Count() == 1; });
    Await(IsEverybodyHome);
}

TEST_F(AttackLaunch, WhoeverWorksOrWaitsInTheCityCanBeDrawnIntoDrama) {
    StartNewGame({.livingRoom = 3});
    // Makes the player's hero strong enough for the victories that are expected below.
    server.WithState([](LocalServer::State& state) { LocalServer::SetHeroLevel({state, self}, 1, 5); });
    EnterCity();
    // Both sites are dereferenced right after this, so both must be known.
    Await([] { return FindSite(SiteType::RESOURCE_NODE) && FindSite(SiteType::LOBBY); });
    const Ref<Site> job = FindSite(SiteType::RESOURCE_NODE), lobby = FindSite(SiteType::LOBBY);
    SendNeighbour(olive, *job, Intent::GATHERING);
    SendNeighbour(bramble, *lobby, Intent::IDLE);
    // Looks up the site by its key each time, because the store may hold a newer object than
    // `job`.
    Await([&] { return RealmStore::Instance().sites.At(job->Key())->HasOwner(); });
    TapInCity(*job);
    player.WaitForView("Realm/ResourceNodePreview");
    AwaitText("Olive");
    player.SaveScreenshot("attack_gatherer");
    player.Tap("Cause Drama and Serve");
    SendWhoeverIsChosen();
    // The job becomes the player's through the victory. The report is then checked without another
    // wait, so it must arrive no later than the new owner.
    Await([&] { return RealmStore::Instance().sites.At(job->Key())->OwnedByMe(); });
    ExpectVictory(1);
    player.SaveScreenshot("attack_job_taken");
    // Shortens the work on the job. The heroes must be home again before they can go to the lobby.
    Skip(60);
    Await(IsEverybodyHome);

    TapInCity(*lobby);
    player.WaitForView("Realm/BuildingPreview");
    player.Tap("Go Inside");
    player.WaitFor("Sign 0");
    // The sign can be seen before it can be tapped, so the test waits for both.
    Await([&] { return player.CanTap("Sign 0"); });
    player.Tap("Sign 0");
    player.WaitForView("Realm/LobbyPreview");
    player.Tap("All Visitors");
    player.WaitForView("Realm/VisitorListDialog");
    player.Tap("Meet");
    player.WaitForView("Realm/PlayerMarchPreview");
    player.SaveScreenshot("attack_hero_in_lobby");
    player.Tap("Profile");
    player.WaitFor("Mind the thorns");
    player.PressBack();
    player.Tap("Cause Drama");
    SendWhoeverIsChosen();
    // No owner changes in the lobby, so the second report is the sign that the fight is over.
    Await([] { return RealmActivityReportStore::Instance().encounterReports.Count() == 2; });
    ExpectVictory(2);
    player.SaveScreenshot("attack_in_lobby");
}

TEST_F(AttackLaunch, ACrewIsLedToTheHomeThatItsMemberShares) {
    // The crew is needed for its chat, where the shared places arrive.
    StartNewGame({.livingRoom = 3, .crew = 1});
    Await([] { return FindHomeOf(bramble) && FindSite(SiteType::LOBBY); });
    TapInCity(*FindSite(SiteType::LOBBY));
    player.WaitForView("Realm/BuildingPreview");
    player.Tap("Share with Crew");
    AwaitText("with your Crew.");
    player.PressBack();
    TapInCity(*FindHomeOf(bramble));
    player.WaitForView("Realm/PlayerHomeOverlay");
    player.Tap("Share with Crew");
    AwaitText("with your Crew.");
    player.SaveScreenshot("share_sent");
    player.PressBack();
    player.Tap("Home");
    AwaitGame();
    player.Tap("Chat");
    player.Tap("Crew");
    AwaitText("Have a look at Corner");
    AwaitText("Have a look at Bramble");
    player.SaveScreenshot("share_link");
    // The chat now holds two links. The one followed must be Bramble's home, which was shared
    // last: the lobby would open another view.
    player.Tap("Realm Link");
    player.WaitForView("Realm/PlayerHomeOverlay");
    player.SaveScreenshot("share_followed");
}

} // namespace
} // namespace Pellory
