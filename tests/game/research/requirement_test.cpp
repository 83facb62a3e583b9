/*
 * Checks how a requirement is named, and how the costs of one level become a list for display and
 * a dictionary for sending, all on objects parsed from short JSON texts.
 */
#include "game/common/records/reward.h"
#include "game/research/model/requirement_extension.h"
#include "runtime/fields.h"
#include "tests/game/harness/writable.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;

TEST(Requirement, IsNamedWithItsLevelOnlyWhenItHasSeveral) {
    const auto requirement = FromJson<Ref<Requirement>>(R"({"name": "Naps", "levels": {"2": {}, "1": {}}})");
    EXPECT_EQ(RequirementExtension::GetName(*requirement, 1), "Naps Lv. 1");
    EXPECT_THAT(RequirementExtension::GetLevelAttributeMap(*requirement).Keys(), ElementsAre(1, 2));
    // Only level 1 remains after this, so the same call must now leave out the level number.
    Writable(*requirement).levels.Remove(2);
    EXPECT_EQ(RequirementExtension::GetName(*requirement, 1), "Naps");
}

TEST(RequirementLevel, ListsWhatItCostsButSendsEveryResource) {
    const auto level = FromJson<Ref<RequirementLevel>>(R"({"cost_counter_unit": {"9": 2, "4": 1}, "cost_res3": 50})");
    std::vector<std::string> listed;
    for (const Ref<Reward>& cost : RequirementLevelExtension::GetCostsAsRewardList(*level))
        listed.push_back(cost->ToString());
    // Costs of zero are missing here, while the dictionary below keeps them as 0 for each
    // resource.
    EXPECT_THAT(listed, ElementsAre("(RESOURCE, 3, 50)", "(ITEM, 9, 2)", "(ITEM, 4, 1)"));
    EXPECT_EQ(ToJson(RequirementLevelExtension::GetCostsAsRewardDict(*level)),
              R"({"2":{"1":0,"2":0,"3":50,"4":0},"3":{"9":2,"4":1}})");
}

} // namespace
} // namespace Pellory
