#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/research/requirements.h"
#include "localserver/store/catalogue.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

/// The signature in receipts from the client's stand-in for the app store.
constexpr const char* signatureOfStandInAppStore = "pretend";
constexpr const char* subscriptionsKey = "user_subscriptions";
constexpr const char* requirementsKey = "user_requirements";

constexpr int maxPerksAtOnce = 100;

Reward MultiplyAmount(int64_t count, Reward reward) {
    if (__builtin_mul_overflow(reward.amount, count, &reward.amount))
        throw Refusal("You can't buy so many in one purchase. Choose a smaller amount.");
    return reward;
}

/// Gives the player a timed perk `count` times. Each time extends the perk.
void DeliverPerks(Call& call, const Player& player, const Reward& perk, int64_t count) {
    if (count > maxPerksAtOnce)
        throw Refusal("You can't buy so many in one purchase. Choose a smaller amount.");
    for (int64_t i = 0; i < count; ++i)
        Grant(player, perk);
    // Adds only the bought perk to the answer, because the client assumes that every requirement in this answer was
    // just bought. Without this line, the server would add all requirements of the player.
    DictionaryAt(call.answer, requirementsKey)[ToText(perk.id)] = player.Row(requirementsKey, perk.id);
}

void Deliver(Call& call, const Player& player, const Value& product, int64_t count) {
    for (const Reward& content : ContentsOf(product)) {
        const bool isPerk = content.type == RewardType::Requirement;
        if (isPerk) {
            DeliverPerks(call, player, content, count);
            // A single entry can't say how many were bought, because the amount of a perk is its level.
            for (int64_t i = 0; i < count; ++i)
                ListAt(call.answer, "collected_rewards").Add(content.Write());
        } else {
            const Reward reward = MultiplyAmount(count, content);
            Grant(player, reward);
            ListAt(call.answer, "collected_rewards").Add(reward.Write());
        }
    }
}

void Subscribe(const Player& player, const std::string& productId, int64_t seconds) {
    const DictionaryRef subscription = DictionaryAt(player.Rows(subscriptionsKey), productId);
    subscription["product_id"] = productId;
    subscription["expiry_date"] =
        std::max(subscription.Get("expiry_date").AsOrDefault<int64_t>(), player.Now()) + seconds;
}

float AttributeOfSubscriptions(const Player& player, const std::string& attribute) {
    float sum = 0;
    for (const auto& [productId, subscription] : player.Rows(subscriptionsKey)) {
        if (subscription.Get("expiry_date").AsOrDefault<int64_t>() <= player.Now())
            continue;
        for (const Value& row : World::Table("iap_subscription_attributes").Get(productId).AsOrDefault<ListRef>())
            sum += row.Get("attribute_key") == Value(attribute) ? row.Get("attribute_value").As<float>() : 0;
    }
    return sum;
}

void CountPurchase(const Player& player, const std::string& productId, const Value& product, int64_t count) {
    const DictionaryRef history = OfferHistoryOf(player, productId);
    history["count"] = history.Get("count").AsOrDefault<int64_t>() + count;
    if (const auto cooldown = product.Get("promo_purchase_cooldown_seconds").TryAs<int64_t>()) {
        history["cooldown_start"] = player.Now();
        history["cooldown_end"] = player.Now() + *cooldown;
    }
}

/// Delivers a product for which the player has paid in the app store, even if the offer has ended or is sold out. The
/// client repeats this call until it receives a success. So an order that was already delivered, to this or another
/// player, succeeds again but gives nothing.
void DeliverPaidOrder(Call& call, const Player& player) {
    if (call.Text("signature") != signatureOfStandInAppStore)
        throw Refusal("The app store hasn't confirmed this purchase, so it can't be delivered.");
    const auto purchase = call.Parsed<DictionaryRef>("signed_data");
    const auto orderId = purchase.Get("order_id").TryAs<std::string>();
    const auto productId = purchase.Get("product_id").TryAs<std::string>();
    if (!orderId || !productId)
        throw Refusal(
            "Something went wrong in the game, so this purchase can't be delivered. (Error: invalid signed_data)");
    const DictionaryRef order = call.state.Document("paid_orders", *orderId);
    const bool isNewOrder = order.IsEmpty();
    if (isNewOrder) {
        const Value& product = ProductOf(Currency::RealMoney, *productId);
        order["product_id"] = *productId;
        order["user_id"] = player.Id();
        Deliver(call, player, product, /*count=*/1);
        if (const auto seconds = product.Get("subscription_seconds").TryAs<int64_t>())
            Subscribe(player, *productId, *seconds);
        CountPurchase(player, *productId, product, /*count=*/1);
        ListAt(call.answer, "product_ids").Add(*productId);
    }
    call.answer["iap_products"] = ProductsFor(player, Currency::RealMoney);
}

void RequireOnSale(const Player& player, const std::string& productId, const Value& product, int64_t count) {
    const DictionaryRef history = OfferHistoryOf(player, productId);
    const bool isOffered = UpdateOffer(player, productId, product);
    if (!isOffered)
        throw Refusal("This offer has ended.");
    if (!AreMet(player, product.Get("purchase_requirements")))
        throw Refusal(product.Get("unmet_requirement_message").ToString());
    if (player.Now() < history.Get("cooldown_end").AsOrDefault<int64_t>())
        throw Refusal("You got this product a short while ago. You can get it again later.");
    const auto limit = product.Get("promo_max_purchase_count").AsOr(INT64_MAX);
    if (count > limit - history.Get("count").AsOrDefault<int64_t>())
        throw Refusal("You can't buy so many of this product, because there's a limit.");
}

/// Whether the player can buy only one at a time. This is so for a product with a cooldown, and for one that costs
/// watching a video, since the client shows at most one video for each purchase.
bool IsSoldSingly(const Value& product) {
    const ListRef costs = product.Get("costs").AsOrDefault<ListRef>();
    return product.Get("promo_purchase_cooldown_seconds").AsOrDefault<int>() > 0 ||
           std::ranges::any_of(costs,
                               [](const Value& cost) { return cost.Get("cost_type") == Value(RewardType::Video); });
}

void ChargeProduct(const Player& player, const Value& product, int64_t count) {
    for (const Value& cost : product.Get("costs").AsOrDefault<ListRef>()) {
        const Reward price{cost.Get("cost_type").As<RewardType>(), cost.Get("cost_id").As<int>(),
                           cost.Get("amount").As<int64_t>()};
        // The client deals with videos itself, so there is nothing to charge.
        if (price.type != RewardType::Video)
            Charge(player, MultiplyAmount(count, price));
    }
}

void BuyLocalProduct(Call& call, const Player& player) {
    const std::string productId = call.Text("product_id");
    const Value& product = ProductOf(Currency::InGame, productId);
    const int64_t count = call.Long("product_count");
    if (count < 1 || (count > 1 && IsSoldSingly(product)))
        throw Refusal("You can't buy more than one of this product in one purchase.");
    RequireOnSale(player, productId, product, count);
    ChargeProduct(player, product, count);
    Deliver(call, player, product, count);
    CountPurchase(player, productId, product, count);
    call.answer["local_products"] = ProductsFor(player, Currency::InGame);
}

void GetPurchaseHistory(Call& call, const Player& player) {
    const ListRef history = ListAt(call.answer, "iap_purchase_history");
    for (const auto& [productId, price] : World::Setting("prices").AsDictionary()) {
        if (const int count = OfferHistoryOf(player, productId).Get("count").AsOrDefault<int>())
            history.Add(DictionaryRef{{"product_id", productId}, {"purchase_count", count}, {"price", price}});
    }
}

const Feature feature([](Game& game) {
    game.AddMember({.key = subscriptionsKey});
    game.AddAttributeSource(AttributeOfSubscriptions);
    game.OnTimeJump([](const Player& player, int64_t seconds) {
        for (const auto& [productId, subscription] : player.Rows(subscriptionsKey)) {
            const Value& length = World::Setting("products").Get(productId).Get("subscription_seconds");
            const int64_t boughtAt =
                subscription.Get("expiry_date").AsOrDefault<int64_t>() - length.AsOrDefault<int64_t>();
            RestoreTime(player, subscription.AsDictionary(), boughtAt, seconds);
        }
    });
    game.AddCall("game/android/purchase_product/", DeliverPaidOrder);
    game.AddCall("game/purchase/buy_local_store_product/", BuyLocalProduct);
    game.AddCall("game/store/get_iap_purchase_history/", GetPurchaseHistory);
});

} // namespace
} // namespace LocalServer
