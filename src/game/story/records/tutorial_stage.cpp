/*
 * Gives tutorial stages and conversations an identity made of their numbers, and evaluates the
 * triggers of a sub-step. `Equals` and `GetHashCode` use the same key fields, so two records with
 * the same numbers count as one even if their contents differ. For sub-steps, `IsCompatible` asks
 * whether this client can handle the triggers at all, while `AreTriggersMet` asks about the
 * current moment.
 */
#include "game/story/records/tutorial_stage.h"

#include "game/story/records/tutorial_hook.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {

// The cast yields null for an object of another class, which makes the result false. The reset
// flags aren't compared.
bool TutorialConversation::Equals(const Object& other) const {
    const auto* that = dynamic_cast<const TutorialConversation*>(&other);
    return that && tutorialTrack == that->tutorialTrack && tutorialStage == that->tutorialStage &&
           tutorialSubStep == that->tutorialSubStep;
}

// This must combine no field that `Equals` ignores, or equal conversations could get different
// hashes.
int32_t TutorialConversation::GetHashCode() const {
    return CombineHashes(tutorialTrack, tutorialStage, tutorialSubStep);
}

void TutorialConversation::Describe(Fields<TutorialConversation>& fields) {
    fields.Inherit<BaseConversation>()
        .Add("tutorial_track", &TutorialConversation::tutorialTrack)
        .Add("tutorial_stage", &TutorialConversation::tutorialStage)
        .Add("tutorial_sub_step", &TutorialConversation::tutorialSubStep)
        .Add("reset_on_trigger", &TutorialConversation::resetOnTrigger)
        .Add("reset_on_login", &TutorialConversation::resetOnLogin);
}

void TutorialSubStep::Describe(Fields<TutorialSubStep>& fields) {
    fields.Add("conversation", &TutorialSubStep::conversation).Add("triggers", &TutorialSubStep::triggers);
}

// A sub-step without triggers is compatible, because `all_of` is true for an empty list.
bool TutorialSubStepExtension::IsCompatible(const TutorialSubStep& subStep) {
    return std::ranges::all_of(subStep.triggers, [](const Ref<TutorialTrigger>& trigger) {
        return TutorialTriggerExtension::IsCompatible(*trigger);
    });
}

// Without the second test, a trigger of an unknown type that never becomes active would block the
// sub-step, unless it is inverted. An empty list counts as met.
bool TutorialSubStepExtension::AreTriggersMet(const TutorialSubStep& subStep, const ActiveTutorialTriggers& active) {
    return std::ranges::all_of(subStep.triggers, [&](const Ref<TutorialTrigger>& trigger) {
        return TutorialTriggerExtension::IsSatisfied(trigger, active) ||
               TutorialTriggerExtension::ShouldIgnore(*trigger);
    });
}

// Stage 3 of track 2 equals any other record with these two numbers, whatever its name, hooks or
// `active` flag.
bool TutorialStage::Equals(const Object& other) const {
    const auto* that = dynamic_cast<const TutorialStage*>(&other);
    return that && tutorialTrack == that->tutorialTrack && tutorialStage == that->tutorialStage;
}

int32_t TutorialStage::GetHashCode() const {
    return CombineHashes(tutorialTrack, tutorialStage);
}

void TutorialStage::Describe(Fields<TutorialStage>& fields) {
    fields.Add("tutorial_track", &TutorialStage::tutorialTrack)
        .Add("tutorial_stage", &TutorialStage::tutorialStage)
        .Add("name", &TutorialStage::name)
        .Add("active", &TutorialStage::active)
        .Add("sort_order", &TutorialStage::sortOrder)
        .Add("start_prerequisites", &TutorialStage::startPrerequisites)
        .Add("complete_prerequisites", &TutorialStage::completePrerequisites)
        .Add("triggers", &TutorialStage::triggers)
        .Add("hooks", &TutorialStage::hooks)
        .Add("sub_steps", &TutorialStage::subSteps);
}

// The track and the stage number are the same pair that identifies a `TutorialStage`, so they link
// the progress to its definition.
void UserTutorialStage::Describe(Fields<UserTutorialStage>& fields) {
    fields.Add("tutorial_track", &UserTutorialStage::tutorialTrack)
        .Add("tutorial_stage", &UserTutorialStage::tutorialStage)
        .Add("completion_date", &UserTutorialStage::completionDate);
}

} // namespace Pellory
