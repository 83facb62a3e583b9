/*
 * The tests feed city, item, hero and march records to the client, open the security dialog or a
 * part of the HUD, and then act as the player. What they check is the visible text, the open
 * views, the toasts and the calls sent to the server. A sent call waits until TakeCall picks it up
 * to answer or refuse it, so an empty UntakenCalls shows that nothing more was asked. The
 * fixture's helpers build the records, with times relative to Now().
 */
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/realm/records/march.h"
#include "game/realm/ui/security/security_view_populator.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* useCall = "game/world/apply_instant_spell";
constexpr const char* heroesCall = "game/user/get_user_heroes_at_location/";
constexpr int shieldItem = 501;

const RealmKey home(SiteType::USER_CITY, 1);

/// The player has a home in the city, and one item that can protect it.
class SecurityTest : public WithInterface<RealmTest> {
protected:
    void SetUp() override {
        WithInterface::SetUp();
        Send({Owned(playerId, home, {{"x", 5}, {"y", 5}})});
        SetShieldCount(1);
    }

    // Each update carries a higher last_modified than the one before, 1 for the count set in SetUp
    // and 2 for the next, so a later count is also the newer record. Doubled braces stand for
    // single ones in the format.
    void SetShieldCount(int amount) {
        Receive(Format(R"({{"user_items": {{"{0}": {{"counter_unit_id": {0}, "count": {1}, "last_modified": {2}}}}}}})",
                       shieldItem, amount, ++changes));
    }

    // The status holds the moment at which it ends, not a duration. With 0 seconds it ends right
    // now, which is how the tests allow shields again.
    void PreventShields(int seconds) {
        const DictionaryRef statuses{{"1000", DictionaryRef{{"0", Now() + seconds}}}};
        Receive({{"user_city", DictionaryRef{{"site_object_id", playerId}, {"user_city_statuses", statuses}}}});
    }

    void Open(const ListRef& args = {}) { Present({"Realm/SecurityDialog", "dialog"}, args); }

    /// Returns a march to the player's home, which arrives in this many seconds.
    static DictionaryRef MarchToHome(int id, int ownerId, Intent intent, int seconds,
                                     const DictionaryRef& members = {}) {
        const DictionaryRef march = MarchTo(home, ownerId, {MarchType::USER_REUSABLE, id},
                                            Format("Home,,,,,,100,1,{0}", static_cast<int>(intent)),
                                            {{"owner_username", "Wil<b>low"}, {"arrival_time", Now() + seconds}});
        // These come last, so a test can replace a default field as well as add one.
        for (const auto& [name, value] : members)
            march[name] = value;
        return march;
    }

private:
    int changes = 0;
};

TEST_F(SecurityTest, AShieldIsRaisedOnlyByWhoHasOneAndCausedNoDrama) {
    Open();
    player.Tap("Signs");
    PreventShields(300);
    player.Tap("Use");
    // The client refuses by itself here. The check for untaken calls below confirms that the
    // server was never asked.
    player.WaitFor("You attacked another player a short while ago. Wait a little before you use a Do Not Disturb "
                   "Sign.");
    player.Tap("About Cooldowns");
    player.WaitForView("Realm/ShieldPreventionDetail");
    player.PressBack();
    SetShieldCount(0);
    EXPECT_FALSE(player.Sees("Use"));
    EXPECT_TRUE(player.Sees("Get"));
    EXPECT_THAT(UntakenCalls(), IsEmpty());

    SetShieldCount(1);
    PreventShields(0);
    player.Tap("Use");
    // The second tap comes before the first call has been answered. One call is taken for both
    // taps and none may be left at the end, so a double tap must not spend two shields.
    player.TapAt("Use");
    TakeCall(useCall).Refuse("Not here");
    player.WaitFor("Not here");
    player.Tap("Okay");
    player.Tap("Use");
    TakeCall(useCall).Answer("{}");
    player.Settle();
    // Without arguments from its opener, the dialog closes after a successful use. The refusal
    // above left it open, so the player could try again.
    EXPECT_FALSE(player.SeesView("Realm/SecurityDialog"));
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(SecurityTest, TheOpenerCanDecideWhatFollowsAShield) {
    Spy closings;
    // The observer takes the place of the usual closing: it is notified once, and the dialog stays
    // open.
    Open(SecurityViewPopulator::BuildArgs(closings.Observer()));
    player.Tap("Signs");
    player.Tap("Use");
    TakeCall(useCall).Answer("{}");
    player.Settle();
    EXPECT_EQ(closings.TakeCount(), 1);
    EXPECT_TRUE(player.SeesView("Realm/SecurityDialog"));
}

TEST_F(SecurityTest, TheDefendersAreThoseAtHomeAndThoseWhoCome) {
    // The location is pasted straight after the row version, so a location that isn't empty must
    // begin with a comma to keep the JSON valid. The version rises with each update of the hero.
    const auto setMabel = [&](int version, const char* location) {
        Receive(Format(
            R"({{"user_heroes": {{"1": {{"hero_type": 1, "active": true, "unlocked": true, "hero_tier": 1, "hero_rank": 1,
            "level": 1, "health": 120, "post_id": 11, "defending": true, "row_version": {0}{1}}}}}}})",
            version, location));
    };
    setMabel(1, "");
    Open();
    EXPECT_FALSE(player.CanTap("Mabel")) << "there is nothing more to say of the player's own";
    // The hero is now at another location, so she no longer counts as a defender at home.
    setMabel(2, R"(, "location_type": 220, "location_id": 3)");
    player.Settle();
    EXPECT_FALSE(player.Sees("Mabel"));

    Send({MarchToHome(7, mateId, Intent::DEFENSIVE_REINFORCE, 30), MarchToHome(8, strangerId, Intent::SOLO_PVP, 30)});
    player.Settle();
    // The name contains markup on purpose. It must appear letter for letter instead of being read
    // as a tag.
    EXPECT_TRUE(player.Sees("Wil<b>low"));
    TakeCall(heroesCall).Answer(R"({"other_users_heroes_shallow_stats": {"2": [
        {"hero_type": 2, "health": 45, "stats_map": {"max_health": 90}}]}})");
    // This is march 7 again with a newer row version, now arrived and stationed. The change makes
    // the dialog ask for the heroes a second time.
    Send({MarchToHome(7, mateId, Intent::DEFENSIVE_REINFORCE, 0, {{"row_version", 2}, {"stationing_model_type", 1}})});
    TakeCall(heroesCall).Refuse("Who?");
    player.Settle();
    // A refused request for heroes must stay silent, and the owner's row must remain without the
    // details.
    EXPECT_FALSE(player.Sees("Who?"));
    EXPECT_TRUE(player.Sees("Wil<b>low"));
}

TEST_F(SecurityTest, OfTwoHeroesWhomAMateHasHereTheDefenderIsShown) {
    // The march names component 2, which matches hero_type 2 in the answer below. That hero has
    // health 88, so 88 is shown and the 45 of the first hero is not.
    const ListRef otto{DictionaryRef{{"model_type", 2}, {"component_type", 2}, {"component_id", 2}, {"size", 9}}};
    Send(
        {MarchToHome(7, mateId, Intent::DEFENSIVE_REINFORCE, 0, {{"stationing_model_type", 1}, {"components", otto}})});
    Open();
    TakeCall(heroesCall).Answer(R"({"other_users_heroes_shallow_stats": {"2": [
        {"hero_type": 1, "health": 45, "stats_map": {"max_health": 90}},
        {"hero_type": 2, "health": 88, "stats_map": {"max_health": 90}}]}})");
    player.Settle();
    EXPECT_TRUE(player.Sees("88"));
    EXPECT_FALSE(player.Sees("45"));
}

TEST_F(SecurityTest, TheHudTellsWhenShieldsAreForbiddenAndAllowedAgain) {
    std::vector<ToastType> toasts;
    // The handlers record the toasts in order. Each one copies its type, because the loop variable
    // is gone by the time a toast arrives.
    for (const ToastType type : {ToastType::ShieldPreventionStarted, ToastType::ShieldPreventionExpired})
        PelloryToastManager::Instance().DisableToastType(type, [&, type](const PelloryToastManager::Toast&) {
            toasts.push_back(type);
            return true;
        });
    PelloryToastManager::Instance().StartProducers();
    // This ban is in place before the HUD is shown, so it brings no toast of its own. The first
    // one expected is for its end.
    PreventShields(300);
    Present({"Hud/TopHud", "top_hud"});
    PreventShields(0);
    // Repeating the same state must not announce the end twice.
    PreventShields(0);
    PreventShields(8);
    // The ban of 8 seconds runs out by itself during these 10, which gives the last toast without
    // another message from the server.
    player.Advance(10);
    EXPECT_THAT(toasts, ElementsAre(ToastType::ShieldPreventionExpired, ToastType::ShieldPreventionStarted,
                                    ToastType::ShieldPreventionExpired));
}

TEST_F(SecurityTest, TheWarningGlowsAsTheNextEnemyDrawsNear) {
    ReceiveConfig(R"({"enemy_march_warning_glow_duration": 1})");
    Present({"Hud/BottomHud", "bottom_hud"});
    // A mate's reinforcement is on its way to the same home, but it is no reason for a warning.
    Send({MarchToHome(7, mateId, Intent::DEFENSIVE_REINFORCE, 30)});
    player.Settle();
    EXPECT_FALSE(player.Sees("Warning"));

    // At 66 seconds the enemy is near enough for the warning but not for the glow. After 8 more
    // seconds 58 remain and the glow is on, which fits a configured duration of one minute.
    Send({MarchToHome(8, strangerId, Intent::SOLO_PVP, 66)});
    player.Settle();
    EXPECT_TRUE(player.Sees("Warning"));
    EXPECT_FALSE(player.Sees("Glow"));
    player.Advance(8);
    EXPECT_TRUE(player.Sees("Glow"));
    player.Tap("Warning");
    player.WaitForView("Realm/AttackWarningPopup");
    player.Tap("Go to Security");
    player.WaitForView("Realm/SecurityDialog");
    EXPECT_FALSE(player.SeesView("Realm/AttackWarningPopup"));
    // The enemy's march is deleted while the mate's is still there, so the warning must depend on
    // the hostile one.
    Send({Deletion({MarchType::USER_REUSABLE, 8}, 2)});
    player.Settle();
    EXPECT_FALSE(player.Sees("Warning"));
}

} // namespace
} // namespace Pellory
