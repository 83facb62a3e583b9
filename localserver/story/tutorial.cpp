#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

const Feature feature([](Game& game) {
    game.AddMember({.key = "tutorial"});
    game.AddCall("game/tutorial/set_first_download/",
                 [](Call& call, const Player& player) { player["first_download_finished"] = call.Bool("finished"); });
});

} // namespace
} // namespace LocalServer
