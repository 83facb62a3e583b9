#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"

namespace LocalServer {
namespace {

constexpr int bedroomType = 10;

/// Moves a hero into a bedroom. If another hero lives there, the two heroes swap places, so the other hero may have no
/// bedroom afterwards.
void AssignHero(Call& call, const Player& player) {
    const DictionaryRef hero = HiredHero(call, player);
    const int bedroomId = call.Int("post_id");
    const auto buildingId = player.Row("user_lands", bedroomId).Get("building_id").TryAs<int>();
    if (!buildingId || World::RequireRow("buildings", *buildingId).Get("type") != Value(bedroomType))
        throw Refusal("Your home doesn't have this bedroom yet. Choose another bedroom.");
    for (const auto& [type, otherHero] : player.Rows("user_heroes")) {
        if (otherHero.Get("post_id") != Value(bedroomId))
            continue;
        // The other hero moves to where this hero has lived, which may be nowhere.
        otherHero.AsDictionary().Set("post_id", hero.Get("post_id"));
        if (otherHero.Get("post_id").IsNull())
            otherHero.AsDictionary().Set("defending", false);
    }
    hero["post_id"] = bedroomId;
    hero["defending"] = call.Bool("defending");
}

void UnassignHero(Call& call, const Player& player) {
    const DictionaryRef hero = HiredHero(call, player);
    hero["post_id"] = nullptr;
    hero["defending"] = false;
}

const Feature feature([](Game& game) {
    game.AddCall("game/hero/assign_hero", AssignHero);
    game.AddCall("game/hero/unassign_hero", UnassignHero);
});

} // namespace
} // namespace LocalServer
