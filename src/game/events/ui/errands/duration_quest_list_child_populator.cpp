#include "game/events/ui/errands/duration_quest_list_child_populator.h"

#include "engine/data/type_registry.h"
#include "engine/frame/routine.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/reward.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/animations/cell_animations.h"
#include "game/common/ui/rewards/reward_burst_controller.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/core/api/calls_in_flight.h"
#include "game/events/model/errands/duration_quest_api.h"
#include "game/events/model/errands/duration_quest_store_utils.h"
#include "game/events/model/errands/duration_quest_timers.h"
#include "game/events/model/errands/user_duration_quest_extension.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

using Errands = UserDurationQuestExtension;

const LocalizedString noSlotMessage("You can only do so many things at a time! Complete some errands then try again.");

/// The ids of the errands that are just being started or collected.
CallsInFlight errandCalls;

DictionaryRef BuildCell(const Ref<UserDurationQuest>& quest) {
    const Ref<DurationQuest>& definition = quest->quest;
    const DictionaryRef data{
        {"data_identifier", quest->id},
        {"title_text", definition ? definition->title : ""},
        {"description_text", definition ? definition->description : ""},
        {"rarity_number", definition ? definition->rarity : 0},
        {"duration_text", quest->duration ? LocalizationUtility::FormatAbbreviatedTimeSpanFromSeconds(*quest->duration)
                                          : std::string(LocalizedString("Unknown"))},
        {"is_started", Errands::IsStarted(*quest)},
        {"can_start", Errands::CanStart(*quest)},
        {"is_progressing", Errands::IsProgressing(*quest)},
        {"is_completed", Errands::IsCompleted(*quest)},
        {"can_collect", Errands::CanCollect(*quest)},
        {"reward_list", RewardDetailWidgetDataFactory::PopulateRewards(/*dataList=*/{}, quest->rewards)},
        {"start_params", ListRef{quest}},
        {"collect_params", ListRef{quest}}};
    if (const Ref<AbstractTimerTracker> tracker = Errands::GetTimerTracker(*quest))
        data["timer"] = TimerWidgetPopulator::PopulateWidgetData(tracker);
    return data;
}

/// Returns the current record of the errand, or null if the store no longer contains it. The records in the list
/// may be outdated, because the list isn't updated while the animation of a collected errand is playing.
Ref<UserDurationQuest> FindInStore(const UserDurationQuest& quest) {
    return DurationQuestStoreUtils::GetUserDurationQuest(quest.questType, quest.id);
}

} // namespace

DictionaryRef DurationQuestListChildPopulator::PopulateData(const std::vector<Ref<UserDurationQuest>>& quests) {
    return {{POPULATOR_DATA_KEY, quests}};
}

void DurationQuestListChildPopulator::OnCreate() {
    ChildWidgetPopulator::OnCreate();
    AddCallback("on_start", &DurationQuestListChildPopulator::OnStartClicked);
    AddCallback("on_collect", &DurationQuestListChildPopulator::OnCollectClicked);
}

void DurationQuestListChildPopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& parentData) {
    if (!useDesignerData) {
        userDurationQuests = parentData.Get(POPULATOR_DATA_KEY).AsOrDefault<std::vector<Ref<UserDurationQuest>>>();
        // Ongoing errands come first, because false comes before true.
        SortBy(userDurationQuests, [](const Ref<UserDurationQuest>& quest) {
            return std::pair(!Errands::IsOngoing(*quest), quest->sortRank.value_or(0));
        });
        // New cells would interrupt the animation of an errand that was just collected.
        if (!IsAnimationPlaying()) {
            Fill();
        } else if (!isWaitingForAnimation) {
            isWaitingForAnimation = true;
            RunningRoutine::Start(this, FillAfterAnimation());
        }
    }
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(parentData);
}

bool DurationQuestListChildPopulator::IsAnimationPlaying() const {
    return errandCellAnimationBehaviour && errandCellAnimationBehaviour->IsPlaying();
}

Routine DurationQuestListChildPopulator::FillAfterAnimation() {
    co_await Until([this] { return !IsAnimationPlaying(); });
    isWaitingForAnimation = false;
    Fill();
    // Shows the new data. Without an animation, `OnBaseDictionaryChangeFromParent` does this.
    RefreshModels();
    // Resets the cell's animation, because the grid may use this cell for another errand now.
    if (errandCellAnimationBehaviour)
        errandCellAnimationBehaviour->Reset();
}

void DurationQuestListChildPopulator::Fill() {
    const ListRef cells;
    for (const Ref<UserDurationQuest>& quest : userDurationQuests)
        cells.Add(BuildCell(quest));
    widgetData["quest_list"] = cells;
    widgetData["quest_count"] = cells.Count();
}

void DurationQuestListChildPopulator::OnStartClicked(const Ref<UserDurationQuest>& quest) {
    const Ref<UserDurationQuest> storedQuest = FindInStore(*quest);
    if (errandCalls.Contains(quest->id) || !storedQuest || Errands::IsStarted(*storedQuest))
        return;
    if (DurationQuestStoreUtils::GetRemainingSlots(quest->questType) < 1)
        return PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic, noSlotMessage);
    // Ignores further taps until the call has ended: `endCallThen` wraps a callback, so that the call is marked as
    // ended before it runs.
    const auto endCallThen = errandCalls.Begin(quest->id);
    const auto endCall = endCallThen([](const Value&) {});
    DurationQuestService::StartDurationQuest(quest, endCall, endCallThen(GetPlayerFacingFailureCallback()));
}

void DurationQuestListChildPopulator::OnCollectClicked(const Ref<UserDurationQuest>& quest,
                                                       const Handle<ErrandCellAnimationBehaviour>& animation,
                                                       const Handle<SceneNode>& button) {
    const Ref<UserDurationQuest> storedQuest = FindInStore(*quest);
    if (errandCalls.Contains(quest->id) || !storedQuest || !Errands::CanCollect(*storedQuest))
        return;
    const auto onCollected = [self = Handle<DurationQuestListChildPopulator>(this), animation,
                              button](const Ref<RewardCollectingPacket>& answer) {
        if (answer)
            BurstRewardRevealUtility::RevealRewards(answer->collectedRewards, button);
        if (!self || !animation)
            return;
        // The list isn't filled again while the animation of the last collected errand is playing.
        self->errandCellAnimationBehaviour = animation;
        animation->PlayOnCollectAnimation();
    };
    // `endCallThen` wraps a callback, so that the call is marked as ended before it runs.
    const auto endCallThen = errandCalls.Begin(quest->id);
    DurationQuestService::CollectDurationQuest(quest, endCallThen(onCollected),
                                               endCallThen(GetPlayerFacingFailureCallback()));
}

const Registration durationQuestListChildPopulator([](TypeRegistry& types) {
    types.Add<DurationQuestListChildPopulator>();
});

} // namespace Pellory
