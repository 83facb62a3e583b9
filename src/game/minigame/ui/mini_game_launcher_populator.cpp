/*
 * Closes the launcher's view, looks up the view registered for the requested type of game,
 * presents it with the level as its argument, and logs the launch.
 */
#include "game/minigame/ui/mini_game_launcher_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/minigame/ui/mini_game_tracking.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {

void MiniGameLauncherPopulator::MiniGameEntry::Describe(Fields<MiniGameEntry>& fields) {
    fields.Add("type", &MiniGameEntry::type).Add("view", &MiniGameEntry::pairAsset);
}

void MiniGameLauncherPopulator::Describe(Fields<MiniGameLauncherPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("games", &MiniGameLauncherPopulator::games);
}

void MiniGameLauncherPopulator::RuntimeSetup(const ListRef& args) {
    int type = 0;
    int level = 0;
    // Reads the two values in the order in which `BuildArgs` packs them.
    ReadArguments(args, type, level);
    // Closes this view, because it has no content of its own.
    DismissView();
    // The search runs after `DismissView`, so for an unknown type the launcher still closes, but
    // no game opens and no launch is logged.
    const auto game = std::ranges::find(games, static_cast<MiniGameType>(type), &MiniGameEntry::type);
    if (game == games.end())
        return Logging::LogError("There is no mini game of type {0}.", type);
    const ViewLayerPair& viewOfGame = game->pairAsset;
    ViewManager::Instance().PresentView(viewOfGame, {level});
    MiniGameTracking::LogMiniGameLaunched(game->type, level);
}

const Registration miniGameLauncherPopulator([](TypeRegistry& types) { types.Add<MiniGameLauncherPopulator>(); });

} // namespace Pellory
