#pragma once

#include "game/story/records/conversation.h"
#include "game/story/records/tutorial_trigger.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

struct TutorialHook;

/// What is said when a sub-step is reached. Equal by its place in the tutorial.
struct TutorialConversation : BaseConversation {
    int tutorialTrack = 0;
    int tutorialStage = 0;
    int tutorialSubStep = 0;
    /// Shown again each time its sub-step is newly reached.
    bool resetOnTrigger = false;
    /// Shown again after each login.
    bool resetOnLogin = false;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;

    static void Describe(Fields<TutorialConversation>& fields);
};

struct TutorialSubStep : SharedRecord {
    Ref<TutorialConversation> conversation;
    std::vector<Ref<TutorialTrigger>> triggers;

    static void Describe(Fields<TutorialSubStep>& fields);
};

class TutorialSubStepExtension {
public:
    static bool IsCompatible(const TutorialSubStep& subStep);
    /// A trigger of an unknown type counts as met.
    static bool AreTriggersMet(const TutorialSubStep& subStep, const ActiveTutorialTriggers& active);
};

/// One stage of a tutorial track; a track's stages count from 1. Equal by track and stage.
struct TutorialStage : SharedRecord {
    int tutorialTrack = 0;
    int tutorialStage = 0;
    std::string name;
    bool active = false;
    int sortOrder = 0;
    Ref<PrerequisiteSet> startPrerequisites;
    Ref<PrerequisiteSet> completePrerequisites;
    /// All must be satisfied for the stage to start.
    std::vector<Ref<TutorialTrigger>> triggers;
    std::vector<Ref<TutorialHook>> hooks;
    std::vector<Ref<TutorialSubStep>> subSteps;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;

    static void Describe(Fields<TutorialStage>& fields);
};

class TutorialStageExtension {
public:
    /// Whether this client supports everything that the stage uses. False for a stage that is not in the tables.
    static bool IsCompatible(const TutorialStage& stage);
    /// Leaves the triggers aside. Absent prerequisites are met, here and in `IsComplete`.
    static bool CanStart(const TutorialStage& stage);
    static bool CanStart(const TutorialStage& stage, const ActiveTutorialTriggers& active);
    static bool IsComplete(const TutorialStage& stage);
};

/// The player's record of one stage.
struct UserTutorialStage : Object {
    int tutorialTrack = 0;
    int tutorialStage = 0;
    /// Present once the stage is completed.
    std::optional<int64_t> completionDate;

    static void Describe(Fields<UserTutorialStage>& fields);
};

} // namespace Pellory
