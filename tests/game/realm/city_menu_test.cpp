/*
 * Tries out the menu that opens over a home or a rival on the map, and the preview of another
 * player's heroes. SetUp puts three homes side by side and gives the player one healthy hero, so
 * that by default a neighbour can be approached. The tests change one condition at a time by
 * sending a newer record, a config or a user message, and then tap the buttons. They check which
 * dialog, text or server call follows. The owner's details come from a separate call, so the menu
 * has to work with the city record alone until that is answered.
 */
#include "game/common/attributes/attribute_store.h"
#include "game/realm/ui/cities/site_selection_overlay_populator.h"
#include "game/realm/ui/cities/user_city_preview_populator.h"
#include "runtime/format.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/widgets/widget_model.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

constexpr const char* packetCall = "game/user/get_other_user_packet/";
constexpr const char* heroesCall = "game/user/get_other_user_info/";
constexpr const char* marchDialog = "Realm/MarchSelectionDialog";

// The stranger's home has the number 9, which is also the user id that the JSON answers below use
// for its owner.
const RealmKey home(SiteType::USER_CITY, 1), crewmatesHome(SiteType::USER_CITY, 2),
    strangersHome(SiteType::USER_CITY, 9), rival(SiteType::WORLD_PVE, 7);

/// A crewmate and a stranger live next to the player. Mabel lives with the player, and is at home.
class CityMenuTest : public WithInterface<RealmTest> {
protected:
    void SetUp() override {
        WithInterface::SetUp();
        // The homes are at level 3. That is just enough for a solo encounter, whose minimum is 3,
        // and one too low for a group, whose minimum is 4.
        ReceiveConfig(R"({"solo_pvp_encounter_enabled": true, "min_solo_pvp_encounter_target_level": 3,
                          "min_rally_pvp_encounter_target_level": 4, "unfolding_overrides": {"SOLO_PVP_ENCOUNTER": 1}})");
        Receive(
            R"({"user_heroes": {"1": {"hero_type": 1, "active": true, "unlocked": true, "hero_tier": 1, "hero_rank": 1,
                                          "level": 1, "health": 200, "post_id": 11}}})");
        Send({City(playerId, home, 5), City(mateId, crewmatesHome, 6), City(strangerId, strangersHome, 7)});
    }

    // The owner's name holds a tag and a format placeholder. If any text treated it as markup, or
    // used it as a format string, the name would come out changed and the checks for it would
    // fail. The given members replace the defaults.
    static DictionaryRef City(int ownerId, RealmKey key, int x, const DictionaryRef& members = {}) {
        const DictionaryRef city =
            Owned(ownerId, key, {{"x", x}, {"y", 5}, {"level", 3}, {"owner_username", "Ha<b>z{0}el"}});
        for (const auto& [name, value] : members)
            city[name] = value;
        return city;
    }

    // The site must already be in the store. Homes and rivals share the same arguments, and only
    // the view differs.
    void Open(RealmKey site, const char* view = "Realm/PlayerHomeOverlay") {
        model = Present({view, "overlay"}, SiteSelectionOverlayPopulator::BuildArgs(Store().sites.At(site)))
                    ->GetComponent<WidgetModel>();
    }

    // Runs frames before reading, so that the value reflects the records sent just before.
    Value Shown(std::string_view key) {
        RunFrames();
        return model->Item(key);
    }

    Handle<WidgetModel> model;
};

TEST_F(CityMenuTest, WhoeverIsTooLowOrOutOfReachIsLeftAlone) {
    Send({City(strangerId, strangersHome, 7, {{"level", 2}, {"row_version", 2}})});
    Open(strangersHome);
    EXPECT_TRUE(player.Sees("Ha<b>z{0}el"));
    EXPECT_EQ(Shown("can_solo_pvp"), false);
    player.Tap("Cause Drama");
    player.WaitFor("Your target needs to have at least Living Room Lv 3");

    // The lock is checked before the level. Only once the attribute below is written does the same
    // button complain about the target.
    player.Tap("Group Drama");
    player.WaitFor("Unlock Group Drama");
    player.Tap("Later");
    AttributeStore::Instance().WriteAttributesToStore({{"rally_unlock", 1}},
                                                      {AttributeSourceType::SOURCE_TYPE_SIMPLE, 7777});
    player.Tap("Group Drama");
    player.WaitFor("Your target needs to have at least Living Room Lv 4");
    EXPECT_FALSE(player.SeesView(marchDialog));

    // Without a level of its own, this record puts the home back to 3. A target exactly at the
    // minimum is allowed.
    Send({City(strangerId, strangersHome, 7, {{"row_version", 3}})});
    EXPECT_EQ(Shown("can_solo_pvp"), true);
    player.Tap("Cause Drama");
    player.WaitForView(marchDialog);
}

TEST_F(CityMenuTest, DramaAndDefenceAskBeforeTheyBreakTheShield) {
    // The shield is on the player's own city and lasts 300 seconds, far longer than the test
    // needs.
    Receive({{"user_city", DictionaryRef{{"site_object_id", playerId}, {"shield_expiry_time", Now() + 300}}}});
    // The first entry spells out std::pair so that the type of the list is known, and the second
    // can then be written in braces. The second round expects the question again although the
    // first ended with Continue: opening the march dialog doesn't use up the shield, since no
    // march has been sent.
    for (const auto& [site, action] : {std::pair(strangersHome, "Cause Drama"), {crewmatesHome, "Help Defend"}}) {
        Open(site);
        player.Tap(action);
        player.WaitFor("Break Shield?");
        player.Tap("Cancel");
        EXPECT_FALSE(player.SeesView(marchDialog)) << action;
        player.Tap(action);
        player.Tap("Continue");
        player.WaitForView(marchDialog);
        CloseAllViews();
    }
}

TEST_F(CityMenuTest, TheOwnerCanBeMetBeforeTheirRecordHasCome) {
    Open(strangersHome);
    EXPECT_TRUE(player.Sees("Loading..."));
    EXPECT_FALSE(player.CanTap("Visit"));
    // The small menu shows the owner's name a second time, so two matches mean that it is open and
    // one that it has closed. It must close by itself after a successful block, and through its
    // button otherwise.
    for (const bool closesByItself : {true, false}) {
        player.Tap("Manage");
        player.WaitFor("Add Friend");
        EXPECT_EQ(std::ranges::count(player.ShownTexts(), "Ha<b>z{0}el"), 2);
        if (closesByItself) {
            player.Tap("Block");
            player.Tap("OK");
            // This answer names no blocked user, so the next round can still wait for "Add
            // Friend".
            TakeCall("game/message/v2/set_blocked_user/").Answer();
            player.Settle();
        } else {
            player.Tap("Close");
        }
        EXPECT_EQ(std::ranges::count(player.ShownTexts(), "Ha<b>z{0}el"), 1);
    }
    player.Tap("Owner");
    player.WaitForView("Hud/ProfileMiniPopup");
    player.PressBack();

    // Only now is the owner's packet answered. Until here the name came from the city record, and
    // with the answer the group, the score and the button to visit become available.
    TakeCall(packetCall)
        .Answer(R"({"other_user": {"user": {"user_id": 9}, "user_leaderboard_info": {"score": 1250, "rank": 3},
                                                   "group_info": {"group_name": "Night {0}<i>wls"}}})");
    player.WaitFor("Night {0}<i>wls");
    EXPECT_EQ(Shown("user_status_text"), "1,250");
    EXPECT_TRUE(player.CanTap("Visit"));
}

TEST_F(CityMenuTest, TheOwnerIsBefriendedAndBlockedFromTheMenu) {
    // The home needs an owner with a group, because the last step opens that group from the menu.
    Send({City(strangerId, strangersHome, 7, {{"owner_group_id", 3}, {"row_version", 2}})});
    Open(strangersHome);
    player.Tap("Add Friend");
    TakeCall("game/relationship/add_relationship/")
        .Answer(R"({"followed": {"9": {"user_id": 9, "is_followed": true}}})");
    // Following is one-sided at first, so the button offers to withdraw the request. A null entry
    // for the user removes the relationship and brings the first button back.
    player.WaitFor("Withdraw");
    player.Tap("Withdraw");
    TakeCall("game/relationship/break_relationship/").Answer(R"({"followed": {"9": null}})");
    player.WaitFor("Add Friend");

    // With both flags set the two are friends, and the menu offers a chat.
    Receive(R"({"followed": {"9": {"user_id": 9, "is_followed": true, "is_follower": true}}})");
    player.Tap("Chat");
    player.WaitForView("Social/PrivateChatDialog");
    player.PressBack();
    player.Tap("Block");
    TakeCall("game/message/v2/set_blocked_user/").Answer(R"({"blocked_users": {"9": {"user_id": 9}}})");
    player.WaitFor("Unblock");
    player.Tap("Unblock");
    TakeCall("game/message/v2/set_blocked_user/").Answer(R"({"blocked_users": {"9": null}})");
    player.WaitFor("Block");

    player.Tap("Crew");
    player.WaitForView("Social/GroupInfoDialog");
    EXPECT_FALSE(player.SeesView("Realm/PlayerHomeOverlay"));
}

TEST_F(CityMenuTest, APlaceIsSharedOnceUnderItsOwnName) {
    Open(strangersHome);
    player.Tap("Share with Crew");
    // The second tap comes while the first call is still unanswered. It must not send the message
    // again, which the check for untaken calls confirms.
    player.TapAt("Share with Crew");
    const SentCall call = TakeCall("game/message/v2/send_group_chat/");
    EXPECT_EQ(call.Field("message"), "Have a look at Ha<b>z{0}el: X:7 Y:5 Z:0");
    EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains("game/message/v2/send_group_chat/")));
    call.Answer();
    player.WaitFor("You've shared Ha<b>z{0}el at X:7 Y:5 with your Crew.");
    // Without a group there is nobody to share with, so the reopened menu must lack the button.
    Receive(R"({"group_info": null})");
    CloseAllViews();
    Open(strangersHome);
    EXPECT_FALSE(player.Sees("Share with Crew"));
}

TEST_F(CityMenuTest, AnOpenMenuFollowsTheHomeToItsNewPlace) {
    Open(strangersHome);
    // The home keeps its key and moves from x 7 to 9. The open menu must read the position when
    // the player shares and not keep the one it opened with.
    Send({City(strangerId, strangersHome, 9, {{"row_version", 2}})});
    player.Settle();
    player.Tap("Share with Crew");
    EXPECT_EQ(TakeCall("game/message/v2/send_group_chat/").Field("message"), "Have a look at Ha<b>z{0}el: X:9 Y:5 Z:0");
}

TEST_F(CityMenuTest, AShieldThatRunsOutKeepsNobodyAwayAnyLonger) {
    Send({City(strangerId, strangersHome, 7, {{"row_version", 2}, {"state", 1}, {"state_expiry_time", Now() + 10}})});
    Open(strangersHome);
    EXPECT_FALSE(player.CanTap("Cause Drama"));
    // Twelve seconds take the clock past the expiry at ten. No new record arrives, so the menu
    // itself has to notice that the shield has ended.
    RunSeconds(12);
    EXPECT_TRUE(player.CanTap("Cause Drama"));
}

TEST_F(CityMenuTest, AHelpfulRivalIsNotTakenForAnAdversary) {
    // Each rating has the same text, so the test doesn't depend on which one the player's hero
    // reaches. It only checks that the rating for working together is used.
    ReceiveConfig(R"({"pve_collab_difficulty_rating": {"0": "Help!", "1": "Help!", "2": "Help!", "3": "Help!"}})");
    const DictionaryRef hero{{"model_type", 1}, {"component_type", 2}, {"component_id", 102}, {"size", 60}};
    Send({Record(rival, {{"x", 8}, {"y", 5}, {"level", 2}, {"components", ListRef{hero}}})});
    Open(rival, "Realm/PveSiteOverlay");
    player.Tap("Cause Drama");
    player.WaitForView(marchDialog);
    EXPECT_TRUE(player.Sees("Help!"));
    player.PressBack();
    player.Tap("Take a Look");
    player.WaitForView("Realm/PvePreview");
    player.PressBack();
    player.Tap("Group Drama");
    player.WaitFor("Unlock Group Drama");
}

TEST_F(CityMenuTest, ThePreviewGoesRoundTheOwnersHeroes) {
    model = Present({"Realm/UserCityPreview", "dialog"},
                    UserCityPreviewPopulator::BuildArgs(Store().sites.At(strangersHome)))
                ->GetComponent<WidgetModel>();
    EXPECT_TRUE(player.Sees("Previewing Ha<b>z{0}el"));
    // The null entry is dropped, while the hero of unknown type still counts, which makes two
    // pages. The known hero has 300 of 1200 health, a quarter, and its stamina of 45 fills 0.45 of
    // the bar.
    ExpectCall(heroesCall, {{"other_user_id", strangerId}}).Answer(R"({"hero_shallow_stats": [
        {"hero_type": 1, "health": 300, "stamina": 45, "level": 4, "hero_tier": 2, "stats_map": {"max_health": 1200, "wits": 9}},
        null, {"hero_type": 999}]})");
    player.WaitFor("1/2");
    EXPECT_EQ(Shown("roomy_health_number"), "300/1200");
    EXPECT_EQ(Shown("roomy_health_bar"), 0.25F);
    EXPECT_EQ(Shown("roomy_stamina_bar"), 0.45F);
    EXPECT_EQ(Shown("defence_condition_value"), false);
    EXPECT_TRUE(player.Sees("Status"));
    // The player has a hero of the same type. Only the owner's 9 wits may count here.
    EXPECT_EQ(Shown("razeze_power"), 9) << "without the talents of the player's own hero";
    player.Tap("Power");
    player.WaitForView("Heroes/RazezePowerBreakdownPopup");
    EXPECT_TRUE(player.Sees("1.2k")) << "their health";
    player.PressBack();
    // The pages form a ring: going back from the first leads to the last, and going on from there
    // leads to the first again.
    player.Tap("Previous");
    player.WaitFor("2/2");
    EXPECT_TRUE(player.Sees("Unknown"));
    player.Tap("Next");
    player.WaitFor("1/2");
}

} // namespace
} // namespace Pellory
