/*
 * Walks through the crew screens: the info dialog, founding and editing, ranks, invitations and
 * join requests. The tests set the player's membership with Join and Leave, open a dialog, and
 * answer its calls one by one, sometimes late or after a push, to check the shown text and the
 * calls that follow. Sent calls pile up until they are taken, so a test has to take or ignore the
 * earlier ones before it can claim that nothing more was sent.
 */
#include "game/core/records/user.h"
#include "game/events/records/leaderboard_entry.h"
#include "game/groups/records/group.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/groups/ui/create_edit_group_populator.h"
#include "game/groups/ui/group_info_populator.h"
#include "game/groups/ui/group_role_picker_populator.h"
#include "game/groups/ui/group_widget_data_factory.h"
#include "tests/game/groups/social_fixture.h"
#include "tests/game/harness/answers.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

// Has to equal the id 5 that ReceiveGroup and Member write into their JSON.
constexpr int crew = 5;
// Has to equal the role of the crewmate in the first test, whose JSON contains the number itself.
constexpr int organiser = 2;

class CrewScreensTest : public WithInterface<SocialTest> {
protected:
    // `members` is one or more JSON objects separated by commas. A null always follows them, so
    // each test that uses this also covers an entry without a member. The doubled braces are
    // literal ones for Format.
    void ReceiveGroup(std::string_view members = "{}") {
        Receive(Format(R"({{"group": {{"id": 5, "tag": "OWL", "name": "Night Owls", "description": "Up late",
                                       "auto_accept_join": true, "member_count": 3}},
                            "group_member_info": {{"members": [{0}, null]}}}})",
                       members));
        player.Settle();
    }

    static std::string Member(int id, const char* name, int role) {
        return Format(R"({{"user_id": {0}, "username": "{1}", "role": {2}, "group_id": 5}})", id, name, role);
    }

    void Open(const char* address, const ListRef& args = {}) { Present({address, "dialog"}, args); }

    // Each path contains the empty string, so this takes everything, and the result isn't needed.
    void IgnoreCalls() { UntakenCallsOf(""); }

    /// Takes all calls that `TakeCall` hasn't returned yet. Returns only the paths that contain `part`.
    std::vector<std::string> UntakenCallsOf(std::string_view part) {
        std::vector<std::string> found;
        for (const std::string& path : UntakenCalls()) {
            if (TakeCall(path).Path().find(part) != std::string::npos)
                found.push_back(path);
        }
        return found;
    }
};

TEST_F(CrewScreensTest, WhatIsShownAndAllowedDependsOnWhoLooks) {
    // The same dictionary is filled again for each viewer, so a value that isn't overwritten would
    // carry over into the next case and fail there.
    const DictionaryRef data;
    GroupWidgetDataFactory::PopulateGroupPreview(data, nullptr);
    EXPECT_EQ(data["group_name_text"], "Not yet in a crew");
    EXPECT_EQ(data["member_count_text"], "");

    const auto group = FromJson<Ref<Group>>(R"({"id": 5, "allow_join": true})");
    // The crewmate has a position and a login time, so an empty text below means that the viewer
    // may not see it, not that the value is missing.
    const auto crewmate = FromJson<Ref<PelloryGroupMember>>(
        R"({"user_id": 2, "group_id": 5, "role": 2, "x": 3, "y": 4, "last_logged_in": 1, "online": true})");
    struct Case {
        const char* viewer;
        int groupId, role;
        bool canApply, isPending, canKick, canLocate, seesLogin;
    };
    // The stranger leads another crew, 6, which must give no rights in this one.
    for (const Case& expected : {Case{"a stranger", 6, leader, false, false, false, false, false},
                                 Case{"an applicant", crew, applicant, false, true, false, false, false},
                                 Case{"a member", crew, member, false, false, false, true, false},
                                 Case{"an equal", crew, organiser, false, false, false, true, true},
                                 Case{"the leader", crew, leader, false, false, true, true, true}}) {
        SCOPED_TRACE(expected.viewer);
        Join(expected.groupId, expected.role);
        GroupWidgetDataFactory::PopulateGroup(data, group);
        GroupWidgetDataFactory::PopulateGroupMember(data, crewmate);
        EXPECT_EQ(data["can_apply_join"], expected.canApply);
        EXPECT_EQ(data["is_pending"], expected.isPending);
        // An applicant's request is pending, and can_join is set in just the same case.
        EXPECT_EQ(data["can_join"], expected.isPending);
        EXPECT_EQ(data["can_kick"], expected.canKick);
        EXPECT_EQ(data["can_change_role"], expected.canKick);
        // Every member sees the location, but an applicant doesn't, although the crew id is the
        // same.
        EXPECT_EQ(data["location_text"].ToString().empty(), !expected.canLocate);
        EXPECT_EQ(data["is_online"], expected.seesLogin);
        EXPECT_EQ(data["last_login_text"].ToString().ends_with("ago"), expected.seesLogin);
    }
}

TEST_F(CrewScreensTest, PlayersOnlyLeaveTheirCrewForOneThatTakesThemAndReturnAfterARefusal) {
    Join(crew, leader);
    // The leader is the only member, so leaving would disband the crew, and the question has to
    // say so.
    Receive(R"({"group": {"id": 5, "name": "Night Owls", "member_count": 1}})");
    Open("Social/GroupInfoDialog", GroupInfoPopulator::BuildArgs(6));
    const auto groupJson = [](int memberCount) {
        return Format(R"({{"id": 6, "name": "Foxes", "allow_join": true, "member_limit": 20, "member_count": {0}}})",
                      memberCount);
    };
    TakeCall("game/group/get_group/").Answer(groupJson(3));
    // Drops what the opened dialog has sent besides, so that the checks below see only calls of
    // the switch.
    IgnoreCalls();
    // Confirms the switch and answers the request for the crew that follows. The crew is fetched
    // again at this point, so the decision rests on the answer and not on the member count shown
    // before.
    const auto change = [&](const std::string& answer) {
        player.Tap("Apply");
        player.WaitFor("Switch Crew");
        EXPECT_THAT(JourneyDriver::ShownTexts(), testing::Contains(testing::HasSubstr("disband this Crew?")));
        player.Tap("Switch Crew");
        ExpectCall("game/group/get_group/", {{"group_id", 6}}).Answer(answer);
    };
    // 20 members at a limit of 20 leave no room, so the player must not leave the old crew.
    change(groupJson(20));
    player.WaitFor("The Crew Foxes isn't taking new members right now.");
    EXPECT_THAT(UntakenCallsOf("game/group/"), IsEmpty());

    // With 19 of 20 there is room, and the player leaves first and asks to join second.
    change(groupJson(19));
    ExpectCall("game/group/leave_group/", {{"group_id", crew}}).Answer(R"({"group_info": null})");
    ExpectCall("game/group/request_join/", {{"group_id", 6}, {"include_status", true}}).Refuse("This Crew is full.");
    player.WaitFor("This Crew is full.");
    // The player has left crew 5 and was refused by crew 6, so the old crew is asked to take them
    // back.
    ExpectCall("game/group/request_join/", {{"group_id", crew}, {"include_status", true}});

    player.Tap("Okay");
    Join(crew, leader);
    player.Settle();
    player.Tap("Apply");
    player.WaitFor("Switch Crew");
    // The player gets into crew 6 while the question is still open. Confirming it then must
    // neither leave that crew nor ask to join it again.
    Join(6, member);
    player.Tap("Switch Crew");
    TakeCall("game/group/get_group/").Answer(groupJson(19));
    EXPECT_THAT(UntakenCallsOf("game/group/"), IsEmpty()) << "the first of two taps has done it";
}

TEST_F(CrewScreensTest, PlayersWithoutAccessToCrewsAreToldHowToUnlockThem) {
    // Empty overrides take away the access to crews that the other tests have.
    ReceiveConfig(R"({"unfolding_overrides": {}})");
    Open("Social/GroupInfoDialog", GroupInfoPopulator::BuildArgs(6));
    TakeCall("game/group/get_group/").Answer(R"({"id": 6, "name": "Foxes", "allow_join": true})");
    player.Settle();
    player.Tap("Apply");
    player.WaitFor("Locked");
    EXPECT_THAT(UntakenCallsOf("request_join"), IsEmpty());
}

TEST_F(CrewScreensTest, ANewMemberWaitsForTheGroupAndAFormerOneStillSeesIt) {
    Join(crew, leader);
    Open("Social/GroupInfoDialog", GroupInfoPopulator::BuildArgs(crew));
    constexpr const char* groupCall = "game/group/get_user_group_status_v2/";
    TakeCall(groupCall).Refuse("Not now");
    // The refusal must not be followed by another request at once, which could go on without end.
    EXPECT_THAT(UntakenCallsOf("game/group/"), IsEmpty());
    player.Advance(11);
    // After 11 seconds exactly one more request has been sent.
    EXPECT_THAT(UntakenCallsOf("game/group/"), ElementsAre(groupCall));
    player.Tap("Crew Menu");
    player.WaitFor("Edit");
    EXPECT_FALSE(player.Sees("Leave"));
    player.Tap("Edit");
    player.WaitFor("Save");
    // The group arrives while the edit dialog is open. Both that dialog and the one beneath it
    // have to fill in what they lacked.
    ReceiveGroup(Member(1, "Hazel", leader));
    EXPECT_TRUE(player.Sees("Night Owls"));
    player.PressBack();
    EXPECT_TRUE(player.Sees("Hazel"));

    IgnoreCalls();
    // The player is no longer a member, but the open dialog keeps the members that it knows, even
    // after a change of tab, and requests nothing more.
    Leave();
    player.Settle();
    EXPECT_TRUE(player.Sees("Hazel"));
    player.Tap("Members");
    player.WaitFor("Leader");
    EXPECT_TRUE(player.Sees("Hazel"));
    EXPECT_THAT(UntakenCallsOf("game/group/"), IsEmpty());
}

TEST_F(CrewScreensTest, ACrewThatIsGoneClosesItsScreen) {
    Open("Social/GroupInfoDialog", GroupInfoPopulator::BuildArgs(8));
    TakeCall("game/group/get_group/").Refuse("This Crew no longer exists.");
    player.WaitFor("This Crew no longer exists.");
    // Closing the message also closes the dialog, which has nothing to show.
    player.Tap("Okay");
    EXPECT_FALSE(player.SeesView("Social/GroupInfoDialog"));
}

TEST_F(CrewScreensTest, FoundingExplainsWhatIsMissingAndSurvivesARefusal) {
    // Founding costs 50, and the player has too little at first.
    ReceiveConfig(R"({"pricing": {"create_group_point": 50}})");
    Open("Social/GroupEditDialog", CreateEditGroupPopulator::BuildCreateArgs());
    // The missing tag is reported before the missing name and the price.
    player.Tap("Create");
    player.WaitFor("Give your Crew a tag first: one to three letters.");
    player.Type("Crew Tag", "ab");
    // The tag is turned into capitals while it is typed.
    EXPECT_TRUE(player.Sees("AB"));
    player.Type("Crew Name", "Bears");
    player.Tap("Create");
    player.WaitFor("Not Enough Gems");
    CloseAllViews();
    EXPECT_THAT(UntakenCallsOf("create_group"), IsEmpty());

    // Exactly the price, which has to be enough.
    Receive(Answers::Points(50));
    Open("Social/GroupEditDialog", CreateEditGroupPopulator::BuildCreateArgs());
    player.Type("Crew Tag", "ab");
    player.Type("Crew Name", "Bears");
    player.Tap("Create");
    EXPECT_FALSE(player.CanTap("Create")) << "while the first call is under way";
    TakeCall("game/group/create_group/").Refuse("Another Crew has that name already.");
    player.WaitFor("Another Crew has that name already.");
    player.Tap("Okay");
    player.Tap("Create");
    // The form kept its values after the refusal, so the second attempt needs no typing.
    EXPECT_EQ(TakeCall("game/group/create_group/").Field("name"), "Bears");
}

TEST_F(CrewScreensTest, AnEditSendsOnlyWhatHasChanged) {
    Join(crew, leader);
    ReceiveGroup();
    const auto open = [&] { Open("Social/GroupEditDialog", CreateEditGroupPopulator::BuildEditArgs(crew)); };
    open();
    player.Tap("Save");
    player.WaitFor("You haven't changed anything yet.");
    // Two taps in a row. Saving then sends a call instead of the hint above, but the only field
    // expected in it is the id of the group.
    player.Tap("Open");
    player.Tap("Open");
    player.Tap("Save");
    ExpectCall("game/group/edit_group/", {{"group_id", crew}}).Answer();
    player.Settle();
    open();
    // Only the description differs from the received group, so the name, the tag and the rest
    // aren't among the expected fields.
    player.Type("Crew Description", "Asleep");
    player.Tap("Save");
    ExpectCall("game/group/edit_group/", {{"group_id", crew}, {"description", "Asleep"}}).Answer();
    player.Settle();
    EXPECT_FALSE(player.SeesView("Social/GroupEditDialog"));
}

TEST_F(CrewScreensTest, AFullRankCannotBeChosenUntilAMemberLeavesIt) {
    Join(crew, leader);
    const std::string organisers = Member(2, "A", organiser) + "," + Member(3, "B", organiser);
    const std::string willow = Member(9, "Willow", member);
    // A, B and C fill the three places of the rank, and Willow is an ordinary member.
    ReceiveGroup(organisers + "," + Member(4, "C", organiser) + "," + willow);
    Open("Social/GroupRolePickerDialog",
         GroupRolePickerPopulator::BuildArgs(FromJson<Ref<PelloryGroupMember>>(willow)));
    EXPECT_TRUE(player.SeesInCell("Organiser", "3 / 3"));
    // The explanation of a rank can be opened even while the rank is full.
    player.TapInCell("Organiser", "About");
    player.WaitFor("Helps the Leader to run the Crew.");
    player.PressBack();

    // C is missing from this push, which leaves two organisers and one free place.
    ReceiveGroup(organisers + "," + willow);
    player.TapInCell("Organiser", "Choose");
    const SentCall call =
        ExpectCall("game/group/set_member_role/", {{"group_id", crew}, {"member_id", 9}, {"role", organiser}});
    // The push with the new roles may arrive before the answer.
    ReceiveGroup(organisers + "," + Member(9, "Willow", organiser));
    call.Answer(Member(9, "Willow", organiser));
    player.WaitFor("Willow is now Organiser");
    // Two organisers and Willow make 3. The push and the answer both report her new role, and she
    // must be counted once.
    EXPECT_TRUE(player.SeesInCell("Organiser", "3 / 3"));
}

TEST_F(CrewScreensTest, InvitationsAreCancelledAndSent) {
    constexpr const char* list = "game/group/get_group_invitations/";
    constexpr const char* invitation =
        R"({"sent_group_invites": [null, {"invite_id": 1, "to_user": {"user_id": 9, "username": "Ivy"}}]})";
    Join(crew, leader);
    Open("Social/GroupInvitationDialog");
    TakeCall(list).Answer(invitation);
    EXPECT_FALSE(player.Sees("Ends in ")) << "it has expired";
    // The refused attempt comes first because it leaves the invitation in the list for the second
    // one.
    for (const bool isRefused : {true, false}) {
        player.Tap("Withdraw");
        // The list may be requested only after the answer. An earlier request could bring back the
        // invitation that is being withdrawn.
        EXPECT_THAT(UntakenCalls(), ElementsAre("game/group/cancel_invite/")) << "the list would still have it";
        const SentCall call = TakeCall("game/group/cancel_invite/");
        isRefused ? call.Refuse("Not now") : call.Answer();
        // After a refusal the new list still has the invitation, so the button remains. After a
        // success the list is empty, and the hint below is shown.
        TakeCall(list).Answer(isRefused ? invitation : "{}");
    }
    player.WaitFor("Here you'll see players who haven't answered your Crew's invitation yet.");

    player.Tap("Search Players");
    player.Type("Player Name", "i");
    player.PressEnter();
    // Ida's tag comes from the group_info beside her user. Zoe's group_id is 5, the player's own
    // crew, so she can't be invited. The null must not disturb the others.
    TakeCall("game/user/search_by_name/")
        .Answer(R"({"other_users": {"3": {"user": {"user_id": 3, "username": "Zoe", "group_id": 5}}, "4": null,
                    "2": {"user": {"user_id": 2, "username": "Ida"}, "group_info": {"group_tag": "FOX"}}}})");
    EXPECT_TRUE(player.SeesInCell("Ida", "FOX"));
    EXPECT_TRUE(player.SeesInCell("Zoe", "Crewmate"));
    EXPECT_FALSE(player.SeesInCell("Zoe", "Invite"));
    // The player becomes an applicant while the results are shown, so the tap has to check the
    // membership anew and send nothing.
    Join(crew, applicant);
    player.TapInCell("Ida", "Invite");
    player.WaitFor("Join or create a Crew before you invite somebody.");
    EXPECT_THAT(UntakenCalls(), IsEmpty());

    player.Type("Player Name", "id");
    player.PressEnter();
    const SentCall late = TakeCall("game/user/search_by_name/");
    // The search is cleared before its answer arrives, and the answer must not bring results back.
    player.Tap("Clear");
    late.Answer(R"({"other_users": {"2": {"user": {"user_id": 2, "username": "Ida"}}}})");
    EXPECT_TRUE(player.Sees("Enter a player's name to search.")) << "the answer came too late";
}

TEST_F(CrewScreensTest, TheGroupIsPolledIfTheLastApplicantWasRejected) {
    constexpr const char* poll = "game/group/get_user_group_status_v2/";
    Join(crew, leader);
    // The same two requests are dealt with in both orders: first accepting Zoe and then rejecting
    // Ida, then the other way round.
    for (const bool endsWithRejection : {true, false}) {
        Open("Social/JoinRequestsDialog");
        TakeCall("game/group/get_join_requests/")
            .Answer(R"({"users": [{"user_id": 2, "username": "Ida"}, {"user_id": 3, "username": "Zoe"}]})");
        player.WaitFor("Ida");
        const auto reject = [&](const char* name) {
            player.TapInCell(name, "Turn Down");
            TakeCall("game/group/reject_join/").Answer();
        };
        if (!endsWithRejection)
            reject("Ida");
        player.TapInCell("Zoe", "Accept");
        TakeCall("game/group/accept_join/").Answer();
        if (endsWithRejection)
            reject("Ida");
        player.WaitFor("Nobody is waiting to join your Crew.");
        player.PressBack();
        // The bool counts as 1 or 0: one poll if the last applicant was rejected, none if they
        // were accepted. Taking the calls also leaves none over for the next round.
        EXPECT_EQ(UntakenCallsOf(poll).size(), endsWithRejection);
    }
}

} // namespace
} // namespace Pellory
