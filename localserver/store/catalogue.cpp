#include "localserver/store/catalogue.h"

#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* offerHistoriesKey = "store_dealings";
constexpr const char* wasOfferedBeforeLoginKey = "is_known";

const Value& Products() {
    return World::Setting("products");
}

Currency CurrencyOf(const std::string& productId) {
    return World::Setting("prices").Get(productId).IsNull() ? Currency::InGame : Currency::RealMoney;
}

/// Whether the product is a special offer, whose dates are saved for each player.
bool IsSpecialOffer(const Value& product) {
    return product.Get("product_type").AsOrDefault<int>() > 0 || !product.Get("lasts").IsNull();
}

/// Begins a special offer for the player, and saves its dates. Does nothing if the player has been offered the product
/// before, or if it isn't a special offer.
void BeginOfferIfNew(const Player& player, const std::string& productId, const Value& product) {
    if (!IsSpecialOffer(product) || !player.Row(offerHistoriesKey, productId).Get("since").IsNull())
        return;
    const DictionaryRef history = OfferHistoryOf(player, productId);
    history["since"] = player.Now();
    if (const auto duration = product.Get("lasts").TryAs<int64_t>())
        history["until"] = player.Now() + *duration;
}

void AddContents(const DictionaryRef& record, const std::vector<Reward>& contents) {
    for (const Reward& reward : contents) {
        ListAt(record, "reward_descriptions")
            .Add(DictionaryRef{{"reward_type", reward.type},
                               {"reward_asset_id", reward.id},
                               {"min_count", reward.amount},
                               {"max_count", reward.amount}});
    }
}

/// Adds lists of a product's contents to its record. The client needs them to find the products that contain a certain
/// reward.
void AddContentsByKind(const DictionaryRef& record, const std::vector<Reward>& contents) {
    for (const Reward& reward : contents) {
        if (reward.type == RewardType::Points)
            record["product_points"] = reward.amount;
        else if (reward.type == RewardType::Item)
            ListAt(record, "product_item_list")
                .Add(DictionaryRef{{"item_id", reward.id}, {"item_count", reward.amount}});
        else
            ListAt(record, "product_app_item_list").Add(DictionaryRef{{"item_data", reward.Write()}});
    }
}

bool IsFree(const std::string& productId, const Value& product) {
    return CurrencyOf(productId) == Currency::InGame &&
           std::ranges::all_of(product.Get("costs").AsOrDefault<ListRef>(),
                               [](const Value& cost) { return cost.Get("amount") == Value(0); });
}

/// Keeps a product from counting for the badges of the shop.
void ExcludeFromBadges(const DictionaryRef& record) {
    const auto style = record.Get("style").AsOrDefault<DictionaryRef>();
    style["no_badge"] = true;
    record["style"] = style;
}

DictionaryRef RecordForClient(const Player& player, const std::string& productId, const Value& product) {
    const DictionaryRef record = product.DeepClone().AsDictionary();
    for (const char* key : {"contents", "waits_for", "lasts", "subscription_seconds"})
        record.Remove(key);
    record["product_id"] = productId;
    AddContents(record, ContentsOf(product));
    // Clients look for the contents of these products in other members, too.
    if (CurrencyOf(productId) == Currency::RealMoney)
        AddContentsByKind(record, ContentsOf(product));
    if (!IsFree(productId, product))
        ExcludeFromBadges(record);

    const Value& history = player.Row(offerHistoriesKey, productId);
    // Clients open a highlighted product by themselves, which shouldn't happen again after each login.
    if (history.Get(wasOfferedBeforeLoginKey) == Value(true))
        record.Remove("highlight_type");
    constexpr std::pair<const char*, const char*> members[] = {{"promo_start_date", "since"},
                                                               {"promo_end_date", "until"},
                                                               {"promo_purchase_cooldown_start_date", "cooldown_start"},
                                                               {"promo_purchase_cooldown_end_date", "cooldown_end"}};
    for (const auto& [member, historyKey] : members) {
        if (const Value& value = history.Get(historyKey); !value.IsNull())
            record[member] = value;
    }
    if (record.Contains("promo_max_purchase_count"))
        record["promo_purchase_count"] = history.Get("count").AsOrDefault<int>();
    return record;
}

ListRef Categories() {
    ListRef categories;
    for (const auto& [id, category] : World::Setting("store_categories").AsDictionary()) {
        const DictionaryRef record = category.DeepClone().AsDictionary();
        record["sorting_category"] = std::stoi(id);
        categories.Add(record);
    }
    return categories;
}

/// Returns prerequisites that can change which products the player is offered. When the player meets one of them, the
/// client fetches the products again.
ListRef AwaitedPrerequisites(const Player& player) {
    ListRef awaited;
    for (const auto& [id, product] : Products().AsDictionary()) {
        const Value& prerequisites = product.Get("waits_for");
        const Value& attributeGroupAndLimit = prerequisites.Get("user_attribute_groups").Get("lt");
        if (!AreMet(player, prerequisites))
            awaited.Add(prerequisites);
        else if (!attributeGroupAndLimit.IsNull()) // The offer ends when the group's value reaches the limit.
            awaited.Add(DictionaryRef{{"user_attribute_groups", DictionaryRef{{"ge", attributeGroupAndLimit}}}});
    }
    return awaited;
}

void GetProducts(Call& call, const Player& player) {
    call.answer["sorting_categories"] = Categories();
    call.answer["iap_products"] = ProductsFor(player, Currency::RealMoney);
    call.answer["local_products"] = ProductsFor(player, Currency::InGame);
    call.answer["locked_promo_prerequisites"] = AwaitedPrerequisites(player);
    call.answer["promos_queued"] = false;
}

/// Ends the highlighting of all products that the player was offered before this login. The client opens highlighted
/// products by itself, and this must not happen at every start of the game. The products remain in the shop.
void EndHighlights(Call& call) {
    for (const auto& [productId, history] : call.Caller().Rows(offerHistoriesKey)) {
        if (!history.Get("since").IsNull())
            history.AsDictionary().Set(wasOfferedBeforeLoginKey, true);
    }
}

/// Extends the player's offers by the time in which nobody could play, for example because the server was closed.
/// Offers that had ended before stay ended.
void ExtendOffers(const Player& player, int64_t seconds) {
    for (const auto& [productId, history] : player.Rows(offerHistoriesKey)) {
        const auto offerEnd = history.Get("until").AsOrDefault<int64_t>();
        const bool wasRunning = offerEnd > player.Now() - seconds;
        if (seconds > 0 && wasRunning)
            history.AsDictionary().Set("until", offerEnd + seconds);
    }
}

/// Returns how often the player has bought products whose ids begin with this text.
Value CountPurchases(const Player& player, const std::string& beginning) {
    int64_t count = 0;
    for (const auto& [productId, history] : player.Rows(offerHistoriesKey))
        count += productId.starts_with(beginning) ? history.Get("count").AsOrDefault<int64_t>() : 0;
    return count;
}

const Feature feature([](Game& game) {
    game.OnLogin(EndHighlights);
    game.OnTimeJump(ExtendOffers);
    game.AddPrerequisite("purchases", CountPurchases);
    game.AddCall("game/android/get_products/", GetProducts);
});

} // namespace

const Value& ProductOf(Currency currency, const std::string& productId) {
    const Value& product = Products().Get(productId);
    if (product.IsNull() || CurrencyOf(productId) != currency)
        throw Refusal("This product isn't in the Store any more.");
    return product;
}

std::vector<Reward> ContentsOf(const Value& product) {
    std::vector<Reward> contents;
    for (const Value& reward : product.Get("contents").AsList())
        contents.push_back(Reward::Read(reward));
    return contents;
}

ListRef ProductsFor(const Player& player, Currency currency) {
    ListRef products;
    for (const auto& [id, product] : Products().AsDictionary()) {
        if (CurrencyOf(id) != currency)
            continue;
        const bool isOffered = UpdateOffer(player, id, product);
        if (isOffered)
            products.Add(RecordForClient(player, id, product));
    }
    return products;
}

DictionaryRef OfferHistoryOf(const Player& player, const std::string& productId) {
    return DictionaryAt(player.Rows(offerHistoriesKey), productId);
}

bool UpdateOffer(const Player& player, const std::string& productId, const Value& product) {
    if (!AreMet(player, product.Get("waits_for")))
        return false;
    BeginOfferIfNew(player, productId, product);
    const Value& history = player.Row(offerHistoriesKey, productId);
    const auto limit = product.Get("promo_max_purchase_count").AsOr(INT64_MAX);
    // Only a special offer disappears when the player can't buy more of it. Any other product stays in the shop, and
    // the client says that it is sold out.
    const bool isSoldOut = IsSpecialOffer(product) && history.Get("count").AsOrDefault<int64_t>() >= limit;
    const bool isOffered = !isSoldOut && player.Now() < history.Get("until").AsOr(INT64_MAX);
    return isOffered;
}

} // namespace LocalServer
