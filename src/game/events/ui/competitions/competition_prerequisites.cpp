/*
 * Answers prerequisites by scanning the competition instances in `CompetitionStore` for one that
 * belongs to the given competition and passes `passesTest`. The two subclasses differ in the test
 * and the name suffix that they hand to the base constructor.
 */
#include "game/events/ui/competitions/competition_prerequisites.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/events/model/competitions/competition_extension.h"
#include "game/events/model/competitions/competition_instance_extension.h"
#include "game/events/model/competitions/competition_store.h"

namespace Pellory {
namespace {

constexpr const char* unknownCompetition = "Unknown Competition";

// Gives null for a leaf without an id and operand, so callers must check the result before they
// read from it.
Ref<Competition> CompetitionOf(const BasicPrerequisite& leaf) {
    return leaf.HasIdAndOperand() ? TechTreeStore::Tables().competitions[*leaf.prerequisiteId] : nullptr;
}

} // namespace

std::string CompetitionPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    if (!leaf.HasIdAndOperand())
        return unknownCompetition;
    const Ref<Competition> competition = CompetitionOf(leaf);
    // The suffix also follows the fallback, as in "Unknown Competition active". A leaf without an
    // id and operand has returned above without it.
    return (competition ? competition->title : unknownCompetition) + suffix;
}

int64_t CompetitionPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    // The bool becomes 1 or 0 here.
    return leaf.HasIdAndOperand() && AnyInstancePasses(*leaf.prerequisiteId);
}

std::string CompetitionPrerequisiteGroupFactory::GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const {
    const Ref<Competition> competition = CompetitionOf(leaf);
    return competition && competition->properties ? competition->properties->npcImage : "";
}

PrerequisiteEvalResult CompetitionPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    return rule.EvalById([this](int id) { return AnyInstancePasses(id); });
}

bool CompetitionPrerequisiteGroupFactory::AnyInstancePasses(int competitionId) const {
    // Several instances can share one competition id, so the scan goes on past those that fail the
    // test and stops at the first that passes.
    for (const auto& [id, instance] : CompetitionStore::Instance().competitionInstances) {
        if (instance->competitionId == competitionId && passesTest(*instance))
            return true;
    }
    return false;
}

CompetitionsActivePrerequisiteGroupFactory::CompetitionsActivePrerequisiteGroupFactory()
    : CompetitionPrerequisiteGroupFactory(&CompetitionInstanceExtension::IsActive, " active") {}

CompetitionsProgressionActivePrerequisiteGroupFactory::CompetitionsProgressionActivePrerequisiteGroupFactory()
    : CompetitionPrerequisiteGroupFactory(&CompetitionInstanceExtension::IsInProgress, " in progress") {}

} // namespace Pellory
