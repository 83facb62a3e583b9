/*
 * Adds the types of the minigame to the registry that the caller passes in. The single function
 * does this in four chains: the settings and general screens, the parts of a streamer run, the
 * chat with the character and effects, and the editor. Nothing here runs by itself, so the types
 * are missing from a registry until the function is called with it.
 */
#include "game/minigame/minigame_registration.h"

#include "engine/data/type_registry.h"
#include "game/minigame/ui/editor/streamer_editor_populator.h"
#include "game/minigame/ui/editor/streamer_level_editor.h"
#include "game/minigame/ui/mini_game_availability_populator.h"
#include "game/minigame/ui/mini_game_complete_populator.h"
#include "game/minigame/ui/mini_game_launcher_populator.h"
#include "game/minigame/ui/mini_game_select_level_populator.h"
#include "game/minigame/ui/streamer/collectable_item.h"
#include "game/minigame/ui/streamer/fake_chat.h"
#include "game/minigame/ui/streamer/pooled_effects.h"
#include "game/minigame/ui/streamer/required_item_controller.h"
#include "game/minigame/ui/streamer/stream_effects.h"
#include "game/minigame/ui/streamer/streamer_character_view.h"
#include "game/minigame/ui/streamer/streamer_populator.h"
#include "game/minigame/ui/streamer/streamer_widgets.h"

namespace Pellory {

// A new type has to be added to one of these chains, and its header included above, because `Add`
// takes the type as a template argument.
void RegisterMinigameTypes(TypeRegistry& registry) {
    registry.Add<StreamerSettings>()
        .Add<MiniGameAvailabilityPopulator>()
        .Add<MiniGameLauncherPopulator>()
        .Add<MiniGameSelectLevelPopulator>()
        .Add<MiniGameCompletePopulator>();
    registry.Add<StreamerPopulator>()
        .Add<StreamerCollectableItem>()
        .Add<StreamerCollectableBonusItem>()
        .Add<RequiredItemController>()
        .Add<StreamerScoreEffect>()
        .Add<StreamerTapEffect>()
        .Add<StreamerScoreBarMaskWidget>()
        .Add<StreamerTimerWidget>();
    registry.Add<FakeChatSettings>()
        .Add<StreamerChatMessage>()
        .Add<StreamerFakeChat>()
        .Add<StreamerCharacterView>()
        .Add<LiveStreamingEffect>()
        .Add<BonusModeEffect>();
    // The editor's populator is registered together with the labels, buttons and input fields of
    // its forms.
    registry.Add<StreamerEditorPopulator>()
        .Add<StreamerLevelEditor>()
        .Add<StreamerItemEditor>()
        .Add<MiniGameLabelField>()
        .Add<MiniGameButton>()
        .Add<MiniGameDropdownField>()
        .Add<MiniGameTextField>()
        .Add<MiniGameFloatField>()
        .Add<MiniGameVector2Field>()
        .Add<MiniGameFoldoutField>();
}

} // namespace Pellory
