#include "game/story/ui/quests/story_quest_prerequisites.h"

#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_stage_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/records/story_quest.h"
#include "game/story/ui/quests/ui_story_quest_service.h"
#include "observation/prerequisites/prerequisite_driver.h"
#include "observation/prerequisites/prerequisite_group_factory.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

using Groups = StoryQuestPrerequisiteGroups;

/// Reads a count from one of the results in the store. `resultsField` is a dictionary of `StoryQuestStore`, and
/// `countField` is a field of its records.
template <auto resultsField, auto countField>
int64_t CountOf(int id) {
    const auto result = (StoryQuestStore::Instance().*resultsField).Get(id);
    return result ? static_cast<int32_t>((*result).*countField) : 0;
}

template <auto count>
constexpr auto questCount = &CountOf<&StoryQuestStore::storyQuestResults, count>;
template <auto count>
constexpr auto stageCount = &CountOf<&StoryQuestStore::storyQuestStageResults, count>;
constexpr auto choiceCount =
    &CountOf<&StoryQuestStore::storyQuestStageChoiceResults, &StoryQuestStageChoiceResult::count>;

int64_t QuestAge(int questId) {
    const Ref<StoryQuestResult> result = StoryQuestStore::Instance().storyQuestResults.Get(questId);
    if (!result)
        return 0;
    const auto now = SaturatingCast<int64_t>(TimeSyncStore::CurrentClientTimestamp());
    return result->lastStartedDate ? now - *result->lastStartedDate : -1;
}

/// The quest, stage or choice that a prerequisite is about.
struct PrerequisiteSubject {
    std::string title;
    /// The id of the quest that the prerequisite is about. If it is about a stage, this is the quest to which the stage
    /// belongs. Null if it is about a choice or an unknown stage.
    std::optional<int> questId = {};
    /// If the prerequisite is about a stage: the title of the quest to which the stage belongs.
    std::string questTitle = {};
};

std::optional<PrerequisiteSubject> SubjectOfQuest(int id) {
    const Ref<StoryQuest> quest = TechTreeStore::Tables().storyQuests[id];
    return PrerequisiteSubject{quest ? quest->title : "", id};
}

std::optional<PrerequisiteSubject> SubjectOfStage(int id) {
    const Ref<StoryQuestStage> stage = TechTreeStore::Tables().storyQuestStages[id];
    return stage ? PrerequisiteSubject{stage->title, stage->questId, SubjectOfQuest(stage->questId)->title}
                 : PrerequisiteSubject{};
}

std::optional<PrerequisiteSubject> SubjectOfChoice(int id) {
    std::optional<PrerequisiteSubject> subject;
    // If several stages have a choice with this id, the last of them counts.
    for (const auto& [stageId, stage] : TechTreeStore::Tables().storyQuestStages) {
        const Ref<StoryQuestChoiceStage> question = stage.As<StoryQuestChoiceStage>();
        if (const auto choice = question ? StoryQuestChoiceStageExtension::GetChoice(*question, id) : nullptr)
            subject = PrerequisiteSubject{choice->description};
    }
    return subject;
}

struct Group {
    const char* key;
    /// The name that `GetPrerequisiteGroupName` returns.
    const char* groupName;
    int64_t (*valueOf)(int id);
    std::optional<PrerequisiteSubject> (*subjectOf)(int id);
    /// This and the next text describe a prerequisite to the player. `descriptionSeveralTimes` is used if the
    /// prerequisite's number is 2 or higher, for example if a quest must be completed twice. In both texts, {0} is the
    /// title of the quest or stage, or the description of the choice. {1} is the number, and {2} is the title of the
    /// quest to which the stage belongs.
    const char* descriptionOnce;
    const char* descriptionSeveralTimes;
    /// Whether an unmet prerequisite of this group can have a button that leads to the quest, or to the list of quests.
    bool leadsToQuest = false;
};

constexpr Group groupsThatCompareCounts[] = {
    {Groups::QUESTS_STARTED, "story quests started", questCount<&StoryQuestResult::startedCount>, &SubjectOfQuest,
     "Started Story: {0}", "Started Story: {0} {1} times", true},
    {Groups::QUESTS_COMPLETED, "story quests completed", questCount<&StoryQuestResult::completedCount>, &SubjectOfQuest,
     "Finished Story: {0}", "Finished Story: {0} {1} times", true},
    {Groups::QUESTS_FAILED, "story quests failed", questCount<&StoryQuestResult::failedCount>, &SubjectOfQuest,
     "Failed Story: {0}", "Failed Story: {0} {1} times"},
    {Groups::CHOICES, "story quest choice chosen", choiceCount, &SubjectOfChoice, "Chose: {0}", "Chose: {0} {1} times"},
    {Groups::STAGES_STARTED, "story quest stages started", stageCount<&StoryQuestStageResult::startedCount>,
     &SubjectOfStage, R"(Reach "{0}" of the "{2}" story)", R"(Reach "{0}" of the "{2}" story {1} times)", true},
    {Groups::STAGES_COMPLETED, "story quest stages completed", stageCount<&StoryQuestStageResult::completedCount>,
     &SubjectOfStage, "Finished Story Step: {0}", "Finished Story Step: {0} {1} times", true},
    {Groups::STAGES_FAILED, "story quest stages failed", stageCount<&StoryQuestStageResult::failedCount>,
     &SubjectOfStage, "Failed Story Step: {0}", "Failed Story Step: {0} {1} times"},
};

constexpr const char* ageDescription = "Quest: {0} started {1} seconds ago";
constexpr Group ageGroup{Groups::QUEST_AGES, "story quest age", &QuestAge,
                         &SubjectOfQuest,    ageDescription,    ageDescription};

class StoryQuestPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    explicit StoryQuestPrerequisiteGroupFactory(const Group& group) : group(group) {}

    std::string GetPrerequisiteName(const BasicPrerequisite& prerequisite) const override {
        const auto subject =
            prerequisite.HasIdAndOperand() ? group.subjectOf(*prerequisite.prerequisiteId) : std::nullopt;
        if (!subject)
            return {};
        return Format(*prerequisite.operand < 2 ? group.descriptionOnce : group.descriptionSeveralTimes, subject->title,
                      *prerequisite.operand, subject->questTitle);
    }

    int64_t GetPrerequisiteValue(const BasicPrerequisite& prerequisite) const override {
        return prerequisite.HasIdAndOperand() ? group.valueOf(*prerequisite.prerequisiteId) : 0;
    }

    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return group.groupName; }

    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override {
        return rule.EvalById(group.valueOf);
    }

    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& prerequisite) const override {
        const auto subject = group.leadsToQuest && prerequisite.HasIdAndOperand()
                                 ? group.subjectOf(*prerequisite.prerequisiteId)
                                 : std::nullopt;
        return subject && subject->questId ? UIStoryQuestService::GetViewParamsForStoryQuest(*subject->questId)
                                           : std::nullopt;
    }

private:
    Group group;
};

/// Describes prerequisites about the time since a quest was started. Their progress isn't shown, and they have no link
/// to a view.
class StoryQuestAgesPrerequisiteGroupFactory : public StoryQuestPrerequisiteGroupFactory {
public:
    StoryQuestAgesPrerequisiteGroupFactory() : StoryQuestPrerequisiteGroupFactory(ageGroup) {}

    bool DisplayPrerequisiteProgress(const BasicPrerequisite&) const override { return false; }
    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite&) const override {
        return ListRef();
    }
};

/// Notifies the observers of prerequisite groups when the part of the store on which they depend changes.
class StoryQuestPrerequisiteDriver : public AbstractPrerequisiteDriver<StoryQuestStore> {
public:
    StoryQuestPrerequisiteDriver(StoryQuestStore& store, IObservable<>& source, std::vector<std::string> groups)
        : AbstractPrerequisiteDriver(store, std::move(groups)), source(source) {}

private:
    void Setup() override { Watch(source); }

    IObservable<>& source;
};

} // namespace

void SetUpStoryQuestPrerequisites(StoryQuestStore& store) {
    const auto notifyGroupsAbout = [&](IObservable<>& source, std::vector<std::string> groups) {
        AddStoreObserver<StoryQuestPrerequisiteDriver>(store, source, std::move(groups));
    };
    notifyGroupsAbout(store.storyQuestResults,
                      {Groups::QUESTS_STARTED, Groups::QUESTS_COMPLETED, Groups::QUESTS_FAILED, Groups::QUEST_AGES});
    notifyGroupsAbout(store.storyQuestStageResults,
                      {Groups::STAGES_STARTED, Groups::STAGES_COMPLETED, Groups::STAGES_FAILED});
    notifyGroupsAbout(store.storyQuestStageChoiceResults, {Groups::CHOICES});
    notifyGroupsAbout(store.storyQuestInstances, {Groups::QUEST_STATES});

    for (const Group& group : groupsThatCompareCounts)
        PrerequisiteService::RegisterPrerequisiteGroupFactory(group.key,
                                                              New<StoryQuestPrerequisiteGroupFactory>(group));
    // The age of a quest is the time since its last start.
    PrerequisiteService::RegisterPrerequisiteGroupFactory(ageGroup.key, New<StoryQuestAgesPrerequisiteGroupFactory>());
}

} // namespace Pellory
