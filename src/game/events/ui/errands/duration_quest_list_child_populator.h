#pragma once

#include "game/events/records/duration_quest.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

class ErrandCellAnimationBehaviour;

/// Lists the errands that its parent hands it, and starts and collects them. One that was collected leaves the list
/// only when its cell has played its animation.
class DurationQuestListChildPopulator final : public ChildWidgetPopulator {
public:
    static constexpr const char* POPULATOR_DATA_KEY = "populator_data";

    /// What a parent puts under the key that the list listens to.
    static ValueDictionary PopulateData(const std::vector<Ref<UserDurationQuest>>& quests);

    void OnBaseDictionaryChangeFromParent(const ValueDictionary& dictionary) override;

protected:
    void OnCreate() override;

private:
    bool IsAnimationPlaying() const;
    Routine FillAfterAnimation();
    void Fill();
    void OnStartClicked(const Ref<UserDurationQuest>& quest);
    void OnCollectClicked(const Ref<UserDurationQuest>& quest, const Handle<ErrandCellAnimationBehaviour>& animation,
                          const Handle<SceneNode>& button);

    /// In the order in which they are shown.
    std::vector<Ref<UserDurationQuest>> userDurationQuests;
    /// That of the cell collected last.
    Handle<ErrandCellAnimationBehaviour> errandCellAnimationBehaviour;
    bool isWaitingForAnimation = false;
};

} // namespace Pellory
