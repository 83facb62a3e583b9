#pragma once

#include "game/events/records/duration_quest.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

class ErrandCellAnimationBehaviour;

/// Lists errands, and lets the player start and collect them. The view that contains the list provides the errands. A
/// collected errand stays in the list until the animation of its cell has ended.
class DurationQuestListChildPopulator final : public ChildWidgetPopulator {
public:
    static constexpr const char* POPULATOR_DATA_KEY = "populator_data";

    /// Returns the widget data for a list of these errands. The view that contains the list puts the result into its
    /// own widget data.
    static DictionaryRef PopulateData(const std::vector<Ref<UserDurationQuest>>& quests);

    void OnBaseDictionaryChangeFromParent(const DictionaryRef& parentData) override;

protected:
    void OnCreate() override;

private:
    bool IsAnimationPlaying() const;
    Routine FillAfterAnimation();
    void Fill();
    void OnStartClicked(const Ref<UserDurationQuest>& quest);
    void OnCollectClicked(const Ref<UserDurationQuest>& quest, const Handle<ErrandCellAnimationBehaviour>& animation,
                          const Handle<SceneNode>& button);

    /// The errands in the order in which they are shown.
    std::vector<Ref<UserDurationQuest>> userDurationQuests;
    /// The animation in the cell of the errand that was collected last.
    Handle<ErrandCellAnimationBehaviour> errandCellAnimationBehaviour;
    bool isWaitingForAnimation = false;
};

} // namespace Pellory
