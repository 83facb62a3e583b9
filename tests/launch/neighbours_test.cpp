/*
 * Checks that the client's stores follow what other players do and that the answers to its own
 * calls are read correctly. One direction goes through Hazel or `server.Perform`: another player
 * acts, and the test waits for a store to change. The other goes through Ask, which makes a call
 * of the client and hands back the record it was answered with. The last test plays through the
 * interface instead and meets new features one by one as neighbours introduce them.
 */
#include "game/chat/model/chat_api.h"
#include "game/chat/model/chat_store.h"
#include "game/chat/model/mail_store.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/relationship_store.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/core/api/user_api.h"
#include "game/core/records/other_user.h"
#include "game/core/records/user_preview.h"
#include "game/groups/model/ally_api.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/model/gift_api.h"
#include "game/groups/model/gift_state_store.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/ally.h"
#include "game/groups/records/ally_packets.h"
#include "game/groups/records/gift_request.h"
#include "game/groups/records/group.h"
#include "game/groups/records/group_invitation.h"
#include "game/groups/records/groups_packet.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/inventory/model/resource_store.h"
#include "tests/game/harness/outcome.h"
#include "tests/launch/room_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

constexpr int hazel = 900001, willow = 900002;
constexpr int snacks = 2;

/// Tests that pushes and answers tell the client what other players do.
class NeighboursLaunch : public RoomLaunchTest {
protected:
    explicit NeighboursLaunch(bool isQuiet = true) : RoomLaunchTest(isQuiet) {}

    /// Makes a call, expects it to succeed, and returns the answer as the client reads it.
    template <class Record, class Call>
    Ref<Record> Ask(const Call& call) {
        const auto outcome = New<Outcome<Ref<Record>>>();
        call(outcome->Success(), outcome->Failure());
        // One answer of either kind ends the wait, so a failed call is reported by the next check
        // instead of being waited for in vain: 0 successes and 1 failure make 1.
        Await([&] { return outcome->successes + std::ssize(outcome->failures) > 0; });
        EXPECT_THAT(outcome->failures, testing::IsEmpty());
        // Returns an empty record when there is no answer, so that callers can read its fields
        // without a null check; a list in it then has size 0.
        return outcome->answer ? outcome->answer : New<Record>();
    }

    void Hazel(std::string_view call, const DictionaryRef& parameters) {
        server.Perform(hazel, "game/" + std::string(call), parameters);
    }
};

TEST_F(NeighboursLaunch, ACrewShowsItsMembersUntilThePlayerIsAskedToLeave) {
    StartNewGame({.livingRoom = 2});
    GroupAPI::RequestJoin(1, {}, {}, true);
    const GroupStore& store = GroupStore::Instance();
    // Counts 0 as long as the client has no member list, so the waits below can ask at any time.
    const auto memberCount = [&] {
        const Ref<GroupMemberInfo> info = store.groupMemberInfo.Val();
        return info ? info->members.size() : 0;
    };
    // The crew's four members and the player make 5; without Willow 4 are left, both in the list
    // and in the crew's own count.
    Await([&] { return memberCount() == 5; });
    EXPECT_EQ(store.activeGroupId.Val(), 1);
    server.Perform(willow, "game/group/leave_group/", {{"group_id", 1}});
    Await([&] { return memberCount() == 4 && store.group.Val()->memberCount == 4; });

    ChatAPI::SendGroupChat(1, "Good evening", false, {}, {}, false);
    Hazel("message/v2/send_group_chat/", {{"group_id", 1}, {"message", "Welcome!"}});
    const ChatStore& chat = ChatStore::Instance();
    Await([&] { return chat.groupChats.idList.Count() == 2; });

    Hazel("group/drop_member/", {{"group_id", 1}, {"member_id", 1}});
    Await([&] { return !store.groupInfo.Val(); });
    // The chat is expected to be empty as soon as the crew is gone, so it is checked without a
    // further wait.
    EXPECT_EQ(chat.groupChats.idList.Count(), 0);
    // Comes after the drop, because the player has to be outside the crew to be invited.
    Hazel("group/send_invite/", {{"group_id", 1}, {"to_user_id", 1}});
    Await([&] { return store.groupInviteUnreadCount.Val() == 1; });
}

TEST_F(NeighboursLaunch, NeighboursWriteBefriendHireAndGive) {
    StartNewGame({.livingRoom = 3});
    Await([] { return MailStore::Instance().unreadCount.Val() == 2; });

    Hazel("message/v2/send_global_message/", {{"message", "Morning!"}});
    Hazel("message/v2/send_cross_global_chat/", {{"message", "Morning, world!"}});
    Await([] {
        const ChatStore& chat = ChatStore::Instance();
        return chat.globalMessages.idList.Count() == 1 && chat.crossGlobalMessages.idList.Count() == 1;
    });
    Hazel("private_message/send_private_message/", {{"to_user_id", 1}, {"message", "Are you in?"}});
    Await([] { return PrivateChatStore::Instance().totalUnreadCount.Val() == 1; });
    Hazel("relationship/add_relationship/", {{"other_user_id", 1}});
    Await([] { return RelationshipStore::Instance().followers.Contains(hazel); });
    Hazel("ally/buy_ally/", {{"ally_user_id", 1}, {"ally_id", 1}, {"expected_cost", 1000}});
    Await([] { return ResourceStore::Instance().unlootableResources.Get(snacks) > 0; });
    Hazel("gift/send_gift_request/",
          {{"to_user_id", 1}, {"reward_type", 3}, {"reward_id", 101}, {"amount", 1}, {"message", ""}});
    Await([] { return GiftStateStore::Instance().pendingGifts.Count() == 1; });
    EXPECT_EQ(GiftStateStore::Instance().numPendingGifts.Val(), 1);
}

TEST_F(NeighboursLaunch, TheClientReadsWhatItAsksFor) {
    StartNewGame({.livingRoom = 3});
    const auto crews = Ask<GroupsPacket>([](const auto& success, const auto& failure) {
        GroupAPI::GetRecommendedGroups("en", success, failure, false);
    });
    // ASSERT ends the test on a wrong size, because the next line reads index 2, which needs three
    // entries.
    ASSERT_EQ(crews->groups.size(), 3);
    EXPECT_EQ(crews->groups[2]->memberLimit, 3);
    const auto crew =
        Ask<Group>([](const auto& success, const auto& failure) { GroupAPI::GetGroup(2, success, failure, false); });
    EXPECT_EQ(crew->tag, "LEAF");
    const auto members = Ask<GroupMembersPacket>(
        [](const auto& success, const auto& failure) { GroupAPI::GetMembers(1, success, failure, false); });
    // The player isn't in the crew here, so its list has four members and not the five of the
    // first test.
    ASSERT_EQ(members->groupMembers.size(), 4);
    EXPECT_EQ(members->groupMembers[0]->username, "Hazel");
    EXPECT_EQ(members->groupMembers[0]->townhallLevel, 4);
    EXPECT_EQ(members->groupMembers[0]->online, true);

    // The invitation has to be sent before the call, or the answer would hold none.
    Hazel("group/send_invite/", {{"group_id", 1}, {"to_user_id", 1}});
    const auto invitations = Ask<UserGroupInvitePacket>(
        [](const auto& success, const auto& failure) { GroupAPI::GetInvitesForUser(success, failure, false); });
    ASSERT_EQ(invitations->groupInvites.size(), 1);
    EXPECT_EQ(invitations->groupInvites[0]->group->name, "Night Owls");

    const auto found = Ask<OtherUsersPacket>(
        [](const auto& success, const auto& failure) { UserAPI::SearchByName("will", success, failure, false); });
    // The search for "will" finds just Willow, by the beginning of her name and in lower case. The
    // lookup by her id below needs this key.
    ASSERT_EQ(found->otherUsers.Keys(), std::vector{willow});
    EXPECT_EQ(found->otherUsers.At(willow)->groupInfo->groupTag, "OWL");
    const auto previews = Ask<UserPreviewsResponse>(
        [](const auto& success, const auto& failure) { UserAPI::GetUserPreviews({willow}, success, failure, false); });
    EXPECT_EQ(previews->userPreviews.At(willow)->username, "Willow");

    const auto allies = Ask<AlliesPacket>(
        [](const auto& success, const auto& failure) { AllyAPI::SearchAllies(1000, 0, success, failure, false); });
    ASSERT_FALSE(allies->allies.empty());
    const Ref<Ally> ally = allies->allies.front();
    // Sends along the cost that the search gave, so the price expected is the one that was listed.
    const auto hired = Ask<AllyUpdatePacket>([&](const auto& success, const auto& failure) {
        AllyAPI::BuyAlly(ally->userId, ally->allyId, ally->cost, success, failure, false);
    });
    ASSERT_TRUE(hired->updatedAlly);
    EXPECT_TRUE(AllyExtension::IsHiredByMe(*hired->updatedAlly));
    EXPECT_GT(AllyExtension::GetMultiplier(*hired->updatedAlly, "luck"), 0);
    EXPECT_EQ(AllyService::GetAllyCount(), 1);

    Hazel("gift/send_gift_request/",
          {{"to_user_id", 1}, {"reward_type", 3}, {"reward_id", 101}, {"amount", 1}, {"message", "Hi"}});
    Await([] { return GiftStateStore::Instance().numPendingGifts.Val() == 1; });
    // Passes no callbacks, so the wait for an empty list of pending gifts takes their place. The
    // history is asked for after that, once the gift counts as accepted.
    GiftAPI::AcceptGifts(GiftStateStore::Instance().pendingGifts.Keys(), {}, {}, false);
    Await([] { return GiftStateStore::Instance().pendingGifts.Count() == 0; });
    const auto history = Ask<GiftHistoryPacket>(
        [](const auto& success, const auto& failure) { GiftAPI::GetGiftHistory(0, 50, success, failure, false); });
    ASSERT_EQ(history->numConfirmedGifts, 1);
    EXPECT_EQ(history->confirmedGifts.Values()[0]->status, GiftRequestStatus::ACCEPTED);
}

class LivelyNeighboursLaunch : public NeighboursLaunch {
protected:
    // Passes false where NeighboursLaunch defaults to true, since the test below waits for the
    // conversations in which novelties are introduced.
    LivelyNeighboursLaunch() : NeighboursLaunch(false) {}
};

TEST_F(LivelyNeighboursLaunch, NoveltiesAreIntroducedOneByOneAndNeighboursComeWithThem) {
    const auto listen = [&] {
        // Without this wait the loop could end before the conversation has opened, having tapped
        // nothing.
        Await([] { return JourneyDriver::CanTap("Conversation"); });
        while (player.CanTap("Conversation"))
            player.Tap("Conversation");
    };
    StartNewGame();
    Skip(30);
    AwaitText("Willow from across town");
    player.SaveScreenshot("novelty_friend");
    listen();
    Await([] { return RelationshipStore::Instance().followers.Contains(willow); });

    Focus("Living Room");
    player.Tap("Upgrade");
    player.Tap("Start");
    player.WaitFor("Speed Up");
    Skip(40);
    player.input.Tap(player.Find("Complete"));
    player.SaveScreenshot("novelty_confetti");
    Play(1);
    // Presses back until the menu button is free, however many views the upgrade has left open.
    while (!player.CanTap("Menu"))
        player.PressBack();
    AwaitText("Room to dance!");
    player.SaveScreenshot("novelty_feast");
    listen();
    // Research opens in the steps that follow, after more time and a conversation of its own.
    // Checking it here and the realm at the end shows that one novelty doesn't bring the next
    // along.
    EXPECT_FALSE(UnfoldingService::IsUnfolded(UnfoldingStep::RESEARCH));
    Skip(210);
    AwaitText("research desk");
    listen();
    Await([] { return UnfoldingService::IsUnfolded(UnfoldingStep::RESEARCH); });
    EXPECT_FALSE(UnfoldingService::IsUnfolded(UnfoldingStep::REALM));
}

} // namespace
} // namespace Pellory
