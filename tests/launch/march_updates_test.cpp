/*
 * Follows a march of the player and one of a neighbour through the client's stores, from their
 * start until the player's hero has fought and come home.
 */
#include "game/heroes/model/hero_store.h"
#include "game/realm/model/realm_store.h"
#include "game/reports/model/realm_activity_report_store.h"
#include "tests/launch/city_fixture.h"

namespace Pellory {
namespace {

constexpr int hazel = 900001;

using MarchUpdatesLaunch = CityLaunchTest;

TEST_F(MarchUpdatesLaunch, AMarchIsFollowedToItsFightAndHomeWhileANeighbourPassesBy) {
    StartNewGame({.livingRoom = 2});
    const RealmStore& store = RealmStore::Instance();
    Await([] { return FindSite(SiteType::WORLD_PVE) && FindSite(SiteType::RESOURCE_NODE); });
    EXPECT_TRUE(store.UserCitySite());

    const Ref<Site> rival = FindSite(SiteType::WORLD_PVE), job = FindSite(SiteType::RESOURCE_NODE);
    SendTo(*rival);
    server.Perform(hazel, "game/world/send_user_reusable_march", MarchTo(*job, Intent::GATHERING));
    // `marches` holds the marches of both players and `userMarches` just the player's own: 2 is
    // the hero's march plus Hazel's.
    Await([&] { return store.marches.Count() == 2; });

    const RealmActivityReportStore& reports = RealmActivityReportStore::Instance();
    Await([&] { return reports.encounterReports.Count() == 1; });
    Await([&] { return store.userMarches.IsEmpty(); });
    // Back home, the hero has no location, and the rival's site is gone.
    EXPECT_FALSE(HeroStore::Instance().userHeroes.At(1)->locationId);
    EXPECT_FALSE(store.sites.Contains(rival->Key()));
}

} // namespace
} // namespace Pellory
