/*
 * Presents small views in the layers of a view manager, dismisses them in various ways and checks
 * which of them are visible, can be tapped and still exist. The fixture writes the views as data,
 * each with a probe that appends its view's transitions to one shared list. Tests take that list
 * and the captured errors step by step, which empties them, so that each comparison covers just
 * what happened since the last one. Most views change at once, while "Slow" ones leave time to
 * interrupt a transition.
 */
#include "engine/assets/assets.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic_raycaster.h"
#include "engine/controls/button.h"
#include "engine/data/type_registry.h"
#include "engine/render/screen.h"
#include "tests/support/log_capture.h"
#include "tests/ui/view_fixture.h"

namespace Nuvo {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The probes are created from data and can't be handed a list by the test, so they share this one.
// The fixture clears it for each test.
std::vector<std::string> transitions;

/// Records the transitions of its view in `transitions`, together with the view's first argument. A view can also use
/// this component as its `transitionBehaviour`. Its transitions then take one second.
class Probe final : public AbstractTransitionBehaviour {
public:
    void Invoke(TransitionType, ViewController& view, Rect, TransitionCallback onStart,
                TransitionCallback onEnd) override {
        onStart.InvokeIfSet();
        // The view is shown for each type, even for Dismiss, so a leaving view stays visible until
        // its second is over.
        view.SetVisible(true);
        StartRoutine(Finish(onEnd));
    }

private:
    // The callback is taken by value because a coroutine keeps its parameters, while a reference
    // to the one in `Invoke` would be dangling after the wait.
    static Routine Finish(TransitionCallback onEnd) {
        co_await Seconds(1);
        onEnd();
    }

    void OnCreate() override {
        ViewController& view = *GetComponent<ViewController>();
        // The first argument must be text. A test passes the number 7 to make the setup of a view
        // fail.
        view.onSetup.Add({this, [this](const ListRef& args) { label = args[0].AsText(); }});
        view.onWillTransition.Add({this, [this](TransitionType type) { Note(" will ", type); }});
        view.onDidTransition.Add({this, [this](TransitionType type) { Note(" did ", type); }});
    }

    void Note(const char* moment, TransitionType type) { transitions.push_back(label + moment + EnumName(type)); }

    // The label stays like this until the view is set up, so a line that starts with "?" comes
    // from a view that was never set up.
    std::string label = "?";
};

class ViewManagerTest : public ViewTest {
protected:
    ViewManagerTest() {
        transitions.clear();
        TypeRegistry::Instance().Add<Probe>("ViewProbe");
        // "Quick" views finish a transition within the call that starts it, so tests can compare
        // the list right away. "Slow" ones name their own probe as the behaviour and take its
        // second.
        WriteView("quick", R"(transition="Transitions/Instant")");
        WriteView("slow", R"(transitionBehaviour="@self")");
        WriteView("full", R"(transition="Transitions/Instant" fullScreen="YES")");
        // This one has an action for an empty stack only, so it finds none when it is presented on
        // top of another view.
        WriteView("picky", R"(transition="ByStack")");
        WriteData("settings/by_stack.xml", R"(<TransitionActionSelectorStack emptyStack="Transitions/Instant"/>)");
        // The selector has no entry for Cover, which shows what happens when another view is
        // placed on top.
        WriteView("moody", R"(transition="ByType")");
        WriteData("settings/by_type.xml", R"(<TransitionActionSelectorActionType present="Transitions/Instant"
            dismiss="Transitions/Instant" reveal="Transitions/Instant"/>)");
        // This node loads without trouble but has no view controller, unlike an address for which
        // no data exists at all.
        WriteData("views/bare.xml", "<Node/>");
    }

    // The panel stands for the part of a view that takes taps. It measures 200 by 200, which
    // leaves the corner point (5, 5) beside it, where just the surroundings of the panel can be
    // hit.
    void WriteView(const std::string& name, const std::string& fields) {
        WriteData("views/" + name + ".xml", "<Node><ViewController " + fields + R"(/><ViewProbe/>
            <Node name="Panel"><RectTransform size="200 200"/><CanvasRaycastTarget/></Node></Node>)");
    }

    Handle<ViewController> ShowQuick(const char* label, const char* layer = "dialog") {
        return Show("Quick", layer, {label});
    }
    ViewHash PresentDialog(const char* address, const char* label) {
        return Views().PresentView(address, "dialog", {label});
    }
    static std::vector<std::string> TakeTransitions() { return std::exchange(transitions, {}); }
    static bool IsBlocked() { return !GraphicRaycaster::HitsAt({5, 5}).empty(); }

    LogCapture log;
};

TEST_F(ViewManagerTest, CoversAndRevealsWithinALayer) {
    const auto a = ShowQuick("A");
    const ViewHash b = PresentDialog("Quick", "B");
    // The same address with the same arguments means the same view, even while it is still
    // loading, so no second one is made.
    EXPECT_EQ(PresentDialog("Quick", "B"), b);
    EXPECT_TRUE(a->IsVisible());
    // The view beneath stops taking taps as soon as another is requested, but stays visible until
    // that one has loaded.
    EXPECT_FALSE(InputDriver::CanReach(*a->Node().Find("Panel")));

    FinishLoading();
    EXPECT_FALSE(a->IsVisible());
    EXPECT_EQ(ControllerOf(b)->SortingOrder(), a->SortingOrder() + 2);
    EXPECT_EQ(ControllerOf(b)->GetRectTransform().Size(), Screen::designSize.ToFloat());
    EXPECT_TRUE(Views().HasNavigationHistory());
    // The old view is covered before the new one appears. On the way back the order is the
    // reverse: B is gone before A is revealed.
    EXPECT_THAT(TakeTransitions(), ElementsAre("A will Present", "A did Present", "A will Cover", "A did Cover",
                                               "B will Present", "B did Present"));

    Views().DismissView(b);
    EXPECT_THAT(TakeTransitions(), ElementsAre("B will Dismiss", "B did Dismiss", "A will Reveal", "A did Reveal"));
    EXPECT_TRUE(InputDriver::CanReach(*a->Node().Find("Panel")));
}

TEST_F(ViewManagerTest, AnInterruptedTransitionEndsBeforeTheNextBegins) {
    const auto a = Show("Slow", "dialog", {"A"});
    // Two frames after its start, A is still in its one-second Present when B covers it, and in
    // its Cover when B goes. Each "will" of A must nevertheless be followed by its own "did"
    // before the next "will".
    Views().DismissView(ShowQuick("B")->viewHash);
    RunSeconds(2);
    std::erase_if(transitions, [](const std::string& line) { return line[0] == 'B'; });
    EXPECT_THAT(TakeTransitions(), ElementsAre("A will Present", "A did Present", "A will Cover", "A did Cover",
                                               "A will Reveal", "A did Reveal"));
    EXPECT_TRUE(a->IsVisible());

    Views().DismissAllViewsInLayer("dialog");
    // The count drops at once, although A takes another second to leave and blocks taps during
    // that time.
    EXPECT_EQ(Views().GetViewCountInLayer("dialog"), 0);
    EXPECT_TRUE(IsBlocked());
    const auto again = ShowQuick("A");
    RunSeconds(2);
    EXPECT_FALSE(a);
    EXPECT_TRUE(again->IsVisible());
}

TEST_F(ViewManagerTest, AViewDismissedWhileLoadingIsReleasedUnseen) {
    int dismissals = 0;
    // The hash is dismissed before any frame has run, so the view hasn't loaded yet.
    Views().DismissView(Views().PresentView({"Quick", "dialog"}, nullptr, [&] { ++dismissals; }, {"A"}));
    EXPECT_FALSE(IsBlocked());
    const auto again = ShowQuick("A");
    EXPECT_EQ(dismissals, 1);
    // The dismissal is reported although the first view was never set up, hence the "?". The
    // second request has the same address and arguments, but must load anew instead of reviving
    // the dismissed one.
    EXPECT_THAT(TakeTransitions(), ElementsAre("? will Dismiss", "? did Dismiss", "A will Present", "A did Present"));
    EXPECT_THAT(SceneManager::FindComponents<ViewController>(), ElementsAre(again));
}

TEST_F(ViewManagerTest, PresentsTheViewBeneathOneThatFailsToLoad) {
    // The first address has no data, the second has data without a controller. In both cases A is
    // still loading when the faulty view is placed on top of it, and must present itself once that
    // one drops out.
    for (const char* faulty : {"Nowhere", "Bare"}) {
        const ViewHash hash = PresentDialog("Quick", "A");
        PresentDialog(faulty, "B");
        FinishLoading();
        EXPECT_THAT(log.TakeErrors(), testing::SizeIs(1));
        EXPECT_THAT(TakeTransitions(), ElementsAre("A will Present", "A did Present"));
        EXPECT_TRUE(InputDriver::CanReach(*ControllerOf(hash)->Node().Find("Panel")));
        Views().DismissAllViews();
        // The lines of this dismissal are dropped, or they would show up in the comparison of the
        // next round.
        TakeTransitions();
    }
}

TEST_F(ViewManagerTest, TwoViewsPresentedTogetherCoverTheOneThatWasShowing) {
    const auto a = ShowQuick("A");
    PresentDialog("Quick", "B");
    // B is still loading at this point. A must be hidden even though the view directly above it
    // isn't the top one.
    ShowQuick("C");
    EXPECT_FALSE(a->IsVisible());
}

TEST_F(ViewManagerTest, AViewThatThrowsGoesAndBlocksNothing) {
    const auto fail = [](TransitionType) { throw InvalidOperationError("no"); };
    // Both callbacks throw, one at the start and one at the end of the transition. The view must
    // not survive either of them halfway, with its surroundings blocked.
    Views().PresentView("Quick", "dialog", fail, fail, {"A"});
    FinishLoading();
    EXPECT_THAT(log.TakeErrors(),
                testing::IsSupersetOf({HasSubstr("_onWillTransition"), HasSubstr("_onDidTransition")}));
    EXPECT_FALSE(Show("Quick", "dialog", {7}));
    EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("Error on ViewController Setup")));
    EXPECT_FALSE(IsBlocked());
    EXPECT_THAT(SceneManager::FindComponents<ViewController>(), IsEmpty());
}

TEST_F(ViewManagerTest, ForgetsAViewDestroyedByHand) {
    const auto a = ShowQuick("A");
    // B is destroyed without the manager being asked. It has to notice this by itself, log it and
    // make A the visible top view again.
    ShowQuick("B")->Node().Destroy();
    RunFrames();
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Manual destruction of view: ")));
    EXPECT_TRUE(Views().IsViewOnTop(a->viewHash, /*careAboutVisibility=*/true));
}

TEST_F(ViewManagerTest, FullScreenViewsAndHiddenGroupsHideLayers) {
    const auto hud = ShowQuick("H", "top_hud");
    const auto toast = ShowQuick("T", "toast");
    EXPECT_FALSE(Views().HasBlockingViews());

    Show("Full", "dialog", {"F"});
    EXPECT_FALSE(hud->IsVisible());
    EXPECT_TRUE(toast->IsVisible());
    EXPECT_TRUE(Views().hasFullScreenViewObservable.Val());
    EXPECT_THAT(Views().topLayers.ToVector(), ElementsAre("toast", "dialog"));
    EXPECT_TRUE(Views().HasBlockingViews());
    // The dialog layer is the only one that blocks here. The HUD and the toast didn't count before
    // it was shown either.
    EXPECT_FALSE(Views().HasBlockingViewsExcept({"dialog"}));

    // The HUD is now hidden for two reasons, the full-screen view and its group. When the first is
    // gone it stays hidden, and only the second call for its group brings it back.
    Views().HideViewsInLayerGroup("main_hud");
    Views().DismissAllViewsInLayerGroup("close_all_dialogs");
    EXPECT_FALSE(hud->IsVisible());
    Views().UnhideViewsInLayerGroup("main_hud");
    EXPECT_TRUE(hud->IsVisible());
    EXPECT_FALSE(Views().hasFullScreenViewObservable.Val());
}

TEST_F(ViewManagerTest, ASceneStandsStillBeneathADialogButNotBeneathTheHud) {
    WriteData("views/garden.xml", R"(<Node><StillBeneathViews layers="layers:close_all_dialogs"/></Node>)");
    // This call creates the manager, so that it exists before the component in the garden does.
    Views();
    const Handle<SceneNode> garden = Assets::Instantiate("Garden");
    ShowQuick("HUD", "bottom_hud");
    EXPECT_FALSE(garden->StandsStill());
    const auto dialog = ShowQuick("Dialog");
    ShowQuick("Sub dialog", "sub_dialog");
    // The layers of the group count together: one dialog goes, but the sub dialog keeps the garden
    // still until it has gone too.
    Views().DismissView(dialog->viewHash);
    EXPECT_TRUE(garden->StandsStill());
    Views().DismissView("sub_dialog");
    EXPECT_FALSE(garden->StandsStill());
}

TEST_F(ViewManagerTest, BackKeyAndMaskTapsDismissWhatTheyMay) {
    ShowQuick("H", "top_hud");
    ShowQuick("D");
    ShowQuick("B", "bubble_over");
    // A view that opens without a tap ignores taps at first, so the test waits until they count.
    RunSeconds(0.5);
    input.Tap(Vector2{5, 5});
    // The first tap has removed the bubble. This one falls beside the dialog's panel, and the
    // dialog must stay.
    input.Tap(Vector2{5, 5});
    EXPECT_THAT(Views().topLayers.ToVector(), ElementsAre("dialog"));

    Views().PresentView("Quick", "modal", {"M"});
    // This takes D, not the modal view requested after it. The second call finds nothing that it
    // may dismiss and returns false, although the HUD was never dismissed.
    EXPECT_TRUE(Views().DismissTopViewInTopLayer());
    EXPECT_EQ(Views().GetViewCountInLayer("dialog"), 0);
    EXPECT_FALSE(Views().DismissTopViewInTopLayer());
}

TEST_F(ViewManagerTest, AScreenThatLeavesTakesNoMoreTaps) {
    const auto dialog = Show("Slow", "dialog", {"D"});
    const Handle<SceneNode> panel = dialog->Node().Find("Panel");
    EXPECT_TRUE(InputDriver::CanReach(*panel));
    Views().DismissView(dialog->viewHash);
    // During its last second the dialog can still be seen, but its panel must not react any more.
    EXPECT_TRUE(dialog->IsVisible() && !InputDriver::CanReach(*panel));
    RunSeconds(1);

    const ViewHash child = Views().PresentChildView("Slow", *ShowQuick("Room", "room"), {}, {"Menu"});
    FinishLoading();
    const auto menu = ControllerOf(child);
    // A child view of a room is the exception: it keeps its panel reachable while it leaves.
    Views().DismissView(child);
    EXPECT_TRUE(InputDriver::CanReach(*menu->Node().Find("Panel"))) << "or the scene would take them";
}

TEST_F(ViewManagerTest, AScreenTakesNoHastyTapUnlessThePlayerHasOpenedIt) {
    constexpr Vector2 beside{5, 5};
    const auto isOpen = [&] { return Views().GetViewCountInLayer("bubble_over") > 0; };
    const auto dialog = ShowQuick("D");
    ShowQuick("Unasked", "bubble_over");
    ShowQuick("Toast", "toast");
    // Since the bubble was requested, only the four frames of two loads have passed, so this tap
    // comes too early and changes nothing.
    input.Tap(beside);
    EXPECT_TRUE(isOpen());
    RunSeconds(0.5);
    input.Tap(beside);
    EXPECT_FALSE(isOpen());
    Views().DismissView("toast");

    const Handle<SceneNode> panel = dialog->Node().Find("Panel");
    // This bubble is opened by the player's own tap. The next tap may therefore close it at once,
    // with no half second in between.
    panel->AddComponent<Button>()->onClick.Add([&] { Views().PresentView("Quick", "bubble_over", {"Asked"}); });
    input.Tap(*panel);
    FinishLoading();
    EXPECT_TRUE(isOpen());
    input.Tap(beside);
    EXPECT_FALSE(isOpen());
}

TEST_F(ViewManagerTest, DismissesInBulk) {
    const auto hud = ShowQuick("H", "top_hud");
    const auto overlay = ShowQuick("O", "overlay");
    const auto a = ShowQuick("A");
    ShowQuick("B");
    ShowQuick("C");
    const auto modal = ShowQuick("M", "modal");
    TakeTransitions();
    // Just the views in the layer of A go, so the modal one has no line here. A is revealed once,
    // after both have left, and B isn't revealed in between.
    Views().DismissAllViewsAboveView(a->viewHash);
    EXPECT_THAT(TakeTransitions(), ElementsAre("B will Dismiss", "B did Dismiss", "C will Dismiss", "C did Dismiss",
                                               "A will Reveal", "A did Reveal"));
    Views().DismissAllViewsAboveLayer("dialog");
    Views().DismissAllViewsInLayersBelowViewLayer(a->viewHash);
    // The handles become null when the views are destroyed, which takes until the next frame.
    RunFrames();
    EXPECT_TRUE(hud && a && !overlay && !modal);
    Views().DismissAllNavigableViews();
    EXPECT_THAT(Views().topLayers.ToVector(), ElementsAre("top_hud"));
}

TEST_F(ViewManagerTest, RefreshesOnlyALoadedTopViewOfTheSameAddress) {
    PresentDialog("Quick", "A");
    // A is the top view of this address but is still loading, so it can't be refreshed, and a
    // second view is presented instead.
    const ViewHash b = Views().RefreshTopOrPresentView("Quick", "dialog", {"B"});
    FinishLoading();
    const auto top = ControllerOf(b);
    const ViewHash child = Views().PresentChildView("Quick", *top, {}, {"K"});
    TakeTransitions();

    const ViewHash c = Views().RefreshTopOrPresentView("Quick", "dialog", {"C"});
    // A refresh reports only the end of a cover and the start of a reveal. The label is already
    // "C", so the view has received its new arguments before the first of these lines.
    EXPECT_THAT(TakeTransitions(), ElementsAre("C did Cover", "C will Reveal"));
    EXPECT_EQ(ControllerOf(c), top);
    EXPECT_EQ(Views().GetViewCountInLayer("dialog"), 2);
    // The child was presented while its parent had the earlier hash, and must now lead to the hash
    // that the refresh returned.
    EXPECT_EQ(Views().GetRootView(child), c);

    // Unlike a refresh, this creates a new controller. A is still beneath it, which makes D a view
    // on top of another one.
    const ViewHash d = Views().ReplaceView({"Quick", "dialog"}, {"D"});
    FinishLoading();
    EXPECT_FALSE(top);
    EXPECT_TRUE(Views().IsTopViewOnAnotherView(d));
}

TEST_F(ViewManagerTest, AChildViewLivesAndGoesWithItsParent) {
    const auto parent = ShowQuick("P");
    const ViewHash hash = Views().PresentChildView("Quick", *parent, {30, 40}, {"K"});
    FinishLoading();
    const auto child = ControllerOf(hash);
    EXPECT_EQ(child->TransitionTransform().AnchoredPosition(), (Vector2{30, 40}));
    // The child is drawn within the canvas order of its parent and has no place of its own in the
    // layer.
    EXPECT_FALSE(child->RootCanvas().OverridesSorting());
    EXPECT_EQ(Views().GetLayerFromView(hash), "dialog");
    EXPECT_EQ(Views().ViewOnTop(parent->viewHash, hash), hash);

    TakeTransitions();
    Views().DismissView(parent->viewHash);
    EXPECT_THAT(TakeTransitions(), ElementsAre("K will Dismiss", "K did Dismiss", "P will Dismiss", "P did Dismiss"));
}

TEST_F(ViewManagerTest, FaultyDataIsLoggedAndTheViewStillShows) {
    EXPECT_EQ(Views().GetLayerFromView(ShowQuick("A", "attic")->viewHash), "default");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Layer config for attic was not found.")));

    const auto moody = Show("Moody", "dialog", {"C"});
    // D covers C, for which C has no action, and then reveals it, for which it has one. That makes
    // exactly one error.
    Views().DismissView(ShowQuick("D")->viewHash);
    Views().DismissView(moody->viewHash);
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("no action for Cover")));

    // The stack counts per layer: A still stands in the default layer, but for this view the
    // dialog layer is empty, so the selector finds its action.
    Views().DismissView(Show("Picky", "dialog", {"Alone"})->viewHash);
    EXPECT_THAT(log.TakeErrors(), IsEmpty());
    ShowQuick("B");
    EXPECT_TRUE(Show("Picky", "dialog", {"Stacked"})->IsVisible());
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("no action for Present")));
}

TEST_F(ViewManagerTest, ARestartTearsEveryViewDown) {
    Show("Slow", "dialog", {"A"});
    // One view is in the middle of its transition and one is still loading when the singletons are
    // cleared.
    PresentDialog("Quick", "Late");
    SingletonUtility::ClearSingletonInstances();
    // The frames give the unfinished load time to arrive, which must not create a view any more. A
    // has no second left for its dismissal either, which is reported as done by now.
    FinishLoading();
    EXPECT_THAT(TakeTransitions(), ElementsAre("A will Present", "A did Present", "A will Dismiss", "A did Dismiss"));
    EXPECT_THAT(Canvas::Roots(), IsEmpty());
}

TEST_F(ViewManagerTest, PresentingAndDismissingLeavesNothingBehind) {
    const auto cycle = [&] {
        const auto view = Show("Slow", "dialog", {"A"});
        Views().PresentChildView("Quick", *view, {}, {"K"});
        // The cycle includes a view that is dismissed while it loads, since such a view is
        // released in another way than one that was shown.
        Views().DismissView(PresentDialog("Quick", "Unseen"));
        FinishLoading();
        Views().DismissView(view->viewHash);
        // The dismissal of the slow view takes one second, and its objects count until it is over.
        RunSeconds(1.1);
        RunFrames();
    };
    // The first cycle creates what is made once and then stays, such as the view manager. It must
    // run before the count, or that would look like a leak.
    cycle();
    const int64_t before = Object::LiveCount();
    for (int round = 0; round < 200; ++round)
        cycle();
    EXPECT_EQ(Object::LiveCount(), before);
}

} // namespace
} // namespace Nuvo
