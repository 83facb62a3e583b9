/*
 * Builds node trees from markup, feeds them JSON and checks what the display widgets make of it.
 * Show creates the tree; Feed merges top-level keys into populator->widgetData and refreshes the
 * widgets; At and NodeAt read the outcome. Keys therefore last from one Feed to the next unless
 * overwritten, removed or cleared with the dictionary. Complaints gather in log, and the loads a
 * test controls wait in assets until completed.
 */
#include "engine/assets/assets.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"
#include "engine/render/sprite_renderer.h"
#include "tests/ui/widgets/widget_fixture.h"

namespace Nuvo {
namespace {

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;
using DisplayWidgetTest = WidgetTest;

TEST_F(DisplayWidgetTest, AFormatTextKeepsItsTextWithoutAKeyAndCatchesUpWhenShown) {
    // The value of max looks like a placeholder but must appear literally, so inserted text is not
    // formatted again.
    Show(
        R"(<Node name="count"><Component of='Text'/><FormatPlainTextWidget keys="current, max" format="{0:n0} / {1}"/></Node>)");
    Feed(R"({"current": 3000, "max": "{0}"})");
    // Without max the format can't be filled: one error is logged and the old text stays whole,
    // though current is already 4.
    populator->widgetData.Remove("max");
    Feed(R"({"current": 4})");
    EXPECT_THAT(TextsIn("count"), ElementsAre("3,000 / {0}"));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("root>count-Widget Data Key max not found in root")));

    NodeAt("count").SetActive(false);
    // Arrives while the node is off; switching it on redoes the text from all stored data,
    // including the earlier current of 4.
    Feed(R"({"max": 10})");
    NodeAt("count").SetActive(true);
    EXPECT_THAT(TextsIn("count"), ElementsAre("4 / 10"));
}

TEST_F(DisplayWidgetTest, ConditionsSwitchTheirTargetsOffAndOnAgain) {
    Show(R"(<Node name="some"><EnableWidget key="count != 0"/></Node>
            <Node name="all"><ComplexEnableWidget keys="count, hero?"/></Node>
            <Node name="any"><ComplexEnableWidget keys="count, hero?" operand="or"/></Node>
            <Node name="group"><CanvasGroupWidget key="count" alphaKey="alpha"/></Node>)");
    // The cases build on each other. Count 3 reuses the earlier alpha of 0.5, hero 1 completes the
    // pair that "all" needs, and count 0 then leaves "any" alone, held up by hero.
    const std::pair<const char*, std::string> cases[] = {{R"({"count": 0, "alpha": 0.5})", ""},
                                                         {R"({"count": 3})", "some any group "},
                                                         {R"({"hero": 1})", "some all any group "},
                                                         {R"({"count": 0})", "any "}};
    for (const auto& [json, expected] : cases) {
        Feed(json);
        std::string shown;
        for (const std::string name : {"some", "all", "any"})
            shown += NodeAt(name).IsActiveSelf() ? name + " " : "";
        shown += At<CanvasGroup>("group").Alpha() > 0 ? "group " : "";
        EXPECT_EQ(shown, expected) << json;
    }
}

TEST_F(DisplayWidgetTest, AGraphicGetsItsOwnMaterialBack) {
    WriteData("settings/ghostly.xml", "<Material/>");
    Show("<Node name='it'><Image/><MaterialSwapWidget key='is_ghost' material='ghostly'/></Node>");
    const Ref<Material> own = At<Image>("it").GetMaterial();
    Feed(R"({"is_ghost": true})");
    EXPECT_EQ(At<Image>("it").GetMaterial(), Assets::Get<Material>("ghostly"));
    Feed(R"({"is_ghost": false})");
    EXPECT_EQ(At<Image>("it").GetMaterial(), own);
}

TEST_F(DisplayWidgetTest, ToVisibilityAKeyWithNothingToShowIsFalse) {
    // n = 0 is given and below 3, so it passes those two conditions though it is false by itself.
    // A missing n does not count as 0 and fails the comparison too.
    Show(R"(<Node name="is"><VisibilityWidget key="n"/></Node>
            <Node name="not"><VisibilityWidget key="!n"/></Node>
            <Node name="given"><VisibilityWidget key="n?"/></Node>
            <Node name="few"><VisibilityWidget key="n &lt; 3"/>
              <Node name="late"><VisibilityWidget key="other"/></Node>
            </Node>)");
    const std::pair<const char*, std::string> cases[] = {
        {"{}", "not "},           {R"({"x": 1})", "not "},           {R"({"n": 2})", "is given few "},
        {R"({"x": 2})", "not "},  {R"({"n": 0})", "not given few "}, {R"({"n": ""})", "not "},
        {R"({"n": []})", "not "}, {R"({"n": {}})", "not "},          {R"({"n": null})", "not "}};
    for (const auto& [json, expected] : cases) {
        // Starts each case without keys; otherwise x = 2 would still see the n = 2 before it and
        // not show that a vanished key hides its node.
        populator->widgetData = DictionaryRef();
        Feed(json);
        // "late" waits for a key that is never fed, so it stays off even when its parent "few"
        // comes on.
        std::string shown;
        for (const std::string name : {"is", "not", "given", "few", "few/late"})
            shown += NodeAt(name).IsActiveInHierarchy() ? name + " " : "";
        EXPECT_EQ(shown, expected) << json;
    }
}

TEST_F(DisplayWidgetTest, ToVisibilityAScopeWithinAnEmptyOneIsEmptyToo) {
    Show(R"(<Node name="page"><WidgetModel key="page"/>
              <Node name="owner"><WidgetModel key="owner"/><Node name="mark"><VisibilityWidget key="is_online"/></Node></Node>
            </Node>)");
    // A fed page replaces the old one whole, so the last case takes owner away again. The owner
    // scope then counts as empty, not missing, and nothing is logged.
    for (const auto& [json, isShown] : {std::pair{R"({"page": {}})", false},
                                        {R"({"page": {"owner": {"is_online": true}}})", true},
                                        {R"({"page": {}})", false}}) {
        Feed(json);
        EXPECT_EQ(NodeAt("page/owner/mark").IsActiveSelf(), isShown) << json;
    }
    EXPECT_THAT(log.TakeErrors(), IsEmpty());
}

TEST_F(DisplayWidgetTest, WhatIsHiddenForWantOfItsKeyDoesNotMissIt) {
    Show(R"(<Node name="icon"><Image/><ImageWidget key="icon"/><VisibilityWidget key="icon?"/></Node>)");
    Feed(R"({"icon": "star"})");
    // Hiding the node has to win over ImageWidget's own look-up of icon, which would otherwise log
    // a missing key.
    populator->widgetData = DictionaryRef();
    Feed(R"({"name": "Mabel"})");
    EXPECT_FALSE(NodeAt("icon").IsActiveSelf());
    EXPECT_THAT(log.TakeErrors(), IsEmpty());
}

TEST_F(DisplayWidgetTest, WhatHasGoneWhileAPageWasClosedIsNotMissedWhenItOpens) {
    Show(R"(<Node name="page"><Node name="state"><VisibilityWidget key="state?"/>
              <Node><WidgetModel key="state"/></Node>
            </Node></Node>)");
    Feed(R"({"state": {"is_waiting": true}})");
    NodeAt("page").SetActive(false);
    // Changed without a Feed, so the nodes meet it on opening. The parent must hide before its
    // child's scope on state is reported as missing.
    populator->widgetData["state"] = nullptr;
    NodeAt("page").SetActive(true);
    EXPECT_THAT(log.TakeErrors(), IsEmpty());
    EXPECT_FALSE(NodeAt("page/state").IsActiveSelf());
}

TEST_F(DisplayWidgetTest, WhatStaysTheSameCanBeLeftOut) {
    Show(R"(<Node name="next"><VisibilityWidget key="next?" differsFrom="now"/></Node>)");
    // next must have a value and differ from now: null hides although it differs from 7.
    for (const auto& [json, isShown] : {std::pair{R"({"now": "5", "next": "6"})", true},
                                        {R"({"now": "6", "next": "6"})", false},
                                        {R"({"now": "6", "next": "7"})", true},
                                        {R"({"now": "7", "next": null})", false}}) {
        Feed(json);
        EXPECT_EQ(NodeAt("next").IsActiveInHierarchy(), isShown) << json;
    }
}

TEST_F(DisplayWidgetTest, WhatWouldHideItsOwnScopeIsRefused) {
    Show(R"(<Node name="a"><WidgetModel key="hero"/><VisibilityWidget key="n"/></Node>
            <Node name="b"><WidgetModel key="hero"/><Node><VisibilityWidget key="n"/></Node></Node>
            <Node name="c"><VisibilityWidget key="n"/><Node><WidgetModel key="hero"/></Node></Node>)");
    // Only "a" is refused: its visibility widget sits on the model's own node, so hiding that
    // would switch off the source of n. In "b" it sits below the model and in "c" above.
    EXPECT_THAT(log.TakeErrors(), ElementsAre(testing::HasSubstr("its own scope")));
}

TEST_F(DisplayWidgetTest, ColoursFlipsAndProgress) {
    Show(R"(<Node name="text"><Image/><ColorWidget key="color"/></Node>
            <Node name="index"><Image/><ColorMultipleConditionWidget key="n" colors="#F00, #0F0, #00F"/></Node>
            <Node name="test"><Image/><ColorConditionWidget key="n > 0" trueColor="#0F0" falseColor="#F00"/></Node>
            <Node name="flip" scale="-2 1 1"><HorizontalFlipWidget key="flipped"/></Node>
            <Node name="filled"><Image type="filled"/><ImageProgressWidget key="share"/></Node>
            <Node name="wide"><Image/><ImageProgressWidget key="share"/></Node>)");
    // Out-of-range values are clamped: index 7 takes the last of three colours, and a share of 1.7
    // fills to 1. Flipping sets the sign of x and keeps its size, so -2 becomes 2 when not
    // flipped.
    Feed(R"({"color": "#0000FF", "n": 7, "flipped": false, "share": 1.7})");
    EXPECT_EQ(At<Image>("index").GetColor(), Color::Blue());
    EXPECT_EQ(At<Image>("test").GetColor(), Color::Green());
    EXPECT_EQ(NodeAt("flip").LocalScale().x, 2);
    EXPECT_EQ(At<RectTransform>("wide").AnchorMax(), Vector2::One());

    // The unreadable colour leaves the previous blue and does not stop the others; -1 takes the
    // first colour, and a share given as text still counts.
    Feed(R"({"color": "#nope", "n": -1, "flipped": true, "share": "0.25"})");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("[ColorWidget]root>text - cannot parse #nope")));
    EXPECT_EQ(At<Image>("text").GetColor(), Color::Blue());
    EXPECT_EQ(At<Image>("index").GetColor(), Color::Red());
    EXPECT_EQ(NodeAt("flip").LocalScale().x, -2);
    EXPECT_EQ(At<Image>("filled").FillAmount(), 0.25f);
}

TEST_F(DisplayWidgetTest, ATransitionTurnsBackMidwayAndStaysTappable) {
    Show(R"(<Node name="door"><Image/>
              <TransitionWidget key="open"><position end="100 0" curve="linear"/><scale end="2"/></TransitionWidget>
            </Node>)");
    Feed(R"({"open": true})");
    RunSeconds(0.2);
    EXPECT_NEAR(NodeAt("door").LocalPosition().x, 50, 5);
    // Reversed in mid-movement, both tracks must still land exactly on their starting values, so
    // no tolerance is allowed.
    Feed(R"({"open": false})");
    RunSeconds(0.5);
    EXPECT_EQ(NodeAt("door").LocalPosition().x, 0);
    EXPECT_EQ(NodeAt("door").LocalScale().x, 1);
    EXPECT_TRUE(InputDriver::CanReach(NodeAt("door")));
}

TEST_F(DisplayWidgetTest, SegmentsStartAgainWithTheNextSprite) {
    Show(R"(<Node name="stars"><SegmentedProgressWidget key="n" segmentSprites="emoji:🥉, emoji:🥈"/>
              <Node><Image/></Node><Node><Image/></Node><Node><Image/></Node></Node>)");
    Feed(R"({"n": 1})");
    const std::vector<Handle<Image>> images = NodeAt("stars").GetComponentsInChildren<Image>();
    // n = 1 put the first listed sprite here, which lets the loop recognise it.
    const Ref<Sprite> bronze = images[0]->GetSprite();
    // 2.5 drops its fraction, 4 begins a second round with one segment of the next sprite and
    // blanks the rest, and 99 stops at the last full round.
    const std::pair<double, const char*> cases[] = {{-1, "..."}, {2.5, "bb."}, {3, "bbb"}, {4, "s.."}, {99, "sss"}};
    for (const auto& [count, expected] : cases) {
        Feed(Format(R"({{"n": {0}}})", count));
        std::string shown;
        for (const Handle<Image>& image : images)
            shown += !image->GetSprite() ? '.' : image->GetSprite() == bronze ? 'b' : 's';
        EXPECT_EQ(shown, expected) << count;
    }
}

TEST_F(DisplayWidgetTest, AnImageHiddenForAnotherSpriteComesBack) {
    Show(R"(<Node name="icon"><Image/><ImageWidget key="icon" hideWhileLoading="true"/></Node>)");
    const Image& image = At<Image>("icon");
    Feed(R"({"icon": "a"})");
    assets->CompleteAll();
    // The icon is unchanged, so a refresh must not request it again.
    Feed("{}");
    EXPECT_THAT(assets->Pending(), IsEmpty());

    Feed(R"({"icon": "b"})");
    EXPECT_FALSE(image.IsEnabled());
    // b is still loading when a is wanted again, so its later arrival must be ignored.
    Feed(R"({"icon": "a"})");
    assets->Complete("a");
    assets->Complete("b");
    EXPECT_TRUE(image.IsEnabled());
    EXPECT_EQ(image.GetSprite()->Name(), "a");

    // Switches the node off and on, as when a cell is recycled. The cell's next entry has no picture, so none may be
    // shown.
    NodeAt("icon").SetActive(false);
    NodeAt("icon").SetActive(true);
    Feed(R"({"icon": null})");
    EXPECT_FALSE(image.IsEnabled());

    Feed(R"({"icon": "c"})");
    // c is still loading here and finishes with no image left to take it.
    root->DestroyImmediately();
    assets->CompleteAll();
    EXPECT_EQ(assets->releaseCount, 1);
}

TEST_F(DisplayWidgetTest, StaleSpritesAreIgnored) {
    Show(R"(<Node name="world"><SpriteRenderer/><SpriteWidget key="sprite"/></Node>
            <Node name="state"><Image/><ConditionalImageWidget key="state">
              <states><State state="True" sprite="on"/><State state="7" sprite="seven"/></states>
            </ConditionalImageWidget></Node>)");
    Feed(R"({"sprite": "a", "state": true})");
    Feed(R"({"sprite": "b", "state": 7})");
    // Newest first, so the outdated a and on arrive last and must not replace b and seven.
    for (const char* name : {"b", "a", "seven", "on"})
        assets->Complete(name);
    EXPECT_EQ(At<SpriteRenderer>("world").GetSprite()->Name(), "b");
    EXPECT_EQ(At<Image>("state").GetSprite()->Name(), "seven");
    Feed(R"({"state": "unknown"})");
    EXPECT_FALSE(At<Image>("state").GetSprite());
}

} // namespace
} // namespace Nuvo
