#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"

namespace LocalServer {
namespace {

/// What the stand-in for the app store signs its receipts with.
constexpr const char* genuineSignature = "pretend";

std::vector<Reward> ContentsOf(const Value& product) {
    std::vector<Reward> contents;
    if (const auto points = product.Get("product_points").AsOr<int64_t>())
        contents.push_back({RewardType::Points, 0, points});
    for (const Value& item : product.Get("product_item_list").AsOr<ValueList>())
        contents.push_back({RewardType::Item, item.Get("item_id").As<int>(), item.Get("item_count").As<int64_t>()});
    for (const Value& other : product.Get("product_app_item_list").AsOr<ValueList>())
        contents.push_back(Reward::Read(other.Get("item_data")));
    return contents;
}

/// The client repeats this until it has heard of a success, so an order that was granted before, to whomever,
/// succeeds again and gives nothing.
void DeliverPaidOrder(Call& call, const Player& player) {
    if (call.Text("signature") != genuineSignature)
        throw Refusal("The receipt is not genuine.");
    const Value purchase = call.ParsedJson("signed_data");
    const auto orderId = purchase.Get("order_id").TryAs<std::string>();
    const auto productId = purchase.Get("product_id").TryAs<std::string>();
    if (!orderId || !productId)
        throw Refusal("The receipt is malformed.");
    const ValueDictionary order = call.state.Document("paid_orders", *orderId);
    if (!order.IsEmpty())
        return;
    const Value& product = World::Setting("products").Get(*productId);
    if (product.IsNull())
        throw Refusal("There is no such product.");
    order["product_id"] = *productId;
    order["user_id"] = player.Id();
    for (const Reward& reward : ContentsOf(product)) {
        Grant(player, reward);
        ListAt(call.answer, "collected_rewards").Add(reward.Write());
    }
    ListAt(call.answer, "product_ids").Add(*productId);
}

const Feature feature([](Game& game) { game.AddCall("game/android/purchase_product/", DeliverPaidOrder); });

} // namespace
} // namespace LocalServer
