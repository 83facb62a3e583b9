/*
 * Runs the startup screens for set times and checks what they show at each point. The page of the
 * intro outlives the intro itself, so its test compares with the page it found at the start and
 * not with a fixed one.
 */
#include "engine/assets/assets.h"
#include "engine/canvas/canvas_group.h"
#include "engine/text/text.h"
#include "game/boot/startup/splash_controller.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

class SplashScreen : public GameTest {
protected:
    // The base version isn't called, so these tests run without its preparations.
    void SetUp() override {}

    static int ShownPage(const SceneNode& intro) {
        const auto pages = intro.GetComponentsInChildren<CanvasGroup>();
        // While pages fade, none may have an alpha of exactly 1. The result is then the number of
        // pages, which equals no index.
        const auto shown = std::ranges::find_if(pages, [](const auto& page) { return page->Alpha() == 1; });
        return static_cast<int>(shown - pages.begin());
    }
};

TEST_F(SplashScreen, ASecondIntroGoesOnWhereTheFirstLeftOff) {
    const Handle<SceneNode> first = Assets::Instantiate("Startup/NarrativeIntro");
    RunSeconds(1);
    // The first page depends on the tests that ran before, because an intro begins with the page at which the previous
    // one stopped.
    const int start = ShownPage(*first);
    // The loop ends as soon as the first page begins to fade, or after 400 frames, so it can't
    // hang. The two seconds after it let the next page appear fully.
    for (int frame = 0; frame < 400 && ShownPage(*first) == start; ++frame)
        RunFrames();
    RunSeconds(2);
    EXPECT_EQ(ShownPage(*first), (start + 1) % 3);
    first->Destroy();

    const Handle<SceneNode> second = Assets::Instantiate("Startup/NarrativeIntro");
    RunSeconds(4.8);
    EXPECT_EQ(ShownPage(*second), (start + 1) % 3);
    RunSeconds(1);
    EXPECT_EQ(ShownPage(*second), (start + 2) % 3);
}

TEST_F(SplashScreen, ANewTextWaitsForTheNextSuffix) {
    WriteData("views/dots.xml",
              R"(<Text text="Wait"><SplashController loadingText="@self" loadingStrings="., .."/></Text>)");
    const Handle<SceneNode> screen = Assets::Instantiate("Dots");
    const Handle<Text> label = screen->GetComponent<Text>();
    RunSeconds(1.5);
    screen->GetComponent<SplashController>()->SetLoadingText("Go");
    // The new text is set while "Wait." is shown and changes nothing at first. A second later it
    // appears with the next suffix as "Go..", and then the suffixes start over with "Go.".
    for (const char* expected : {"Wait.", "Go..", "Go."}) {
        EXPECT_EQ(label->GetText(), expected);
        RunSeconds(1);
    }
}

} // namespace
} // namespace Pellory
