/*
 * Plays through sending heroes to sites in the city: to fights, to jobs and to a fund that takes
 * coins. The tests tap through the interface with `player`, let other users act through `server`,
 * and then wait until the client's stores show what came of it. A march goes from a site's preview
 * through the choice of heroes into the store, and it is over when everybody is home again. Coins
 * and health are read before a hero is sent, because later checks compare with them.
 */
#include "game/groups/model/group_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/march.h"
#include "game/realm/records/site.h"
#include "game/realm/ui/march/site_preview_populator.h"
#include "game/reports/model/realm_activity_report_store.h"
#include "localserver/heroes/heroes.h"
#include "localserver/realm/shields.h"
#include "tests/launch/city_fixture.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

constexpr int self = 1, hazel = 900001;

/// Tests in which the player sends heroes into the city.
class MarchLaunch : public CityLaunchTest {
protected:
    static constexpr int mabel = 1, otto = 2;

    /// Opens the preview of a site, as a tap on the site in the city does.
    Ref<Site> Preview(const char* view, SiteType type, int definition = 1) {
        // FindSite returns null until the client knows a matching site. Waiting for it here lets
        // BuildArgs and the callers use the result without a check of their own.
        Await([=] { return FindSite(type, definition) != nullptr; });
        const Ref<Site> site = FindSite(type, definition);
        ViewManager::Instance().PresentView(view, "dialog", SitePreviewPopulator::BuildArgs(site));
        player.WaitForView(view);
        return site;
    }

    // Opens the choice of heroes while the job is still free and lets the other march take the job
    // after that. The order matters, because the tests look at how a dialog that is already open
    // copes with the site's new owner.
    void ChooseWhileTheJobIsTakenBy(int userId, int heroType) {
        const Ref<Site> job = Preview("Realm/ResourceNodePreview", SiteType::RESOURCE_NODE);
        player.Tap("Serve");
        player.WaitForView("Realm/MarchSelectionDialog");
        server.Perform(userId, "game/world/send_user_reusable_march", MarchTo(*job, Intent::GATHERING, heroType));
        Await([&] { return RealmStore::Instance().sites.At(job->Key())->HasOwner(); });
        player.Settle();
    }

    // Health falls as stress rises: a fight lowers it, and at 0 a hero counts as too stressed to
    // be sent.
    static int HealthOf(int heroType) { return HeroStore::Instance().userHeroes.At(heroType)->health; }
    static int Coins() { return static_cast<int>(ResourceStore::Instance().GetDisplayedAmount(1)); }
};

TEST_F(MarchLaunch, AHeroFightsARivalAndComesHomeStressedAndRicher) {
    StartNewGame({.livingRoom = 2});
    Await([] { return FindSite(SiteType::WORLD_PVE) != nullptr; });
    TapInCity(*FindSite(SiteType::WORLD_PVE));
    player.WaitForView("Realm/PvePreview");
    player.SaveScreenshot("march_rival");
    player.Tap("Power");
    player.WaitForView("Heroes/RazezePowerBreakdownPopup");
    player.SaveScreenshot("march_rival_power");
    player.PressBack();
    player.Tap("Go");
    player.WaitForView("Realm/MarchSelectionDialog");
    AwaitText("Very easy");
    player.SaveScreenshot("march_who_goes");
    player.Tap("Power");
    player.WaitFor("With all bonuses");
    player.PressBack();
    player.Tap("Ability");
    player.WaitFor("Eye for Colour");
    player.Tap("Outside");
    player.Tap("Everybody");
    player.SaveScreenshot("march_everybody");
    player.Tap("Otto");
    player.SaveScreenshot("march_otto_goes");
    const int coins = Coins(), health = HealthOf(otto);
    player.Tap("Send");
    Await([] { return !IsEverybodyHome(); });
    EXPECT_FLOAT_EQ(RealmStore::Instance().userMarches.begin()->value->speed,
                    RealmUtility::CalculateMarchSpeed(Intent::SOLO_PVE, otto))
        << "with his talent for it";
    EXPECT_FALSE(player.SeesView("Realm/PvePreview"));
    player.SaveScreenshot("march_sent");

    // Opens the choice of heroes for another site. Otto can't be sent there, because he is on his way to a fight.
    Preview("Realm/RewardDumpPreview", SiteType::REWARD_DUMP);
    player.Tap("Contribute");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.SaveScreenshot("march_otto_is_out");
    player.PressBack();
    player.PressBack();

    // The report and the homecoming are awaited before health is compared, since the fight takes
    // its toll on the way. The coins are awaited too, because the displayed amount may change
    // later than the march ends.
    Await([] { return RealmActivityReportStore::Instance().encounterReports.Count() == 1; });
    Await(IsEverybodyHome);
    EXPECT_LT(HealthOf(otto), health);
    Await([&] { return Coins() > coins; });
}

TEST_F(MarchLaunch, HeroesWorkGiveAndMeetANeighbourAtAJob) {
    StartNewGame({.livingRoom = 2});
    const Ref<Site> cart = Preview("Realm/ResourceNodePreview", SiteType::RESOURCE_NODE);
    player.SaveScreenshot("march_job");
    player.Tap("Serve");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.SaveScreenshot("march_job_who_goes");
    int coins = Coins();
    player.Tap("Send");
    Await([] { return !IsEverybodyHome(); });
    Preview("Realm/ResourceNodePreview", SiteType::RESOURCE_NODE);
    player.SaveScreenshot("march_job_on_the_way");
    player.WaitFor("Stop");
    Play(5);
    AwaitText("has collected");
    player.SaveScreenshot("march_job_at_work");
    player.Tap("Stop");
    Await(IsEverybodyHome);
    Await([&] { return Coins() > coins; });
    // Work that is stopped early pays something, but less than 300. With 1000 coins at the start,
    // 1001 to 1299 pass.
    EXPECT_LT(Coins(), coins + 300);

    coins = Coins();
    Preview("Realm/ResourceNodePreview", SiteType::RESOURCE_NODE);
    player.Tap("Serve");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.Tap("Send");
    // Relies on the second march going to the same site as the first, whose key `cart` has kept.
    // The wait comes before Skip, so that the skipped time begins with the site taken.
    Await([&] { return RealmStore::Instance().sites.At(cart->Key())->HasOwner(); });
    Skip(60);
    Await(IsEverybodyHome);
    // Work that isn't stopped pays more than 240: starting from 1000, the wait ends at 1241 and
    // not yet at 1240.
    Await([&] { return Coins() > coins + 240; });
    Skip(60);
    Await([] { return FindSite(SiteType::RESOURCE_NODE) != nullptr; });

    coins = Coins();
    Preview("Realm/RewardDumpPreview", SiteType::REWARD_DUMP);
    player.SaveScreenshot("march_fund");
    player.Tap("Contribute");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.SaveScreenshot("march_fund_who_goes");
    player.Tap("Send");
    Await([] { return !IsEverybodyHome(); });
    // The contribution of 100 is paid when the hero leaves, not on arrival: 1000 coins are 900
    // while the march is under way.
    EXPECT_EQ(Coins(), coins - 100);
    Preview("Realm/RewardDumpPreview", SiteType::REWARD_DUMP);
    player.SaveScreenshot("march_fund_on_the_way");
    player.PressBack();
    Await(IsEverybodyHome);

    const Ref<Site> next = FindSite(SiteType::RESOURCE_NODE);
    server.Perform(hazel, "game/world/send_user_reusable_march", MarchTo(*next, Intent::GATHERING));
    Await([&] { return RealmStore::Instance().sites.At(next->Key())->HasOwner(); });
    Preview("Realm/ResourceNodePreview", SiteType::RESOURCE_NODE);
    AwaitText("Hazel");
    Await([&] { return player.Sees("Cause Drama and Serve"); });
    player.SaveScreenshot("march_job_taken");
    player.Tap("Cause Drama and Serve");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.SaveScreenshot("march_job_taken_who_goes");
    // Hazel's march went through the same call, so the refusal is set up after it and just before
    // the player's own.
    server.Inject("game/world/send_user_reusable_march", LocalServer::Fault::Refuse("Not now"));
    player.Tap("Send");
    AwaitText("Not now");
    player.SaveScreenshot("march_refused");
    player.Tap("Continue");
    EXPECT_TRUE(player.CanTap("Send"));
    EXPECT_TRUE(IsEverybodyHome());
    player.PressBack();
    player.PressBack();

    server.JoinCrew(1);
    // What the preview says about Hazel depends on whether she is a crewmate, so the client must
    // know of the crew before it opens.
    Await([] { return GroupService::IsInGroup(); });
    Preview("Realm/ResourceNodePreview", SiteType::RESOURCE_NODE);
    AwaitText("A Crewmate's Razeze is working here");
    EXPECT_FALSE(player.CanTap("Go"));
}

TEST_F(MarchLaunch, WhoIsStressedOrHasNotHeardOfARivalIsHelpedFirst) {
    StartNewGame({.livingRoom = 2});
    Preview("Realm/PvePreview", SiteType::WORLD_PVE, 2);
    player.SaveScreenshot("march_together");
    player.Tap("All Rewards");
    player.WaitForView("Realm/CollabRewardDetail");
    player.SaveScreenshot("march_reward_tiers");
    player.PressBack();
    player.Tap("Go");
    AwaitText("Local Gossip");
    player.SaveScreenshot("march_rival_locked");
    player.PressBack();
    player.PressBack();
    Preview("Realm/PvePreview", SiteType::WORLD_PVE, 3);
    player.Tap("Next");
    player.WaitFor("Pushy Salesman");
    player.Tap("Previous");
    player.WaitFor("Noisy Neighbour");
    player.PressBack();

    // Sets up two degrees of stress. Hero 1 has 12 health left and can go after a warning; hero 2
    // has 0 and is offered to be destressed instead.
    server.ChangePlayer(R"({"user_heroes": {"1": {"health": 12}, "2": {"health": 0}}})");
    Preview("Realm/PvePreview", SiteType::WORLD_PVE);
    player.Tap("Go");
    player.WaitForView("Realm/MarchSelectionDialog");
    AwaitText("Too Stressed!");
    player.Tap("Send");
    player.WaitFor("Your razeze is stressed!");
    player.SaveScreenshot("march_stressed");
    player.Tap("Cancel");
    player.Tap("Next");
    player.Tap("Send");
    player.WaitFor("Too Stressed");
    player.SaveScreenshot("march_too_stressed");
    player.Tap("Destress");
    player.WaitForView("Heroes/RazezeHealDialog");
    player.SaveScreenshot("march_destress");
    player.PressBack();
    player.Tap("Previous");
    player.Tap("Send");
    player.Tap("Continue");
    Await([] { return !IsEverybodyHome(); });
}

TEST_F(MarchLaunch, AJobThatARivalTakesMeanwhileIsFoughtForOnceTheShieldIsGivenUp) {
    constexpr int olive = 900006;
    StartNewGame({.livingRoom = 3});
    // Writes the shield straight into the server's state, with an end 3000 past the server's
    // clock, so that it is still in force when the march is sent.
    server.WithState([](LocalServer::State& state) {
        LocalServer::SetHeroLevel({state, self}, 1, 5);
        LocalServer::SetShield({state, self}, state.Now() + 3000);
    });
    ChooseWhileTheJobIsTakenBy(olive, mabel);
    player.Tap("Send");
    // The job was free when the dialog opened. Now that somebody else works there, sending a hero
    // means a fight, and the shield has to go first.
    player.WaitFor("Break Shield?");
    player.Tap("Continue");
    Await([] { return !IsEverybodyHome(); });
}

TEST_F(MarchLaunch, AJobThatThePlayersOwnTakeMeanwhileIsNotFoughtFor) {
    StartNewGame({.livingRoom = 3});
    // The player's other hero takes the job here, through the server and not the interface. There
    // is nobody to fight, so the dialog is expected to be closed once the helper has settled.
    ChooseWhileTheJobIsTakenBy(self, otto);
    EXPECT_FALSE(player.SeesView("Realm/MarchSelectionDialog"));
}

} // namespace
} // namespace Pellory
