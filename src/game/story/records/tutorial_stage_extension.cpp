/*
 * Decides whether a tutorial stage can start or is complete on this client. Checking the support
 * for a stage means walking through its prerequisites, hooks, triggers and sub-steps, so this is
 * done for all stages in the tables at once, and the keys of the supported ones are kept in a set.
 * `CanStart` and `IsComplete` consult that set before they evaluate prerequisites.
 */
#include "foundation/collections/versioned_lazy.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/records/tutorial_hook.h"
#include "game/story/records/tutorial_stage.h"

namespace Pellory {
namespace {

using StageKey = std::pair<int, int>;

StageKey KeyOf(const TutorialStage& stage) {
    return {stage.tutorialTrack, stage.tutorialStage};
}

template <class T, class Test>
bool AllPass(const std::vector<Ref<T>>& items, Test test) {
    // A null item fails, while an empty list passes. `std::invoke` is needed because `test` can be
    // a pointer to a member function, as for hooks, or to a static function, as for triggers.
    return std::ranges::all_of(items, [&](const Ref<T>& item) { return item && std::invoke(test, *item); });
}

/// Whether this client supports everything that the stage needs. Hooks and triggers with `ignoreCompatibility` may have
/// an unknown type.
bool IsSupported(const TutorialStage& stage) {
    return (!stage.startPrerequisites || stage.startPrerequisites->IsSupported()) &&
           (!stage.completePrerequisites || stage.completePrerequisites->IsSupported()) &&
           AllPass(stage.hooks, &TutorialHook::IsCompatible) &&
           AllPass(stage.triggers, &TutorialTriggerExtension::IsCompatible) &&
           AllPass(stage.subSteps, &TutorialSubStepExtension::IsCompatible);
}

HashSet<StageKey> FindSupportedStages() {
    HashSet<StageKey> supported;
    for (const auto& [track, stages] : TechTreeStore::Tables().tutorials) {
        for (const auto& [number, stage] : stages) {
            // The key comes from the stage's own fields, as in `IsCompatible`, and not from the
            // keys of the tables.
            if (stage && IsSupported(*stage))
                supported.Add(KeyOf(*stage));
        }
    }
    return supported;
}

// The set depends on the tables, so their version tells whether it is still current.
VersionedLazy<HashSet<StageKey>> supportedStages([] { return TechTreeStore::Tables().Version(); },
                                                 &FindSupportedStages);
const ResetOnRestart resetStages([] { supportedStages.Clear(); });

} // namespace

bool TutorialStageExtension::IsCompatible(const TutorialStage& stage) {
    return supportedStages.GetValue().Contains(KeyOf(stage));
}

bool TutorialStageExtension::CanStart(const TutorialStage& stage) {
    // An inactive or unsupported stage is rejected before its prerequisites are evaluated. A stage
    // without start prerequisites passes that part.
    return stage.active && IsCompatible(stage) && (!stage.startPrerequisites || stage.startPrerequisites->AreMet());
}

bool TutorialStageExtension::CanStart(const TutorialStage& stage, const ActiveTutorialTriggers& active) {
    const auto isSatisfied = [&](const auto& trigger) {
        return trigger && TutorialTriggerExtension::IsSatisfied(trigger, active);
    };
    // Unlike `AreTriggersMet`, this makes no exception for triggers of unknown types. A null
    // trigger prevents the start.
    return std::ranges::all_of(stage.triggers, isSatisfied) && CanStart(stage);
}

// Without `completePrerequisites`, an active and supported stage counts as complete at once. The
// player's stored `completionDate` plays no part here.
bool TutorialStageExtension::IsComplete(const TutorialStage& stage) {
    return stage.active && IsCompatible(stage) &&
           (!stage.completePrerequisites || stage.completePrerequisites->AreMet());
}

} // namespace Pellory
