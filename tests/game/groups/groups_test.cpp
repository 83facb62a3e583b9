/*
 * Checks how group, gift, ally and notice data from server answers reach the stores, and what the
 * services, badges and prerequisite rules then report. Most tests deliver an answer with Receive
 * and read the result at once, since Receive also runs frames. Those about API calls look at the
 * body of the sent request instead. Badges and spies are attached before the answer whose effect
 * they measure.
 */
#include "game/chat/model/notice_store.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/model/gift_api.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/groups/ui/gifts/gift_service.h"
#include "game/groups/ui/group_badges.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "tests/game/groups/social_fixture.h"

namespace Pellory {
namespace {

using GroupsTest = SocialTest;

// Parses the rules anew on each call, so the result reflects the stores at that moment.
bool IsMet(std::string_view rules) {
    return FromJson<Ref<PrerequisiteSet>>(rules)->Eval().met;
}

TEST_F(GroupsTest, JoiningAndLeavingMovePermissionsRulesAndBadges) {
    const auto joinBadge = StartBadge<GroupBadgeDataSource>();
    const auto inviteBadge = StartBadge<GroupInviteBadgeDataSource>();
    const GroupStore& store = GroupStore::Instance();
    // The two counts differ so that a badge reveals which one it shows: 2 is the unread number and
    // 7 the total.
    Receive(R"({"group_invite_count": 7, "group_invite_unread_count": 2})");

    Join(5, applicant);
    EXPECT_TRUE(GroupService::IsPendingInGroup());
    // The second argument lets a pending application count as the player's group. Without it,
    // group 5 isn't theirs yet, and neither are its tag and active id.
    EXPECT_TRUE(GroupService::IsMyGroup(5, true));
    EXPECT_FALSE(GroupService::IsMyGroup(5));
    EXPECT_FALSE(GroupService::IsMyGroupTag("OWL"));
    EXPECT_EQ(store.activeGroupId.Val(), std::nullopt);
    EXPECT_EQ(joinBadge->GetCount(), 1);
    EXPECT_EQ(inviteBadge->GetCount(), 2);

    Join(5, member);
    EXPECT_EQ(store.activeGroupId.Val(), 5);
    EXPECT_TRUE(GroupService::IsMyGroupTag("OWL"));
    EXPECT_FALSE(GroupService::HasPermission(GroupRolePower::KICK));
    EXPECT_FALSE(GroupService::CanAdministrateRole(member));
    EXPECT_EQ(joinBadge->GetCount(), 0);
    // No new invite count has arrived. The badge has to react to the change of group by itself,
    // going from the 2 unread invites to all 7, and back to 2 after leaving.
    EXPECT_EQ(inviteBadge->GetCount(), 7);

    Join(5, leader);
    EXPECT_TRUE(GroupService::IsGroupOwner());
    EXPECT_TRUE(GroupService::HasPermission(GroupRolePower::KICK));
    EXPECT_TRUE(IsMet(R"({"clan_ranks": {"eq": ["0", 1]}})"));

    Leave();
    EXPECT_FALSE(GroupService::HasPermission(GroupRolePower::KICK));
    // Outside a group the rank reads as -1 rather than as a missing value, so rules can test for
    // it.
    EXPECT_TRUE(IsMet(R"({"clan_ranks": {"eq": ["0", -1]}})"));
    EXPECT_EQ(joinBadge->GetCount(), 1);
    EXPECT_EQ(inviteBadge->GetCount(), 2);
}

TEST_F(GroupsTest, OnlyTheLatestRecordOfTheCurrentGroupIsKept) {
    const GroupStore& store = GroupStore::Instance();
    Receive(R"({"group_info": {"group_id": 5, "role": 3}, "group": {"id": 5, "description": "Old"},
                "group_coordinate": {"x": 1}})");
    EXPECT_EQ(store.group.Val()->description, "Old");

    Spy spy(GroupStore::Instance().group);
    Receive(R"({"group_info": {"group_id": 5, "role": 2}, "group": {"id": 5, "description": "Edited"}})");
    // The answer changes both the membership and the group record, yet observers of the group must
    // be told once.
    EXPECT_EQ(spy.TakeCount(), 1);
    EXPECT_EQ(store.group.Val()->description, "Edited");
    // This answer didn't mention the coordinate. It stays because the group id is still 5; a
    // missing key doesn't erase what is known about the same group.
    EXPECT_TRUE(store.groupCoordinate.Val());

    Join(6, member);
    // Joining group 6 brings no record of it. The data of group 5 must go, or it would be shown as
    // that of the new group.
    EXPECT_FALSE(store.group.Val());
    EXPECT_FALSE(store.groupCoordinate.Val());
}

TEST_F(GroupsTest, MissingRolesGrantNothing) {
    ReceiveTables(
        R"({"group_roles": {"1": {"role": 1, "role_type": "OWNER", "active": false, "permission_ids": [4]}}})");
    // Role 1 has a row that is inactive, and role 99 has none. Membership comes from the group
    // info alone, but ownership and permissions need an active row, even for the number that
    // normally means leader.
    for (const int role : {leader, 99}) {
        Join(5, role);
        EXPECT_TRUE(GroupService::IsInGroup());
        EXPECT_FALSE(GroupService::IsGroupOwner());
        EXPECT_FALSE(GroupService::HasPermission(GroupRolePower::KICK));
    }
}

TEST_F(GroupsTest, OnlyTheAnswerWithTheJoinRequestsCountsThem) {
    Receive(R"({"group_info": {"group_id": 5, "role": 1}, "group_member_info": {"join_request_count": 9}})");
    // Taken before the calls, this reference shows that the count is changed within the same
    // record. Observers can't notice that from a new reference, so the store has to announce it,
    // which the spy counts.
    const Ref<GroupMemberInfo> members = GroupStore::Instance().groupMemberInfo.Val();
    GroupAPI::GetMembers(5, {}, {}, false);
    TakeCall("game/group/get_members/").Answer(R"({"users": [{}]})");
    // The member list has one user. Had its length been taken for the number of requests, the
    // count would be 1 instead of 9.
    EXPECT_EQ(members->joinRequestCount, 9);

    Spy spy(GroupStore::Instance().groupMemberInfo);
    GroupAPI::GetJoinRequests(5, {}, {}, false);
    TakeCall("game/group/get_join_requests/").Answer(R"({"users": [{}, {}]})");
    EXPECT_EQ(members->joinRequestCount, 2);
    EXPECT_EQ(spy.TakeCount(), 1);
}

TEST_F(GroupsTest, CallsLeaveOutWhatWasNotGiven) {
    // An empty description and a false flag are values that were given, so both are sent. Fields
    // left unset must not appear, since the server could take them for changes.
    GroupAPI::EditGroup(5, {.description = "", .autoAcceptJoin = false}, {}, {}, false);
    ExpectCall("game/group/edit_group/", {{"group_id", 5}, {"description", ""}, {"auto_accept_join", false}});
    GiftAPI::SendGiftRequest(8, RewardType::ITEM, 101, std::nullopt, 2, "Hi", {}, {}, false);
    // Comparing the whole body shows that the instance, passed as nullopt, leaves no trace, not
    // even an empty field.
    EXPECT_EQ(TakeCall("game/gift/send_gift_request/").Body(),
              "to_user_id=8&reward_type=3&reward_id=101&amount=2&message=Hi");
}

TEST_F(GroupsTest, PendingGiftsArriveByThePageAndLeaveAsNull) {
    const auto badge = StartBadge<PendingGiftRequestBadgeDataSource>();
    ReceiveGameState(R"({"num_pending_gifts": 2, "pending_gifts": {"17": {"gift_id": 17, "user_id": 8}}})");
    // Two gifts are announced and one is held. The badge uses the announced number, so it is right
    // before every gift has arrived.
    EXPECT_FALSE(GiftService::HasFullGiftState());
    EXPECT_EQ(badge->GetCount(), 2);

    Receive(R"({"pending_gifts": {"18": {"gift_id": 18, "user_id": 9}}})");
    EXPECT_TRUE(GiftService::HasFullGiftState());
    // Gift 17 survives the second answer because entries are merged by key. A gift leaves when its
    // key arrives with null.
    EXPECT_TRUE(GiftService::ExistsPendingGiftFromUser(8));

    ReceiveConfig(R"({"unfolding_overrides": {"GIFTING": 0}})");
    Receive(R"({"num_pending_gifts": 1, "pending_gifts": {"17": null}})");
    EXPECT_FALSE(GiftService::ExistsPendingGiftFromUser(8));
    EXPECT_TRUE(GiftService::ExistsPendingGiftFromUser(9));
    // One gift is still pending, but the feature has been switched off by the config, and this
    // alone empties the badge.
    EXPECT_EQ(badge->GetCount(), 0);
}

TEST_F(GroupsTest, OtherPlayersAlliesAreKeptOnlyOnRequest) {
    AllyStore& store = AllyStore::Instance();
    Receive(R"({"allies": [{"user_id": 1, "ally_id": 2}, {"user_id": 8, "ally_id": 2, "cost": 10}]})");
    EXPECT_TRUE(store.GetAlly(playerId, 2));
    // Both records came in the same answer. The one of player 8 is dropped because nobody has
    // asked to keep it.
    EXPECT_FALSE(store.GetAlly(8, 2));

    const auto older = FromJson<Ref<Ally>>(R"({"user_id": 8, "ally_id": 2, "cost": 10})");
    store.SetKeepOtherAllies(true);
    Receive(R"({"updated_ally": {"user_id": 8, "ally_id": 2, "cost": 20}, "user_allies": []})");
    // The passed record has cost 10 and serves to find the stored one, which is newer and costs
    // 20.
    EXPECT_EQ(AllyExtension::GetUpdatedAlly(older)->cost, 20);
    EXPECT_TRUE(store.offeredAllies.IsEmpty());

    store.SetKeepOtherAllies(false);
    // Switching off forgets the allies of others. With nothing newer to find, the lookup returns
    // the very record it was given.
    EXPECT_EQ(AllyExtension::GetUpdatedAlly(older), older);

    ReceiveTables(R"({"hero": {"2": {"hero_type": 2, "active": true, "name": "HERO_2"}}})");
    EXPECT_EQ(AllyExtension::GetName(*older), "Otto");
}

TEST_F(GroupsTest, RulesFollowTheAllyCount) {
    const char* const threeAllies = R"({"ally_count": {"ge": ["0", 3]}})";
    EXPECT_FALSE(IsMet(threeAllies));

    Spy spy;
    PrerequisiteService::ObservePrerequisiteGroup("ally_count", spy.Observer());
    Receive(R"({"ally_stats_info": {"count": 3}})");
    // The rule group is observed by name, so a changed ally count must reach the observer without
    // anyone evaluating the rule.
    EXPECT_EQ(spy.TakeCount(), 1);
    EXPECT_TRUE(IsMet(threeAllies));
}

TEST_F(GroupsTest, TheAllyBadgeCountsUnreadNoticesOrElseMarksEarnings) {
    const auto badge = StartBadge<AllyBadgeDataSource>();
    Receive(R"({"unlootable_resources": {"2": 50}})");
    Receive(R"({"notices_map": {"2": [{"id": 1, "category": 2}, {"id": 2, "category": 2}]}})");
    // Unread notices take precedence: two notices give 2, and the earnings aren't added to make 3.
    EXPECT_EQ(badge->GetCount(), 2);

    NoticeStore::Instance().SetLastViewedId(NoticeCategory::ALLY, 2);
    // Viewing up to id 2 leaves no unread notice. The 50 earned then count as a single mark,
    // whatever the amount, until they drop to 0.
    EXPECT_EQ(badge->GetCount(), 1);
    Receive(R"({"unlootable_resources": {"2": 0}})");
    EXPECT_EQ(badge->GetCount(), 0);
}

} // namespace
} // namespace Pellory
