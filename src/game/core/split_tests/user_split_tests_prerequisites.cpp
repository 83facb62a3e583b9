/*
 * Makes split test variations available to prerequisites: the factory looks them up by test name,
 * and the driver watches the store's tests for changes.
 */
#include "game/core/split_tests/user_split_tests_prerequisites.h"

#include "game/core/split_tests/experiment_store.h"

namespace Pellory {
namespace {

// Only the operand's presence counts, so 0, the control variation, is accepted.
bool HasTestAndVariation(const BasicPrerequisite& leaf) {
    return !leaf.prerequisiteIdString.empty() && leaf.operand;
}

} // namespace

std::string UserSplitTestsPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    return HasTestAndVariation(leaf) ? Format("{0} Variation {1}", leaf.prerequisiteIdString, *leaf.operand) : "";
}

// Returns the player's current variation, not the one that the prerequisite asks for.
int64_t UserSplitTestsPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    return HasTestAndVariation(leaf) ? ExperimentStoreUtils::GetSplitTestVariation(leaf.prerequisiteIdString) : 0;
}

PrerequisiteEvalResult UserSplitTestsPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    // A test that is unknown or not running is evaluated as variation 0.
    return rule.EvalByIdString(&ExperimentStoreUtils::GetSplitTestVariation);
}

ExperimentPrerequisiteDriver::ExperimentPrerequisiteDriver(ExperimentStore& store)
    : AbstractPrerequisiteDriver(store, {UserSplitTestsPrerequisiteGroupFactory::group}) {}

void ExperimentPrerequisiteDriver::Setup() {
    Watch(observedStore->userSplitTests);
}

} // namespace Pellory
