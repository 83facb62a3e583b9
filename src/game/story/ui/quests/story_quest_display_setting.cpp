/*
 * Makes the two quest title fields known to the type system under fixed string keys, and registers
 * the asset class with the type registry.
 */
#include "game/story/ui/quests/story_quest_display_setting.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void StoryQuestDisplaySetting::Describe(Fields<StoryQuestDisplaySetting>& fields) {
    fields.Add("requiredTasksTitle", &StoryQuestDisplaySetting::requiredTasksTitle)
        .Add("optionalTasksTitle", &StoryQuestDisplaySetting::optionalTasksTitle);
}

const Registration storyQuestDisplaySetting([](TypeRegistry& types) { types.Add<StoryQuestDisplaySetting>(); });

} // namespace Pellory
