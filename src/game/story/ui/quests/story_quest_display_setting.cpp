#include "game/story/ui/quests/story_quest_display_setting.h"

#include "runtime/fields.h"

namespace Pellory {

void StoryQuestDisplaySetting::Describe(Fields<StoryQuestDisplaySetting>& fields) {
    fields.Add("requiredTasksTitle", &StoryQuestDisplaySetting::requiredTasksTitle)
        .Add("optionalTasksTitle", &StoryQuestDisplaySetting::optionalTasksTitle);
}

} // namespace Pellory
