/*
 * Follows a march in a launched game from the order to the fight and home again, by the client's
 * stores and not by its screens. The client sends a hero to a rival through WorldService, while
 * the server has another player, hazel, send one to a job. Each step waits until a store shows the
 * one before, since the server's news takes time to arrive.
 */
#include "game/heroes/model/hero_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/reports/realm_activity_report_store.h"
#include "game/realm/records/march.h"
#include "tests/game/harness/outcome.h"
#include "tests/journeys/launch_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

constexpr int hazel = 900001;

using City = LaunchTest;

// Null while no such site is known, so it also serves as the condition of a wait. Among several
// matches, the order of the store's sites decides.
Ref<Site> FindSite(SiteType type) {
    for (const auto& [key, site] : RealmStore::Instance().sites) {
        if (site->GetSiteType() == type && site->level == 1 && site->z == 0)
            return site;
    }
    return nullptr;
}

TEST_F(City, AMarchIsFollowedToItsFightAndHomeWhileANeighbourPassesBy) {
    StartNewGame({.livingRoom = 2});
    const RealmStore& store = RealmStore::Instance();
    Await([] { return FindSite(SiteType::WORLD_PVE) && FindSite(SiteType::RESOURCE_NODE); });
    EXPECT_TRUE(store.UserCitySite());

    const Ref<Site> rival = FindSite(SiteType::WORLD_PVE), job = FindSite(SiteType::RESOURCE_NODE);
    const auto order = New<Outcome<Ref<UserMarchPacket>>>();
    WorldService::SendUserReusableMarch({1},
                                        {.targetType = rival->objectType,
                                         .targetId = rival->objectId,
                                         .targetX = rival->x,
                                         .targetY = rival->y,
                                         .targetZ = rival->z,
                                         .intent = Intent::SOLO_PVE},
                                        {}, order->Success(), order->Failure());
    Await([&] { return store.userMarches.Count() == 1; });
    EXPECT_THAT(order->failures, testing::IsEmpty());
    server.Perform(hazel, "game/world/send_user_reusable_march",
                   {{"target_type", job->objectType},
                    {"target_id", job->objectId},
                    {"target_x", job->x},
                    {"target_y", job->y},
                    {"target_z", job->z},
                    {"intent", Intent::GATHERING},
                    {"heroes", "[1]"}});
    // Both players' marches are counted here, but userMarches holds only the client's own, which
    // is why it was 1 above.
    Await([&] { return store.marches.Count() == 2; });

    const RealmActivityReportStore& reports = RealmActivityReportStore::Instance();
    Await([&] { return reports.encounterReports.Count() == 1; });
    // The march is over once it leaves the store. Only then must the hero be without a location
    // again.
    Await([&] { return store.userMarches.IsEmpty(); });
    EXPECT_FALSE(HeroStore::Instance().userHeroes.At(1)->locationId);
    EXPECT_FALSE(store.sites.Contains(rival->Key()));
}

} // namespace
} // namespace Pellory
