/*
 * Lets a player mark tiles of the city with named pins, and list, rename and delete them. The pins
 * are rows in the player's own data, while their numbers come from a counter in the state.
 * Handlers throw a `Refusal` when a request can't be met.
 */
#include "localserver/common/written.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/realm/city.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* pinsKey = "bookmarks";
constexpr int maxNameLength = 40;

std::string NameInCall(const Call& call) {
    return OptionalText(call, "name", maxNameLength);
}

void CreatePin(Call& call, const Player& player) {
    // Tiles count from 0, so with a width of 100, an x of 99 is accepted and 100 is refused.
    const Tile tile{call.Int("x"), call.Int("y")};
    // All worlds have the size of the first one.
    if (tile.x < 0 || tile.y < 0 || tile.x >= FirstWorld().Get("width").As<int>() ||
        tile.y >= FirstWorld().Get("height").As<int>())
        throw Refusal("You can only put a pin inside the city.");
    const DictionaryRef pins = player.Rows(pinsKey);
    // A deleted pin stays as a null.
    const auto count = std::ranges::count_if(pins, [](const auto& pin) { return !pin.value.IsNull(); });
    // The new pin isn't in the count yet, hence `>=`: with 3 slots, a player with 2 pins may add
    // one, and a player with 3 may not.
    if (count >= World::Setting("config").Get("max_bookmark_slots").As<int>())
        throw Refusal("You've used all your pins. Delete one of them first.");
    const int id = player.state.NextNumber(pinsKey);
    pins[ToText(id)] = DictionaryRef{
        {"bookmark_id", id}, {"world_id", WorldIdOf(player)}, {"x", tile.x},
        {"y", tile.y},       {"name", NameInCall(call)},      {"bookmark_type", call.Int("bookmark_type")}};
    call.answer[pinsKey] = pins;
}

void RenamePin(Call& call, const Player& player) {
    player.RequireRow(pinsKey, call.Int("bookmark_id"), "You've already deleted this pin.")["name"] = NameInCall(call);
}

void DeletePin(Call& call, const Player& player) {
    const int id = call.Int("bookmark_id");
    // Called just for its refusal, so that deleting a pin twice gets an answer that explains it.
    player.RequireRow(pinsKey, id, "You've already deleted this pin.");
    player.RemoveRow(pinsKey, id);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = pinsKey});
    game.AddCall("game/world/get_bookmarks",
                 [](Call& call, const Player& player) { call.answer[pinsKey] = player.Rows(pinsKey); });
    game.AddCall("game/world/create_bookmark", CreatePin);
    game.AddCall("game/world/rename_bookmark", RenamePin);
    game.AddCall("game/world/delete_bookmark", DeletePin);
});

} // namespace
} // namespace LocalServer
