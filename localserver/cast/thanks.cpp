#include "localserver/cast/deeds.h"
#include "localserver/cast/small_talk.h"
#include "localserver/core/feature.h"
#include "localserver/core/reward.h"
#include "localserver/equipment/furniture.h"
#include "runtime/format.h"

// Neighbours accept presents from players, place furniture where visitors see it, and say thank you.

namespace LocalServer {
namespace {

constexpr const char* unwrapEvent = "neighbour_unwraps";
constexpr int secondsToUnwrap = 15;

/// Places the newest piece of this furniture in the neighbour's home, and returns the name of the furniture. If it is
/// furniture for heroes, returns null and doesn't place it.
Value PlaceNewestPiece(const Player& neighbour, const Value& equipmentId) {
    Value newest;
    for (const auto& [id, piece] : neighbour.Rows(piecesKey)) {
        if (piece.Get("equipment_id") == equipmentId)
            newest = piece; // The rows are in the order in which they were added.
    }
    const Value& definition = EquipmentRowOf(newest.AsDictionary());
    if (definition.Get("equipability").Get("required_entity_type") != Value(EntityType::Land))
        return nullptr;
    PlaceInRoom(neighbour, newest.AsDictionary());
    return definition.Get("name");
}

void UnwrapGift(const Player& neighbour, const DictionaryRef& gift) {
    Perform(neighbour, "game/gift/accept_gifts/", {{"gift_ids", ListRef{gift.Get("gift_id")}}});
    const bool isFurniture = gift.Get("reward_type") == Value(RewardType::Furniture);
    const Value placedFurnitureName = isFurniture ? PlaceNewestPiece(neighbour, gift.Get("reward_id")) : Value();
    const std::string thankYouText =
        NextRemark(neighbour.state, placedFurnitureName.IsNull() ? "present" : "furniture");
    // The message is a separate deed, because it is refused if the player has blocked the neighbour. The present is
    // accepted even then.
    ScheduleDeed(neighbour, /*seconds=*/0, "game/private_message/send_private_message/",
                 {{"to_user_id", gift.Get("user_id")}, {"message", Format(thankYouText, placedFurnitureName)}});
}

void UnwrapNextGift(const Player& neighbour, const DictionaryRef&) {
    for (const auto& [id, gift] : neighbour.Rows("pending_gifts")) {
        if (!gift.IsNull())
            return UnwrapGift(neighbour, gift.AsDictionary().Clone());
    }
}

void ScheduleUnwrapping(Call& call, const Player&) {
    const Player neighbour(call.state, call.Int("to_user_id"));
    if (IsNeighbour(neighbour) && !call.state.isQuiet)
        neighbour.Schedule(neighbour.Now() + secondsToUnwrap, unwrapEvent);
}

const Feature feature([](Game& game) {
    game.AddReaction("game/gift/send_gift_request/", ScheduleUnwrapping);
    game.AddEvent(unwrapEvent, UnwrapNextGift);
});

} // namespace
} // namespace LocalServer
