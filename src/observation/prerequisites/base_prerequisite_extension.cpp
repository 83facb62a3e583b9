/*
 * Keeps one evaluator per group in a map shared by the whole process, and hands each prerequisite
 * to the evaluator of its group.
 */
#include "observation/prerequisites/base_prerequisite_extension.h"

#include "observation/prerequisites/prerequisite_group_factory.h"
#include "runtime/console.h"

namespace Nuvo {
namespace {

Dictionary<std::string, Ref<IPrerequisiteGroupFactory>> evaluatorsByGroup;

} // namespace

bool BasePrerequisiteExtension::RegisterFactory(std::string_view group, const Ref<IPrerequisiteGroupFactory>& factory) {
    return evaluatorsByGroup.TryAdd(group, factory);
}

bool BasePrerequisiteExtension::IsGroupTypeSupported(std::string_view group) {
    return evaluatorsByGroup.Contains(group);
}

PrerequisiteEvalResult BasePrerequisiteExtension::EvalPrerequisite(const Ref<BasePrerequisite>& prerequisite,
                                                                   std::string_view group) {
    const Ref<IPrerequisiteGroupFactory> evaluator = evaluatorsByGroup.Get(group);
    // Comes before the null check, so a null prerequisite is unmet in an unknown group but met in
    // a registered one.
    if (!evaluator) {
        Console::LogWarning("Unsupported prerequisite group!" + std::string(group));
        // Lists no unmet conditions, because none was evaluated.
        return {.met = false};
    }
    if (!prerequisite)
        return {.met = true};
    return evaluator->EvalPrerequisite(*prerequisite);
}

} // namespace Nuvo
