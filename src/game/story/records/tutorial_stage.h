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

/// The conversation that is shown when the player reaches a sub-step of the tutorial. Two conversations are equal if
/// they belong to the same sub-step.
struct TutorialConversation : BaseConversation {
    int tutorialTrack = 0;
    int tutorialStage = 0;
    int tutorialSubStep = 0;
    /// Whether the conversation is shown every time that the player advances to `tutorialSubStep`, and not only the
    /// first time.
    bool resetOnTrigger = false;
    /// Whether the conversation can be shown again in each new session.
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
    /// Whether all triggers of the sub-step are satisfied. A trigger of an unknown type counts as satisfied.
    static bool AreTriggersMet(const TutorialSubStep& subStep, const ActiveTutorialTriggers& active);
};

/// One stage of a tutorial track. The stages of a track are numbered from 1. Two stages are equal if their track and
/// number are.
struct TutorialStage : SharedRecord {
    int tutorialTrack = 0;
    int tutorialStage = 0;
    std::string name;
    bool active = false;
    int sortOrder = 0;
    Ref<PrerequisiteSet> startPrerequisites;
    Ref<PrerequisiteSet> completePrerequisites;
    /// The triggers that must all be satisfied before the stage starts.
    std::vector<Ref<TutorialTrigger>> triggers;
    std::vector<Ref<TutorialHook>> hooks;
    std::vector<Ref<TutorialSubStep>> subSteps;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;

    static void Describe(Fields<TutorialStage>& fields);
};

class TutorialStageExtension {
public:
    /// Whether this client supports everything that the stage needs. False for a stage that isn't in the tables.
    static bool IsCompatible(const TutorialStage& stage);
    /// Whether the stage is active, this client supports it, and its start prerequisites are met. The next overload
    /// also checks the stage's triggers.
    static bool CanStart(const TutorialStage& stage);
    static bool CanStart(const TutorialStage& stage, const ActiveTutorialTriggers& active);
    static bool IsComplete(const TutorialStage& stage);
};

/// The player's progress in one stage.
struct UserTutorialStage : Object {
    int tutorialTrack = 0;
    int tutorialStage = 0;
    /// When the player completed the stage. Null before that.
    std::optional<int64_t> completionDate;

    static void Describe(Fields<UserTutorialStage>& fields);
};

} // namespace Pellory
