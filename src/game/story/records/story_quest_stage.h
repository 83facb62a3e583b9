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

/// The definition of one stage of a quest. It is read as the subclass that its `stageType` calls for.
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
    ValueDictionary style;
    /// These two override the quest's while the stage is current.
    std::string uiView;
    std::optional<int> uiViewId;
    std::optional<int> duration;
    /// None on the last stage.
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
    /// Otherwise it is one of its group's alternatives.
    bool required = false;
    /// The count to reach. Without one of 1 or more, `requirements` decide the task.
    std::optional<int> amount;
    Ref<PrerequisiteSet> requirements;
    int sortRank = 0;
    ValueDictionary style;
    /// Where the task leads the player.
    ValueDictionary navigationHook;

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
    /// When set by a screen, it is handed the player's choice in place of the server.
    Callback<void(int choiceId, Completion<void()> complete, Completion<void()> cancel)> preCompleteHandler;

    static void Describe(Fields<StoryQuestChoiceStage>& fields);
};

} // namespace Pellory
