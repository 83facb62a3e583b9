#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/story/records/story_quest_state.h"

namespace Pellory {

/// One run of a quest, retold as what was said and chosen. Its argument is the `StoryQuestInstance`.
class StoryQuestLogPopulator final : public ViewWidgetPopulator {
    void RuntimeSetup(const ValueList& args) override;
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;

    void OnQuestInstanceUpdate();
    void OnViewRewards() const;

    Ref<StoryQuestInstance> questInstance;
    ValueList logDataList;
};

} // namespace Pellory
