#include "game/story/story_registration.h"

#include "engine/data/type_registry.h"
#include "game/story/ui/quests/story_quest_display_setting.h"

namespace Pellory {
namespace {

void RegisterQuestTypes(TypeRegistry& registry) {
    registry.Add<StoryQuestDisplaySetting>();
}

} // namespace

void RegisterStoryTypes(TypeRegistry& registry) {
    RegisterQuestTypes(registry);
}

} // namespace Pellory
