#pragma once

#include "game/common/records/reward.h"
#include "game/story/records/conversation.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>
#include <vector>

namespace Pellory {

struct StoryQuestStageReward : Reward {
    int stageId = 0;
    int rewardRecipientType = 0;

    static void Describe(Fields<StoryQuestStageReward>& fields);
};

/// The definition of one stage of a quest. `stageType` decides which subclass is created when the record is read.
struct StoryQuestStage : SharedRecord {
    struct StageType {
        static constexpr const char* DIALOGUE = "DIALOGUE";
        static constexpr const char* TASK = "TASK";
        static constexpr const char* CHOICE = "CHOICE";
    };

    int questId = 0;
    int stageId = 0;
    std::string stageType;
    std::string title;
    std::string description;
    SharedDictionary style;
    /// While the stage is current, `uiView` and `uiViewId` replace the values of the quest. But if `uiViewId` is null,
    /// the quest's value is used.
    std::string uiView;
    std::optional<int> uiViewId;
    std::optional<int> duration;
    /// The id of the stage that follows after a success. Null if no stage follows, or if the player's choice decides
    /// which one.
    std::optional<int> successNextStageId;
    std::optional<int> failureNextStageId;
    std::optional<int> storyQuestStageConversationId;
    std::vector<Ref<StoryQuestStageReward>> rewards;

    static void Describe(Fields<StoryQuestStage>& fields);
};

struct StoryQuestStageTask : SharedRecord {
    int taskId = 0;
    std::string title;
    std::string description;
    int taskGroupId = 0;
    /// Whether the task must be done. If a group has tasks that aren't required, the player must do at least one of
    /// them.
    bool required = false;
    /// The count at which the task is complete. If this is null or below 1, the task is complete when its
    /// `requirements` are met.
    std::optional<int> amount;
    Ref<PrerequisiteSet> requirements;
    int sortRank = 0;
    SharedDictionary style;
    /// The place to which the task's link leads: a view, a site in the city or a place for furniture.
    SharedDictionary navigationHook;

    static void Describe(Fields<StoryQuestStageTask>& fields);
};

struct StoryQuestTaskStage : StoryQuestStage {
    std::vector<Ref<StoryQuestStageTask>> tasks;

    static void Describe(Fields<StoryQuestTaskStage>& fields);
};

struct StoryQuestStageConversationStage : ConversationStage {
    int stageId = 0;

    static void Describe(Fields<StoryQuestStageConversationStage>& fields);
};

struct StoryQuestDialogueStage : StoryQuestStage {
    std::vector<Ref<StoryQuestStageConversationStage>> conversationStages;

    static void Describe(Fields<StoryQuestDialogueStage>& fields);
};

struct StoryQuestStageChoice : SharedRecord {
    int choiceId = 0;
    Ref<PrerequisiteSet> prerequisites;
    std::vector<Ref<Reward>> costs;
    int sortRank = 0;
    std::string description;
    std::optional<int> successNextStageId;
    bool active = false;

    static void Describe(Fields<StoryQuestStageChoice>& fields);
};

struct StoryQuestChoiceStage : StoryQuestStage {
    std::vector<Ref<StoryQuestStageChoice>> choices;
    /// A callback with which a screen can handle the player's choice itself. If it is set, the conversation doesn't
    /// send the choice to the server.
    Callback<void(int choiceId, Completion<void()> complete, Completion<void()> cancel)> preCompleteHandler;

    static void Describe(Fields<StoryQuestChoiceStage>& fields);
};

} // namespace Pellory
