#include "localserver/cast/deeds.h"
#include "localserver/chat/blocks.h"
#include "localserver/chat/notices.h"
#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/common/written.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/equipment/furniture.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* pendingKey = "pending_gifts";
constexpr const char* countKey = "num_pending_gifts";
constexpr const char* historyKey = "gift_history";
constexpr int historyLength = 100;
constexpr int maxMessageLength = 200;

/// The members in which an improved piece of furniture differs from a new one. A gift keeps their values.
constexpr std::array progressionKeys{"a_progression", "b_progression", "c_progression",    "a_xp",
                                     "b_xp",          "c_xp",          "style_id_override"};

void CopyProgression(const DictionaryRef& from, const DictionaryRef& to) {
    for (const char* key : progressionKeys) {
        if (const Value& value = from.Get(key); !value.IsNull())
            to[key] = value;
    }
}

[[noreturn]] void RefuseAsNotGiftable() {
    throw Refusal("This can't be sent as a gift. Choose something else.");
}

void RequireGiftable(const Value& isGiftable) {
    if (isGiftable != Value(true))
        RefuseAsNotGiftable();
}

/// Takes a piece of furniture from the sender, and saves in the gift how far the piece was improved.
void MoveFurnitureIntoGift(const Call& call, const Player& player, const DictionaryRef& gift) {
    const int64_t instanceId = call.Long("reward_instance_id");
    const DictionaryRef piece = player.RequireRow(piecesKey, instanceId, "You no longer have this furniture.");
    RequireGiftable(EquipmentRowOf(piece).Get("properties").Get("is_giftable"));
    if (piece.At("equipment_id") != gift.At("reward_id") || gift.At("amount") != Value(1))
        throw Refusal("Something went wrong with your gift. Please choose it again.");
    gift["reward_instance_id"] = instanceId;
    CopyProgression(piece, DictionaryAt(gift, "reward_instance_info"));
    player.RemoveRow(piecesKey, instanceId);
}

void TakeItems(const Player& player, const Reward& items) {
    RequireGiftable(World::RequireRow("items", items.id).Get("is_giftable"));
    Charge(player, items);
}

void GiveContent(const Player& player, const Value& gift) {
    const Reward reward = Reward::Read(gift);
    if (reward.type == RewardType::Furniture)
        CopyProgression(gift.Get("reward_instance_info").AsDictionary(), AddFurniture(player, reward.id));
    else
        Grant(player, reward);
}

/// Returns the gifts that the player has neither accepted nor returned. The row of an answered gift is null.
std::vector<Value> PendingGiftsOf(const Player& player) {
    std::vector<Value> gifts;
    for (const auto& [id, gift] : player.Rows(pendingKey)) {
        if (!gift.IsNull())
            gifts.push_back(gift);
    }
    return gifts;
}

void UpdatePendingCount(const Player& player) {
    player[countKey] = static_cast<int>(PendingGiftsOf(player).size());
}

/// Whether the other player already has this piece of furniture as a gift that they have not answered. This happens
/// when a client repeats the call because it has lost the answer.
bool HasAlreadySentFurniture(const Call& call, const Player& player, const Player& recipient) {
    return call.Has("reward_instance_id") && std::ranges::any_of(PendingGiftsOf(recipient), [&](const Value& gift) {
               return gift.Get("user_id") == Value(player.Id()) &&
                      gift.Get("reward_instance_id") == Value(call.Long("reward_instance_id"));
           });
}

void SendGift(Call& call, const Player& player) {
    const Player recipient(call.state, call.Int("to_user_id"));
    if (HasAlreadySentFurniture(call, player, recipient)) {
        // The null tells the client once more that the player no longer has this piece of furniture.
        DictionaryAt(call.answer, piecesKey).Set(ToText(call.Long("reward_instance_id")), nullptr);
        return;
    }
    if (recipient.Id() == player.Id())
        throw Refusal("You can't send a gift to yourself.");
    RequireUnfolded(player, "GIFTING");
    RequireMayContact(player, recipient);
    // Neighbours accept gifts even if they could not send any.
    if (!IsNeighbour(recipient) && !IsUnfolded(recipient, "GIFTING"))
        throw Refusal(Format("{0} can't receive gifts yet.", recipient["user"].Get("username")));
    const Reward reward{static_cast<RewardType>(call.Int("reward_type")), call.Int("reward_id"), AmountOf(call)};
    const int id = call.state.NextNumber("gifts");
    const DictionaryRef gift = reward.Write();
    gift["gift_id"] = id;
    gift["user_id"] = player.Id();
    gift["to_user_id"] = recipient.Id();
    gift["message"] = OptionalText(call, "message", maxMessageLength);
    gift["request_date"] = call.state.Now();
    gift["status"] = "PENDING";
    gift["row_version"] = 1;
    if (reward.type == RewardType::Furniture)
        MoveFurnitureIntoGift(call, player, gift);
    else if (reward.type == RewardType::Item)
        TakeItems(player, reward);
    else
        RefuseAsNotGiftable();

    recipient.Rows(pendingKey)[ToText(id)] = gift;
    UpdatePendingCount(recipient);
    const Value& user = player.Saved().Get("user");
    Notify(recipient, NoticeType::GiftReceived,
           {{"gift_id", id},
            {"user_id", player.Id()},
            {"username", user.Get("username")},
            {"avatar_id", user.Get("avatar_id")},
            {"reward_type", reward.type},
            {"reward_id", reward.id}});
}

void AcceptOrReturn(const Player& player, int64_t giftId, bool isAccepted) {
    const DictionaryRef gift = player.RequireRow(pendingKey, giftId, "You've already accepted or returned this gift.");
    const int senderId = gift.At("user_id").As<int>();
    const Player receiver(player.state, isAccepted ? player.Id() : senderId);
    GiveContent(receiver, gift);
    const DictionaryRef answeredGift = gift.Clone();
    answeredGift["status"] = isAccepted ? "ACCEPTED" : "REJECTED";
    answeredGift["confirm_date"] = player.Now();
    std::vector<Value>& history = ListAt(player.Saved(), historyKey).Items();
    history.insert(history.begin(), answeredGift);
    if (history.size() > historyLength)
        history.pop_back();
    player.RemoveRow(pendingKey, giftId);
    UpdatePendingCount(player);
}

void AcceptGifts(Call& call, const Player& player) {
    call.TryForEach("gift_ids", [&](int64_t id) { AcceptOrReturn(player, id, /*isAccepted=*/true); });
}

/// Sends back all gifts that the player has not accepted yet, or only those from one sender.
void ReturnAll(const Player& player, std::optional<int> senderId = {}) {
    for (const Value& gift : PendingGiftsOf(player)) {
        if (!senderId || gift.Get("user_id") == Value(senderId))
            AcceptOrReturn(player, gift.Get("gift_id").As<int64_t>(), /*isAccepted=*/false);
    }
}

/// Returns the part of the gifts that the call asks for by "offset" and "limit". The keys are the gifts' ids.
DictionaryRef PageOf(const Call& call, const std::vector<Value>& gifts) {
    const DictionaryRef page;
    const int64_t first = std::max(call.Int("offset"), 0),
                  end = std::min<int64_t>(first + call.Int("limit"), std::ssize(gifts));
    for (int64_t i = first; i < end; ++i)
        page.Set(gifts[i].Get("gift_id").ToString(), gifts[i]);
    return page;
}

void GetPending(Call& call, const Player& player) {
    std::vector<Value> gifts = PendingGiftsOf(player);
    std::ranges::reverse(gifts);
    call.answer[pendingKey] = PageOf(call, gifts);
    call.answer[countKey] = static_cast<int>(gifts.size());
}

void GetHistory(Call& call, const Player& player) {
    const std::vector<Value>& gifts = ListAt(player.Saved(), historyKey).Items();
    call.answer["confirmed_gifts"] = PageOf(call, gifts);
    call.answer["num_confirmed_gifts"] = static_cast<int>(gifts.size());
}

const Feature feature([](Game& game) {
    game.AddMember({.key = pendingKey, .isSentByRow = true});
    game.AddMember({.key = countKey});
    game.OnDeletedPlayer([](const Player& player) { ReturnAll(player); });
    game.AddCall("game/gift/send_gift_request/", SendGift);
    game.AddCall("game/gift/accept_gifts/", AcceptGifts);
    game.AddCall("game/gift/reject_gift/", [](Call& call, const Player& player) {
        AcceptOrReturn(player, call.Long("gift_id"), /*isAccepted=*/false);
    });
    game.AddCall("game/gift/reject_all_from_user/",
                 [](Call& call, const Player& player) { ReturnAll(player, call.Int("from_user_id")); });
    game.AddCall("game/gift/get_pending_gifts/", GetPending);
    game.AddCall("game/gift/get_gift_history/", GetHistory);
});

} // namespace
} // namespace LocalServer
