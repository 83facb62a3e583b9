#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/equipment/furniture.h"

namespace LocalServer {
namespace {

bool IsOnSale(const Value& product, int64_t now) {
    return product.Get("active").AsOr(false) && now >= product.Get("start_date").AsOr(now) &&
           now <= product.Get("end_date").AsOr(now);
}

/// Sells the player a new piece of furniture. This must not change the player's other pieces: the answer contains all
/// changed pieces, and the client assumes that the first one of this kind is the new one.
void BuyFurniture(Call& call, const Player& player) {
    const int equipmentId = call.Int("equipment_id");
    const Value& product = World::RequireRow("equipment_products", equipmentId).Get(call.Text("product_id"));
    if (!IsOnSale(product, player.Now()))
        throw Refusal("This furniture isn't for sale right now.");
    // If one of the checks below fails, the refusal takes the piece away again.
    const DictionaryRef piece = AddFurniture(player, equipmentId);
    for (const char* track : {"a_progression", "b_progression", "c_progression"})
        piece[track] = product.Get(track);
    // Furniture of rooms and furniture of heroes have different paths. Refuses the call if the piece doesn't belong to
    // its path.
    RequirePiece(call, player, piece.At("instance_id").As<int>());

    const bool isForHero = EquipmentRowOf(piece).Get("equipment_type") == Value("hero");
    RequireUnfolded(player, isForHero ? "BUYING_HERO_EQUIPMENT" : "BUYING_LAND_EQUIPMENT");
    RequireMet(player, product.Get("prerequisites"));
    for (const Value& cost : product.Get("costs").AsOrDefault<ListRef>())
        Charge(player, Reward::Read(cost));
}

const Feature feature([](Game& game) {
    game.AddCall("game/equipment/land/buy", BuyFurniture);
    game.AddCall("game/equipment/hero/buy", BuyFurniture);
});

} // namespace
} // namespace LocalServer
