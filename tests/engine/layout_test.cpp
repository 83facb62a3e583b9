/*
 * Builds small node trees from markup, lets the layout run and compares the places of the nodes
 * with results worked out by hand. Changes to a layout element take effect in the next
 * `RunFrames`, while `LayoutRebuilder::ForceRebuild` lays out a tree at once. Several tests change
 * the same tree step by step, so later expectations build on earlier changes. Two helper
 * components show what the engine does inside: one counts how often it is measured, the other
 * reacts to a new size while the layout is still running.
 */
#include "engine/layout/layout_element.h"
#include "engine/layout/layout_rebuilder.h"
#include "engine/layout/linear_layout_group.h"
#include "tests/engine/canvas_fixture.h"

namespace Engine {
namespace {

using LayoutTest = CanvasTest;

/// Behaves like a text: the narrower it is, the higher it gets.
struct Paragraph : UIComponent, ILayoutElement {
    // The height depends on the width that the node has at this moment, so the widths must be
    // settled before axis 1 is measured. An area of 4000 at a width of 100 gives a preferred
    // height of 40.
    LayoutSizes Measure(int axis) override {
        ++measurings;
        return {0, axis == 0 ? 1000 : area / GetRectTransform().Width()};
    }
    void SetArea(float value) { ChangeLayout(area, value); }

    float area = 4000;
    int measurings = 0;
};

TEST_F(LayoutTest, ARowGivesLeastThenPreferredThenFlexibleSizes) {
    Show(R"(<HorizontalLayoutGroup padding="10" spacing="20" align="center"/>
        <Node name="a"><LayoutElement minWidth="20" preferredWidth="100" preferredHeight="30"/></Node>
        <Node name="off" active="false"><LayoutElement minWidth="500"/></Node>
        <Node name="free"><LayoutElement minWidth="500" ignoreLayout="true"/></Node>
        <Node name="b"><LayoutElement minWidth="40" preferredWidth="60" flexibleWidth="1" flexibleHeight="1"/></Node>)");
    // Padding and spacing take 40 of the width. At 50, the 10 that are left are less than the
    // minimums of 20 and 40, so both nodes keep their minimum and overflow. At 150, 110 are left:
    // 50 above the minimums, half of the 100 that the preferred widths ask for, so a gets 20 + 40
    // and b gets 40 + 10. At 300, the 100 beyond the preferred widths go to b, the only flexible
    // node.
    const struct {
        float width;
        Rect a, b;
    } cases[] = {
        {50, {10, 35, 20, 30}, {50, 10, 40, 80}},
        {150, {10, 35, 60, 30}, {90, 10, 50, 80}},
        {300, {10, 35, 100, 30}, {130, 10, 160, 80}},
    };
    for (const auto& [width, a, b] : cases) {
        Get<RectTransform>("root").SetSizeDelta({width, 100});
        RunFrames();
        EXPECT_EQ(PlaceOf("a"), a) << width;
        EXPECT_EQ(PlaceOf("b"), b) << width;
    }

    // Without b nothing is flexible, so a keeps its preferred 100 and is centred in 300. The
    // ignored node keeps its own width of 100 despite its minimum of 500.
    NodeNamed("b").SetActive(false);
    RunFrames();
    EXPECT_EQ(PlaceOf("a"), (Rect{100, 35, 100, 30}));
    EXPECT_EQ(Get<RectTransform>("free").Width(), 100);
}

TEST_F(LayoutTest, NestedColumnsFitTheirContentInOneFrameAndMeasureOnlyWhatChanged) {
    Show(R"(<RectTransform width="200"/><VerticalLayoutGroup spacing="5"/><ContentSizeFitter verticalFit="preferred"/>
        <Node name="card"><VerticalLayoutGroup padding="50 10"/><Node name="first"/></Node>
        <Node name="second"/>)");
    const Handle<Paragraph> first = NodeNamed("first").AddComponent<Paragraph>();
    const Handle<Paragraph> second = NodeNamed("second").AddComponent<Paragraph>();
    RunFrames();
    // The card's padding leaves `first` 200 - 2 * 50 = 100 in width, hence 4000 / 100 = 40 in
    // height. The card is then 60 high, `second` starts after the spacing at 65, and the column
    // ends at 65 + 20 = 85.
    EXPECT_EQ(PlaceOf("first"), (Rect{50, 10, 100, 40}));
    EXPECT_EQ(PlaceOf("second"), (Rect{0, 65, 200, 20}));
    EXPECT_EQ(Get<RectTransform>("root").Height(), 85);

    first->SetArea(5000);
    RunFrames();
    first->measurings = second->measurings = 0;
    RunFrames(2);
    EXPECT_EQ(first->measurings, 0);

    // `first` grows to 80 and moves `second` down by 40. The width of `second` stays the same, so
    // its earlier measurement still holds and it must not be asked again.
    first->SetArea(8000);
    RunFrames();
    EXPECT_EQ(PlaceOf("second").y, 105);
    EXPECT_EQ(second->measurings, 0);

    // Writing the field directly bypasses `ChangeLayout`, so the layout is not told of the change.
    // The forced rebuild has to measure anew regardless: 100 for the card, 5 for the spacing and
    // 8000 / 200 = 40 for `second`.
    second->area = 8000;
    LayoutRebuilder::ForceRebuild(Get<RectTransform>("root"));
    EXPECT_EQ(Get<RectTransform>("root").Height(), 145);

    NodeNamed("card").DestroyImmediately();
    RunFrames();
    EXPECT_EQ(Get<RectTransform>("root").Height(), 40);
}

TEST_F(LayoutTest, AGroupThatOnlyPlacesSeesTheSizesThatChildrenGiveThemselves) {
    Show(R"(<VerticalLayoutGroup controlWidth="false" controlHeight="false" align="top_right"/>
        <Node name="a"><LayoutElement preferredHeight="30"/><ContentSizeFitter verticalFit="preferred"/></Node>
        <Node name="b"><RectTransform size="40 10"/></Node>)");
    // The fitter on a sets its height to 30, and the group must place b with that new height.
    // Aligned to the right, b starts at 100 - 40 = 60.
    EXPECT_EQ(PlaceOf("b"), (Rect{60, 30, 40, 10}));

    Get<LayoutElement>("a").SetPreferredHeight(50);
    RunFrames();
    EXPECT_EQ(PlaceOf("b").y, 50);
}

/// Calls `onRectChanged` when the size of its node has changed. The test uses this to change the size of another node
/// during the layout.
struct Listener : UIComponent {
    void OnRectChanged() override {
        // The callback is assigned only after the component has been added, so it can still be
        // empty here.
        if (onRectChanged)
            onRectChanged();
    }

    std::function<void()> onRectChanged;
};

TEST_F(LayoutTest, WhatChangesDuringOrBetweenLayoutsEndsAsAFullLayoutWould) {
    Show(R"(<RectTransform width="200"/><VerticalLayoutGroup/><ContentSizeFitter verticalFit="preferred"/>
        <Node name="first"><LayoutElement preferredHeight="10"/></Node>
        <Node name="card"><HorizontalLayoutGroup/>
          <Node name="inner"><VerticalLayoutGroup/><Node name="leaf"><LayoutElement minHeight="10"/></Node></Node>
        </Node>
        <Node name="last"><LayoutElement preferredHeight="10"/></Node>)");
    // The height of `first` follows that of `last`, which is laid out after it, so a layout pass
    // makes part of its own result outdated. This settles, because `first` moves `last` but does
    // not change its height.
    NodeNamed("last").AddComponent<Listener>()->onRectChanged = [&] {
        Get<LayoutElement>("first").SetPreferredHeight(Get<RectTransform>("last").Height() * 2);
    };
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"a listener changes a neighbour", [&] { Get<LayoutElement>("last").SetPreferredHeight(50); }},
        {"a group goes before its children are laid out",
         [&] {
             Get<LayoutElement>("leaf").SetMinHeight(70);
             Get<HorizontalLayoutGroup>("card").SetEnabled(false);
         }},
    };
    const auto places = [&] {
        std::vector<Rect> all;
        for (const char* name : {"first", "card", "inner", "leaf", "last"})
            all.push_back(PlaceOf(name));
        return all;
    };
    for (const auto& [name, change] : changes) {
        change();
        RunFrames();
        // The places are copied before the forced rebuild, which would overwrite them. The changes
        // add up: the checks after the loop need `last` at 50, which makes `first` 100 high, as
        // well as the leaf at 70.
        const std::vector<Rect> incremental = places();
        LayoutRebuilder::ForceRebuild(Get<RectTransform>("root"));
        EXPECT_EQ(incremental, places()) << name;
    }
    EXPECT_EQ(PlaceOf("first").height, 100);
    EXPECT_EQ(PlaceOf("leaf").height, 70);
}

TEST_F(LayoutTest, GridsWrapByWidthColumnsOrRows) {
    // Each grid has five cells in a width of 120. Three columns take 3 * 30 + 2 * 10 = 110, so
    // centring them starts the second row at x 5. One column puts the fourth cell at 3 * (20 + 10)
    // = 90. With two rows the cells fill column after column, so the fourth is the lower one of
    // the second column.
    const struct {
        std::string fields;
        Rect fourth;
        float height;
    } cases[] = {
        {"align='top'", {5, 30, 30, 20}, 50},
        {"constraint='fixed_column_count' constraintCount='1'", {0, 90, 30, 20}, 140},
        {"constraint='fixed_row_count' constraintCount='2'", {40, 30, 30, 20}, 50},
    };
    std::string content;
    for (const auto& each : cases) {
        // The fields serve both as attributes and as the node's name, which is why they use single
        // quotes inside the double-quoted name.
        content += Format(R"(<Node name="{0}"><RectTransform width="120"/><ContentSizeFitter verticalFit="preferred"/>
            <GridLayoutGroup cellSize="30 20" spacing="10" {0}/>{1}{1}{1}<Node name="4 {0}"><RectTransform/></Node>{1}</Node>)",
                          each.fields, "<Node><RectTransform/></Node>");
    }
    Show(content);
    for (const auto& [fields, fourth, height] : cases) {
        EXPECT_EQ(PlaceOf("4 " + fields), fourth) << fields;
        EXPECT_EQ(Get<RectTransform>(fields).Height(), height) << fields;
    }
}

TEST_F(LayoutTest, AspectFittersFollowTheirParent) {
    Show(R"(<RectTransform/>
        <Node name="inside"><AspectRatioFitter aspectMode="fit_in_parent" aspectRatio="2"/></Node>
        <Node name="around"><AspectRatioFitter aspectMode="envelope_parent" aspectRatio="2"/></Node>)");
    Get<RectTransform>("root").SetSizeDelta({400, 100});
    RunFrames();

    // In a parent of 400 by 100, a ratio of 2 fits inside as 200 by 100, with 100 free on either
    // side. To cover the parent it needs 400 by 200, which sticks out by 50 above and below.
    EXPECT_EQ(PlaceOf("inside"), (Rect{100, 0, 200, 100}));
    EXPECT_EQ(PlaceOf("around"), (Rect{0, -50, 400, 200}));
}

} // namespace
} // namespace Engine
