/*
 * Checks how two hints are compared and how the navigation controller picks the link that its
 * pointer marks. The fixture writes small views full of links; a test opens them on layers, sets a
 * target, taps links and reads back the highlighted one. The controller is reached through a
 * single shared instance, so the target set there outlives the view that was open when it was set.
 */
#include "engine/canvas/canvas_group.h"
#include "tests/ui/view_fixture.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/navigation/navigation_link.h"
#include "ui/widgets/widget_model.h"

namespace Nuvo {
namespace {

Ref<NavigationHint> Hint(std::string_view json) {
    return New<NavigationHint>(Json::Parse(json).AsDictionary());
}

// The name in a hint has to be a part of the target's name, and a parameter counts only when both
// sides have it. So "realm" matches "realm_site", while the parameter "other", which the target
// lacks, is ignored. Values compare loosely: "FARM" in a list fits "Farm", and the text "3" fits
// the number 3. Completing asks for more: a partial name or a missing name matches without
// completing.
TEST(NavigationHintTest, MatchesByAPartOfTheNameAndTheParametersThatBothHave) {
    const Ref<NavigationHint> target = Hint(R"({"name": "realm_site", "site_type": "Farm", "level": 3})");
    const std::tuple<const char*, bool, bool> cases[] = {
        {R"({"name": "realm"})", true, false},
        {R"({"name": "shop"})", false, false},
        {R"({"name": "realm_site", "site_type": ["FARM", "mine"], "other": 1})", true, true},
        {R"({"name": "realm_site", "site_type": "mine"})", false, false},
        {R"({"level": "3"})", true, false},
    };
    for (const auto& [json, matches, completes] : cases) {
        EXPECT_EQ(Hint(json)->Matches(target), matches) << json;
        EXPECT_EQ(Hint(json)->Completes(target), completes) << json;
    }
}

class NavigationTest : public ViewTest {
protected:
    NavigationTest() {
        WriteData("views/menu.xml",
                  View(Link("Home", "home", -200) + Link("Room", "home_room", 0, R"(direction="LEFT")") +
                       Link("Shop", "shop", 200, R"(disableOnBlockingLayers="true" canvasGroup="@root")")));
        WriteData("views/room.xml", View(Link("Back", "home", -200) + Link("Upgrade", "home_room_upgrade", 0)));
        WriteData("views/empty.xml", View(""));
    }

    static std::string View(const std::string& links) {
        return R"(<Node layer="UI"><ViewController/><GenericWidgetPopulator/>)" + links + "</Node>";
    }

    // The link's targets are a hint name and the parameter room_id. The value of that parameter is
    // not in the markup but comes from the widget model, which Open fills.
    static std::string Link(std::string_view name, std::string_view hint, int y, std::string_view more = {}) {
        return Format(R"(<Node name="{0}" position="0 {2} 0">
            <Component of="Image"/><Component of="Button"/><NavigationLinkWidget/>
            <NavigationLink targets="{1} room_id" pointer="NavigationPointerAddress" {3}/>
            </Node>)",
                      name, hint, y, more);
    }

    SceneNode& Open(const std::string& address, const std::string& layer) {
        SceneNode& view = Show(address, layer)->Node();
        // Gives the links room_id 4, which a target must agree with if it names a room at all.
        view.GetComponent<WidgetModel>()->UpdateData({{"navigation_link_params", DictionaryRef{{"room_id", 4}}}});
        RunSeconds(1);
        return view;
    }

    static void Guide(std::string_view json) { NavigationController::Instance().SetNavigationTarget(Hint(json)); }

    static std::string Highlighted() {
        const Handle<NavigationLink> link = NavigationController::Instance().CurrentNavigationLink();
        return link ? link->Name() : "";
    }
};

// Home and Room both match, since "home" and "home_room" are parts of the target's name, and Room
// wins as the closer one. Tapping a link does not open a view here, so the test opens the next
// screen itself.
TEST_F(NavigationTest, ThePointerLeadsFromScreenToScreenUntilTheTargetIsClicked) {
    const SceneNode& menu = Open("Menu", "bottom_hud");
    int completions = 0;
    NavigationController::Instance().navigationCompletionObservable.Observe([&](const auto&) { ++completions; });
    Guide(R"({"name": "home_room_upgrade", "room_id": 4})");
    // The pointer is loaded by address, so it is a child of the link only once loading has
    // finished.
    FinishLoading();
    EXPECT_EQ(Highlighted(), "Room");
    const SceneNode& pointer = menu.Find("Room")->Child(0);
    EXPECT_NEAR(pointer.LocalPosition().x, 150, 0.01);
    EXPECT_NEAR(pointer.LocalEulerAngles().z, 90, 0.01);
    EXPECT_FALSE(menu.Find("Home")->Child(0).IsActiveSelf());
    const float bobbedTo = pointer.Child(0).LocalPosition().y;
    RunSeconds(0.13);
    EXPECT_NE(pointer.Child(0).LocalPosition().y, bobbedTo);
    // Hiding the pointer changes what is drawn, not which link is chosen.
    for (const bool isHidden : {true, false}) {
        NavigationController::Instance().SetPointerHidden(isHidden);
        EXPECT_EQ(pointer.IsActiveSelf(), !isHidden);
        EXPECT_TRUE(menu.Find("Room")->GetComponent<NavigationLink>()->highlighted);
    }

    input.Tap(*menu.Find("Room"));
    const SceneNode& room = Open("Room", "dialog");
    EXPECT_EQ(Highlighted(), "Upgrade");
    room.Find("Upgrade")->SetActive(false);
    EXPECT_EQ(Highlighted(), "Back") << "what is in front beats a closer match";
    room.Find("Upgrade")->SetActive(true);

    input.Tap(*room.Find("Upgrade"));
    // The tap on Room matched the target without completing it, so the tap on Upgrade is the one
    // that counts.
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(Highlighted(), "");
}

// Home and Shop both match this target, but neither completes it. Shop, Home, Shop has no repeat
// in a row and keeps the target; one more Shop clears it.
TEST_F(NavigationTest, ClickingTheSameLinkTwiceInARowEndsTheGuidance) {
    const SceneNode& menu = Open("Menu", "bottom_hud");
    Guide(R"({"name": "home_room_shop_gems"})");
    for (const char* link : {"Shop", "Home", "Shop"})
        input.Tap(*menu.Find(link));
    EXPECT_EQ(Highlighted(), "Shop");
    input.Tap(*menu.Find("Shop"));
    EXPECT_FALSE(NavigationController::Instance().NavigationTarget());
}

TEST_F(NavigationTest, ALinkStandsDownWhenBlockedFadedOutOrForAnotherParameter) {
    const SceneNode& menu = Open("Menu", "bottom_hud");
    Guide(R"({"name": "shop"})");
    Open("Empty", "dialog");
    EXPECT_EQ(Highlighted(), "");
    Views().DismissView("dialog");
    RunSeconds(1);
    EXPECT_EQ(Highlighted(), "Shop");

    // The links carry room_id 4, so a target that now asks for 5 no longer fits Shop.
    NavigationController::Instance().AddNavigationTargetParam("room_id", 5);
    EXPECT_EQ(Highlighted(), "");
    menu.GetComponent<CanvasGroup>()->SetAlpha(0);
    // A fresh target drops the room_id of 5, which leaves the faded canvas group as the reason for
    // Shop to stand down.
    Guide(R"({"name": "shop"})");
    EXPECT_EQ(Highlighted(), "");
}

} // namespace

} // namespace Nuvo
