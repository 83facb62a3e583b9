#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/routine.h"
#include "foundation/collections/dictionary_extension.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "runtime/fields.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {
namespace {

/// Fills the HUD button for the running quests of the shop. If there are several, the button shows them in turn.
class StoreQuestHudPopulator final : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<StoreQuestHudPopulator>& fields);

private:
    using Utils = StoryQuestListPopulatorUtils;

    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { StopRotation(); }

    void OnStoryQuestDataUpdate();
    void UpdateDisplay();
    void DisplayNextQuestInstance();
    void DisplayCurrentQuestInstance();

    Routine RotateDisplayedStoryQuest(bool isResumed);
    Routine Fade(bool isFadingOut);
    void SetAlpha(float alpha);
    void StopRotation();

    /// Whether to show only the quests whose current stage can be completed.
    bool onlyDone = false;
    /// In seconds, like `fadeTime`.
    float rotationInterval = 5;
    float fadeTime = 0.4;

    Utils::Entries activeAndAvailableQuests;
    ListRef activeAndAvailableQuestDataList;
    /// The started quests that the button shows, each with its widget data.
    std::vector<std::pair<Ref<StoryQuestInstance>, DictionaryRef>> displayableQuestInstances;
    std::optional<size_t> displayedQuestIndex;
    Ref<RunningRoutine> rotateDisplayedStoryQuestRoutine;
};

const StoryQuestListPopulatorUtils::UIViews shopViews{UIView::STORE};

} // namespace

void StoreQuestHudPopulator::RuntimeInitialize() {
    AddCallback("on_story_quest_detail", &Utils::OnQuestDetail);
}

void StoreQuestHudPopulator::StartRuntimePopulating() {
    Utils::StartRuntimePopulating(observations, {this, &StoreQuestHudPopulator::OnStoryQuestDataUpdate});
    observations.Observe(UnfoldingStore::Instance().userUnfoldings, {this, &StoreQuestHudPopulator::UpdateDisplay});
    Utils::MarkStoryQuestsAsViewed(activeAndAvailableQuests);
}

void StoreQuestHudPopulator::OnStoryQuestDataUpdate() {
    // Observes the prerequisites again, because the quests may have changed.
    Utils::ObserveStoryQuestRequirements({this, &StoreQuestHudPopulator::OnStoryQuestDataUpdate});
    const Ref<StoryQuestInstance> displayedInstance =
        displayedQuestIndex ? displayableQuestInstances[*displayedQuestIndex].first : nullptr;
    displayableQuestInstances.clear();
    displayedQuestIndex.reset();

    activeAndAvailableQuests =
        Utils::GetActiveAndAvailableQuests(shopViews, /*tabId=*/{}, /*putCumulativeDailyOnTop=*/false);
    Utils::RefreshActiveAndAvailableQuestData(activeAndAvailableQuests, activeAndAvailableQuestDataList);
    for (size_t i = 0; i < activeAndAvailableQuests.size(); ++i) {
        // A quest that hasn't started is listed without an instance, and isn't shown here.
        const Ref<StoryQuestInstance> instance = activeAndAvailableQuests[i].As<StoryQuestInstance>();
        const DictionaryRef data = activeAndAvailableQuestDataList.Get(i).As<DictionaryRef>();
        if (!instance || (onlyDone && data.Get("can_complete_stage") != Value(true)))
            continue;
        if (displayedInstance && displayedInstance->instanceId == instance->instanceId)
            displayedQuestIndex = displayableQuestInstances.size();
        displayableQuestInstances.emplace_back(instance, data);
    }
    UpdateDisplay();
}

void StoreQuestHudPopulator::UpdateDisplay() {
    const bool isShown = !displayableQuestInstances.empty() && UnfoldingService::IsUnfolded(UnfoldingStep::STORE);
    widgetData["is_there_store_quest"] = isShown;
    SetDirty();
    if (!isShown)
        return StopRotation();
    // There is no displayed quest at first, or if it has left the list. The rotation then begins with the first quest.
    const bool hasDisplayedQuest = displayedQuestIndex.has_value();
    if (hasDisplayedQuest)
        DisplayCurrentQuestInstance();
    // The rotation stops while the button is hidden, and can then go on from the quest that was displayed last.
    const bool isRotating = rotateDisplayedStoryQuestRoutine != nullptr;
    if (hasDisplayedQuest && isRotating)
        return;
    StopRotation();
    rotateDisplayedStoryQuestRoutine = StartRoutine(RotateDisplayedStoryQuest(/*isResumed=*/hasDisplayedQuest));
}

void StoreQuestHudPopulator::DisplayNextQuestInstance() {
    displayedQuestIndex = displayedQuestIndex ? *displayedQuestIndex + 1 : 0;
    DisplayCurrentQuestInstance();
}

void StoreQuestHudPopulator::DisplayCurrentQuestInstance() {
    // After the last quest, begin again with the first.
    displayedQuestIndex = *displayedQuestIndex % displayableQuestInstances.size();
    const auto& [instance, data] = displayableQuestInstances[*displayedQuestIndex];
    DictionaryExtension::Merge(widgetData, data);
    const bool hasTimer = !StoryQuestInstanceExtension::IsEndless(*instance);
    widgetData["should_show_timer"] = hasTimer;
    if (hasTimer) {
        const DictionaryRef timerData = widgetData.Get("timer").AsOrDefault<DictionaryRef>();
        widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(
            timerData, StoryQuestInstanceExtension::GetTimerTracker(*instance));
    }
    SetDirty();
}

Routine StoreQuestHudPopulator::RotateDisplayedStoryQuest(bool isResumed) {
    SetAlpha(1);
    // A new rotation begins with the first quest and, if there are several, immediately fades to the second one.
    if (isResumed)
        co_await Seconds(rotationInterval);
    else
        DisplayNextQuestInstance();
    while (true) {
        if (displayableQuestInstances.size() > 1) {
            co_await Fade(/*isFadingOut=*/true);
            SetAlpha(0);
            DisplayNextQuestInstance();
            co_await Fade(/*isFadingOut=*/false);
            SetAlpha(1);
        } else {
            // Shows the same quest again, with its current data.
            DisplayNextQuestInstance();
        }
        co_await Seconds(rotationInterval);
    }
}

Routine StoreQuestHudPopulator::Fade(bool isFadingOut) {
    for (float secondsPassed = 0; secondsPassed < fadeTime; secondsPassed += Time::DeltaTime()) {
        const float progress = secondsPassed / fadeTime;
        SetAlpha(isFadingOut ? 1 - progress : progress);
        co_await NextFrame();
    }
}

void StoreQuestHudPopulator::SetAlpha(float alpha) {
    widgetData["hud_canvas_group_alpha_number"] = alpha;
    SetDirty();
}

void StoreQuestHudPopulator::StopRotation() {
    StopRoutine(std::exchange(rotateDisplayedStoryQuestRoutine, nullptr));
}

void StoreQuestHudPopulator::Describe(Fields<StoreQuestHudPopulator>& fields) {
    fields.Inherit<OnEnableWidgetPopulator>()
        .Add("onlyDone", &StoreQuestHudPopulator::onlyDone)
        .Add("rotationInterval", &StoreQuestHudPopulator::rotationInterval)
        .Add("fadeTime", &StoreQuestHudPopulator::fadeTime);
}

const Registration storeQuestHudPopulator([](TypeRegistry& types) { types.Add<StoreQuestHudPopulator>(); });

} // namespace Pellory
