/*
 * Checks what the game can ask about research: what can start, what is complete, which research
 * gives an attribute, how an unmet rule is worded, what the badges count and how deep a chain of
 * prerequisites goes. Most tests load a small tech tree, log in and then receive answers that
 * change the player's state, asking the same queries again after each change. The order of the
 * answers matters, because each step builds on the state left by the earlier ones. The depth test
 * needs no player and works on a parsed dictionary alone.
 */
#include "game/common/records/unfolding.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/research/model/attribute_requirement_helper.h"
#include "game/research/model/requirement_badges.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "game/research/model/research_from_attribute_utils.h"
#include "game/research/records/user_requirement.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "tests/game/core/sample_world.h"
#include "tests/game/research/research_fixture.h"

namespace Pellory {
namespace {

using Availability = RequirementAttributeProccessedAvailability;
using Player = RequirementUserDataUtils;
using testing::ElementsAre;

/// The researches cost nothing. In category 1, research 3 needs research 1, and category 2 needs research 3.
/// Requirement 9 unfolds research, and requirement 8 adds a research slot.
class ResearchTreeTest : public ResearchTest {
protected:
    void SetUp() override {
        const Ref<TechTree> tables = LoadSampleWorld();
        const Value tree = Json::Parse(R"({
          "unfoldings": [{"key": "RESEARCH", "level": 1, "prerequisites": {"requirements": {"ge": ["9", 1]}}}],
          "requirement_categories": [{"type": 2, "category": 1}, {"type": 2, "category": 5},
                                     {"type": 2, "category": 2, "prerequisites": {"requirements": {"ge": ["3", 1]}}}],
          "requirements": {
            "4": {"id": 4, "type": 2, "category": 2, "active": true, "max_level": 2,
                  "levels": {"1": {"research_time": 5, "attributes": {"status": 1}}, "2": {"attributes": {"status": 2}}}},
            "3": {"id": 3, "type": 2, "category": 1, "active": true, "max_level": 1, "levels": {"1": {"research_time": 10,
                  "attributes": {"status": 1}, "prerequisites": {"requirements": {"ge": ["1", 1]}}}}},
            "1": {"id": 1, "type": 2, "category": 1, "active": true, "max_level": 2, "name": "Reading",
                  "levels": {"1": {"research_time": 60, "attributes": {"status": 1}}, "2": {"attributes": {"status": 2}}}},
            "2": {"id": 2, "type": 2, "category": 1, "active": true, "max_level": 1, "levels": {"1": {"research_time": 30}}},
            "8": {"id": 8, "type": 1, "active": true, "max_level": 1, "levels": {"1": {"attributes": {"research_slots": 1.9}}}}}})");
        // Assigns a whole new table instead of merging, so that no research of the sample world
        // remains to change the counts and orders below.
        const auto read = [&]<class Table>(Table& table, const char* key) { table = FromValue<Table>(tree.Get(key)); };
        read(*tables->unfoldings, "unfoldings");
        read(*tables->requirementCategories, "requirement_categories");
        read(*tables->requirements, "requirements");
        StartApplication();
        TechTreeStore::Instance().UpdateTechTree(tables);
        TechTreeStore::Instance().InvokeTechTreeUpdatedEvent();
        LogIn();
        ReceiveGameState("{}");
    }

    static std::vector<int> Recommended(int count) {
        std::vector<int> ids;
        for (const auto& each : RequirementTechTreeUtils::GetRecommendedRequirements(RequirementType::RESEARCH, count))
            ids.push_back(each->id);
        return ids;
    }
};

TEST_F(ResearchTreeTest, WhatCanBeStartedFollowsPrerequisitesAndSlots) {
    // Research 3 lacks its prerequisite and research 4 is in the locked category 2, so only two
    // are left although three are asked for. Research 2, which takes 30 seconds, comes before
    // research 1, which takes 60.
    EXPECT_THAT(Recommended(3), ElementsAre(2, 1));
    EXPECT_THAT(Recommended(1), ElementsAre(2));
    EXPECT_EQ(Player::GetActionableRequirementCountInCategory(1), 2);
    EXPECT_EQ(Player::GetActionableRequirementCountInCategory(2), 0);

    ReceiveResearch(2, 1, 30);
    // One running research fills the only slot, so nothing can start although research 1 has no
    // prerequisites.
    EXPECT_FALSE(Player::ExistsActionableRequirement(RequirementType::RESEARCH));
    Receive(OwnedRequirement(8, 1));
    // The attribute of requirement 8 is 1.9, but only one whole slot is added to the first one: 1
    // + 1.9 gives 2, not 3.
    EXPECT_EQ(Player::GetResearchSlotCount(), 2);
    EXPECT_THAT(Recommended(3), ElementsAre(1));

    ReceiveResearch(1, 1, 60);
    EXPECT_THAT(Recommended(3), ElementsAre());
    EXPECT_EQ(Player::GetShortestOngoingResearch()->researchId, 2);
    // Research 2 was received first, yet index 0 is research 1, so the index does not follow the
    // order of arrival. An index below 0 or past the end gives null.
    EXPECT_EQ(Player::GetOngoingResearchAtIndex(0)->researchId, 1);
    EXPECT_FALSE(Player::GetOngoingResearchAtIndex(2));
    EXPECT_FALSE(Player::GetOngoingResearchAtIndex(-1));
}

TEST_F(ResearchTreeTest, EverythingIsCompleteOnceEachResearchIsAtItsTop) {
    for (const int id : {1, 2, 3, 4})
        Receive(OwnedRequirement(id, 1));
    // Researches 2 and 3 have reached their max_level of 1, but research 1 is at level 1 of 2 and
    // does not count yet.
    EXPECT_EQ(Player::GetRequirementCompletionCountForCategory(1), 2);
    Receive(OwnedRequirement(1, 2));
    // Research 4 is still at level 1 of 2. Requirement 8 is never received here, but it has
    // another type and so does not stand in the way.
    EXPECT_FALSE(Player::CompletedAllResearches());
    Receive(OwnedRequirement(4, 2));
    EXPECT_TRUE(Player::CompletedAllResearches());
}

TEST_F(ResearchTreeTest, AnAttributeLeadsToTheMostAvailableResearch) {
    std::vector<std::tuple<int, int, int, Availability>> found;
    for (const auto& each : ResearchFromAttributeUtils::GetProcessedRequirementsForAttributeGroup("status"))
        found.emplace_back(each.requirementId, each.level, each.depth, each.availability);
    // Each tuple is id, level, depth and availability. Research 1 gives the attribute at both
    // levels but appears once. Research 3 has depth 1 through research 1, while research 4 has
    // depth 0, because its prerequisite belongs to the category and not to the level.
    EXPECT_THAT(found, ElementsAre(std::tuple(4, 1, 0, Availability::TreeLocked),
                                   std::tuple(3, 1, 1, Availability::PrerequisitesUnmet),
                                   std::tuple(1, 2, 0, Availability::PrerequisitesMetAndCanAfford)));

    const auto first = [] {
        return ResearchFromAttributeUtils::GetFirstProcessedRequirementForAttributeGroup("status");
    };
    Receive(OwnedRequirement(1, 1));
    // Level 1 of research 1 also opens research 3, yet level 2 of research 1 is still the first
    // result.
    EXPECT_EQ(first()->requirementId, 1);
    Receive(OwnedRequirement(1, 2));
    EXPECT_EQ(first()->requirementId, 3);
    Receive(OwnedRequirement(3, 1));
    Receive(OwnedRequirement(4, 2));
    // All researches that give this attribute are now at their highest level, so there is nothing
    // left to lead to.
    EXPECT_FALSE(first());
}

TEST_F(ResearchTreeTest, AnUnmetRuleNamesTheResearch) {
    const char* group = "requirements";
    const auto describe = [&](const char* json) {
        // Takes the first unmet rule of the group. A rule that is met would leave nothing to read
        // here, so each text passed in must be unmet.
        const auto leaf = FromJson<Ref<PrerequisiteSet>>(json)->Eval().unmetBasicPrerequisites.At(group).at(0);
        return Format("{0}|{1}|{2}", BasicPrerequisiteExtension::GetPrerequisiteName(*leaf, group),
                      BasicPrerequisiteExtension::GetPrerequisiteGroupName(*leaf, group),
                      BasicPrerequisiteExtension::GetPrerequisiteValue(*leaf, group));
    };
    Receive(OwnedRequirement(1, 1));
    EXPECT_EQ(describe(R"({"requirements": {"ge": ["1", 2]}})"), "Lv 2 Reading|research|1");
    EXPECT_EQ(describe(R"({"requirements": {"ge": ["77", 2]}})"), "Unknown Requirement||0");
}

TEST_F(ResearchTreeTest, BadgesShowFreeSlotsAndFinishedResearchOnceUnfolded) {
    const auto node = SceneNode::Create("Badge");
    const auto mark = node->AddComponent<ActionableRequirementBadgeDataSource>();
    const auto menu = node->AddComponent<ResearchTimerMenuButtonBadgeDataSource>();
    mark->requirementType = RequirementType::RESEARCH;
    mark->StartObserving();
    menu->StartObserving();
    const auto counts = [&] { return std::pair(mark->GetCount(), menu->GetCount()); };

    Receive(OwnedRequirement(8, 1));
    // Two slots are open and two researches could start, but both badges stay at 0 until
    // requirement 9 arrives.
    EXPECT_EQ(counts(), std::pair(0, 0));
    Receive(OwnedRequirement(9, 1));
    // The mark is 1 although researches 1 and 2 could both start, while the menu button counts
    // both open slots.
    EXPECT_EQ(counts(), std::pair(1, 2));
    ReceiveResearch(1, 1, 60);
    EXPECT_EQ(counts(), std::pair(1, 1));
    ReceiveResearch(2, 1, 30);
    EXPECT_EQ(counts(), std::pair(0, 0));
    // No answer arrives from here on, so the badges must notice the end of a research from the
    // time alone. After 31 seconds research 2 with its 30 is over, and after 62 research 1 with
    // its 60 is, too.
    RunSeconds(31);
    EXPECT_EQ(counts(), std::pair(1, 1));
    RunSeconds(31);
    EXPECT_EQ(counts(), std::pair(1, 2));
}

TEST(ResearchDepth, IsTheLongestChainBelowALevelAndSurvivesACycle) {
    // The researches 1 and 2 need levels of each other. But no level needs itself, so this is no cycle. The researches
    // 3 and 4 form a cycle.
    const auto requirements = FromJson<Dictionary<int, Ref<Requirement>>>(R"({
        "1": {"type": 2, "levels": {"1": {}, "2": {"prerequisites": {"requirements": {"ge": ["2", 1]}}}, "3": {}}},
        "2": {"type": 2, "levels": {"1": {"prerequisites": {"requirements": {"ge": ["1", 1]}}},
              "2": {"prerequisites": {"requirements": {"any": [{"ge": ["77", 1]}, {"ge": ["1", 3]}]}}}}},
        "3": {"type": 2, "levels": {"1": {"prerequisites": {"requirements": {"ge": ["4", 1]}}}}},
        "4": {"type": 2, "levels": {"1": {"prerequisites": {"requirements": {"ge": ["3", 1]}}}}}})");
    AttributeRequirementHelper helper(requirements);
    // Researches 3 and 4 can't be reached from research 1, so their case below also shows that
    // GetDepth can answer for them.
    helper.ProcessDepthsForRequirement(1);
    // Each case is id, level and expected depth. Level 2 of research 1 needs research 2, which
    // needs level 1 of research 1, so its depth is 2. Level 3 has no rule but keeps that 2 from
    // the level below. Level 2 of research 2 takes the longest choice of its "any", 2 + 1 = 3, and
    // the unknown 77 does no harm. A level that does not exist has depth 0.
    const int cases[][3] = {{1, 1, 0}, {2, 1, 1}, {1, 2, 2}, {1, 3, 2}, {2, 2, 3}, {2, 9, 0}, {3, 1, 2}};
    for (const auto& [id, level, depth] : cases)
        EXPECT_EQ(helper.GetDepth(id, level), depth) << id << " at " << level;
}

} // namespace
} // namespace Pellory
