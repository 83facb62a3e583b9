#include "localserver/heroes/heroes.h"
#include "tests/localserver/realm_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

constexpr int soloPvp = 2;
constexpr int hazel = 900001, bramble = 900011, ivy = 900012;

class LocalServerFights : public LocalServerRealm {
protected:
    void SetUp() override { server.SetLivingRoom(3); }

    Value HomeOf(int userId) {
        const std::string key = Format("(100, {0})", userId);
        for (int segment = 0; segment < 16; ++segment) {
            if (const Value home = Poll(segment).Get("sites").Get(key); !home.IsNull())
                return home;
        }
        return {};
    }
    /// Of whoever is told about it last.
    Value LastReport(int userId = 1) {
        const ValueList notices = server.Saved("notices_map.1", userId).AsOr<ValueList>();
        if (notices.IsEmpty())
            return {};
        const Value id = notices[notices.Count() - 1].Get("data").Get("combat_instance_id");
        return Post("encounter/get_encounter_reports", {{"encounter_ids", id}, {"limit", 50}})
            .Get("encounter_reports")
            .AsList()
            .Get(0);
    }
    void MakeStrong(int level = 5) {
        server.WithState([&](State& state) { SetHeroLevel({state, player.userId}, 1, level); });
    }
    int64_t CoinsOf(int userId) { return server.Saved("resources.1.amount", userId).As<int64_t>(); }
};

TEST_F(LocalServerFights, AWinnerTakesOnlyWhatALosersHomeDoesNotProtect) {
    MakeStrong();
    const int64_t coins = Coins(), theirs = CoinsOf(bramble);
    const Value sent = Send(HomeOf(bramble), soloPvp);
    EXPECT_EQ(sent.Get("request_march_id"), 1) << sent.ToString();
    EXPECT_EQ(March().Get("description"), "Bramble,,,,,,100,900011,2,");
    EXPECT_GT(server.Saved("user_city.user_city_statuses.1000.0").As<double>(), Now()) << "no shield for a while";
    Follow();
    EXPECT_TRUE(LastReport().IsNull()) << "the fight has only begun";
    server.AdvanceClock(TimeSpan::FromSeconds(6));

    const Value report = LastReport();
    EXPECT_EQ(report.Get("attacker_victory"), true) << report.ToString();
    EXPECT_EQ(report.Get("defender_name"), "Bramble");
    EXPECT_EQ(LastReport(bramble).Get("instance_id"), report.Get("instance_id"));
    const Value contributions = report.Get("encounter_turn_contributions").Get("1").Get("1");
    EXPECT_EQ(contributions.Get("2").AsList().Get(0).Get("contribution_id"), "eye_for_colour") << "wits are second";
    const int64_t taken = theirs - CoinsOf(bramble);
    EXPECT_GT(taken, 0);
    Follow();
    EXPECT_EQ(Coins(), coins + taken);

    Send(HomeOf(bramble), soloPvp);
    Follow(2);
    server.AdvanceClock(TimeSpan::FromSeconds(6));
    EXPECT_EQ(CoinsOf(bramble), theirs - taken) << "the rest is safe";
}

TEST_F(LocalServerFights, AnAttackThatMayNotBeIsRefused) {
    const auto refusal = [&](int target) { return Send(HomeOf(target), soloPvp).ToString(); };
    EXPECT_THAT(refusal(ivy), HasSubstr("at least Living Room Lv 3"));
    EXPECT_THAT(refusal(player.userId), HasSubstr("yourself"));
    server.JoinCrew(1);
    EXPECT_THAT(refusal(hazel), HasSubstr("your own Crew"));
    EXPECT_TRUE(March().IsNull());
    server.SetLivingRoom(2);
    EXPECT_THAT(refusal(bramble), HasSubstr("requirements"));
}

} // namespace
} // namespace LocalServer
