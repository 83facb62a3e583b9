#include "localserver/core/feature.h"
#include "localserver/core/world.h"

namespace LocalServer {
namespace {

/// Somebody to visit, who has no account.
void MoveNeighbourIn(State& state) {
    const ValueDictionary neighbour = World::Setting("neighbour").AsDictionary();
    const int id = neighbour.At("user").Get("user_id").As<int>();
    state.Document("players", id)["user"] = neighbour.At("user");
    const Player player(state, id);
    state.game.CompletePlayer(player);
    player.Patch(neighbour);
}

const Feature feature([](Game& game) { game.OnNewWorld(MoveNeighbourIn); });

} // namespace
} // namespace LocalServer
