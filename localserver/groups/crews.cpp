#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

const Feature feature([](Game& game) { game.AddMember({.key = "group_info"}); });

} // namespace
} // namespace LocalServer
