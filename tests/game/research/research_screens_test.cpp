/*
 * Plays through the research screens as a player would, and checks the helpers that prepare their
 * contents. The screen tests feed in tables and answers, present a view, tap and let time pass,
 * and then look at the shown texts and at the calls that wait for an answer. Time moves on through
 * explicit steps, so animations and countdowns can be caught halfway. The tests near the start
 * check value formatting, the routing of the tree's lines and the cell lists by themselves. Many
 * later ones cover refusals, repeated taps, broken tables and views that are left too early.
 */
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "game/common/attributes/attribute_view_extensions.h"
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"
#include "game/common/ui/prerequisites/prerequisite_widget_data_factory.h"
#include "game/common/ui/prerequisites/ui_prerequisite_service.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/march/resource_node_utils.h"
#include "game/realm/ui/march/world_pve_utils.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "game/research/records/requirement.h"
#include "game/research/ui/requirement_cheat_provider.h"
#include "game/research/ui/tree/research_tree_layout.h"
#include "game/research/ui/ui_requirement_service.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "observation/prerequisites/set_prerequisite.h"
#include "runtime/codec.h"
#include "runtime/text.h"
#include "tests/game/harness/answers.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/widgets/widget_model.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;

const ViewLayerPair listView{"Research/ResearchListDialog", "dialog"};
const ViewLayerPair treeView{"Research/ResearchCategoryDialog", "sub_dialog"};
const ViewLayerPair upgradeView{"Research/ResearchTierupPopup", "sub_dialog"};

/// Returns one line for each cell, with the values that the cell has for these keys.
std::vector<std::string> Lines(const ListRef& cells, std::initializer_list<const char*> keys) {
    std::vector<std::string> lines;
    for (const Value& cell : cells) {
        std::string& line = lines.emplace_back();
        for (const char* key : keys) {
            // A missing key adds neither text nor bar, so a cell with none of the keys gives an
            // empty line. An empty text still adds its bar, as in "Energy Limit Increase||3".
            if (!cell.Get(key).IsNull())
                line += (line.empty() ? "" : "|") + cell.Get(key).ToString();
        }
    }
    return lines;
}

Ref<PrerequisiteSet> ReadPrerequisites(std::string_view json) {
    return FromJson<Ref<PrerequisiteSet>>(json);
}

class ResearchScreensTest : public JourneyTest {
protected:
    void SetUp() override {
        // Written before the base class sets up, so that the extra view is already there for
        // whatever that starts. It gives the tests a plain place for attribute cells and for the
        // display of timed requirements.
        WriteData("views/stats.xml", R"(<Dialog title="Stats">
            <Include address="Research/TimedRequirementHud"/>
            <List key="stats" template="Common/AttributeCell"/>
          </Dialog>)");
        JourneyTest::SetUp();
    }

    // Makes the player own a requirement at this level. With seconds it also gets an expiry date,
    // and without them the key is left out.
    void ReceiveRequirement(int id, int level, std::optional<int> seconds = {}) {
        const DictionaryRef userRequirement{{"requirement_id", id}, {"level", level}, {"last_updated", Now()}};
        if (seconds)
            userRequirement["expiry_date"] = Now() + *seconds;
        Receive(DictionaryRef{{"user_requirements", DictionaryRef{{ToText(id), userRequirement}}}});
    }

    void ReceiveResearch(int id, int seconds) { Receive(Answers::Research(id, seconds, 10)); }

    size_t LitSegments() {
        // Counts by the name of the node, so renaming "Lit Line" in the view would make this 0
        // without any other sign.
        const auto rects = player.Find("Tree").GetComponentsInChildren<RectTransform>();
        return std::ranges::count_if(rects, [](const auto& rect) { return rect->Name() == "Lit Line"; });
    }
};

TEST(AttributeDisplay, EachRuleScalesAndWritesItsValue) {
    using enum AttributeDisplayRule;
    // Percentages come in hundredths of a percent, so 2500 is 25.0%, and a smaller number gets one
    // more decimal. Decimals come in ten-thousandths, so 15000 is 1.5. Rates are multiplied up
    // from seconds: 0.5 * 60 = 30 a minute and 0.25 * 3600 = 900 an hour. Times and whole numbers
    // drop their fraction instead of rounding, and a rule that the enum does not know is written
    // as a whole number.
    const std::tuple<AttributeDisplayRule, float, const char*> cases[] = {{DisplayInt, 12.9f, "12"},
                                                                          {DisplayPercent, 2500, "25.0%"},
                                                                          {DisplayPercent, 500, "5.00%"},
                                                                          {DisplayPercentSigned, 1500, "+15.0%"},
                                                                          {DisplayPercentSigned, 0, "0.00%"},
                                                                          {DisplayDecimal, 15000, "1.5"},
                                                                          {DisplayTime, 3599.9f, "59m 59s"},
                                                                          {DisplayRateMinutes, 0.5f, "30"},
                                                                          {DisplayRateHours, 0.25f, "900"},
                                                                          {DisplayUnlock, 0, "LOCKED"},
                                                                          {DisplayNothing, 5, ""},
                                                                          {AttributeDisplayRule(99), 7.5f, "7"}};
    for (const auto& [rule, value, text] : cases)
        EXPECT_EQ(AttributeDisplayRuleExtensions::ApplyRule(rule, value), text);
    // With false as the last argument, an unlock attribute shows its number instead of a word.
    EXPECT_EQ(AttributeDisplayRuleExtensions::ApplyRule(DisplayUnlock, 1.5f, false), "1.5");
}

TEST(ResearchTreeLayout, LinesTurnInTheRightGapAndGoRoundNothing) {
    const auto at = [](int id, int row, int column, bool lowHorizontal = false) {
        const auto requirement = New<Requirement>();
        requirement->id = id, requirement->row = row, requirement->column = column;
        requirement->active = true, requirement->lowHorizontal = lowHorizontal;
        return requirement;
    };
    const auto route = [&](const Ref<Requirement>& dependent, const Ref<Requirement>& prerequisite) {
        // Every layout has seven columns and a third research in row 2, column 6, which is there
        // to block the way in one of the cases.
        const ResearchTreeLayout layout({{1, dependent}, {2, prerequisite}, {3, at(3, 2, 6)}}, 7);
        const auto steps = layout.Route(*dependent, *prerequisite);
        std::string way = steps ? "" : "none";
        // A step joins two cell numbers that are counted row by row, so 7 less is one row up and 1
        // more is one column to the right. Anything else is written as L.
        for (const auto& [from, to] : steps.value_or(std::vector<ResearchTreeLayout::Step>()))
            way += to == from - 7 ? 'U' : to == from + 1 ? 'R' : 'L';
        return way;
    };

    // Two steps up make one row of researches, because a gap lies between the rows. This line goes
    // up into the gap, two columns left, and up again to the prerequisite.
    EXPECT_EQ(route(at(1, 2, 3), at(2, 1, 1)), "ULLU");
    // Two rows apart means four steps up. The line normally turns in the upper gap, after three of
    // them. With lowHorizontal it turns in the lower gap, after the first.
    EXPECT_EQ(route(at(1, 3, 1), at(2, 1, 2)), "UUURU");
    EXPECT_EQ(route(at(1, 3, 1, true), at(2, 1, 2)), "URUUU");
    EXPECT_EQ(route(at(1, 1, 1, true), at(2, 1, 3)), "RR");
    // The third research is straight above the start. The line is given up rather than led around
    // it.
    EXPECT_EQ(route(at(1, 3, 6), at(2, 1, 6)), "none") << "blocked";
    EXPECT_EQ(route(at(1, 1, 1), at(2, 2, 1)), "none") << "lower";
    EXPECT_EQ(route(at(1, 1, 1), at(2, 1, 9)), "none") << "outside";
}

TEST_F(ResearchScreensTest, AttributeListsJoinSortAndLeaveOutWhatIsNotShown) {
    using Factory = AttributeWidgetDataFactory;
    const AttributeValues now{{"status", 5}, {"townhall_level", 2}, {"unknown", 1}, {"wits_addition", 1}};
    const AttributeValues next{{"pve_energy_cap_addition", 30000}, {"wits_addition", 2}};

    // An attribute that is missing on one side counts as 0 there. The value 30000 is written as 3,
    // and two of the names in the first map get no cell.
    EXPECT_THAT(Lines(Factory::PopulateAttributeList(now, next), {"attribute_name", "current_value", "next_value"}),
                ElementsAre("Status|5|0", "Wits|1|2", "Energy Limit Increase|0|3"));

    const ListRef diff;
    Factory::PopulateAttributesDiffWidgetData(diff, now, next, false);
    // This list treats gaps differently: without a next value the current one is repeated and not
    // enabled, and without a current value its text is empty. The arrow needs both, so only Wits
    // has one.
    EXPECT_THAT(Lines(diff, {"name", "current_value", "next_value", "next_value_enable", "next_value_arrow_enable"}),
                ElementsAre("Status|5|5|False|False", "Wits|1|2|True|True", "Energy Limit Increase||3|True|False"));

    EXPECT_THAT(
        Lines(Factory::GetAttributesWidgetData(now, false, true, true), {"reuse_identifier", "category", "name"}),
        ElementsAre("header|Razezes", "attribute|Wits", "footer|Razezes", "header|Home", "attribute|Status",
                    "footer|Home"));
}

TEST_F(ResearchScreensTest, AValueCountsUpAndGoesOnFromWhereItIsWhenItsTargetChanges) {
    const auto model = Present({"Stats", "dialog"})->GetComponent<WidgetModel>();
    const auto countUp = [&](float from, float to) {
        const ListRef cells = AttributeWidgetDataFactory::PopulateAttributeList(
            {{"status", to}}, {}, AttributeValues{{"status", from}}, true);
        model->UpdateData({{"stats", cells}});
    };
    // Relies on the value being the last text on the screen. A text that is no number would leave
    // nothing to dereference.
    const auto shown = [&] { return *TryParse<int>(player.ShownTexts().back()); };

    countUp(100, 200);
    player.Advance(0.5);
    // A count takes about a second, so after half of it the label is about halfway between 100 and
    // 200.
    EXPECT_NEAR(shown(), 150, 10);
    countUp(0, 350);
    player.Advance(0.5);
    // The label stood near 150 when its target changed, and half of the way from there to 350 is
    // 250. Had it gone back to the new start of 0, it would now show about 175, which is outside
    // the tolerance.
    EXPECT_NEAR(shown(), 250, 20);
    player.Advance(1);
    EXPECT_EQ(shown(), 350);
    countUp(0, 350);
    EXPECT_EQ(shown(), 350) << "a refresh does not put the label back to its start";
}

TEST_F(ResearchScreensTest, ALabelThatDoesNotCountStillShowsItsOwnAttribute) {
    const auto model = Present({"Stats", "dialog"})->GetComponent<WidgetModel>();
    const auto shownAfter = [&](const char* attribute, float from, float to) {
        model->UpdateData({{"stats", AttributeWidgetDataFactory::PopulateAttributeList(
                                         {{attribute, to}}, {}, AttributeValues{{attribute, from}}, true)}});
        // This is longer than a count takes, so the text that is read is the final one.
        player.Advance(1.5);
        return player.ShownTexts().back();
    };

    EXPECT_EQ(shownAfter("status", 5, 0), "0") << "a new label's target is 0 already";
    EXPECT_EQ(shownAfter("status", 0, 500), "500");
    // The target is 500 just as before, so a label that compared only numbers would keep the text
    // "500". The new attribute has to change the wording by itself.
    EXPECT_EQ(shownAfter("research_speed", 0, 500), "+5.00%") << "the cell is reused";
}

TEST_F(ResearchScreensTest, NestedRulesBecomeHeadingsAndConditions) {
    using enum PrerequisiteWidgetDataFactory::PrerequisiteCellType;
    ReceiveRequirement(301, 1);
    // The requirement 301 is met, and the rules name it last, behind a nested group and the unmet
    // 302. This makes the order of the cells below visible.
    const auto rules = ReadPrerequisites(R"({"requirements": {"all": [
        {"all": [{"any": [{"ge": ["304", 1]}, {"all": [{"ge": ["305", 1]}]}]}, {"ge": ["303", 1]}]},
        {"ge": ["302", 1]}, {"ge": ["301", 1]}]}})");
    const ListRef cells = PrerequisiteWidgetDataFactory::Populate(
        {}, rules, {BASIC_PREREQUISITE, SET_PREREQUISITE, TEXT_PREREQUISITE}, false);

    // Within a group, the plain conditions come before the nested groups, and the met 301 comes
    // before the unmet 302, whatever the order in the JSON. The empty line is a cell that has none
    // of the three keys.
    EXPECT_THAT(Lines(cells, {"content", "prerequisite_name", "prerequisite_met"}),
                ElementsAre("All of the following", "Lv 1 Study Habits|True", "Lv 1 Power Tools|False",
                            "And all of the following", "Lv 1 Power Naps|False", "", "Or any ONE of the following",
                            "Lv 1 Guest Bed|False", "Or all of the following", "Lv 1 Second Desk|False"));
    EXPECT_EQ(cells[1].Get("cell_identifier"), "prerequisite_basic_research");
    // This flag is about the whole set of rules, so it is false even in the cell whose own
    // condition is met.
    EXPECT_EQ(cells[1].Get("overall_met"), false);
    // In the game, these prerequisites are part of the tables, which other code uses, too. So creating the cells must
    // not change them.
    const auto root = rules->prerequisites.At("requirements").As<SetPrerequisite>();
    // Sorting the conditions in place would have moved a plain one to the front.
    EXPECT_TRUE(root->prerequisites.front().Is<SetPrerequisite>());
}

TEST_F(ResearchScreensTest, WhatCannotStartIsExplainedAndNeverSent) {
    // Having no prerequisites counts as having met them, so no view opens.
    EXPECT_FALSE(UIPrerequisiteService::DisplayViewIfUnmet(nullptr, "Dancing"));
    ReceiveTables(R"({"requirements": {"999": {"id": 999, "type": 1, "active": true, "invisible": true, "max_level": 1,
                                               "name": "Word of the Ball", "levels": {"1": {}}}}})");
    // Neither rule has a name to show: the first group is unknown, and the second one asks for an
    // invisible requirement. The view must still open, with a general text about the locked thing.
    for (const char* unnamed :
         {R"({"from_a_newer_client": {"ge": ["1", 1]}})", R"({"requirements": {"ge": ["999", 1]}})"}) {
        EXPECT_TRUE(UIPrerequisiteService::DisplayViewIfUnmet(ReadPrerequisites(unnamed), "Dancing"));
        player.WaitFor("You'll unlock this later: Dancing");
        player.Tap("Okay");
    }

    Receive(Answers::Land(1, 2));
    ReceiveRequirement(303, 2);
    // The requirement 303 is owned at level 2, so the attempt is for level 3, and the text names
    // that level. The tables have no entry for 4242.
    const std::pair<int, const char*> cases[] = {{302, "Research Needed"},
                                                 {303, "Unlock Lv 3 Power Naps with Lv 3 Living Room."},
                                                 {101, "Locked"},
                                                 {4242, "This research is no longer available."}};
    for (const auto& [id, text] : cases) {
        UIRequirementService::StartResearch(id, "", "", "");
        player.WaitFor(text);
        if (id == 302) {
            player.Tap("Go to Research");
            EXPECT_TRUE(player.Sees("Locked")) << "research itself is still folded";
        }
        // Without this, a view left by one case could cover the next one or already contain its
        // text.
        CloseAllViews();
    }
    // All four attempts were stopped on the device, so no call may be waiting.
    EXPECT_THAT(UntakenCalls(), ElementsAre());
}

TEST_F(ResearchScreensTest, ALineFillsStepByStepWhileTheTreeIsOpenAndAtOnceAfterwards) {
    Present(treeView, {3});
    EXPECT_EQ(LitSegments(), 0u);
    ReceiveRequirement(301, 1);
    // The first of the seven segments is lit as soon as the answer arrives, and the others need
    // time.
    EXPECT_EQ(LitSegments(), 1u);
    player.Advance(3);
    EXPECT_EQ(LitSegments(), 7u);

    player.PressBack();
    Present(treeView, {3});
    // There is no further Advance after reopening, so a line that started over would still be
    // incomplete here.
    EXPECT_EQ(LitSegments(), 7u);
}

TEST_F(ResearchScreensTest, ARefusedCompletionLeavesBothScreensUsable) {
    // With 0 seconds the research is over at once and waits for the player to complete it.
    ReceiveResearch(301, 0);
    for (const ViewLayerPair& view : {listView, upgradeView}) {
        Present(view, {301});
        // The second round shows that a refusal gives the button back. If the first attempt left
        // it blocked, this tap would send nothing.
        for (int attempt = 0; attempt < 2; ++attempt) {
            player.Tap("Complete");
            player.Advance(3);
            ExpectCall("game/requirement/complete_research/", {{"research_id", 301}, {"level", 1}}).Refuse("Not yet");
            player.WaitFor("Not yet");
            player.Tap("Okay");
        }
        player.Tap("Close");
    }
}

TEST_F(ResearchScreensTest, NothingIsMissingOnceAResearchIsPaid) {
    Present(upgradeView, {301});
    EXPECT_TRUE(player.Sees("0 / 50"));
    ReceiveResearch(301, 60);
    // Once the research runs, its cost is no longer compared with what the player owns, so the
    // plain amount replaces the pair.
    EXPECT_TRUE(player.Sees("50") && !player.Sees("0 / 50"));
}

TEST_F(ResearchScreensTest, ASecondTapDoesNotPayForASpeedupAgain) {
    ReceiveResearch(301, 60);
    const auto speedUp = [] { UIRequirementService::CompleteResearchWithPoints(301, nullptr); };
    for (int attempt = 0; attempt < 2; ++attempt) {
        speedUp();
        // The first call has no answer yet, so this one must be dropped. Only one call is taken
        // below, and none may remain.
        speedUp();
        // The refusal ends the waiting, so the next round must be able to send a call again.
        TakeCall("game/requirement/complete_research_with_points/").Refuse("Not yet");
        EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
    }
}

TEST_F(ResearchScreensTest, TwoCellsMayLeaveTheListAtOnce) {
    ReceiveResearch(301, 0);
    ReceiveResearch(201, 0);
    Present(listView);
    // Both taps come before any time passes, so the two cells are on their way out together.
    player.TapInCell("Study Habits", "Complete");
    player.TapInCell("Odd Jobs", "Complete");
    for (const int id : {301, 201}) {
        player.Advance(3);
        // The calls are expected in the order of the taps, each with its own id. A cell that took
        // over the data of its neighbour would fail here.
        ExpectCall("game/requirement/complete_research/", {{"research_id", id}, {"level", 1}}).Answer();
        ReceiveRequirement(id, 1);
    }
    EXPECT_FALSE(player.Sees("Complete"));
}

TEST_F(ResearchScreensTest, WhatWasCompletedIsSoAlthoughTheListIsLeftAtOnce) {
    ReceiveResearch(301, 0);
    Present(listView);
    player.Tap("Complete");
    // The player leaves before any time has passed. The call must still go out within the next
    // three seconds, and only once.
    player.PressBack();
    player.Advance(3);
    ExpectCall("game/requirement/complete_research/", {{"research_id", 301}, {"level", 1}}).Answer();
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
}

TEST_F(ResearchScreensTest, AResearchThatEndsOnItsWayOutLeavesTheOthersInTheList) {
    ReceiveResearch(301, 0);
    ReceiveResearch(201, 0);
    Present(listView);
    player.TapInCell("Study Habits", "Complete");
    // At this moment the cell is still leaving. The answer that follows ends the same research
    // from outside, so its cell loses its data in the middle of the animation.
    player.Advance(0.9);
    ReceiveRequirement(301, 1);
    player.Advance(3);
    EXPECT_FALSE(player.Sees("Study Habits"));
    // The remaining cell must still react to a tap and send its own id.
    player.TapInCell("Odd Jobs", "Complete");
    player.Advance(3);
    ExpectCall("game/requirement/complete_research/", {{"research_id", 201}, {"level", 1}}).Answer();
}

TEST_F(ResearchScreensTest, ABadLevelCostsOnlyItsOwnRow) {
    // Level 2 is null, level 3 lies above max_level, and the levels are not in order. Level 1 has
    // one reward of a type that can't be shown and one that can, so the good reward must survive
    // the bad one.
    ReceiveTables(R"({"requirements": {"777": {"id": 777, "type": 2, "category": 3, "name": "Knots", "max_level": 1,
        "active": true, "row": 9, "column": 1, "widget_data": {"main_icon_address": "Research/Icons/GuestBed"},
        "levels": {"2": null, "3": {"cost_res1": 5}, "1": {"cost_res1": 5,
          "rewards": [{"reward_type": 100, "reward_id": 1, "amount": 1},
                      {"reward_type": 2, "reward_id": 1, "amount": 70}]}}}}})");
    Present(treeView, {3});
    EXPECT_TRUE(player.Sees("Study Habits"));
    Present(upgradeView, {777});
    EXPECT_TRUE(player.Sees("Cost"));
    player.Tap("Rewards");
    EXPECT_TRUE(player.Sees("×70"));
    // This also accepts an empty list: it limits which errors may be logged but does not demand
    // one.
    EXPECT_THAT(log.TakeErrors(), testing::Each(testing::HasSubstr("Unsupported reward type!CUSTOM_REWARD_GROUP")));

    // The player reaches level 1, which is the highest one according to "max_level". So the view must show no cost,
    // although the tables also contain a level 3.
    ReceiveRequirement(777, 1);
    player.Settle();
    EXPECT_FALSE(player.Sees("Cost"));
}

TEST_F(ResearchScreensTest, TheGlowOfASpecialResearchLeavesItsPictureToBeSeen) {
    ReceiveTables(R"({"requirements": {"777": {"id": 777, "type": 2, "category": 3, "max_level": 1, "levels": {"1": {}},
        "widget_data": {"is_special": true, "main_icon_address": "Research/Icons/GuestBed"}}}})");
    ReceiveResearch(777, 0);
    const auto images = Present(upgradeView, {777})->Node().GetComponentsInChildren<Image>();
    const auto glow = std::ranges::find_if(images, [](const auto& image) { return image->Name() == "Glow"; });
    // The image is dereferenced below, so the test has to stop here if the view has no glow.
    ASSERT_NE(glow, images.end());

    player.Tap("Complete");
    TakeCall("game/requirement/complete_research/").Answer();
    float brightest = 0;
    // A hundred steps of 0.05 seconds cover five seconds. The small steps catch a peak that a
    // single long one would jump over.
    for (int step = 0; step < 100; ++step) {
        player.Advance(0.05);
        brightest = std::max(brightest, (*glow)->GetColor().a);
    }
    EXPECT_GT(brightest, 0.9f);
    // The glow must end fully transparent, or it would go on covering the picture.
    EXPECT_EQ((*glow)->GetColor().a, 0);
}

TEST_F(ResearchScreensTest, ScreensSurviveAResearchThatTheTablesLose) {
    ReceiveResearch(301, 600);
    Present(listView);
    Present(treeView, {3});
    Present(upgradeView, {301});
    // A null entry takes the research out of the tables while it is running and while three views
    // that use it are open.
    ReceiveTables(R"({"requirements": {"301": null}})");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(testing::HasSubstr("Has null entry")));
    // The research is received again after its table entry is gone, so the views have to update
    // for an id that they can't look up.
    ReceiveResearch(301, 500);
    player.WaitFor("This research is no longer available.");
    player.Tap("Close");
    EXPECT_TRUE(player.Sees("Power Tools"));
    EXPECT_FALSE(player.Sees("Study Habits"));
}

TEST_F(ResearchScreensTest, ATimedSlotIsShownUntilItRunsOut) {
    // Requirement 901 lasts 30 seconds and brings a second slot for that time.
    ReceiveRequirement(901, 1, 30);
    ReceiveResearch(301, 600);
    Present(listView);
    player.Advance(1);
    player.SaveScreenshot("research_two_slots");
    // One research is running already, so this recommendation depends on the borrowed slot.
    EXPECT_TRUE(player.Sees("RECOMMENDED"));
    player.Tap("Speed Up");
    ExpectCall("game/requirement/complete_research_with_points/", {{"research_id", 301}, {"level", 1}}).Answer("{}");

    Present({"Stats", "dialog"});
    player.Tap("Active Boost");
    EXPECT_TRUE(player.Sees("Borrowed Desk"));
    EXPECT_TRUE(player.Sees("Research More Things at the Same Time"));
    player.SaveScreenshot("research_boosts");
    // Together with the second that passed above, this makes 32 seconds, which is more than the 30
    // of the slot. Its entry must go while the view is open, and the button that led there must go
    // as well.
    player.Advance(31);
    EXPECT_FALSE(player.Sees("Borrowed Desk"));
    player.PressBack();
    EXPECT_FALSE(player.Sees("Active Boost"));
}

// Plays the part of the person who chooses from a list. It answers at once, inside the call that
// shows the options, so the test needs no waiting. The other functions do nothing, because this
// test does not use them.
struct ChoosingTester : Object, ICheatDebugUIManager {
    void ShowTextEntry(const std::string&, const std::string&, const std::string&,
                       Completion<void(const std::optional<std::string>&)>, const std::string&) override {}
    void ShowStringListSelection(const std::string&, const std::vector<std::string>& options,
                                 Completion<void(const std::string&)> onSelect, bool, bool) override {
        // Takes the second option and keeps its text for the check below. A list with fewer than
        // two options would throw here.
        onSelect(chosen = options.at(1));
    }
    void AddArgumentHandlers(const CheatArgumentHandlers&) override {}
    void AddChatCheats(const std::vector<ChatCheatListEntry>&) override {}

    std::string chosen;
};

TEST_F(ResearchScreensTest, ACheatGetsTheIdOfTheChosenResearch) {
    const auto tester = New<ChoosingTester>();
    const auto provider = New<RequirementCheatProvider>();
    provider->SetUIManager(tester);
    std::string command;
    // The placeholder R occurs twice, and both places must get the id, so "give R R" becomes "give
    // 302 302". The id stands at the end of the option's text.
    provider->ArgumentHandlers().At("ChooseResearch")("give R R", "R",
                                                      [&](const std::string& text) { command = text; });
    EXPECT_EQ(tester->chosen, "Home Improvement/Power Tools (2,2) ---- 302");
    EXPECT_EQ(command, "give 302 302");
}

TEST_F(ResearchScreensTest, ConditionsThatNobodyCanNameCostOnlyThemselves) {
    // Only the last of the three conditions has a name that can be shown. One group is unknown,
    // and the other compares the avatar with a value.
    ReceiveTables(R"({"requirements": {"777": {"id": 777, "type": 2, "category": 3, "name": "Knots", "max_level": 1,
        "active": true, "widget_data": {"main_icon_address": "Research/Icons/GuestBed"},
        "levels": {"1": {"cost_res1": 5, "prerequisites": {"from_a_newer_server": {"ge": ["1", 1]},
            "user_meta": {"eq": ["avatar_id", "99"]}, "requirements": {"ge": ["301", 1]}}}}}}})");
    Present(upgradeView, {777});
    // The title, the condition that can be named and the cost must all be there despite the other
    // two.
    EXPECT_THAT(player.ShownTexts(), testing::IsSupersetOf({"Knots", "Lv 1 Study Habits", "Cost"}));
    log.TakeErrors(); // Two of these prerequisite groups can't be observed.
}

TEST_F(ResearchScreensTest, AWithdrawnResearchLeavesNoTrace) {
    // This entry claims the row and column where Power Tools stands, so laying it out although it
    // is inactive would set two researches against each other in one cell.
    ReceiveTables(R"({"requirements": {"777": {"id": 777, "type": 2, "category": 3, "name": "Knots", "max_level": 1,
        "active": false, "row": 2, "column": 2, "levels": {"1": {}}}}})");
    EXPECT_FALSE(RequirementUserDataUtils::ExistsActionableRequirement(RequirementType::RESEARCH));
    Present(treeView, {3});
    EXPECT_TRUE(player.Sees("Power Tools")) << "in its place";
    EXPECT_FALSE(player.Sees("0 / 6"));
}

TEST_F(ResearchScreensTest, ALockedJobNamesItsResearchThoughAPerkWouldOpenItToo) {
    // The attribute of this requirement would reach far enough for the job, but its type is not
    // that of a research. The text must send the player to a research, so it may not name "Pass".
    ReceiveTables(R"({"requirements": {"999": {"id": 999, "type": 1, "active": true, "max_level": 1, "name": "Pass",
        "levels": {"1": {"attributes": {"gathering_node_level_unlock": 3}}}}}})");
    const auto job = New<ResourceNode>();
    job->level = 2;
    ResourceNodeUtils::OpenResearchViewForResource(*job);
    player.WaitFor("Complete level 1 of Odd Jobs in Pellory Academy for additional Job Levels");

    // The same rule holds for rivals, which depend on another research and have their own wording.
    const auto rival = New<WorldPve>();
    rival->level = 3;
    WorldPveUtils::OpenResearchViewForPveContext(*rival);
    player.WaitFor("Complete level 1 of Group Drama in Pellory Academy for additional Rival Levels");
}

TEST_F(ResearchScreensTest, ASubscriptionThatTheAppStoreDoesNotListIsNotOffered) {
    // Both attributes belong to the same product, and both concern research slots, so this
    // subscription would be a candidate for an offer.
    ReceiveTables(
        R"({"iap_subscription_attributes": {"club": [{"product_id": "club", "attribute_key": "research_slots"},
                                                          {"product_id": "club", "attribute_key": "extra_research_slots"}]}})");
    // This names the product, but the test adds no listing from the app store for it.
    Deliver(R"({"iap_products": [{"product_id": "club"}]})");
    Deliver(Json::Write(Answers::Research(301, 600, 10)));
    // The three texts differ, so the check can tell which one was picked. With one research
    // running and no subscription to offer, it must be the second.
    UIRequirementService::StartResearch(201, "No desk", "One is taken", "All are taken");
    player.WaitFor("One is taken");
}

} // namespace
} // namespace Pellory
