#include "game/chat/model/notice_store.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "localserver/cast/outings.h"
#include "localserver/heroes/heroes.h"
#include "localserver/realm/city.h"
#include "localserver/realm/marches.h"
#include "localserver/realm/shields.h"
#include "runtime/json.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Intent;
using LocalServer::SiteType;
using LocalServer::State;

constexpr int hazel = 900001, bramble = 900011;

/// Sends the player's heroes to sites, and reads the reports about them.
class ReportLaunch : public LaunchTest {
protected:
    static constexpr int self = 1;

    /// Returns a site in the player's city. For a home, `id` is the id of its owner. For any other site, it is the id
    /// of the row that describes the site.
    DictionaryRef SiteOf(SiteType type, int id) {
        DictionaryRef found;
        server.WithState([&](State& state) {
            const Value city = LocalServer::WorldIdOf({state, self});
            for (const DictionaryRef& site : LocalServer::AllObjects(state, LocalServer::sitesKind)) {
                const char* key = type == SiteType::Home ? "owner_user_id" : "level";
                if (site.At("object_type") == Value(type) && site.Get(key) == Value(id) && site.At("z") == Value(0) &&
                    site.At("world_id") == city)
                    found = site.Clone();
            }
        });
        return found;
    }

    /// Sends hero 1 of the player or of a neighbour to a site.
    void Send(int userId, const DictionaryRef& site, Intent intent, const DictionaryRef& more = {}) {
        const DictionaryRef order = LocalServer::MarchParameters(site, intent, 1);
        order["costs"] = R"({"2": {"1": 100}})";
        for (const auto& [key, value] : more)
            order[key] = value;
        server.Perform(userId, "game/world/send_user_reusable_march", order);
    }
    /// Sends a hero to a site, and skips the time until they are home again.
    void SendAndReturn(int userId, const DictionaryRef& site, Intent intent) {
        Send(userId, site, intent);
        ComeHome();
    }
    void ComeHome() {
        // Lets the client finish the calls that it makes because of the march. They would time out if the time were
        // skipped before their answers arrive.
        Play(0.2);
        Skip(secondsAway);
    }

    void FightInARally() {
        Send(hazel, SiteOf(SiteType::Home, bramble), Intent::RallyPvp, {{"rally_duration", 60}});
        DictionaryRef rally;
        server.WithState([&](State& state) {
            for (const DictionaryRef& march : LocalServer::MarchesOf({state, hazel}))
                rally["target_march_id"] = march.At("object_id");
            for (const DictionaryRef& activity : LocalServer::AllObjects(state, LocalServer::activitiesKind)) {
                if (activity.At("object_type") == Value(LocalServer::ActivityType::RallyMeeting))
                    rally["activity_model_id"] = activity.At("object_id");
            }
        });
        rally["activity_model_type"] = 1;
        Send(self, SiteOf(SiteType::Home, hazel), Intent::JoinPvpRally, rally);
        ComeHome();
    }

    void ComeToAShieldedHome() {
        // Removes the shield that Bramble has got after the rally.
        server.WithState([](State& state) { LocalServer::DropShield({state, bramble}); });
        const DictionaryRef home = SiteOf(SiteType::Home, bramble);
        server.ChangePlayer(R"({"user_items": {"501": {"counter_unit_id": 501, "count": 1, "last_modified": 0}}})",
                            bramble);
        Send(self, home, Intent::SoloPvp);
        const DictionaryRef expected{{"shield_expiry_time", server.Saved("user_city.shield_expiry_time", bramble)}};
        server.Perform(bramble, "game/world/apply_instant_spell",
                       {{"spell_id", 501},
                        {"target_x", home.At("x")},
                        {"target_y", home.At("y")},
                        {"client_state", Json::Write(expected)}});
        ComeHome();
    }

    void Read(const char* title, const char* view, const char* screenshot) {
        player.ScrollTo("Report List", title);
        player.Tap(title);
        player.WaitForView(view);
        player.SaveScreenshot(screenshot);
    }
    void Back(const char* view = "Realm/ReportListDialog") {
        player.PressBack();
        player.WaitForView(view);
    }

    static constexpr double secondsAway = 200;
};

TEST_F(ReportLaunch, APlayerReadsWhatBecameOfTheirHeroesAndGoesThere) {
    StartNewGame({.livingRoom = 3, .crew = 1});
    server.ChangePlayer(R"({"user_requirements": {"101": {"requirement_id": 101, "level": 2},
                                                  "105": {"requirement_id": 105, "level": 1}}})");
    SendAndReturn(bramble, SiteOf(SiteType::Home, self), Intent::SoloPvp);
    server.WithState([&](State& state) { LocalServer::SetHeroLevel({state, self}, 1, 5); });
    SendAndReturn(self, SiteOf(SiteType::Rival, 1), Intent::SoloPve);
    SendAndReturn(self, SiteOf(SiteType::Rival, 2), Intent::SoloPve);
    SendAndReturn(self, SiteOf(SiteType::Job, 1), Intent::Gathering);
    SendAndReturn(self, SiteOf(SiteType::Fund, 1), Intent::Dumping);
    FightInARally();
    ComeToAShieldedHome();
    Await([] { return NoticeStore::Instance().notices.at(NoticeCategory::COMBAT).Count() == 7; });

    player.Tap("Menu");
    player.Tap("Reports");
    player.WaitForView("Realm/ReportListDialog");
    Await([&] { return !player.Sees("Loading report..."); });
    player.SaveScreenshot("report_list");

    constexpr const char* fight = "Realm/EncounterReportDialog";
    Read("Drama did not go through!", fight, "report_interrupted");
    Back();
    Read("You caused crew drama and won!", fight, "report_rally");
    player.ScrollTo("Report", "Go");
    player.SaveScreenshot("report_rally_heroes");
    player.Scroll("Report", -3000);
    player.ScrollTo("Report", "See All Rounds");
    player.Tap("See All Rounds");
    player.WaitForView("Realm/RoundBreakdownDialog");
    player.Tap("Next Round");
    player.SaveScreenshot("report_round");
    player.Tap("Ability");
    player.WaitFor("Eye for Colour");
    player.Tap("Outside");
    player.Tap("Previous Round");
    player.WaitFor("Round 1 of 5");
    // Goes on to the round in which the hero lands a critical hit. Only this round has a bonus, so the button "Bonuses"
    // only appears there.
    while (!player.CanTap("Bonuses"))
        player.Tap("Next Round");
    player.Tap("Bonuses");
    player.SaveScreenshot("report_bonuses");
    Back("Realm/RoundBreakdownDialog");
    player.Tap("Your Performance");
    player.WaitForView("Realm/RoundPerformanceDialog");
    player.SaveScreenshot("report_performance");
    Back("Realm/RoundBreakdownDialog");
    Back(fight);
    Back();
    Read("Contribution was a success!", "Realm/DumpingReportDialog", "report_contribution");
    Back();
    Read("Collaboration was a success!", fight, "report_collaboration");
    Back();
    Read("You were in drama and lost!", fight, "report_lost");
    Back();
    player.Scroll("Report List", -2000);

    Read("Serving was a success!", "Realm/GatheringReportDialog", "report_gathering");
    player.ScrollTo("Report", "Go");
    player.Tap("Go");
    Await([] {
        const Handle<RealmSceneController> city = RealmSceneController::Current();
        return city && !city->isLoading;
    });
    EXPECT_FALSE(player.SeesView("Realm/ReportListDialog"));
}

} // namespace
} // namespace Pellory
