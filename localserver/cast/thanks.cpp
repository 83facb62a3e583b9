#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/core/reward.h"
#include "localserver/equipment/furniture.h"
#include "runtime/format.h"

// Neighbours unwrap what players give them, put it where visitors see it, and say thank you.

namespace LocalServer {
namespace {

constexpr const char* unwrapEvent = "neighbour_unwraps";
constexpr int secondsToUnwrap = 15;

/// Null for what has no place in a main room.
Value PlaceNewest(const Player& neighbour, const Value& equipmentId) {
    Value newest;
    for (const auto& [id, piece] : neighbour.Rows(piecesKey)) {
        if (piece.Get("equipment_id") == equipmentId)
            newest = piece;
    }
    const Value& record = RecordOf(newest.AsDictionary());
    if (record.Get("equipability").Get("required_entity_type") != Value(EntityType::Land))
        return nullptr;
    PlaceInRoom(neighbour, newest.AsDictionary());
    return record.Get("name");
}

void Unwrap(const Player& neighbour, const ValueDictionary& arguments) {
    const Value gift = neighbour.Row("pending_gifts", arguments.At("gift_id").As<int64_t>());
    if (gift.IsNull())
        return;
    Perform(neighbour, "game/gift/accept_gifts/", {{"gift_ids", ValueList{gift.Get("gift_id")}}});
    const bool isFurniture = gift.Get("reward_type") == Value(RewardType::Furniture);
    const Value placed = isFurniture ? PlaceNewest(neighbour, gift.Get("reward_id")) : Value();
    const std::string thanks =
        placed.IsNull() ? "For me? You should not have! Thank you 🎁"
                        : Format("Thank you! The {0} has the best place in the house. Come and see!", placed);
    Perform(neighbour, "game/private_message/send_private_message/",
            {{"to_user_id", gift.Get("user_id")}, {"message", thanks}});
}

void LookForward(Call& call, const Player&) {
    const Player neighbour(call.state, call.Int("to_user_id"));
    if (!IsNeighbour(neighbour) || call.state.isQuiet)
        return;
    for (const auto& [id, gift] : neighbour.Rows("pending_gifts"))
        neighbour.Schedule(neighbour.Now() + secondsToUnwrap, unwrapEvent, {{"gift_id", std::stoll(id)}});
}

const Feature feature([](Game& game) {
    game.AddReaction("game/gift/send_gift_request/", LookForward);
    game.AddEvent(unwrapEvent, Unwrap);
});

} // namespace
} // namespace LocalServer
