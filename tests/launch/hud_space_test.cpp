/*
 * Fills the screen with as many events, timers, messages and marches as the game offers here, then
 * checks that the interface leaves rooms and controls free to tap, in the city and at home. The
 * setup works mostly on the server, partly by acting as other players, and ends in the city. The
 * checks cast hits through EventSystem at sample points and list whatever lies in the way, so a
 * failure names both the covered thing and what covers it. The whole test runs once for each
 * window width.
 */
#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/controls/selectable.h"
#include "engine/input/event_system.h"
#include "engine/render/screen.h"
#include "engine/scene/scene_manager.h"
#include "game/core/stores/time_sync_store.h"
#include "game/home/scene/home_scene_references.h"
#include "game/home/ui/main_room_populator.h"
#include "game/realm/model/realm_store.h"
#include "localserver/events/contests.h"
#include "localserver/events/gauntlet.h"
#include "localserver/story/quest_run.h"
#include "runtime/text.h"
#include "tests/launch/city_fixture.h"
#include "ui/views/view_controller.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using LocalServer::QuestRun;
using testing::IsEmpty;

// The client plays as self. The others act only through requests that the server performs in their
// name.
constexpr int self = 1, hazel = 900001, willow = 900002, bramble = 900011;

/// Tests that nothing covers the rooms and the controls. The parameter is the width of the window, whose height is
/// always 1334.
class HudSpace : public CityLaunchTest, public testing::WithParamInterface<int> {
protected:
    void StartWithEverythingGoingOn() {
        // The size is set before the game starts, so the interface is laid out for this width from
        // the beginning.
        Screen::SetSize({GetParam(), Screen::designSize.y});
        StartNewGame({.hasDailyQuests = true, .hasOffers = true, .livingRoom = 5, .crew = 1});
        // The doubled braces come out of Format as single ones, so the first round sends
        // {"user_requirements": {"924": {"requirement_id": 924, "level": 1}}}.
        for (const int novelty : {924, 926})
            server.ChangePlayer(
                Format(R"({{"user_requirements": {{"{0}": {{"requirement_id": {0}, "level": 1}}}}}})", novelty));
        CloseEverything();
        // The expiry is counted from the server's present time and must outlast the waits and the
        // Skip(200) below, or its display would be gone before the checks.
        server.ChangePlayer(Format(R"({{"user_requirements": {{"901": {{"requirement_id": 901, "level": 1,
                                        "expiry_date": {0}}}}}}})",
                                   static_cast<int64_t>(TimeSyncStore::Instance().CurrentServerTimestamp()) + 5000));
        server.WithState([](LocalServer::State& state) {
            const LocalServer::Player player(state, self);
            LocalServer::BeginGauntlet(player);
            for (const QuestRun& run : QuestRun::RunningOf(player)) {
                // Brings each task of quest 11 to its full amount and leaves the other runs as
                // they are, so finished and unfinished quests are on show together.
                for (const auto& task : run.Stage().Get("tasks").AsList()) {
                    if (run.Quest().Get("quest_id") == LocalServer::Value(11))
                        run.SetProgress(task, task.Get("amount").As<int>());
                }
            }
        });
        server.ChangePlayer(R"({"story_quests": {"results": {"7": {"last_started_date": null}}}})");
        CloseEverything();
        Skip(200);
        server.WithState([](LocalServer::State& state) { LocalServer::SetPointsInContest({state, self}, 1, 60); });
        // Willow's construction has to start first, because the request for help that follows is
        // about the timer on the same land, 2.
        server.Perform(willow, "game/city/start_building_construction/",
                       {{"land_id", 2}, {"building_id", 2}, {"building_level", 3}, {"use_points", true}});
        server.Perform(willow, "game/timer/request_timer_helps/", {{"timer_type", 1}, {"scope_id", 2}});
        server.Perform(hazel, "game/message/v2/send_global_message/", {{"message", "Has anybody seen my ladder?"}});
        EnterCity();
        const Ref<Site> home = RealmStore::Instance().UserCitySite();
        // The site is dereferenced in the next line, so the client must have loaded it by then.
        Await([] { return FindSite(SiteType::WORLD_PVE) != nullptr; });
        SendTo(*FindSite(SiteType::WORLD_PVE));
        // With one march going out and one coming in, the city shows both kinds at the same time.
        server.Perform(bramble, "game/world/send_user_reusable_march", MarchTo(*home, Intent::SOLO_PVP));
        Play(5);
    }

    /// Closes the views that have opened by themselves.
    void CloseEverything() {
        // Waits first, because the views take a moment to open. Then it goes back once a second
        // until the menu can be tapped, which also catches views that open one after another.
        for (Play(4); !player.CanTap("Menu"); Play(1))
            player.PressBack();
    }

    /// Returns a screen point on the control. `share` is the distance from the centre, as a share of the control's
    /// width and height. So the edges are at -0.5 and 0.5.
    static Vector2 PointIn(const Selectable& control, Vector2 share) {
        // The share is applied in the control's own space before the point is turned into a screen
        // point, so scaling and position are taken into account. For a control 200 wide, a share
        // of -0.3 lies 60 to the left of its centre.
        const Rect& rect = RectTransform::Of(control.Node())->LocalRect();
        const Vector2 point = rect.Center() + Vector2{rect.Size().x * share.x, rect.Size().y * share.y};
        return RectTransform::WorldToScreenPoint(control.Node().TransformPoint(Vector3::FromXY(point)),
                                                 Canvas::Above(control.Node())->ViewingCamera());
    }

    /// Returns the controls that are covered in the middle or near a corner, so that a tap there would miss them.
    static std::vector<std::string> CoveredControls() {
        // Brings the layout up to date first, since the points would otherwise be taken from old
        // rectangles.
        Canvas::UpdateLayouts();
        std::vector<std::string> covered;
        for (const Handle<Selectable>& control : SceneManager::FindComponents<Selectable>()) {
            // If a point on the left and one on the right fall together, the control has no width
            // on the screen, so there is nothing to tap or to cover.
            const bool isWaiting = PointIn(*control, {-0.3f, 0}) == PointIn(*control, {0.3f, 0});
            if (isWaiting || !control->GetComponentInParent<ViewController>())
                continue;
            // Samples the centre and four points near the corners. For a control 100 wide they lie
            // at 20, 50 and 80, so something may overlap its outer fifth without being reported.
            for (const Vector2 share : {Vector2{0, 0}, {-0.3f, -0.3f}, {0.3f, -0.3f}, {-0.3f, 0.3f}, {0.3f, 0.3f}}) {
                const Handle<SceneNode> hit = EventSystem::HitAt(PointIn(*control, share)).node;
                // A hit on a part of the control or on something that contains it isn't a cover,
                // and neither is a point that hits nothing.
                if (hit && !hit->IsDescendantOf(control->Node()) && !control->Node().IsDescendantOf(*hit)) {
                    covered.push_back(Format("{0} by {1}", control->Node().Path(), hit->Path()));
                    // One covered point is enough, so each control is reported once at most.
                    break;
                }
            }
        }
        return covered;
    }

    /// Returns the parts of the interface that cover rooms on the current floor.
    static std::vector<std::string> OverRooms() {
        const Camera& camera = *HomeSceneReferences::Instance().homeCamera->cameraComponent;
        std::vector<std::string> found;
        for (const auto& room : SceneManager::FindComponents<MainRoomPopulator>()) {
            for (const float x : {-3.f, -1.5f, 0.f, 1.5f, 3.f}) {
                // Together with x this makes a grid of 25 points around the room's position. The
                // same part may be listed several times if it lies over several of them.
                for (const float y : {-2.8f, -1.5f, 0.f, 1.5f, 2.8f}) {
                    const Vector2 point = camera.WorldToScreenPoint(room->Node().Position() + Vector3{x, y, 0}).XY();
                    const Handle<SceneNode> hit = EventSystem::HitAt(point).node;
                    // Only hits inside a view count, because the room itself can be hit as well
                    // and would otherwise be reported as its own cover.
                    if (hit && hit->GetComponentInParent<ViewController>())
                        found.push_back(Format("{0} over {1}", hit->Path(), room->Name()));
                }
            }
        }
        return found;
    }
};

TEST_P(HudSpace, NothingCoversARoomOrAControlWithEverythingGoingOn) {
    StartWithEverythingGoingOn();
    // Makes sure that the setup has taken effect, since an empty list of covers would mean little
    // on an empty screen.
    EXPECT_TRUE(player.Sees("Timer Help"));
    player.SaveScreenshot(Format("hud_city_{0}", GetParam()));
    EXPECT_THAT(CoveredControls(), IsEmpty());
    player.Tap("What's On");
    player.Settle();
    player.SaveScreenshot(Format("hud_city_tray_{0}", GetParam()));
    // The tray must be closed before the change to the home, where it is opened and checked anew.
    player.Tap("Close Events");
    player.Tap("Home");
    player.WaitFor("1F");
    // Gives the home time to come to rest, so the points are measured on views that no longer
    // move.
    Play(3);
    player.SaveScreenshot(Format("hud_home_{0}", GetParam()));
    EXPECT_THAT(CoveredControls(), IsEmpty());
    EXPECT_THAT(OverRooms(), IsEmpty());
    player.Tap("What's On");
    player.Settle();
    player.SaveScreenshot(Format("hud_home_tray_{0}", GetParam()));
    EXPECT_THAT(CoveredControls(), IsEmpty());
    EXPECT_THAT(OverRooms(), IsEmpty());
}

// At a height of 1334 these widths are roughly 9:16, 3:4 and 4:3, from a narrow window to one that
// is wider than it is high. The width is also part of the screenshots' names, so the runs don't
// overwrite each other's pictures.
INSTANTIATE_TEST_SUITE_P(Windows, HudSpace, testing::Values(750, 1000, 1779));

} // namespace
} // namespace Pellory
