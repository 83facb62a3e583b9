/*
 * Checks the life of crews: finding, joining, founding, inviting, ranks and disbanding. The player
 * acts through posted calls, while Perform lets other members such as Basil or Willow answer them.
 * Results are read from three sides: the answer of a call, the saved membership of each person
 * concerned, and the notices they get. Roles are numbers in which a lower one ranks higher: 1
 * leads the crew, 3 is a plain member and 4 is someone who has applied but isn't let in yet.
 */
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

constexpr int hazel = 900'001, willow = 900'002, basil = 900'005, bramble = 900'011;
// These crews stand for the three ways a request can end: the first lets people in at once, the
// second has them wait for a decision, and the third is full.
constexpr int owls = 1, thumbs = 2, topFloor = 3;

class LocalServerCrews : public LocalServerGame {
protected:
    LocalServerCrews() { server.SetLivingRoom(2); }

    Value Call(std::string_view name, DictionaryRef parameters) {
        return Post("group/" + std::string(name), parameters);
    }
    // Gives an empty string if the call was accepted, so comparing with "" checks for success.
    std::string RefusalOf(std::string_view name, DictionaryRef parameters) {
        return Call(name, parameters).Get("exception").ToString();
    }
    // Founds a crew with valid default values, in which `changes` replaces single ones. By default
    // people have to apply, which FollowTheirRanks needs for Hazel's request to wait.
    Value CreateCrew(const DictionaryRef& changes = {}) {
        const DictionaryRef parameters{
            {"name", "Moles"},           {"tag", "mol"},       {"description", ""}, {"language", "en"},
            {"auto_accept_join", false}, {"allow_join", true}, {"use_points", true}};
        for (const auto& [key, value] : changes)
            parameters.Set(key, value);
        return Call("create_group/", parameters);
    }
    Value Membership(std::string_view key, int userId = 1) { return server.Saved("group_info", userId).Get(key); }
    // Takes the newest notice, which is at the end of the list. There must be at least one, as
    // `back()` has no meaning for an empty list.
    Value LastNotice(int userId = 1) {
        return server.Saved("notices_map.0", userId).AsList().Items().back().Get("data").Get("message");
    }
    int MemberCount(int crewId) { return Call("get_group/", {{"group_id", crewId}}).Get("member_count").As<int>(); }
    void Perform(int userId, const std::string& name, const DictionaryRef& parameters) {
        server.Perform(userId, "game/group/" + name, parameters);
    }
};

TEST_F(LocalServerCrews, AreListedAndFoundByNameOrTag) {
    const Value recommended = Call("get_recommended_groups/", {{"language", "en"}});
    EXPECT_EQ(recommended.Get("groups").AsList().Count(), 3);
    EXPECT_GT(recommended.Get("group_power_leaderboard_map").Get("1").Get("rank").As<int>(), 0);
    // The leading space and the small letter must not prevent the match with “Night Owls”. An
    // empty search, below, finds nothing instead of listing all crews.
    const Value found = Call("search_groups/", {{"name", " owl"}}).Get("groups");
    ASSERT_EQ(found.AsList().Count(), 1);
    EXPECT_EQ(found.AsList()[0].Get("name"), "Night Owls");
    EXPECT_EQ(Call("search_groups/", {{"name", ""}}).Get("groups").AsList().Count(), 0);
    EXPECT_EQ(Call("get_members/", {{"group_id", topFloor}}).Get("group_members").AsList().Count(), 3);
}

TEST_F(LocalServerCrews, TakeInAtOnceOrReviewOrAreFull) {
    EXPECT_THAT(RefusalOf("request_join/", {{"group_id", topFloor}}), HasSubstr("full"));
    EXPECT_EQ(Call("request_join/", {{"group_id", owls}}).Get("group_info").Get("role"), 3);
    EXPECT_EQ(MemberCount(owls), 5);
    EXPECT_EQ(Call("request_join/", {{"group_id", owls}}).Get("group_info").Get("role"), 3) << "sent again";
    EXPECT_THAT(RefusalOf("request_join/", {{"group_id", topFloor}}), HasSubstr("full"));
    EXPECT_EQ(Membership("group_id"), owls) << "nobody is left without a crew by a refusal";
    // Applying elsewhere already ends the old membership, so the Night Owls go from 5 back to 4
    // before anyone has decided. After Basil's refusal the player therefore has no crew at all. A
    // full crew, by contrast, refuses at once and leaves the old membership alone.
    Call("request_join/", {{"group_id", thumbs}});
    EXPECT_EQ(MemberCount(owls), 4);
    Perform(basil, "reject_join/", {{"group_id", thumbs}, {"member_id", 1}});
    EXPECT_TRUE(Membership("group_id").IsNull());

    EXPECT_EQ(Call("request_join/", {{"group_id", thumbs}}).Get("group_info").Get("role"), 4);
    EXPECT_EQ(MemberCount(thumbs), 3) << "an applicant is no member";
    EXPECT_THAT(RefusalOf("drop_member/", {{"group_id", thumbs}, {"member_id", basil}}),
                HasSubstr("aren't in this Crew"));
    Perform(basil, "accept_join/", {{"group_id", thumbs}, {"member_id", 1}});
    EXPECT_EQ(Membership("role"), 3);
    Perform(basil, "drop_member/", {{"group_id", thumbs}, {"member_id", 1}});
    EXPECT_TRUE(server.Saved("group_info").IsNull());
    EXPECT_EQ(MemberCount(thumbs), 3);
    // Polling with an empty map of last ids asks for the notices from the beginning. They come
    // oldest first, so index 2 is the removal.
    const Value notices = Post("poll/notices/", {{"notices_last_id_map", "{}"}}).Get("notices_map").Get("0");
    ASSERT_EQ(notices.AsList().Count(), 3) << "turned down, let in, and asked to leave";
    EXPECT_EQ(notices.AsList()[2].Get("data").Get("message"), "You've been removed from the Crew Green Thumbs.");
}

TEST_F(LocalServerCrews, AreFoundedForGemsWithinTheLimits) {
    const int64_t gems = server.Saved("bank_account.points").As<int64_t>();
    EXPECT_THAT(CreateCrew({{"name", "  "}}).ToString(), HasSubstr("write something"));
    EXPECT_THAT(CreateCrew({{"tag", "MOLE"}}).ToString(), HasSubstr("too long"));
    // The letter case doesn't make a tag different, since tags are stored in capitals: “mol”
    // becomes “MOL” below.
    EXPECT_THAT(CreateCrew({{"tag", "owl"}}).ToString(), HasSubstr("already"));
    EXPECT_EQ(CreateCrew().Get("group_info").Get("group_tag"), "MOL");
    // Exactly 50 gems are gone after four attempts, so the three refused ones cost nothing.
    EXPECT_EQ(server.Saved("bank_account.points"), gems - 50);
    EXPECT_EQ(Membership("role"), 1);

    // One gem less than the price. The crew is deleted before the next attempt, so that the
    // shortage of gems is the reason for the refusal and not the name or tag.
    server.ChangePlayer(R"({"bank_account": {"points": 49}})");
    const int crew = Membership("group_id").As<int>();
    Call("delete_group/", {{"group_id", crew}});
    EXPECT_THAT(CreateCrew().ToString(), HasSubstr("enough"));
    EXPECT_THAT(RefusalOf("get_group/", {{"group_id", crew}}), HasSubstr("no longer exists"));
}

TEST_F(LocalServerCrews, KeepTheEmojiOfTheirNamesButNeverLookAlike) {
    const std::string name = "Moles \u2764\uFE0F \U0001F469\u200D\U0001F467";
    EXPECT_EQ(CreateCrew({{"name", name}}).Get("group_info").Get("group_name"), name);
    // Takes the player out without a call to leave, so the crew and its name still exist for the
    // next comparison.
    server.ChangePlayer(R"({"group_info": null})");
    // The added variation selector is invisible, and so is the joiner inside “Night Owls” below.
    // Both names count as taken, although their characters differ. The unused tag “new” makes sure
    // that the name causes the refusal.
    EXPECT_THAT(CreateCrew({{"name", name + "\uFE0F"}, {"tag", "new"}}).ToString(), HasSubstr("already"));
    EXPECT_THAT(CreateCrew({{"name", "Night\u200D Owls"}, {"tag", "new"}}).ToString(), HasSubstr("already"));
}

TEST_F(LocalServerCrews, FollowTheirRanks) {
    CreateCrew();
    const int crew = Membership("group_id").As<int>();
    const auto with = [&](const char* key, int id) { return DictionaryRef{{"group_id", crew}, {key, id}}; };
    // A second invitation to the same person is refused while the first one is open. Hazel can be
    // invited although she still leads another crew.
    for (const int invited : {bramble, hazel}) {
        Call("send_invite/", with("to_user_id", invited));
        EXPECT_THAT(RefusalOf("send_invite/", with("to_user_id", invited)), HasSubstr("already"));
    }
    Call("cancel_invite/", with("to_user_id", hazel));
    const Value sent = Call("get_group_invitations/", {{"group_id", crew}}).Get("sent_group_invites");
    ASSERT_EQ(sent.AsList().Count(), 1);
    EXPECT_EQ(sent.AsList()[0].Get("to_user").Get("username"), "Bramble");
    Perform(bramble, "accept_invite/", {{"group_id", crew}, {"invite_id", sent.AsList()[0].Get("invite_id")}});
    EXPECT_EQ(LastNotice(), "Bramble has joined your Crew!");

    // Hazel leaves her own crew to apply to the player's. The next member in rank becomes the leader of her old crew.
    Perform(hazel, "leave_group/", {{"group_id", owls}});
    EXPECT_EQ(Membership("role", willow), 1);
    EXPECT_EQ(Call("get_group/", {{"group_id", owls}}).Get("owner_id"), willow);
    Perform(hazel, "request_join/", {{"group_id", crew}});
    // The repeated request must neither add an applicant nor send another notice. The player has
    // two notices in all: one for Bramble's joining and one for Hazel's request.
    Perform(hazel, "request_join/", {{"group_id", crew}});
    EXPECT_EQ(Call("get_join_requests/", {{"group_id", crew}}).Get("users").AsList()[0].Get("username"), "Hazel");
    EXPECT_EQ(server.Saved("group_invite_count"), 1);
    EXPECT_EQ(server.Saved("group_invite_count", bramble), 0) << "who may let nobody in";
    EXPECT_EQ(server.Saved("notices_map.0").AsList().Count(), 2) << "though Hazel has asked twice";
    // Switching to automatic acceptance also settles the requests that are already waiting, so
    // Hazel goes from role 4 to 3 and the count drops to 0.
    Call("edit_group/", {{"group_id", crew}, {"auto_accept_join", true}, {"description", ""}});
    EXPECT_EQ(Membership("role", hazel), 3) << "whoever waited is let in";
    EXPECT_EQ(server.Saved("group_invite_count"), 0);
    EXPECT_EQ(LastNotice(hazel), "You're now a member of the Crew Moles!");

    const auto promote = [&](int id, int role) {
        return RefusalOf("set_member_role/", {{"group_id", crew}, {"member_id", id}, {"role", role}});
    };
    EXPECT_EQ(promote(bramble, 2), "");
    // The leader's role can't be given as an ordinary rank. It passes on through
    // change_group_owner, which moves the former leader to role 2, so that a crew doesn't get two
    // leaders.
    EXPECT_THAT(promote(hazel, 1), HasSubstr("can't give"));
    Call("change_group_owner/", with("new_owner_id", bramble));
    EXPECT_EQ(Membership("role", bramble), 1);
    EXPECT_EQ(Membership("role"), 2);
    // The player has role 2 and Bramble role 1, so the player can't remove him. Hazel has role 3
    // and can be removed, which leaves two members.
    EXPECT_THAT(RefusalOf("drop_member/", with("member_id", bramble)), HasSubstr("lower than yours"));
    EXPECT_THAT(RefusalOf("delete_group/", {{"group_id", crew}}), HasSubstr("rank"));
    EXPECT_EQ(RefusalOf("drop_member/", with("member_id", hazel)), "");
    EXPECT_EQ(MemberCount(crew), 2);
    Perform(bramble, "delete_group/", {{"group_id", crew}});
    EXPECT_TRUE(Membership("group_id").IsNull());
    EXPECT_EQ(LastNotice(), "The Crew Moles has been disbanded.");
}

TEST_F(LocalServerCrews, InviteForAWeek) {
    const DictionaryRef invitation{{"group_id", owls}, {"to_user_id", 1}};
    Perform(willow, "send_invite/", invitation);
    EXPECT_EQ(server.Saved("group_invite_unread_count"), 1);
    const Value received = Call("get_invites_for_user/", {}).Get("group_invites").AsList()[0];
    EXPECT_EQ(received.Get("group").Get("name"), "Night Owls");
    // Fetching the invitations marks them as read. The invitation itself stays open until it is
    // answered or runs out.
    EXPECT_EQ(server.Saved("group_invite_unread_count"), 0);
    const DictionaryRef answer{{"group_id", owls}, {"invite_id", received.Get("invite_id")}};
    Call("reject_invite/", answer);
    EXPECT_THAT(RefusalOf("accept_invite/", answer), HasSubstr("no longer valid"));

    Perform(willow, "send_invite/", invitation);
    // The limit is exact: once seven full days have passed, the invitation no longer counts.
    server.AdvanceClock(TimeSpan::FromDays(7));
    EXPECT_EQ(server.Saved("group_invite_count"), 0);

    Perform(willow, "send_invite/", invitation);
    CreateCrew();
    EXPECT_EQ(server.Saved("group_invite_count"), 0) << "there is a crew now";
}

TEST_F(LocalServerCrews, AdmitAtOnceWhoeverBothAppliesAndIsInvited) {
    const DictionaryRef crew{{"group_id", thumbs}}, invitation{{"group_id", thumbs}, {"to_user_id", 1}};
    Perform(basil, "send_invite/", invitation);
    EXPECT_EQ(Call("request_join/", crew).Get("group_info").Get("role"), 3);
    Call("leave_group/", crew);
    // Role 4 shows that the earlier invitation was used up by the first joining. Otherwise this
    // request would let the player in at once, as it did before.
    EXPECT_EQ(Call("request_join/", crew).Get("group_info").Get("role"), 4);
    // The same two steps in the opposite order: now the request waits first, and the invitation
    // completes it.
    Perform(basil, "send_invite/", invitation);
    EXPECT_EQ(Membership("role"), 3);
}

} // namespace
} // namespace LocalServer
