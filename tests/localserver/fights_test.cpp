/*
 * Sends heroes across the realm to fight, defend, work and rally, and checks what both sides gain,
 * lose and are told. A typical test sends a march, calls Follow to bring it to the end of its
 * present way, waits a few seconds for the fight to end, and then reads the report. Another Follow
 * brings the hero home, and only then does the loot arrive. The player acts through requests,
 * while neighbours are made to act by SendAs. The ids of marches count up over all players, which
 * is why some tests name them as plain numbers.
 */
#include "localserver/chat/notices.h"
#include "localserver/heroes/heroes.h"
#include "localserver/realm/city.h"
#include "localserver/realm/objects.h"
#include "tests/localserver/realm_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

// What a march is sent to do, as the number that goes into the order. A rally has one number for
// its leader and another for those who join.
constexpr int soloPve = 1, soloPvp = 2, rallyPve = 3, rallyPvp = 4, idle = 5, gathering = 6, gatheringAttack = 7,
              defend = 10, joinPvpRally = 11, joinPveRally = 12, idleAttack = 14;
// User ids of neighbours. A home has the same object id as its owner, so these also serve to
// recognise where a march is heading.
constexpr int hazel = 900001, willow = 900002, sage = 900007, reed = 900010, bramble = 900011, ivy = 900012;

class LocalServerFights : public LocalServerRealm {
protected:
    // At level 3 the player may attack homes. The last test lowers it to 2, where that is still
    // locked.
    void SetUp() override { server.SetLivingRoom(3); }

    Value HomeOf(int userId) {
        const std::string key = Format("(100, {0})", userId);
        // A poll returns the sites of one segment, so all 16 are searched. If the home is in none
        // of them, the result is null.
        for (int segment = 0; segment < 16; ++segment) {
            if (const Value home = Poll(segment).Get("sites").Get(key); !home.IsNull())
                return home;
        }
        return {};
    }
    /// Returns the report of the latest fight about which this player has a notice, or null if there is none.
    Value LastReport(int userId = 1) {
        // A player who has never had a notice has no list at all, which counts as empty. The
        // report itself is then requested as the player, even if the notice is a neighbour's.
        const ListRef notices = server.Saved("notices_map.1", userId).AsOrDefault<ListRef>();
        if (notices.IsEmpty())
            return {};
        const Value id = notices[notices.Count() - 1].Get("data").Get("combat_instance_id");
        return Post("encounter/get_encounter_reports", {{"encounter_ids", id}, {"limit", 50}})
            .Get("encounter_reports")
            .AsList()
            .Get(0);
    }
    /// Sends a neighbour's hero to a site. Returns the id of the march.
    int SendAs(int userId, const Value& site, int intent, const DictionaryRef& more = {}) {
        const DictionaryRef order = Order(site, intent);
        // A list of heroes as JSON text. The entries of "more" are set afterwards, so they can
        // replace this or anything else in the order.
        order["heroes"] = "[1]";
        for (const auto& [key, value] : more)
            order[key] = value;
        // Unlike Send, which returns the refusal as an answer, this throws an Error if the server
        // refuses, and no id is returned.
        server.Perform(userId, "game/world/send_user_reusable_march", order);
        int id = 0;
        server.WithState([&](State& state) {
            // Ids count up, so the highest one belongs to the march that was just sent.
            for (const DictionaryRef& march : MarchesOf({state, userId}))
                id = std::max(id, march.At("object_id").As<int>());
        });
        return id;
    }
    // When a march arrives, the fight only begins. Its report and its results are there a few
    // seconds later.
    void WaitForEndOfFight() { server.AdvanceClock(TimeSpan::FromSeconds(6)); }
    void RaiseHeroLevel(int level = 5) {
        server.WithState([&](State& state) { SetHeroLevel({state, player.userId}, 1, level); });
    }
    int64_t CoinsOf(int userId) { return server.Saved("resources.1.amount", userId).As<int64_t>(); }
};

TEST_F(LocalServerFights, AWinnerTakesWhatALosersHomeDoesNotProtectAndTheyCanCarry) {
    RaiseHeroLevel();
    // Makes sure that the attacker wins. The multiplier is in ten-thousandths: 2500 appears in the
    // report as 0.25.
    server.ChangePlayer(
        R"({"ally_stats_info": {"biome1_attack_multiplier": 2500}, "user_heroes": {"1": {"hero_tier": 3}}})");
    server.ChangePlayer(R"({"resources": {"1": {"amount": 40000}, "2": {"amount": 6000}}})", bramble);
    // Read after the change above, so that the differences below come from the fight alone.
    const int64_t coins = Coins(), theirs = CoinsOf(bramble);
    const auto status = server.Saved("resources.4.amount").As<int64_t>();
    const Value sent = Send(HomeOf(bramble), soloPvp);
    EXPECT_EQ(sent.Get("request_march_id"), 1) << sent.ToString();
    // The target's name, crew and tag, then the kind and id of the site and the intent. Bramble is
    // in no crew, so those fields are empty.
    EXPECT_EQ(March().Get("description"), "Bramble,,,,,,100,900011,2,");
    EXPECT_GT(server.Saved("user_city.user_city_statuses.1000.0").As<double>(), Now()) << "no shield for a while";
    Follow();
    EXPECT_TRUE(LastReport().IsNull()) << "the fight has only begun";
    server.AdvanceClock(TimeSpan::FromSeconds(6));

    const Value report = LastReport();
    EXPECT_EQ(report.Get("attacker_victory"), true) << report.ToString();
    EXPECT_EQ(report.Get("defender_name"), "Bramble");
    EXPECT_EQ(LastReport(bramble).Get("instance_id"), report.Get("instance_id"));
    // The rounds are keyed from "0", so "1" is the second round.
    const auto contribution = [&](const char* round, const char* type) {
        return report.Get("encounter_turn_contributions").Get(round).Get("1").Get(type).AsList().Get(0);
    };
    EXPECT_EQ(contribution("0", "4").Get("value"), 0.25) << "of the hired allies, in the round of fitness";
    EXPECT_EQ(contribution("1", "2").Get("contribution_id"), "eye_for_colour") << "wits are second";
    EXPECT_EQ(contribution("4", "3").Get("math_type"), 1) << "the best stat brings a critical hit";
    // The loser's coins are gone as soon as the fight ends, but the attacker gets them when the
    // hero is home, after the next Follow.
    const int64_t taken = theirs - CoinsOf(bramble);
    EXPECT_EQ(taken, 2100) << "what Mabel can carry, with the talent for it";
    // 500 is a quarter of 2000, so 4000 of the 6000 are protected. Here the share sets the limit,
    // while for the coins it is what the hero can carry.
    EXPECT_EQ(server.Saved("resources.2.amount", bramble), 6000 - 500) << "a quarter of what is not protected";
    Follow();
    EXPECT_EQ(Coins(), coins + taken);
    EXPECT_EQ(server.Saved("resources.4.amount").As<int64_t>(), status + 20);
    EXPECT_THAT(Send(HomeOf(bramble), soloPvp).ToString(), HasSubstr("protected from attacks"));
}

TEST_F(LocalServerFights, WhoeverIsRobbedHasAnHoursPeaceAndReadsWhatWouldHaveHelped) {
    // Otto, hero 2, has no health left and so can't defend the home, which the letter must
    // mention.
    server.ChangePlayer(R"({"resources": {"1": {"amount": 9000}}, "user_heroes": {"2": {"health": 0}}})");
    const int attacker = SendAs(bramble, HomeOf(player.userId), soloPvp);
    Follow(attacker);
    WaitForEndOfFight();
    EXPECT_LT(Coins(), 9000);
    // The same attack again, but now the home is protected.
    EXPECT_THROW(SendAs(bramble, HomeOf(player.userId), soloPvp), Error);
    // Asks for letters after id 2, so that those from before the attack don't count.
    const ListRef mails = Post("poll/mail/", {{"last_id", 2}}).Get("mails").AsList();
    ASSERT_EQ(mails.Count(), 1);
    EXPECT_THAT(mails[0].Get("data").Get("message").AsText(),
                AllOf(HasSubstr("Bramble"), HasSubstr(Format("{0:n0} Coins", 9000 - Coins())),
                      HasSubstr("Otto didn't help"),
                      HasSubstr(Format("X:{0} Y:{1}", HomeOf(bramble).Get("x"), HomeOf(bramble).Get("y")))));
}

TEST_F(LocalServerFights, AReportIsKeptAsLongAsItsPlayerIsToldOfIt) {
    Follow(SendAs(bramble, HomeOf(player.userId), soloPvp));
    WaitForEndOfFight();
    EXPECT_FALSE(LastReport().IsNull());
    const Value id = LastReport().Get("instance_id");
    // Adds notices without a fight, which push older ones out of the list. The report is therefore
    // requested by the id noted above, as LastReport would look at the newest notice.
    const auto isKeptAfterNotices = [&](int userId, int count) {
        server.WithState([&](State& state) {
            for (int notice = 0; notice < count; ++notice)
                Notify({state, userId}, NoticeType::Combat, {});
        });
        const Value found = Post("encounter/get_encounter_reports", {{"encounter_ids", id}, {"limit", 50}});
        return !found.Get("encounter_reports").AsList().IsEmpty();
    };
    // Bramble's list is now full of newer notices, but the player's own still mentions the fight,
    // so the report stays.
    EXPECT_TRUE(isKeptAfterNotices(bramble, noticesKept));
    // Together with the notice of the fight, this fills the player's list exactly. One more pushes
    // that notice out, and the report goes with it.
    EXPECT_TRUE(isKeptAfterNotices(player.userId, noticesKept - 1));
    EXPECT_FALSE(isKeptAfterNotices(player.userId, 1));
    const Value viewed = Post("encounter/mark_user_encounters_as_viewed", {{"encounter_ids", id}});
    EXPECT_TRUE(viewed.Get("exception").IsNull()) << "a client can still show it";
}

TEST_F(LocalServerFights, CrewmatesDefendAHomeUntilTheyAreSentBack) {
    server.JoinCrew(1);
    // Returns the size of one component of a home, or null if the home has none of that type. Type
    // 11 counts the helpers.
    const auto component = [&](int type, int host = 1) {
        for (const Value& each : HomeOf(host).Get("components").AsList()) {
            if (each.Get("component_type") == Value(type))
                return each.Get("size");
        }
        return Value();
    };
    EXPECT_EQ(component(10), 3);
    const int helper = SendAs(hazel, HomeOf(player.userId), defend);
    // The helper counts from the moment of leaving, before arriving, and a second march from the
    // same crewmate is refused.
    EXPECT_EQ(component(11), 1);
    EXPECT_THROW(SendAs(hazel, HomeOf(player.userId), defend), Error);
    Follow(helper);
    EXPECT_EQ(March(helper).Get("stationing_model_type"), 1);

    const int attacker = SendAs(bramble, HomeOf(player.userId), soloPvp);
    // The request is meant for helpers. The march of an attacker is not one, and gets the same
    // answer as a helper who has already gone.
    EXPECT_THAT(Command("world/return_other_user_march", attacker).ToString(), HasSubstr("no longer defending"));
    Follow(attacker);
    WaitForEndOfFight();
    const Value report = LastReport();
    // The attacker, the owner and the helper.
    EXPECT_EQ(report.Get("encounter_participants").AsDictionary().Count(), 3) << report.ToString();
    EXPECT_EQ(LastReport(hazel).Get("instance_id"), report.Get("instance_id"));

    Command("world/return_other_user_march", helper);
    EXPECT_EQ(component(11), 0);
    EXPECT_THAT(Command("world/return_other_user_march", helper).ToString(), HasSubstr("no longer defending"));
    SendAs(willow, HomeOf(hazel), defend);
    EXPECT_EQ(component(11, hazel), 1) << "without Hazel's own hero, who is still on the way home";
    EXPECT_THAT(Send(HomeOf(bramble), defend).ToString(), HasSubstr("your Crewmates"));
}

TEST_F(LocalServerFights, AShieldTurnsAnAttackerBackUntilItsOwnerAttacks) {
    server.ChangePlayer(R"({"user_items": {"501": {"counter_unit_id": 501, "count": 3, "last_modified": 0}}})");
    const Value home = HomeOf(player.userId);
    // The client states until when it believes the home to be shielded. The value is read anew at
    // each call, because the first shield changes it.
    const auto raise = [&] {
        const DictionaryRef expected{{"shield_expiry_time", server.Saved("user_city.shield_expiry_time")}};
        return Post("world/apply_instant_spell", {{"spell_id", 501},
                                                  {"target_x", home.Get("x")},
                                                  {"target_y", home.Get("y")},
                                                  {"client_state", Json::Write(expected)}})
            .ToString();
    };
    // The attacker must leave before the shield is raised, since afterwards the order itself is
    // refused, as the last attempt shows.
    const int attacker = SendAs(bramble, home, soloPvp);
    raise();
    EXPECT_EQ(HomeOf(player.userId).Get("state"), 1);
    Follow(attacker);
    EXPECT_EQ(LastReport(bramble).Get("result"), 4);
    EXPECT_EQ(March(attacker).Get("destination_site_object_id"), bramble) << "on the way home";
    EXPECT_THROW(SendAs(bramble, home, soloPvp), Error);

    // Sending the attack is enough to drop the player's own shield. It need not arrive.
    Send(HomeOf(bramble), soloPvp);
    EXPECT_TRUE(HomeOf(player.userId).Get("state").IsNull());
    EXPECT_THAT(raise(), HasSubstr("attacked another player"));
    // One of three was used. The refused attempt cost nothing.
    EXPECT_EQ(server.Saved("user_items.501.count"), 2);
}

TEST_F(LocalServerFights, WhoeverIsBeatenAtAJobLosesItAndInALobbyGoesHome) {
    server.SetLivingRoom(2);
    RaiseHeroLevel();
    server.ChangePlayer(R"({"user_requirements": {"104": {"requirement_id": 104, "level": 1}}})");
    const Value job = Site(102), lobby = Site(104);
    const int worker = SendAs(sage, job, gathering), guest = SendAs(reed, lobby, idle);
    // The march is named as well as the site, because the attack is aimed at whoever is there, not
    // at the place.
    const auto attack = [&](int march, const Value& site, int intent, const char* hero) {
        return Send(site, intent, hero, {{"target_march_id", march}}).ToString();
    };
    // Sage's hero is still on the way, so there is nobody at the job to attack yet.
    EXPECT_THAT(attack(worker, job, gatheringAttack, "[1]"), HasSubstr("they've left"));
    Follow(worker);
    Follow(guest);
    attack(worker, job, gatheringAttack, "[1]");
    // Marches 1 and 2 are those of Sage and Reed. The refused attack took no number, so this one
    // is 3.
    Follow(3);
    EXPECT_THAT(March(3).Get("description").AsText(), HasSubstr(",1,,2,1,300,102,900007,7,1"));
    WaitForEndOfFight();
    EXPECT_EQ(LastReport().Get("attacker_victory"), true) << LastReport().ToString();
    EXPECT_EQ(Site(102).Get("owner_user_id"), player.userId);
    EXPECT_EQ(March(worker).Get("destination_site_object_id"), sage);

    // Hero 1 has taken over the job and stays there, so hero 2 must go.
    attack(guest, lobby, idleAttack, "[2]");
    // Reed leaves while the attack is on its way, and so it ends without a fight.
    server.Perform(reed, "game/world/recall_user_march", {{"march_type", 220}, {"march_id", guest}});
    Follow(4);
    EXPECT_EQ(LastReport().Get("result"), 13) << "there was nobody left to meet";
}

TEST_F(LocalServerFights, WhoeverComesTooLateReadsSoAndPaysNothing) {
    const Value rival = Site(101), job = Site(102);
    // Changes a site while a march is on its way to it. The site is looked up in the state by its
    // key, as the value at hand comes from an earlier reply.
    const auto meanwhile = [&](const Value& site, const auto& change) {
        server.WithState(
            [&](State& state) { change(state, *FindObject(state, sitesKind, ObjectKey(site.AsDictionary()))); });
    };
    // The energy is taken when the march leaves, and given back when it finds nothing to do.
    const Value energy = server.Saved("user_energy.1.last_update_amount");
    Send(rival, soloPve);
    EXPECT_NE(server.Saved("user_energy.1.last_update_amount"), energy);
    meanwhile(rival, RemoveUsedUpSite);
    Follow();
    EXPECT_EQ(LastReport().Get("result"), 3);
    EXPECT_EQ(server.Saved("user_energy.1.last_update_amount"), energy);
    EXPECT_EQ(March().Get("destination_site_object_id"), player.userId) << "on the way home";

    // Brings the hero home, so that the same hero can leave again, as march 2.
    Follow();
    Send(job, gathering);
    meanwhile(job, [](State&, const DictionaryRef& site) { site["owner_user_id"] = sage; });
    Follow(2);
    // Failed work is reported here and not among the fights, so LastReport can't be used. Both
    // failures still bring a notice.
    const Value reports = server.Saved("resource_gatherings");
    ASSERT_EQ(reports.AsDictionary().Count(), 1);
    EXPECT_EQ(reports.AsDictionary().begin()->value.Get("result"), 11);
    EXPECT_EQ(server.Saved("notices_map.1").AsList().Count(), 2);
}

TEST_F(LocalServerFights, ACrewGathersForARallyAndSharesWhatItWins) {
    server.JoinCrew(1);
    const Value crashers = Site(101, 3), home = HomeOf(player.userId);
    EXPECT_THAT(Send(crashers, rallyPve, "[1]", {{"rally_duration", 60}}).ToString(), HasSubstr("Group Drama"));
    // Meets the requirements for leading a rally, which the attempt above lacked.
    server.ChangePlayer(R"({"user_heroes": {"1": {"level": 10}},
                            "user_requirements": {"101": {"requirement_id": 101, "level": 2},
                                                  "105": {"requirement_id": 105, "level": 1}}})");
    // One second more than the 60 that are accepted below, as the waiting time can't be chosen
    // freely.
    EXPECT_THAT(Send(crashers, rallyPve, "[1]", {{"rally_duration", 61}}).ToString(),
                HasSubstr("waiting time for a rally"));
    EXPECT_THAT(Send(crashers, soloPve).ToString(), HasSubstr("a single Razeze"));
    const Value sent = Send(crashers, rallyPve, "[1]", {{"rally_duration", 60}});
    const Value activities = sent.Get("world_state").Get("activities");
    EXPECT_EQ(activities.Get("(301, 1)").Get("state"), 1) << sent.ToString();
    // The rally's fight is scheduled for the arrival of the leader's march.
    EXPECT_EQ(activities.Get("(300, 1)").Get("scheduled_time"), March().Get("arrival_time"));
    constexpr int goWithCrew = 10;
    EXPECT_EQ(sent.Get("entity_action_records").AsList().Items().back().Get("action_id"), goWithCrew);

    const DictionaryRef rally{{"target_march_id", 1}, {"activity_model_type", 1}, {"activity_model_id", 1}};
    EXPECT_THROW(SendAs(bramble, home, joinPveRally, rally), Error) << "of no crew";
    // Hazel is a member, but this number is for rallies against players, and the target here is
    // not one.
    EXPECT_THROW(SendAs(hazel, home, joinPvpRally, rally), Error);
    const int joiner = SendAs(hazel, home, joinPveRally, rally);
    EXPECT_THROW(SendAs(hazel, home, joinPveRally, rally), Error) << "with a second hero";
    Follow(joiner);
    EXPECT_EQ(March(joiner).Get("stationing_object_type"), 301);
    // Moves to the moment when the leader sets out. Until then the joiner is stationed at the
    // rally, 301, and from then on with a march, 220.
    server.AdvanceClock(TimeSpan::FromSeconds(March().Get("source_time").As<double>() - Now()));
    EXPECT_EQ(March(joiner).Get("stationing_object_type"), 220) << "they have left together";
    EXPECT_THROW(SendAs(willow, home, joinPveRally, rally), Error) << "too late";

    Follow();
    WaitForEndOfFight();
    const Value report = LastReport();
    EXPECT_EQ(report.Get("is_rally"), true);
    EXPECT_EQ(report.Get("attacker_victory"), true) << report.ToString();
    EXPECT_EQ(LastReport(hazel).Get("instance_id"), report.Get("instance_id"));
    EXPECT_EQ(Site(101, 3).Get("components").AsList().Count(), 1) << "whoever still stands";
    // Rewards are kept for each march under its owner, so leader and joiner have their own.
    EXPECT_EQ(server.Saved("user_march_rewards.1").AsList().Count(), 1);
    EXPECT_EQ(server.Saved(Format("user_march_rewards.{0}", joiner), hazel).AsList().Count(), 1);
    EXPECT_EQ(March(joiner).Get("destination_site_object_id"), hazel);
}

TEST_F(LocalServerFights, ARallyThatIsCalledOffFreesEverybody) {
    server.JoinCrew(1);
    const Value target = HomeOf(bramble);
    const int leader = SendAs(hazel, target, rallyPvp, {{"rally_duration", 60}});
    // The player needs this to join. Hazel leads, and her order is sent before it.
    server.ChangePlayer(R"({"user_requirements": {"105": {"requirement_id": 105, "level": 1}}})");
    const DictionaryRef rally{{"target_march_id", leader}, {"activity_model_type", 1}, {"activity_model_id", 1}};
    Send(HomeOf(hazel), joinPvpRally, "[1]", rally);
    Follow(2);
    // Whoever has joined can't leave alone. When the leader recalls the march, the others are sent
    // home with it.
    EXPECT_THAT(Command("world/recall_user_march", 2).ToString(), HasSubstr("joined a rally"));
    server.Perform(hazel, "game/world/recall_user_march", {{"march_type", 220}, {"march_id", leader}});
    EXPECT_EQ(March(2).Get("destination_site_object_id"), player.userId);
    EXPECT_EQ(LastReport().Get("result"), 7);
    // The home under threat was never reached, but its owner is told as well.
    EXPECT_FALSE(LastReport(bramble).IsNull());
}

TEST_F(LocalServerFights, WhoeverIsOutIsKnownByTheNameAndTheCrewThatTheyHaveNow) {
    server.JoinCrew(1);
    Send(Site(102), gathering);
    Follow();
    // The description is written while the player is still in the crew, so the check at the end
    // shows that a march already on its way is updated too.
    const int visitor = SendAs(bramble, HomeOf(player.userId), soloPvp);
    EXPECT_EQ(March(visitor).Get("description"), "Player1,1,OWL,,,,100,1,2,");
    server.ChangePlayer(R"({"user_items": {"601": {"counter_unit_id": 601, "count": 1}}})");
    Post("user/consume_rename_token/", {{"item_id", 601}, {"new_name", "Juniper"}});
    Post("group/leave_group/", {{"group_id", 1}});

    const Value work = Post("nonessential/get_user_activity", {{"activity_type", March().Get("stationing_object_type")},
                                                               {"activity_id", March().Get("stationing_object_id")}});
    // The name is shown in three places, on the march, the site and the activity, and each must
    // follow the change.
    for (const Value& seen :
         {March(), Site(102), work.Get("world_state").Get("activities").AsDictionary().begin()->value}) {
        EXPECT_EQ(seen.Get("owner_username"), "Juniper") << seen.ToString();
        EXPECT_TRUE(seen.Get("owner_group_id").IsNull()) << seen.ToString();
    }
    EXPECT_EQ(March(visitor).Get("description"), "Juniper,,,,,,100,1,2,");
}

TEST_F(LocalServerFights, NobodyIsFollowedToTheirNewHome) {
    // Counts the marches that the client is told about without looking at a part of the map.
    const auto countComing = [&] {
        const Value state = Post("nonessential/poll_clan_realm_state/", {}).Get("world_state");
        return state.Get("marches").AsDictionary().Count();
    };
    const Value home = HomeOf(player.userId);
    SendAs(bramble, home, soloPvp);
    EXPECT_EQ(countComing(), 1);
    server.ChangePlayer(R"({"user_items": {"502": {"counter_unit_id": 502, "count": 1},
                                           "504": {"counter_unit_id": 504, "count": 1}}})");
    Post("world/apply_instant_spell", {{"spell_id", 502}, {"target_x", 23}, {"target_y", 23}});
    // The order still has the old place of the home, which was read before the move.
    EXPECT_THAT([&] { SendAs(sage, home, soloPvp); }, testing::ThrowsMessage<Error>(HasSubstr("no longer here")));
    // The player now leaves for another shard too, and Bramble's march must not be shown as coming
    // there.
    Post("shard/transfer_user/", {{"target_shard_id", 2}, {"counter_unit_id", 504}});
    EXPECT_EQ(countComing(), 0);
}

TEST_F(LocalServerFights, AnAttackThatMayNotBeIsRefused) {
    const auto refusal = [&](int target) { return Send(HomeOf(target), soloPvp).ToString(); };
    // Ivy's level is too low for her to be attacked. This protects beginners, whatever the level
    // of the attacker.
    EXPECT_THAT(refusal(ivy), HasSubstr("at least Living Room Lv 3"));
    EXPECT_THAT(refusal(player.userId), HasSubstr("yourself"));
    server.JoinCrew(1);
    EXPECT_THAT(refusal(hazel), HasSubstr("your own Crew"));
    // None of the refused orders has left a march behind.
    EXPECT_TRUE(March().IsNull());
    server.SetLivingRoom(2);
    EXPECT_THAT(refusal(bramble), HasSubstr("unlocked"));
}

} // namespace
} // namespace LocalServer
