/*
 * Plays the defence of a home: a warning of an attack, the shield that keeps the next attacker
 * off, and crewmates who help each other. Neighbours' marches are sent on the server, and the
 * client has to notice them, warn the player and show the outcome. The tests read coins, shields,
 * marches and reports from the client's stores, so they check what has reached the client and not
 * just what the server has decided. Many waits are there for this reason, as a comparison made too
 * early would see old values.
 */
#include "game/chat/model/mail_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/march.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/reports/model/encounter_report.h"
#include "game/reports/model/realm_activity_report_store.h"
#include "localserver/realm/shields.h"
#include "tests/launch/city_fixture.h"

namespace Pellory {
namespace {

// This is a type of hero, passed on to SendTo, while the numbers below are user ids.
constexpr int otto = 2;
constexpr int hazel = 900001, willow = 900002, aspen = 900008, bramble = 900011;

class DefenceLaunch : public CityLaunchTest {
protected:
    // These helpers read the client's view of the world, which lags behind the server until its
    // next update arrives.
    static Ref<Site> Home() { return RealmStore::Instance().UserCitySite(); }
    static int Coins() { return static_cast<int>(ResourceStore::Instance().GetDisplayedAmount(1)); }
    static int ReportCount() { return RealmActivityReportStore::Instance().encounterReports.Count(); }

    // Sends a march in the neighbour's name, without the interface. Unless another is given, the
    // hero of type 1 goes along.
    void SendTo(const Site& site, int neighbour, Intent intent, int heroType = 1) {
        server.Perform(neighbour, "game/world/send_user_reusable_march", MarchTo(site, intent, heroType));
    }
};

TEST_F(DefenceLaunch, AWarningLeadsToAShieldThatTurnsTheNextAttackerBack) {
    StartNewGame({.livingRoom = 3});
    EXPECT_FALSE(player.Sees("Warning"));
    server.ChangePlayer(R"({"resources": {"1": {"amount": 9000}}})");
    // The client must show the full 9000 before the attack. Otherwise the later wait for fewer
    // coins could be met by the old amount, without any robbery.
    Await([] { return Coins() == 9000; });
    SendTo(*Home(), bramble, Intent::SOLO_PVP);
    player.WaitFor("Warning");
    player.SaveScreenshot("defence_warning");
    player.Tap("Warning");
    player.WaitForView("Realm/AttackWarningPopup");
    player.SaveScreenshot("defence_popup");
    player.Tap("Who's Coming?");
    player.WaitForView("Realm/MarchOverlay");
    AwaitText("Bramble");
    player.SaveScreenshot("defence_incoming");
    player.PressBack();
    Await([&] { return Coins() < 9000; });
    Await([&] { return !player.Sees("Warning"); });
    // The robbed home gets a shield without the player's doing. It is dropped again below, or the
    // second attack would find the home protected already.
    Await([] { return Home()->IsShielded(); });
    Await([] { return MailStore::Instance().unreadCount.Val() == 3; });
    server.WithState([](LocalServer::State& state) { LocalServer::DropShield({state, 1}); });

    SendTo(*Home(), aspen, Intent::SOLO_PVP);
    player.WaitFor("Warning");
    player.Tap("Warning");
    // Follows the warning to the security view and on to the bedrooms, then comes back by way of
    // the menu to buy a shield and use it.
    player.Tap("Go to Security");
    player.WaitForView("Realm/SecurityDialog");
    player.Tap("Go to Bedrooms");
    AwaitText("2F");
    player.SaveScreenshot("defence_bedrooms");
    player.Tap("Menu");
    player.Tap("Security");
    player.Tap("Signs");
    player.Tap("Get");
    player.WaitFor("Buy");
    player.SaveScreenshot("defence_buy_shield");
    player.Tap("Buy");
    player.Tap("Yes");
    player.WaitFor("You Got");
    player.Tap("Continue");
    player.Tap("Menu");
    player.Tap("Security");
    player.Tap("Signs");
    player.Tap("Use");
    Await([] { return Home()->IsShielded(); });
    player.SaveScreenshot("defence_shielded");
    // Counted once the shield is up. The attacker's arrival must not lower the amount, but it may
    // grow meanwhile, so the check is for at least as much.
    const int left = Coins();
    Await([&] { return !player.Sees("Warning"); });
    Play(10);
    EXPECT_GE(Coins(), left);
}

TEST_F(DefenceLaunch, CrewmatesDefendEachOther) {
    StartNewGame({.livingRoom = 3, .crew = 1});
    // Hazel sends Otto instead of the default hero, because the protection checked below comes
    // from his ability.
    SendTo(*Home(), hazel, Intent::DEFENSIVE_REINFORCE, otto);
    player.Tap("Menu");
    player.Tap("Security");
    player.WaitFor("Hazel");
    Await([&] { return player.Sees("Arrived"); });
    player.SaveScreenshot("defence_helper");
    player.PressBack();
    player.PressBack();
    // Expects that Otto's help increases the protection of the player's resources, because this is one of his
    // abilities.
    player.Tap("Resource 1");
    player.Tap("Protection Details");
    player.SaveScreenshot("defence_protection");
    EXPECT_FALSE(player.SeesInCell("Amount Crewmates protect", "0"));
    player.PressBack();
    player.PressBack();

    player.Tap("Menu");
    player.Tap("Security");
    player.Tap("Hazel");
    player.WaitForView("Realm/ReinforcerInfoDialog");
    player.SaveScreenshot("defence_helper_info");
    player.Tap("Ability");
    player.WaitFor("Quick Step");
    player.Tap("Outside");
    player.Tap("Send Home");
    Await([&] { return !player.Sees("Hazel"); });
    player.PressBack();
    player.PressBack();

    player.Tap("Menu");
    player.Tap("Crew");
    player.WaitFor("Members");
    player.Tap("Members");
    player.TapInCell("Willow", "Locate");
    AwaitCity();
    // Locating a crewmate must centre the camera exactly on the coordinate of her home.
    EXPECT_EQ(RealmSceneController::Current()->GetCameraController().CurrentCenter(), FindHomeOf(willow)->Coordinate());
    player.SaveScreenshot("defence_crewmate_located");
    TapInCity(*FindHomeOf(willow));
    player.WaitForView("Realm/PlayerHomeOverlay");
    player.SaveScreenshot("defence_crewmate");
    player.Tap("Help Defend");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.Tap("Send");
    // Waits until the player's march is stationed at Willow's, so that it is there to defend when
    // the rally strikes.
    Await([] {
        const auto& marches = RealmStore::Instance().userMarches;
        return !marches.IsEmpty() && marches.begin()->value->IsStationing();
    });
    // Gives the rally 60 seconds to gather, which is enough to find it in the list. The same 60
    // are skipped afterwards to let it set off.
    const DictionaryRef rally = MarchTo(*FindHomeOf(willow), Intent::RALLY_PVP);
    rally["rally_duration"] = 60;
    server.Perform(aspen, "game/world/send_user_reusable_march", rally);
    player.WaitFor("Marches");
    EXPECT_FALSE(player.Sees("Warning")) << "it is not about the player's home";
    player.Tap("Marches");
    player.Tap("Rallies");
    player.Tap("Against Us");
    player.Tap("Willow");
    player.WaitForView("Realm/RallyDetailDialog");
    player.SaveScreenshot("defence_against_rally");
    player.PressBack();
    player.PressBack();
    Skip(60);
    // The fight took place at Willow's home, yet the player who helped must get a report too.
    Await([] { return ReportCount() == 1; });
    player.SaveScreenshot("defence_of_crewmate");

    // Leaves hero 1 without health, so that sending out the heroes chosen below runs into the
    // notice about stress.
    server.ChangePlayer(R"({"user_heroes": {"1": {"health": 0}}})");
    // Waits until the client has received the hero's new health. If this happened while the march dialog was open, the
    // dialog would select the heroes again.
    Play(3);
    TapInCity(*FindSite(SiteType::WORLD_PVE));
    player.WaitForView("Realm/PvePreview");
    player.Tap("Go");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.Tap("Everybody");
    player.Tap("Mabel");
    player.Tap("Send");
    player.WaitFor("Too Stressed");
    player.SaveScreenshot("defence_too_stressed");
    player.Tap("Send Home");
    Await(IsEverybodyHome);
}

} // namespace
} // namespace Pellory
