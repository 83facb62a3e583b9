/*
 * Fills the context of an attribute query with the entries that limited rules are compared with.
 * The methods write straight into the caller's dictionary and can be combined in any order, since
 * their keys differ.
 */
#include "game/common/attributes/attribute_context_utils.h"

#include "game/core/split_tests/experiment_store.h"

namespace Pellory {

void AttributeContextUtils::AddBiomeContext(int64_t biomeId, const DictionaryRef& context) {
    context.Set("biome_id", biomeId);
}

void AttributeContextUtils::AddRewardTypeContext(RewardType rewardType, const DictionaryRef& context) {
    // Types other than RESOURCE and ITEM keep this general name, so rules limited to "resource"
    // don't match them.
    const char* typeName = "reward";
    if (rewardType == RewardType::RESOURCE)
        typeName = "resource";
    else if (rewardType == RewardType::ITEM)
        typeName = "item";
    context.Set("reward_type", typeName);
}

void AttributeContextUtils::AddRewardIdContext(int64_t rewardId, const DictionaryRef& context) {
    context.Set("reward_id", rewardId);
}

void AttributeContextUtils::AddUserSplitTestsContext(const DictionaryRef& context) {
    const ExperimentStore* experiments = ExperimentStore::TryInstance();
    if (!experiments)
        return;
    // A test named "x" gets the key "split_test:x".
    for (const auto& [key, test] : experiments->userSplitTests)
        context.Set("split_test:" + test->name, UserSplitTestExtension::GetEffectiveVariation(*test));
}

} // namespace Pellory
