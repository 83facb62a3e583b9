/*
 * Checks the screens around sending a march: the dialog that picks a hero, the previews of sites
 * and marches, and the difficulty and visitor helpers behind them. The fixture supplies config,
 * march slots, two heroes, energy and five sites; a test then opens a screen, changes the world
 * under it and looks at what it shows. Open keeps the dialog's widget model, which Shown and
 * ButtonText read after a frame has run. Server calls wait until a test takes them, so it decides
 * when they are answered or refused, and whether the screen is still open by then.
 */
#include "engine/frame/frame_loop.h"
#include "game/common/attributes/attribute_store.h"
#include "game/core/stores/config_store.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/records/activity.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/march/march_selection_dialog_populator.h"
#include "game/realm/ui/march/player_march_preview_populator.h"
#include "game/realm/ui/march/pve_difficulty.h"
#include "game/realm/ui/march/site_preview_populator.h"
#include "game/realm/ui/march/visitor_list_utility.h"
#include "runtime/json.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/widgets/widget_model.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::IsEmpty;

// A hero who is at home is sent with the first call; one who already waits in the city is moved
// with the second.
constexpr const char* sendCall = "game/world/send_user_reusable_march";
constexpr const char* moveCall = "game/world/move_user_reusable_march";
constexpr const char* dialog = "Realm/MarchSelectionDialog";

const RealmKey home(SiteType::USER_CITY, 1), rival(SiteType::WORLD_PVE, 7), job(SiteType::RESOURCE_NODE, 8),
    lobby(SiteType::LOBBY, 9), fund(SiteType::REWARD_DUMP, 10);

/// Mabel and Otto are at home. The player can have two marches at a time.
class MarchScreens : public WithInterface<RealmTest> {
protected:
    void SetUp() override {
        WithInterface::SetUp();
        // The keys of the two rating tables are the thresholds at which a rating starts. The speed
        // of 1 makes a march take as many seconds as it has tiles to go.
        ReceiveConfig(
            R"({"march_speed_base": 1, "pellory_encounter_config": {"min_damage_ratio": 0.5, "loss_damage_ratio": 0.5},
            "pve_attack_difficulty_rating": {"0": "Easy", "0.5": "Fair", "1": "Hard"},
            "pve_collab_difficulty_rating": {"0": "Weak", "1": "Fair", "2": "Strong"}})");
        // Source 7777 provides two slots. A test that writes slots under another source id adds to
        // them instead of replacing them.
        AttributeStore::Instance().WriteAttributesToStore(
            {{"concurrent_march_slots", 2}, {"pve_level_unlock", 1}, {"gathering_node_level_unlock", 1}},
            {AttributeSourceType::SOURCE_TYPE_SIMPLE, 7777});
        SetHero(1);
        SetHero(2);
        SetEnergy(20);
        SendSites();
    }

    // The version rises as the amount falls: 20 gives version 80 and 4 gives 96. A test can
    // therefore lower the energy, while a higher amount would arrive with an older version.
    void SetEnergy(int amount) {
        const DictionaryRef energy{{"energy_type", 1},
                                   {"last_update_amount", amount},
                                   {"last_update_time", Now()},
                                   {"row_version", 100 - amount}};
        Receive(DictionaryRef{{"user_energy", DictionaryRef{{"1", energy}}}});
    }

    // The changes are applied over the defaults, so a test names only what differs. Tests that
    // send a hero again raise its row version.
    void SetHero(int type, const DictionaryRef& changes = {}) {
        const DictionaryRef hero{{"hero_type", type}, {"active", true}, {"unlocked", true}, {"hero_tier", 1},
                                 {"hero_rank", 1},    {"level", 1},     {"health", 200},    {"post_id", 10 + type}};
        for (const auto& [key, value] : changes)
            hero[key] = value;
        Receive(DictionaryRef{{"user_heroes", DictionaryRef{{ToText(type), hero}}}});
    }

    // The position and the level are set after the members, so members can't change them. A test
    // that needs another level has to write it to the stored site.
    static DictionaryRef SiteAt(RealmKey key, int x, const DictionaryRef& members = {}) {
        const DictionaryRef record = Record(key, members);
        record["x"] = x;
        record["y"] = 5;
        record["level"] = 1;
        return record;
    }

    // The sites stand in one row: home at x 5, the rival at 10, the job at 11, the lobby at 12 and
    // the fund at 13. Tests compute times and expected fields from these positions, and one sends
    // the sites again after a pause.
    void SendSites() {
        const DictionaryRef hero{{"model_type", 1}, {"component_type", 2}, {"component_id", 101}, {"size", 60}};
        const DictionaryRef city = Owned(playerId, home);
        city["x"] = city["y"] = 5;
        Send({city, SiteAt(rival, 10, {{"components", ListRef{hero}}}), SiteAt(job, 11, {{"size", 1000}}),
              SiteAt(lobby, 12, {{"name", "Café"}}), SiteAt(fund, 13, {{"size", 900}})});
    }

    static Ref<Site> At(RealmKey key) { return Store().sites.At(key); }

    // Looks up the site when called, so the site must be in the store by then. The model belongs
    // to the dialog opened last.
    void Open(RealmKey site, Intent intent) {
        model = Present({dialog, "dialog"}, MarchSelectionDialogPopulator::BuildArgs(At(site), {}, intent))
                    ->GetComponent<WidgetModel>();
    }

    /// Counts the client's calls to this path, without those that the test has already checked with `TakeCall`.
    int CountCalls(const char* path) { return static_cast<int>(std::ranges::count(UntakenCalls(), path)); }

    // Runs a frame before reading, because the model doesn't show a change that was sent just
    // before until then.
    Value Shown(std::string_view key) {
        RunFrames();
        return model->Item(key);
    }
    std::string ButtonText() { return Shown("cost_button_data").Get("button_text").ToString(); }

    /// Adds Otto's march, which waits in the lobby.
    void SendOttoToTheLobby(const std::string& target = "Café") {
        // Two records have to agree here: the march is stationed in the lobby, and Otto's location
        // names that march by its type 220 and id 3. Without the second, Otto would still count as
        // being at home.
        const DictionaryRef march = MarchTo(lobby, playerId, {220, 3}, target + ",1,,,,,104,,5,",
                                            {{"stationing_model_type", 1},
                                             {"stationing_object_type", lobby.objectType},
                                             {"stationing_object_id", lobby.objectId}});
        march["destination_x"] = 12;
        march["destination_y"] = 5;
        Send({march});
        SetHero(2, {{"location_type", 220}, {"location_id", 3}, {"row_version", 2}});
    }

    Handle<WidgetModel> model;
};

TEST_F(MarchScreens, ATargetIsAsHardAsItsInfluenceSaysInAsManyStepsAsTheScreenShows) {
    struct Case {
        int ownInfluence, targetInfluence;
        const char* rating;
        int number;
    };
    // A target of 50 against 100 is exactly at the threshold 0.5 and still Easy; 51 is above it
    // and Fair. Of five steps the three ratings get 2, 4 and 5, which are 5/3, 10/3 and 15/3
    // rounded up.
    for (const Case& sample :
         {Case{100, 30, "Easy", 2}, {100, 50, "Easy", 2}, {100, 51, "Fair", 4}, {50, 90, "Hard", 5}}) {
        const auto difficulty =
            PveDifficulty::GetAdversarialPveDifficultyRating(sample.ownInfluence, sample.targetInfluence, 5);
        EXPECT_EQ(difficulty.rating, sample.rating) << sample.ownInfluence << " against " << sample.targetInfluence;
        EXPECT_EQ(difficulty.number, sample.number) << sample.ownInfluence << " against " << sample.targetInfluence;
    }
    const auto pve = FromJson<Ref<WorldPve>>(R"({"pve_reward_tiers": {"2": {"reward_tier": 2, "required_score": 100},
                                                                      "1": {"reward_tier": 1, "required_score": 50}}})");
    // For a joint effort the number runs the other way: the stronger the player's side, the lower
    // it is, from 5 for Weak to 1 for Strong.
    for (const Case& sample : {Case{10, 20, "Weak", 5}, {30, 20, "Fair", 3}, {80, 20, "Strong", 1}}) {
        const auto difficulty =
            PveDifficulty::GetCollabPveDifficultyRating(*pve, sample.ownInfluence, sample.targetInfluence, 5);
        EXPECT_EQ(difficulty.rating, sample.rating) << sample.ownInfluence;
        EXPECT_EQ(difficulty.number, sample.number) << sample.ownInfluence;
    }
    // If the screen shows a single step, even a target nine times as strong must not go beyond it.
    EXPECT_EQ(PveDifficulty::GetAdversarialPveDifficultyRating(1, 9, 1).number, 1);
}

TEST_F(MarchScreens, ASecondTapSendsNothingAndARefusalLeavesTheScreenUsable) {
    Open(rival, Intent::SOLO_PVE);
    EXPECT_EQ(ButtonText(), "Challenge");
    EXPECT_EQ(Shown("difficulty_txt"), "Easy");
    player.TapAt("Send");
    player.TapAt("Send");
    // The message contains a tag and a placeholder, so showing the refusal must cope with text
    // that looks like markup or a format.
    TakeCall(sendCall).Refuse("Too <b>late</b> {0}");
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    player.WaitFor("Server Error");
    player.Tap("Continue");
    player.Tap("Send");
    // This second call is possible only because the refusal has let go of the block that swallowed
    // the second tap. Its target id is the rival's object id.
    const SentCall call = TakeCall(sendCall);
    EXPECT_EQ(call.Field("target_id"), "7");
    EXPECT_EQ(call.Field("intent"), "1");

    // When the answer arrives, the player is already on another screen.
    player.PressBack();
    Present({"Heroes/RazezeListDialog", "dialog"});
    // An answer that comes late must not close or cover the screen the player has opened since.
    call.Answer();
    player.Settle();
    EXPECT_TRUE(player.SeesView("Heroes/RazezeListDialog"));
}

TEST_F(MarchScreens, AJobThatSomebodyTakesIsFoughtForUntilTheyLeave) {
    Open(job, Intent::GATHERING);
    EXPECT_EQ(ButtonText(), "Serve");
    // Builds the job anew with or without an owner. The version has to rise from call to call, so
    // that each record replaces the one before.
    const auto jobOwnedBy = [](int version, std::optional<int> owner) {
        const DictionaryRef site = SiteAt(job, 11, {{"size", 900}, {"row_version", version}});
        site["owner_user_id"] = owner;
        site["owner_username"] = owner ? "Ha<b>z{0}el" : "";
        return site;
    };
    // The dialog stays open during these changes. Its button has to follow the owner: a job
    // without one is served, a stranger's is fought for.
    Send({jobOwnedBy(2, strangerId)});
    EXPECT_EQ(ButtonText(), "Cause Drama");
    EXPECT_TRUE(player.Sees("Ha<b>z{0}el"));
    Send({jobOwnedBy(3, {})});
    EXPECT_EQ(ButtonText(), "Serve");

    // Now a crewmate has taken the job. Players can't drive away their own crewmates, so the dialog closes.
    const DictionaryRef matesJob = jobOwnedBy(4, mateId);
    // The owner's group is the player's own, which is what makes the owner a crewmate rather than
    // a stranger.
    matesJob["owner_group_id"] = groupId;
    Send({matesJob});
    player.Settle();
    EXPECT_FALSE(player.SeesView(dialog));
}

TEST_F(MarchScreens, AJobsPreviewNeverShowsTheHealthOfWhoeverWasThereBefore) {
    constexpr const char* heroesCall = "game/user/get_user_heroes_at_location/";
    // This is hero type 2, which the player also has, with health 200. The preview must show the
    // values from the call and not those of the player's own hero.
    const ListRef otto{DictionaryRef{{"model_type", 2}, {"component_type", 2}, {"component_id", 2}, {"size", 9}}};
    const DictionaryRef work{{"site_object_type", job.objectType},
                             {"site_object_id", job.objectId},
                             {"start_time", Now() - 1},
                             {"end_time", Now() + 500}};
    // The destination is the tile on which SendSites puts the job.
    const DictionaryRef stay{
        {"destination_x", 11}, {"destination_y", 5}, {"stationing_model_type", 1}, {"components", otto}};
    // Whoever takes the job needs both records: the work, which names the site, and the march with
    // the hero, which is stationed there. Both use the user's id as their own, so the deletions
    // below can name them.
    const auto takeJob = [&](int userId) {
        Send({Owned(userId, {304, userId}, work), MarchTo(job, userId, {220, userId}, "Job", stay)});
        player.Settle();
    };
    // Also checks that the preview has asked, since there must be a call to take. The answer lists
    // the heroes under the user's id as text.
    const auto answerWithHealth = [&](int userId, int health) {
        const DictionaryRef hero{{"hero_type", 2}, {"health", health}, {"stats_map", DictionaryRef{{"wits", 61}}}};
        const DictionaryRef heroes{{ToText(userId), ListRef{hero}}};
        TakeCall(heroesCall).Answer(Json::Write(DictionaryRef{{"other_users_heroes_shallow_stats", heroes}}));
        player.Settle();
    };
    takeJob(strangerId);
    Present({"Realm/ResourceNodePreview", "dialog"}, SitePreviewPopulator::BuildArgs(At(job)));
    // Until the answer is there the health is unknown, and a 0 would look like a real value.
    EXPECT_FALSE(player.Sees("0")) << "before the answer";
    answerWithHealth(strangerId, 45);
    EXPECT_TRUE(player.Sees("45"));
    EXPECT_TRUE(player.Sees("61")) << "without the talents of the player's own hero";
    // This is what the server sends when the stranger's hero has won a fight and goes on working.
    const DictionaryRef afterFight = stay.Clone();
    // Set on a clone, because takeJob holds stay by reference and sends it again for the crewmate.
    afterFight["row_version"] = 2;
    Send({MarchTo(job, strangerId, {220, strangerId}, "Job", afterFight)});
    player.Settle();
    // The new version of the march makes the preview ask again. Meanwhile it keeps the old 45
    // instead of going blank, since the same hero is still there.
    EXPECT_TRUE(player.Sees("45"));
    answerWithHealth(strangerId, 37);
    player.Tap("Go");
    player.WaitForView(dialog);
    // Coming back to the preview makes it ask once more, hence the further answer below.
    player.PressBack();
    player.Settle();
    EXPECT_TRUE(player.Sees("37")) << "while it is asked for again";
    answerWithHealth(strangerId, 37);
    // The deletion of the march has version 3 because the fight has already brought it to 2.
    Send({Deletion({304, strangerId}, 2), Deletion({220, strangerId}, 3)});
    takeJob(mateId);
    // Here the old value must go at once, before any answer: 37 belonged to the stranger, and now
    // a crewmate is at work.
    EXPECT_FALSE(player.Sees("37"));
    TakeCall(heroesCall).Refuse("Not now");
    // A refusal isn't final. After this time the preview has asked again, so answerWithHealth
    // finds a new call.
    player.Advance(11);
    answerWithHealth(mateId, 88);
    EXPECT_TRUE(player.Sees("88"));
}

TEST_F(MarchScreens, AJobsPreviewIsAboutWhoeverWorksThereAlsoWhileTheyAreFought) {
    constexpr int marchType = 220;
    const DictionaryRef work{{"site_object_type", job.objectType},
                             {"site_object_id", job.objectId},
                             {"start_time", Now() - 1},
                             {"end_time", Now() + 500}};
    const auto marchToJob = [](int userId, int heroType) {
        const DictionaryRef hero{{"model_type", 2}, {"component_type", 2}, {"component_id", heroType}, {"size", 9}};
        return MarchTo(
            job, userId, {marchType, userId}, "Job",
            {{"destination_x", 11}, {"destination_y", 5}, {"stationing_model_type", 3}, {"components", ListRef{hero}}});
    };
    // Two marches are stationed at the job, the player's with Otto and the stranger's with Mabel.
    // Only the player has a work record, and that decides whom the preview shows.
    Send({Owned(playerId, {304, 1}, work), marchToJob(playerId, 2), marchToJob(strangerId, 1)});
    Present({"Realm/ResourceNodePreview", "dialog"}, SitePreviewPopulator::BuildArgs(At(job)));
    EXPECT_TRUE(player.Sees("Otto"));
    EXPECT_FALSE(player.Sees("Mabel"));
    player.Tap("Stop");
    // The march to cancel is the player's, whose id equals the user id because marchToJob uses it
    // for both.
    ExpectCall("game/world/cancel_user_march", {{"march_type", marchType}, {"march_id", playerId}});
}

TEST_F(MarchScreens, AJobsMillionsAreWrittenInFull) {
    // The table's amount equals the size sent below, so both halves of the text have eight digits
    // and would show any shortening.
    ReceiveTables(R"({"resource_nodes": {"1": {"id": 1, "amount": 20000000}}})");
    Send({SiteAt(job, 11, {{"size", 20'000'000}, {"row_version", 2}})});
    Present({"Realm/ResourceNodePreview", "dialog"}, SitePreviewPopulator::BuildArgs(At(job)));
    EXPECT_TRUE(player.Sees("20,000,000 / 20,000,000"));
}

TEST_F(MarchScreens, WhoeverLeavesTheCrewMayDriveAwayWhoeverOfItIsAtWork) {
    Send({Owned(mateId, {304, mateId},
                {{"site_object_type", job.objectType},
                 {"site_object_id", job.objectId},
                 {"start_time", Now() - 1},
                 {"end_time", Now() + 500}})});
    Present({"Realm/ResourceNodePreview", "dialog"}, SitePreviewPopulator::BuildArgs(At(job)));
    EXPECT_FALSE(player.CanTap("Go"));
    // The crewmate's record doesn't change. Only the player's group goes away while the preview is
    // open, and the preview has to notice that by itself.
    Receive(R"({"group_info": null})");
    player.Settle();
    EXPECT_TRUE(player.CanTap("Go"));
}

TEST_F(MarchScreens, WhoeverHasRestedCanGoAtOnce) {
    // Both heroes rest for another 60 seconds, so nobody is left to go. The doubled braces are
    // literal ones for Format.
    Receive(Format(R"({{"hero_healing_timers": {{"1": {{"hero_type": 1, "start_date": {0}, "completion_date": {1}}},
                                               "2": {{"hero_type": 2, "start_date": {0}, "completion_date": {1}}}}}}})",
                   Now(), Now() + 60));
    Open(rival, Intent::SOLO_PVE);
    EXPECT_EQ(Shown("current_location"), "Destressing");
    EXPECT_EQ(Shown("is_razeze_available"), false);
    // The timers are removed well before their 60 seconds are over. The open dialog must follow
    // their removal and not wait for the completion date.
    Receive(R"({"hero_healing_timers": {"1": null, "2": null}})");
    EXPECT_EQ(Shown("current_location"), "At home");
    EXPECT_EQ(Shown("is_razeze_available"), true);
}

TEST_F(MarchScreens, NobodyIsSentToATargetThatHasGone) {
    // Both heroes get a low health, so whichever is offered, Send brings up the warning first
    // instead of making the call.
    SetHero(1, {{"health", 10}, {"row_version", 2}});
    SetHero(2, {{"health", 10}, {"row_version", 2}});
    Open(rival, Intent::SOLO_PVE);
    player.Tap("Send");
    player.WaitFor("Your razeze is stressed!");
    Send({Deletion(rival, 2)});
    player.Settle();
    // The warning may have closed together with the dialog or may still be there. In either case
    // confirming it must not send anybody to the deleted target.
    if (player.Sees("Continue"))
        player.Tap("Continue");
    player.Settle();
    EXPECT_FALSE(player.SeesView(dialog));
    EXPECT_THAT(UntakenCalls(), IsEmpty());

    // A rival is shown even if the tables don't have its level.
    Send({SiteAt(rival, 10, {{"row_version", 3}})});
    // Written straight into the stored site, because SiteAt sets the level to 1.
    Store().sites.At(rival)->level = 999;
    Present({"Realm/PvePreview", "dialog"}, SitePreviewPopulator::BuildArgs(At(rival)));
    player.PressBack();
    // The previews of the job and the fund have to close as well when their site is deleted.
    for (const auto& [view, site] : {std::pair("Realm/ResourceNodePreview", job), {"Realm/RewardDumpPreview", fund}}) {
        Present({view, "dialog"}, SitePreviewPopulator::BuildArgs(At(site)));
        Send({Deletion(site, 2)});
        player.Settle();
        EXPECT_FALSE(player.SeesView(view)) << view;
    }
}

TEST_F(MarchScreens, WhatGoesWhileAnotherScreenCoversItsPreviewClosesThatToo) {
    Present({"Realm/PvePreview", "dialog"}, SitePreviewPopulator::BuildArgs(At(rival)));
    player.Tap("Go");
    player.WaitForView(dialog);
    player.Tap("Everybody");
    // The rival goes while a third screen lies on top of the dialog and the preview. Once that
    // screen is closed, neither of the two below may come back.
    Send({Deletion(rival, 2)});
    player.PressBack();
    player.Settle();
    EXPECT_FALSE(player.SeesView(dialog));
    EXPECT_FALSE(player.SeesView("Realm/PvePreview"));

    // The player opens the dialog for an attack on a march that waits in a lobby. The dialog must close when this march
    // leaves the lobby or gets home.
    const auto marchInLobby = [](int version, const DictionaryRef& whereabouts) {
        // Writes into the dictionary that was passed in, so each call needs one of its own.
        whereabouts["row_version"] = version;
        return MarchTo(lobby, strangerId, {220, 7}, "Café,1,,,,,104,,5,", whereabouts);
    };
    int version = 1;
    // The first pass sends version 1 and then version 2, which has no station any more. The second
    // pass brings the march back with version 3 and deletes it with 4.
    for (const DictionaryRef& change : {marchInLobby(2, {}), Deletion({220, 7}, 4)}) {
        Send({marchInLobby(version, {{"stationing_model_type", 1},
                                     {"stationing_object_type", lobby.objectType},
                                     {"stationing_object_id", lobby.objectId}})});
        Present({dialog, "dialog"}, MarchSelectionDialogPopulator::BuildArgs(At(lobby), {}, Intent::IDLE_ATTACK,
                                                                             Store().marches.At({220, 7})));
        EXPECT_TRUE(player.SeesView(dialog));
        Send({change});
        // The lobby changes as well but goes on existing, so an update of the target must not keep
        // the dialog open once its march has gone.
        Send({SiteAt(lobby, 12, {{"name", "Café"}, {"row_version", version + 1}})});
        player.Settle();
        EXPECT_FALSE(player.SeesView(dialog));
        version = 3;
    }
}

TEST_F(MarchScreens, AHeroWhoWaitsInTheCityComesFirstAndMovesOn) {
    const Ref<RecordingRealmScene> scene = New<RecordingRealmScene>();
    // The name holds a placeholder and a tag, and the location text checked below must repeat them
    // unchanged.
    SendOttoToTheLobby("The {1} <b>Café");
    Open(rival, Intent::SOLO_PVE);
    // Otto comes before Mabel, who is at home, because he is already out in the city.
    EXPECT_EQ(Shown("RoomyName"), "Otto");
    EXPECT_EQ(ButtonText(), "Move and Challenge");
    EXPECT_EQ(Shown("current_location"), "Waiting at The {1} <b>Café in X: 12 Y: 5");
    player.Tap("Send");
    const SentCall call = TakeCall(moveCall);
    EXPECT_EQ(call.Field("march_id"), "3");
    // The march starts from the lobby at x 12, where Otto waits, and not from the player's home at
    // x 5.
    EXPECT_EQ(call.Field("source_x"), "12");
    EXPECT_EQ(call.Field("target_x"), "10");
}

TEST_F(MarchScreens, WithoutAFreeSlotMoreOfThemAreOffered) {
    SendOttoToTheLobby();
    // Together with Otto's march this fills both slots.
    Send({Owned(playerId, {220, 4})});
    EXPECT_FALSE(RealmService::AreMarchSlotsAvailable(/*movingExistingMarch=*/false));
    Open(rival, Intent::SOLO_PVE);
    // Otto is offered first and could move without a new slot. The next hero is at home and would
    // need one, so Send leads to the popup.
    player.Tap("Next");
    player.Tap("Send");
    player.Settle();
    EXPECT_TRUE(player.SeesView("Realm/InsufficientMarchSlotPopup"));
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    EXPECT_EQ(Shown("cost_button_data").Get("actionable"), false);
    // The other source id adds a third slot to the two from SetUp. The open dialog must take it in
    // without being opened again.
    AttributeStore::Instance().WriteAttributesToStore({{"concurrent_march_slots", 1}},
                                                      {AttributeSourceType::SOURCE_TYPE_SIMPLE, 7778});
    EXPECT_EQ(Shown("cost_button_data").Get("actionable"), true) << "one was bought there";
}

TEST_F(MarchScreens, APauseKeepsTheScreenAndWhoIsShortOfEnergyIsToldSo) {
    Open(rival, Intent::SOLO_PVE);
    FrameLoop::SetPaused(true);
    RunFrames();
    FrameLoop::SetPaused(false);
    player.Settle();
    TakeCall("game/auth/resume_connection/");
    EXPECT_TRUE(player.SeesView(dialog));
    // Brings the sites once more after the pause. The dialog has to go on with the new records:
    // from x 5 to x 10 at speed 1 makes five seconds.
    SendSites();
    EXPECT_EQ(Shown("march_time"), "5s");

    SetEnergy(4);
    EXPECT_EQ(Shown("cost_button_data").Get("actionable"), false);
    // The button still reacts although it isn't actionable: it explains the missing energy instead
    // of sending anybody.
    player.Tap("Send");
    player.WaitForView("Common/CostDetailPopup");
    // Counts this one path because the client may have made other calls after the pause.
    EXPECT_EQ(CountCalls(sendCall), 0);
}

TEST_F(MarchScreens, AMarchesCardClosesWhenItLeavesForAnotherPlace) {
    SendOttoToTheLobby();
    const auto open = [&] {
        Present({"Realm/PlayerMarchPreview", "dialog"},
                PlayerMarchPreviewPopulator::BuildArgs(Store().marches.At({220, 3})));
    };
    open();
    // The march has lost its station, but its target is still the lobby, so the card stays open.
    Send({MarchTo(lobby, playerId, {220, 3}, "Café,1,,,,,104,,5,", {{"row_version", 2}})});
    player.Settle();
    EXPECT_TRUE(player.SeesView("Realm/PlayerMarchPreview"));
    player.Tap("Recall");
    player.Settle();
    // The card closes on the tap itself, since the call is answered by nobody here.
    EXPECT_FALSE(player.SeesView("Realm/PlayerMarchPreview"));
    EXPECT_EQ(TakeCall("game/world/recall_user_march").Field("march_id"), "3");

    open();
    // Now the target is another site, which closes the card without any tap.
    Send({MarchTo(home, playerId, {220, 3}, "Café,1,,,,,104,,5,", {{"row_version", 3}})});
    player.Settle();
    EXPECT_FALSE(player.SeesView("Realm/PlayerMarchPreview"));
}

TEST_F(MarchScreens, VisitorsAreListedWithThePlayersFirstAndSayWhatTheyDo) {
    // Sets the arrival on the stored march after sending it, so the returned reference already has
    // the time that the comparison uses.
    const auto sendMarch = [&](int id, int ownerId, int arrival, const char* description,
                               const DictionaryRef& members = {}) {
        Send({MarchTo(rival, ownerId, {220, id}, description, members)});
        const Ref<March> sent = Store().marches.At({220, id});
        sent->arrivalTime = arrival;
        return sent;
    };
    const DictionaryRef stationed{{"stationing_model_type", 3}};
    const Ref<March> myMarch = sendMarch(11, playerId, Now() + 50, ""),
                     earlyVisitor = sendMarch(12, strangerId, Now() - 9, ",,,,,,101,,1,", stationed),
                     waiting = sendMarch(13, strangerId, Now() - 5, ",,,,,,104,,5,", stationed);
    // The player's march comes first although it arrives last. Among the stranger's marches the
    // earlier arrival goes ahead, Now() - 9 before Now() - 5, and a march compared with itself
    // gives 0.
    EXPECT_LT(VisitorListUtility::MarchCompare(*myMarch, *earlyVisitor), 0);
    EXPECT_GT(VisitorListUtility::MarchCompare(*waiting, *earlyVisitor), 0);
    EXPECT_EQ(VisitorListUtility::MarchCompare(*earlyVisitor, *earlyVisitor), 0);
    const auto stateText = [](const March& march) {
        const DictionaryRef row;
        // The dictionary is shared by reference, so the call can fill row even though the variable
        // is const.
        VisitorListUtility::PopulateMarchStateData(march, row);
        return row["razeze_state_text"].ToString();
    };
    EXPECT_EQ(stateText(*myMarch), "Moving");
    // This march and the next have the same site and the same kind of station. What sets their
    // texts apart is the description.
    EXPECT_EQ(stateText(*earlyVisitor), "In drama");
    EXPECT_EQ(stateText(*waiting), "At lobby");
}

} // namespace
} // namespace Pellory
