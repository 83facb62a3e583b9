/*
 * Keeps one entry of a sorted quest list on the HUD and turns it into `widgetData` for the view. A
 * change in quest data, requirements or a cooldown leads to `OnStoryQuestDataUpdate`, which
 * rebuilds the list, chooses the index to show and fills the widget data again. Moving to another
 * quest only changes the index within the existing list. The start and collect callbacks look up
 * the displayed entry when they are called, so they act on what the bar shows at that moment.
 * Conversations in the store keep the preview closed without changing the player's own choice.
 */
#include "app/storage/base_user_key_value_storage.h"
#include "engine/data/type_registry.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/audio/audio_controller.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/quests/story_quest_utils.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "game/story/ui/quests/story_quest_widget_data_populator.h"
#include "game/story/ui/quests/task_view_populator.h"
#include "game/story/ui/quests/ui_story_quest_service.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/on_enable_widget_populator.h"

#include <algorithm>

namespace Pellory {
namespace {

/// The bar on the HUD that shows one of the player's quests and its next task. The player can switch to another quest,
/// and fold the bar.
class StoryQuestHudPopulator final : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<StoryQuestHudPopulator>& fields);

private:
    using Utils = StoryQuestListPopulatorUtils;

    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;
    // The cooldown observation isn't part of `observations`, so it is ended separately. Otherwise
    // its timer could still trigger a refresh after populating has stopped.
    void StopRuntimePopulating() override { cooldownObservation.Clear(); }

    void OnStoryQuestDataUpdate();
    void OnLastViewedStoryQuestIdUpdate();
    void PopulateHUDVisibility();
    void PopulateCurrentlyDisplayedStoryQuestInstance();
    void PopulateInstance(const Ref<StoryQuestInstance>& instance);
    void PresentQuestConversations();

    /// Returns the quest or quest instance that is shown, or null.
    Ref<Object> DisplayedEntry() const;
    std::optional<int> IndexOfQuest(int questId) const;
    void MoveBy(int step);

    void OnToggleQuestPreview();
    void OnQuestList() const;

    ViewLayerPair questListViewLayerPair;
    UIViewHashSet uiViews;

    Utils::Entries activeAndAvailableQuests;
    // An index into `activeAndAvailableQuests`, so it has to be worked out again when that list is
    // replaced. It is null before the first update and after an update that leaves the list empty.
    std::optional<int> currentlyDisplayedStoryQuestOrInstanceIndex;
    bool isStoryQuestPreviewOpen = true;
    Handle<BaseUserKeyValueStorage> persistentKeyValueStorage;
    ObservationSet cooldownObservation;
};

constexpr const char* previewKey = StoryQuestStore::KEY_IS_STORY_QUEST_PREVIEW_OPEN;

/// Returns the quest of an entry, which is either a `StoryQuest` or a `StoryQuestInstance`.
Ref<StoryQuest> QuestOf(const Ref<Object>& entry) {
    const Ref<StoryQuestInstance> instance = entry.As<StoryQuestInstance>();
    return instance ? StoryQuestInstanceExtension::GetStoryQuest(*instance) : entry.As<StoryQuest>();
}

/// Whether the quest isn't running, or its current stage can be completed. If this is true for the first quest of the
/// list, the quest bar on the HUD switches to that quest.
bool NeedsAttention(const Ref<Object>& entry) {
    if (const Ref<StoryQuest> quest = entry.As<StoryQuest>())
        return !StoryQuestExtension::IsAlreadyStarted(*quest);
    const Ref<StoryQuestInstance> instance = entry.As<StoryQuestInstance>();
    const auto stageInstance = instance ? StoryQuestInstanceExtension::GetStageInstance(*instance) : nullptr;
    return stageInstance && StoryQuestStageInstanceExtension::IsReadyForCompletion(*stageInstance);
}

// Only checks whether the store's list is empty, so a conversation that is still waiting there
// counts as visible, too.
bool IsConversationVisible() {
    return !ConversationStore::Instance().storyQuestConversations.IsEmpty();
}

} // namespace

void StoryQuestHudPopulator::RuntimeInitialize() {
    AddCallback("on_toggle_quest_preview", &StoryQuestHudPopulator::OnToggleQuestPreview);
    AddCallback("on_quest_list", [this] { OnQuestList(); });
    AddCallback("on_quest_detail", &Utils::OnQuestDetail);
    AddCallback("on_previous_quest", [this] { MoveBy(-1); });
    AddCallback("on_next_quest", [this] { MoveBy(1); });
    // `OnStartQuest` only acts on a `StoryQuest`, so this does nothing if the bar shows a running
    // quest or no quest.
    AddCallback("on_start", [this] { Utils::OnStartQuest(ListRef{DisplayedEntry()}); });
    // The view passes the tapped button at index 0, but `OnCollectQuest` expects the quest
    // instance there and the button at index 1, as the origin of the reward burst.
    AddCallback("on_collect", [this](const ListRef& args) {
        const Value tappedButton = args.Get(0);
        Utils::OnCollectQuest(ListRef{DisplayedEntry(), tappedButton});
    });
    AddCallback("on_deep_link", &StoryQuestWidgetDataPopulator::OnDeepLink);

    persistentKeyValueStorage = BaseUserKeyValueStorage::TryInstance();
    // If no choice has been saved, the default of 1 opens the preview, because 1 > 0. A saved 0
    // folds it. Without a storage, the member keeps its initial value, true.
    if (persistentKeyValueStorage)
        isStoryQuestPreviewOpen = persistentKeyValueStorage->GetInt(previewKey, 1) > 0;
    widgetData["is_quest_preview_open"] = isStoryQuestPreviewOpen;
}

void StoryQuestHudPopulator::DesignerInitialize() {
    AddCallback("on_toggle_quest_preview", &StoryQuestHudPopulator::OnToggleQuestPreview);
    AddCallback("on_quest_list", [this] { OnQuestList(); });
}

void StoryQuestHudPopulator::StartRuntimePopulating() {
    using Self = StoryQuestHudPopulator;
    // This also ends the requirement observation when `observations` is cleared. It finds that
    // observation by its callback, so the object and method must match those of `refresh` in
    // `OnStoryQuestDataUpdate`.
    Utils::ObserveStoryQuestData(observations, {this, &Self::OnStoryQuestDataUpdate});
    observations.Observe(StoryQuestStore::Instance().lastViewedStoryQuestId,
                         {this, &Self::OnLastViewedStoryQuestIdUpdate});
    observations.Observe(ConversationStore::Instance().storyQuestConversations,
                         {this, &Self::PopulateCurrentlyDisplayedStoryQuestInstance});
    observations.Observe(UnfoldingStore::Instance().userUnfoldings, {this, &Self::PopulateHUDVisibility});
    // Fills the list that `PresentQuestConversations` goes through. In the other order, the first
    // start would find an empty list and present nothing.
    OnStoryQuestDataUpdate();
    PresentQuestConversations();
}

void StoryQuestHudPopulator::OnStoryQuestDataUpdate() {
    const ObserverCallback<> refresh{this, &StoryQuestHudPopulator::OnStoryQuestDataUpdate};
    // Replaces the earlier observation, because other quests may be available now.
    Utils::ObserveStoryQuestRequirements(refresh);
    // Keep showing the same quest if it is still listed, even at another index, unless the first quest needs attention.
    Ref<Object> entryToDisplay = DisplayedEntry();
    // The displayed entry had to be read before this assignment, because the index belongs to the
    // list that is replaced here. The empty `tabId` admits quests of all tabs.
    activeAndAvailableQuests =
        Utils::GetActiveAndAvailableQuests(uiViews, /*tabId=*/{}, /*putCumulativeDailyOnTop=*/false);
    widgetData["quest_count"] = static_cast<int>(activeAndAvailableQuests.size());
    PopulateHUDVisibility();

    // The first entry takes precedence over the quest that the player has moved to, on each update
    // for as long as it needs attention.
    if (!activeAndAvailableQuests.empty() && NeedsAttention(activeAndAvailableQuests.front()))
        entryToDisplay = activeAndAvailableQuests.front();
    // Looks for the quest's id and not for the entry, so a quest stays displayed when it is
    // started and its `StoryQuest` entry gives way to a `StoryQuestInstance`. For example, if B
    // was at index 1 of [A, B] and the new list is [C, A, B], B is found at index 2, provided that
    // C doesn't need attention.
    const Ref<StoryQuest> quest = entryToDisplay ? QuestOf(entryToDisplay) : nullptr;
    currentlyDisplayedStoryQuestOrInstanceIndex = quest ? IndexOfQuest(quest->questId) : std::nullopt;
    // Falls back to the first entry if the quest has left the list. If the list is empty, the
    // index stays null and nothing is displayed.
    if (!currentlyDisplayedStoryQuestOrInstanceIndex && !activeAndAvailableQuests.empty())
        currentlyDisplayedStoryQuestOrInstanceIndex = 0;
    PopulateCurrentlyDisplayedStoryQuestInstance();
    // Watches only the cooldown that ends first. With cooldowns that end at 100 and 250, the
    // refresh for the first one leads back here, and the one that ends at 250 is watched next.
    Utils::ObserveEarliestCooldown(cooldownObservation, uiViews, refresh);
}

void StoryQuestHudPopulator::OnLastViewedStoryQuestIdUpdate() {
    const std::optional<int> questId = StoryQuestStore::Instance().lastViewedStoryQuestId.Val();
    const std::optional<int> index = questId ? IndexOfQuest(*questId) : std::nullopt;
    // A quest that isn't listed leaves the bar as it is, and a quest that is already shown isn't
    // filled in again.
    if (!index || index == currentlyDisplayedStoryQuestOrInstanceIndex)
        return;
    currentlyDisplayedStoryQuestOrInstanceIndex = index;
    PopulateCurrentlyDisplayedStoryQuestInstance();
}

void StoryQuestHudPopulator::PopulateHUDVisibility() {
    // Uses the list of the last data update, so `OnStoryQuestDataUpdate` must replace the list
    // before it calls this method.
    widgetData["is_quest_hud_shown"] =
        !activeAndAvailableQuests.empty() && UnfoldingService::IsUnfolded(UnfoldingStep::STORY_QUEST);
    SetDirty();
}

void StoryQuestHudPopulator::PopulateCurrentlyDisplayedStoryQuestInstance() {
    const Ref<Object> displayedEntry = DisplayedEntry();
    // Refills the existing list if there is one.
    const auto params = widgetData.Get("quest_detail_params").AsOrDefault<ListRef>();
    params.Clear();
    // The widget data and `params` share one list, so an entry that is added below also appears in
    // the widget data.
    widgetData["quest_detail_params"] = params;
    widgetData["navigation_link_params"] = DictionaryRef();
    StoryQuestWidgetDataPopulator::PopulateEmptyStoryQuest(widgetData);
    if (const Ref<StoryQuest> quest = displayedEntry ? QuestOf(displayedEntry) : nullptr) {
        params.Add(displayedEntry);
        if (const Ref<StoryQuestInstance> instance = displayedEntry.As<StoryQuestInstance>())
            PopulateInstance(instance);
        else
            StoryQuestWidgetDataPopulator::PopulateUnstartedStoryQuest(widgetData, quest);
        widgetData["navigation_link_params"] = DictionaryRef{{"quest_id", std::to_string(quest->questId)}};
    }
    // The preview is the part of the quest bar that the player can fold.
    widgetData["is_quest_preview_open"] = isStoryQuestPreviewOpen && !IsConversationVisible();
    SetDirty();
}

void StoryQuestHudPopulator::PopulateInstance(const Ref<StoryQuestInstance>& instance) {
    StoryQuestWidgetDataPopulator::PopulateStoryQuestInstance(widgetData, instance);
    const auto [stage, stageInstance] = StoryQuestUtils::GetCurrentStage(instance);
    const bool isConversation = stage && stage->stageType != StoryQuestStage::StageType::TASK;
    // Stays false while a conversation is in the store, so the bar doesn't offer a second one. An
    // unknown stage gives false, too.
    widgetData["can_start_conversation"] = isConversation && !IsConversationVisible();
    // This is only for choices. For tasks, the view uses "can_complete_stage".
    widgetData["can_complete"] =
        stageInstance && StoryQuestStageInstanceExtension::IsChoiceStageChosenButIncomplete(*stageInstance);
}

void StoryQuestHudPopulator::PresentQuestConversations() {
    // The conversations wait in their store, and are played one after the other. Uses a copy of the list, so that the
    // loop doesn't depend on what the observers of new conversations do.
    const Utils::Entries entries = activeAndAvailableQuests;
    for (const Ref<Object>& entry : entries) {
        if (const Ref<StoryQuestInstance> instance = entry.As<StoryQuestInstance>()) {
            const Ref<StoryQuest> quest = QuestOf(entry);
            // Does nothing if the current stage has tasks. All other stages are conversations.
            UIStoryQuestService::PresentNonTaskStoryQuestStage(quest, instance,
                                                               StoryQuestUtils::GetCurrentStage(quest, instance).stage);
        }
    }
}

Ref<Object> StoryQuestHudPopulator::DisplayedEntry() const {
    // A missing index becomes -1, which turns into the largest `size_t` value. That is never less
    // than the size of the list, so a single comparison covers both a missing index and one past
    // the end.
    const size_t index = currentlyDisplayedStoryQuestOrInstanceIndex.value_or(-1);
    return index < activeAndAvailableQuests.size() ? activeAndAvailableQuests[index] : nullptr;
}

std::optional<int> StoryQuestHudPopulator::IndexOfQuest(int questId) const {
    // Finds started and unstarted quests alike. Entries whose quest is unknown are passed over,
    // and the first match counts.
    const auto found = std::ranges::find_if(activeAndAvailableQuests, [&](const Ref<Object>& entry) {
        const Ref<StoryQuest> quest = QuestOf(entry);
        return quest && quest->questId == questId;
    });
    if (found == activeAndAvailableQuests.end())
        return std::nullopt;
    return static_cast<int>(found - activeAndAvailableQuests.begin());
}

void StoryQuestHudPopulator::MoveBy(int step) {
    if (const int count = static_cast<int>(activeAndAvailableQuests.size()); count > 0) {
        // With 3 quests, a step of -1 from index 0 gives (0 - 1 + 3) % 3 = 2, the last quest. A
        // step of 1 from index 2 gives (2 + 1 + 3) % 3 = 0, the first one. The check for an empty
        // list prevents a remainder by zero.
        const int index = currentlyDisplayedStoryQuestOrInstanceIndex.value_or(0);
        // Adds `count`, because `index + step` is negative before the first quest.
        currentlyDisplayedStoryQuestOrInstanceIndex = (index + step + count) % count;
    }
    PopulateCurrentlyDisplayedStoryQuestInstance();
}

void StoryQuestHudPopulator::OnToggleQuestPreview() {
    isStoryQuestPreviewOpen = !isStoryQuestPreviewOpen;
    widgetData["is_quest_preview_open"] = isStoryQuestPreviewOpen;
    AudioController::Play(isStoryQuestPreviewOpen ? "interface.transition.slide_in" : "interface.transition.slide_out");
    // Saves the choice as 1 or 0, which fits the `> 0` check in `RuntimeInitialize`.
    if (persistentKeyValueStorage)
        persistentKeyValueStorage->SetInt(previewKey, isStoryQuestPreviewOpen);
    SetDirty();
}

void StoryQuestHudPopulator::OnQuestList() const {
    const Ref<Object> displayedEntry = DisplayedEntry();
    const Ref<StoryQuest> quest = displayedEntry ? QuestOf(displayedEntry) : nullptr;
    // The list opens at the tab of the displayed quest, or at tab 0 if nothing is displayed or the
    // quest has no tab.
    const int tabId = quest ? quest->tabId.value_or(0) : 0;
    ViewManager::Instance().PresentView(questListViewLayerPair, TaskViewPopulator::BuildArgs(tabId, uiViews));
}

void StoryQuestHudPopulator::Describe(Fields<StoryQuestHudPopulator>& fields) {
    // The keys differ from the member names, so renaming a member doesn't change the key. The list
    // and the index aren't described, because they are worked out at runtime.
    fields.Inherit<OnEnableWidgetPopulator>()
        .Add("questListView", &StoryQuestHudPopulator::questListViewLayerPair)
        .Add("serializableUIViews", &StoryQuestHudPopulator::uiViews);
}

const Registration storyQuestHudPopulator([](TypeRegistry& types) { types.Add<StoryQuestHudPopulator>(); });

} // namespace Pellory
