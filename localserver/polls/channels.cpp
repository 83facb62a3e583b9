/*
 * Registers two subscription channels for segments by their paths, without handlers here.
 */
#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

const Feature feature([](Game& game) {
    game.AddChannel("game/subscribe/segment/");
    game.AddChannel("game/subscribe/segment/visibility/");
});

} // namespace
} // namespace LocalServer
