/*
 * Sends heroes through the city and checks what they do there, what they bring home and what
 * others see of it. A march goes out, acts at its site and returns: Follow moves the clock to the
 * next arrival, a few more seconds let a fight or a delivery end, and another Follow leads home.
 * Each new march of a test gets the next number, which has to be passed on to follow it. Sites
 * change and are replaced, so tests look them up again. Most raise the Living Room first, because
 * the city is closed before that.
 */
#include "localserver/core/world.h"
#include "localserver/events/contests.h"
#include "localserver/heroes/heroes.h"
#include "localserver/realm/city.h"
#include "localserver/realm/objects.h"
#include "tests/localserver/realm_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

TEST_F(LocalServerRealm, TheCastThePlayerAndEverySampleSiteStandOnPlots) {
    // Plots are compared as text made of x and y only, so a site inside a building counts as
    // standing on the plot of that building.
    std::vector<std::string> plots;
    for (const Value& plot : World::Setting("plots").AsList())
        plots.push_back(Format("{0} {1}", plot.Get("x"), plot.Get("y")));
    int homes = 0;
    // A set of type and level, so two sites of the same kind count once, while 101.1 and 101.2 are
    // two kinds.
    HashSet<std::string> kinds;
    for (int segment = 0; segment < 16; ++segment) {
        for (const auto& [key, site] : Poll(segment).Get("sites").AsDictionary()) {
            EXPECT_THAT(plots, testing::Contains(Format("{0} {1}", site.Get("x"), site.Get("y")))) << key;
            if (site.Get("object_type") == Value(100))
                ++homes;
            else
                kinds.Add(Format("{0}.{1}", site.Get("object_type"), site.Get("level")));
        }
    }
    EXPECT_EQ(homes, 13);
    EXPECT_EQ(kinds.Count(), 7) << "three rivals, two jobs, a fund and a lobby";
    EXPECT_EQ(Post("world/get_user_city", {}).Get("user_city").Get("site_object_id"), player.userId);
}

TEST_F(LocalServerRealm, AHeroFightsARivalAndBringsTheLootHome) {
    server.SetLivingRoom(2);
    // At tier 2, the hero can do more damage than the rival has health. The report must not count the excess damage.
    server.ChangePlayer(R"({"user_heroes": {"1": {"hero_tier": 2}}})");
    const int64_t coins = Coins();
    const Value rival = Site(101), sent = Send(rival, 1);
    EXPECT_EQ(sent.Get("request_march_id"), 1) << sent.ToString();
    EXPECT_EQ(sent.Get("world_state").Get("marches").Get("(220, 1)").Get("destination_site_object_type"), 101);
    // The hero is bound to the march from the moment it is sent, not from its arrival, and becomes
    // free again at home, where location_id is null.
    EXPECT_EQ(server.Saved("user_heroes.1.location_id"), 1);
    EXPECT_EQ(server.Saved("user_energy.1.last_update_amount"), 15);
    EXPECT_THAT(Send(rival, 1, "[2]").ToString(), HasSubstr("more Razezes right now"));
    EXPECT_THAT(Post("hero/heal_hero_v2/", {{"hero_type", 1}, {"heal_amount", 1}, {"expected_costs", "[]"}}).ToString(),
                HasSubstr("at home"));

    // Ends at the rival's site, not at home. The fight has its report at once, but the march stays
    // there for some seconds and can't be called back meanwhile.
    Follow();
    EXPECT_EQ(March().Get("stationing_model_type"), 3);
    EXPECT_THAT(Command("world/recall_user_march").ToString(), HasSubstr("is busy"));
    const Value reports = Post("encounter/get_encounter_reports", {{"encounter_ids", 1}, {"limit", 1}});
    const Value report = reports.Get("encounter_reports").AsList().Get(0);
    EXPECT_EQ(report.Get("attacker_victory"), true);
    EXPECT_EQ(report.Get("result"), 2) << "nothing is left of that rival";
    int lost = 0;
    for (const Value& turn : report.Get("encounter_turns").AsList())
        lost += turn.Get("target_hero_health_loss").As<int>();
    EXPECT_EQ(lost, 60) << "all that it had";

    // The fight is over now. Its loot is stored with the march, and the coins arrive with the hero
    // after the next Follow.
    server.AdvanceClock(TimeSpan::FromSeconds(6));
    EXPECT_EQ(server.Saved("user_march_rewards.1").AsList().Count(), 1);
    EXPECT_LT(server.Saved("user_heroes.1.health").As<int>(), 200);
    EXPECT_EQ(Coins(), coins) << "loot is granted at home";
    Follow();
    EXPECT_TRUE(March().IsNull());
    EXPECT_EQ(Coins(), coins + 125);
    EXPECT_TRUE(server.Saved("user_heroes.1.location_id").IsNull());
    EXPECT_EQ(server.Saved("user_heroes.1.experience"), 20);

    // Asks by the id of the site, so a new rival of the same type is not mistaken for the beaten
    // one.
    const auto isThere = [&](const Value& site) {
        const Value found = Post("nonessential/get_world_pve_instance", {{"pve_instance_id", site.Get("object_id")}});
        return !found.Get("pve_instance").IsNull();
    };
    EXPECT_FALSE(isThere(rival));
    server.AdvanceClock(TimeSpan::FromSeconds(60));
    EXPECT_TRUE(isThere(Site(101)));
}

TEST_F(LocalServerRealm, WorkThatIsLeftEarlyPaysForWhatWasDone) {
    server.SetLivingRoom(2);
    const int64_t coins = Coins();
    Send(Site(102), 6);
    Follow();
    // Looked up again after the arrival, because the site from before has no owner yet.
    const Value job = Site(102);
    EXPECT_EQ(job.Get("owner_user_id"), player.userId);
    server.AdvanceClock(TimeSpan::FromSeconds(30));

    // The hero goes on to a lobby, and from there home.
    const DictionaryRef order = Order(Site(104), 5);
    for (const auto& [key, value] : DictionaryRef{{"march_type", 220}, {"march_id", 1}})
        order[key] = value;
    for (const char* axis : {"x", "y", "z"})
        order[Format("source_{0}", axis)] = job.Get(axis);
    EXPECT_EQ(Post("world/move_user_reusable_march", order).Get("request_march_id"), 1);
    EXPECT_EQ(Post("nonessential/get_resource_node_instance", {{"resource_node_instance_id", job.Get("object_id")}})
                  .Get("resource_node_instance")
                  .Get("amount"),
              150);
    Follow();
    EXPECT_EQ(March().Get("stationing_object_type"), 104);
    // In the test of the fight, a second hero is turned away while the first is out. With this
    // requirement set, the refusal is about the lobby, where this player is waiting already.
    server.ChangePlayer(R"({"user_requirements": {"104": {"requirement_id": 104, "level": 1}}})");
    EXPECT_THAT(Send(Site(104), 5, "[2]").ToString(), HasSubstr("already here"));
    Command("world/recall_user_march");
    Follow();
    // The pay for the 30 seconds of work is not lost on the detour through the lobby.
    EXPECT_EQ(Coins(), coins + 150);
}

TEST_F(LocalServerRealm, WhatWasNotGivenComesBackAndWhatWasIsThankedFor) {
    server.SetLivingRoom(2);
    const int64_t coins = Coins(), snacks = server.Saved("resources.2.amount").As<int64_t>();
    // WithState hands the state to a function, so the points are carried out through a captured
    // variable.
    const auto pointsInContest = [&] {
        int64_t points = 0;
        server.WithState([&](State& state) { points = PointsInContest({state, player.userId}, 3); });
        return points;
    };
    Send(Site(103), 15);
    // The 100 coins named in the costs of the order are taken when the march leaves.
    EXPECT_EQ(Coins(), coins - 100);
    // Two seconds are too few to arrive, so the march turns round on its way. The coins come back
    // once it is home.
    server.AdvanceClock(TimeSpan::FromSeconds(2));
    Command("world/cancel_user_march");
    Follow();
    EXPECT_EQ(Coins(), coins);
    EXPECT_EQ(pointsInContest(), 0) << "nobody was anywhere";

    Send(Site(103), 15);
    // The cancelled march was number 1, so this one is number 2.
    Follow(2);
    server.AdvanceClock(TimeSpan::FromSeconds(6));
    Follow(2);
    EXPECT_EQ(Coins(), coins - 100);
    EXPECT_EQ(server.Saved("resources.2.amount"), snacks + 200);
    EXPECT_EQ(pointsInContest(), 20);
    // Only the 100 that were delivered have been taken off. If the cancelled 100 counted as well,
    // this would be 9800.
    EXPECT_EQ(Site(103).Get("size"), 9900) << "what the fund still takes";

    const Value reports = server.Saved("reward_dumpings");
    // Has to stop the test if it fails, because the next line reads the first entry.
    ASSERT_EQ(reports.AsDictionary().Count(), 1);
    const std::string id = reports.AsDictionary().begin()->key;
    EXPECT_EQ(reports.Get(id).Get("amount_dumped"), 100);
    Post("combat/view_dumping_result", {{"instance_id", id}});
    EXPECT_EQ(Post("world/get_reward_dumpings", {{"instance_ids", id}}).Get("reward_dumpings").Get(id).Get("viewed"),
              true);
}

TEST_F(LocalServerRealm, WorkingTogetherPaysByTheTierThatIsReached) {
    server.SetLivingRoom(2);
    // Without this requirement, a rival of level 2 is refused as too strong, as the test of
    // refused marches shows.
    server.ChangePlayer(R"({"user_requirements": {"101": {"requirement_id": 101, "level": 1}}})");
    // Reads the tier from the first loot of the first report. The id is the number of the fight,
    // which here equals that of its march, as there is one fight for each march.
    const auto tierOfCombat = [&](int id) {
        const Value reports = Post("nonessential/get_combat", {{"instance_id", id}});
        return reports.Get("encounter_reports")
            .AsList()
            .Get(0)
            .Get("encounter_loot")
            .AsList()
            .Get(0)
            .Get("reward_tier");
    };
    Send(Site(101, 2), 1);
    Follow();
    EXPECT_EQ(tierOfCombat(1), 2);
    server.AdvanceClock(TimeSpan::FromSeconds(6));
    // Experience is granted when the fight ends, while the hero is still away. Loot has to wait
    // until the hero is home.
    EXPECT_EQ(server.Saved("user_heroes.1.experience"), 40);

    // In the next fight, the rival has so little health left that the hero earns nothing.
    Follow();
    server.AdvanceClock(TimeSpan::FromSeconds(60));
    const Value rival = Site(101, 2);
    // Writes to the saved site itself, because what Site returns is only the answer to a poll. The
    // key made from that answer finds the object in the state.
    server.WithState([&](State& state) {
        const DictionaryRef site = *FindObject(state, sitesKind, ObjectKey(rival.AsDictionary()));
        site.At("components").AsList().Get(0).AsDictionary().Set("size", 1);
    });
    Send(rival, 1);
    Follow(2);
    server.AdvanceClock(TimeSpan::FromSeconds(6));
    EXPECT_EQ(March(2).Get("destination_site_object_id"), player.userId) << "on the way home";

    // The hero is stronger now, and so gets a better reward. The beaten rival has been replaced by a new one with full
    // health, so the fight goes on until the last round.
    Follow(2);
    server.AdvanceClock(TimeSpan::FromSeconds(60));
    // The fights have used up energy, so it is filled up again before each of the last two.
    server.ChangePlayer(
        R"({"user_energy": {"1": {"last_update_amount": 20}}, "user_heroes": {"1": {"hero_tier": 2}}})");
    server.WithState([&](State& state) { SetHeroLevel({state, player.userId}, 1, 10); });
    Send(Site(101, 2), 1);
    Follow(3);
    EXPECT_EQ(tierOfCombat(3), 3);

    // In the next fight, the hero has little health and loses, but still earns something.
    server.AdvanceClock(TimeSpan::FromSeconds(6));
    Follow(3);
    server.AdvanceClock(TimeSpan::FromSeconds(60));
    server.ChangePlayer(R"({"user_energy": {"1": {"last_update_amount": 20}}, "user_heroes": {"1": {"health": 30}}})");
    const int64_t snacks = server.Saved("resources.2.amount").As<int64_t>();
    Send(Site(101, 2), 1);
    Follow(4);
    // The three rewarded fights cover the tiers from a lost fight to a strong one: 1 with only 30
    // health left, 2 for the hero as it was at first, and 3 after its level and tier were raised.
    EXPECT_EQ(tierOfCombat(4), 1);
    server.AdvanceClock(TimeSpan::FromSeconds(6));
    Follow(4);
    EXPECT_EQ(server.Saved("resources.2.amount").As<int64_t>(), snacks + 75);
}

TEST_F(LocalServerRealm, OthersSeeWhoWorksAtAJobAndAllCanBeCalledHomeAtOnce) {
    server.SetLivingRoom(2);
    const Value job = Site(102);
    // Counts the heroes that the server shows at this site, as another player would ask for them.
    // A hero on the way there is not among them.
    const auto workers = [&] {
        const Value found = Post("user/get_user_heroes_at_location/", {{"other_user_ids", player.userId},
                                                                       {"location_type", job.Get("object_type")},
                                                                       {"location_id", job.Get("object_id")}});
        return found.Get("other_users_heroes_shallow_stats").Get(ToText(player.userId)).AsList().Count();
    };
    Send(job, 6);
    EXPECT_EQ(workers(), 0);
    Follow();
    EXPECT_EQ(workers(), 1);
    server.AdvanceClock(TimeSpan::FromSeconds(30));
    // The list is JSON text that holds the type and the number of the march side by side. The hero
    // stops counting as a worker at once, not only after the way home.
    Post("world/recall_user_march_many", {{"march_type_id_list", "[220, 1]"}});
    EXPECT_EQ(workers(), 0);
    EXPECT_EQ(server.Saved("resource_gatherings").AsDictionary().begin()->value.Get("result"), 5);
}

TEST_F(LocalServerRealm, TheHomeOfOneWhoHasLeftStandsUntilEverybodyIsBack) {
    server.SetLivingRoom(2);
    // Looks into the state and not at a poll, so the check does not depend on what the server
    // shows to an account that has left.
    const auto expectHome = [&](bool stands) {
        server.WithState([&](State& state) {
            EXPECT_EQ(FindObject(state, sitesKind, {SiteType::Home, player.userId}).has_value(), stands);
        });
    };
    Send(Site(104), 5);
    Follow();
    Post("account_deletion/request_user_account_deletion/", {});
    expectHome(true);
    // The hero was in the lobby when the account was deleted and is sent home. The home must stand
    // until then, because the march still needs it as its destination.
    Follow();
    expectHome(false);
}

TEST_F(LocalServerRealm, NobodyWaitsInALobbyWhoseOwnerHasLeftWhileTheyWereOnTheirWay) {
    server.SetLivingRoom(2);
    Send(Site(104), 5);
    Post("account_deletion/request_user_account_deletion/", {});
    // Long enough for the way there and back. The home stands as long as a hero is out, so its
    // absence shows that nobody stayed behind in the lobby.
    server.AdvanceClock(TimeSpan::FromMinutes(5));
    server.WithState(
        [&](State& state) { EXPECT_FALSE(FindObject(state, sitesKind, {SiteType::Home, player.userId}).has_value()); });
}

TEST_F(LocalServerRealm, AMarchThatMayNotGoIsRefused) {
    EXPECT_THAT(Send(Site(101), 1).ToString(), HasSubstr("unlocked")) << "the city opens with the Living Room";
    server.SetLivingRoom(2);
    EXPECT_THAT(Send(Site(101, 2), 1).ToString(), HasSubstr("too strong for you"));
    EXPECT_THAT(Send(Site(101), 9).ToString(), HasSubstr("parameter intent"));
    // Intent 6 is valid, unlike 9, but it belongs to jobs and not to rivals.
    EXPECT_THAT(Send(Site(101), 6).ToString(), HasSubstr("can't do this here"));
    EXPECT_THAT(Send(Site(101), 1, "[3]").ToString(), HasSubstr("a bedroom before"));
    // Cloned before x is changed, so that only this order names a place where the rival does not
    // stand.
    const Value moved = Site(101).DeepClone();
    moved.AsDictionary().Set("x", 1);
    EXPECT_THAT(Send(moved, 1).ToString(), HasSubstr("no longer here"));
    // None of the refused orders has left a march behind.
    EXPECT_TRUE(March().IsNull());
}

TEST_F(LocalServerRealm, ASearchFindsWhatIsNearAndWhatAQuestIsAbout) {
    // A search that finds nothing may have no sites in its answer. The default turns that into an
    // empty dictionary.
    const auto find = [&](const DictionaryRef& filter) {
        return Post("world/find_site", filter).Get("world_state").Get("sites").AsOrDefault<DictionaryRef>();
    };
    const auto near = find({{"site_object_type", 101}, {"tech_tree_ids", 2}});
    ASSERT_EQ(near.Count(), 1);
    EXPECT_EQ(near.begin()->value.Get("x"), 29);
    EXPECT_TRUE(find({{"site_object_type", 101}, {"tech_tree_ids", 99}}).IsEmpty());
    const auto newcomer = [&] { return find({{"site_object_type", 101}, {"tech_tree_ids", 1}}).begin()->value; };
    // Keeps the key of the site that is found first. Once that one is removed, the same search has
    // to choose another, and it must be on the street, where z is 0.
    const ObjectKey beaten(newcomer().AsDictionary());
    server.WithState([&](State& state) { RemoveUsedUpSite(state, *FindObject(state, sitesKind, beaten)); });
    EXPECT_EQ(newcomer().Get("z"), 0) << "one inside a building is nearer, but not seen from the street";

    const DictionaryRef forQuest{{"scope", 4}, {"scope_id", 7}, {"site_object_type", 101}, {"tech_tree_ids", 1}};
    EXPECT_THAT(Post("world/find_site", forQuest).ToString(), HasSubstr("This quest has already ended"));
    // The search for a quest needs a running instance with the number in scope_id. Until number 7
    // exists, it is refused as ended.
    server.ChangePlayer(R"({"story_quests": {"instances": {"7": {"instance_id": 7}}}})");
    const auto own = find(forQuest);
    ASSERT_EQ(own.Count(), 1);
    // The site belongs to this player's quest, and a second search returns it again instead of
    // making another.
    EXPECT_EQ(own.begin()->value.Get("visibility_id"), player.userId);
    EXPECT_EQ(find(forQuest).Keys(), own.Keys()) << "it is the same one when asked again";
}

TEST(LocalServerCity, NeighboursComeAndGoUnlessTheWorldIsQuiet) {
    // Each round has its own clock and server, since quietness is set when the server is made. The
    // clock comes first, so that it also outlives the server.
    for (const bool isQuiet : {false, true}) {
        const ManualClock clock;
        TestServer server({.isQuiet = isQuiet});
        server.CreatePlayer();
        server.WithState([](State& state) { state.playingUsers = [] { return std::set{1}; }; });
        int marches = 0;
        // A march that is seen in two samples is counted twice. That does no harm, because only
        // zero or not zero matters.
        for (int minute = 0; minute < 4; ++minute) {
            server.AdvanceClock(TimeSpan::FromSeconds(60));
            server.WithState([&](State& state) { marches += static_cast<int>(AllObjects(state, marchesKind).size()); });
        }
        // Works in both directions: a quiet world must have no marches, and any other must have
        // had at least one.
        EXPECT_EQ(marches == 0, isQuiet);
        server.AdvanceClock(TimeSpan::FromSeconds(300));
        // Neighbours must also go home again. Their marches stay limited instead of piling up with
        // time.
        server.WithState([&](State& state) { EXPECT_LE(AllObjects(state, marchesKind).size(), 11); });
    }
}

TEST_F(LocalServerRealm, PinsAreForPlacesInTheCityAndRunOut) {
    const auto pin = [&](int x) {
        return Post("world/create_bookmark", {{"x", x}, {"y", 2}, {"name", "Café"}, {"bookmark_type", 0}});
    };
    EXPECT_EQ(pin(1).Get("bookmarks").Get("1").Get("name"), "Café");
    // Only x is varied. 64 lies outside the city, while 0 to 19, which are used below, lie inside
    // it.
    EXPECT_THAT(pin(64).ToString(), HasSubstr("inside the city"));
    EXPECT_EQ(
        Post("world/rename_bookmark", {{"bookmark_id", 1}, {"name", "Tea"}}).Get("bookmarks").Get("1").Get("name"),
        "Tea");
    // A deleted pin is sent as null, so the client knows which one to remove.
    EXPECT_TRUE(Post("world/delete_bookmark", {{"bookmark_id", 1}}).Get("bookmarks").AsDictionary().At("1").IsNull());
    EXPECT_THAT(Post("world/delete_bookmark", {{"bookmark_id", 1}}).ToString(), HasSubstr("already deleted"));
    // The deleted pin no longer counts, so all 20 fit, and the next one is refused.
    for (int count = 0; count < 20; ++count)
        EXPECT_FALSE(pin(count).Get("bookmarks").IsNull());
    EXPECT_THAT(pin(1).ToString(), HasSubstr("all your pins"));
}

} // namespace
} // namespace LocalServer
