#pragma once

#include "localserver/core/call.h"
#include "localserver/core/reward.h"

// The products of the shop are in `data/server/products/`. Besides the members that clients receive, a product can have
// these:
//
//     contents             what the player gets. The server makes the lists for clients from it
//     waits_for            the prerequisites without which the player is not offered the product
//     lasts                for how many seconds the player is then offered it
//     subscription_seconds for how long a purchase grants the product's rows of "iap_subscription_attributes"
//
// A product with a price in `data/server/prices.json` is sold for real money. The price is in cents. All other products
// are sold for their "costs".

namespace LocalServer {

enum class Currency { RealMoney, InGame };

/// Returns a product that is sold for this currency. Refuses the call if there is none with this id.
const Value& ProductOf(Currency currency, const std::string& productId);
std::vector<Reward> ContentsOf(const Value& product);

/// Returns the products that are offered to the player now and are paid in this currency. They have the form in which
/// answers contain them.
ListRef ProductsFor(const Player& player, Currency currency);

/// Returns what is saved about the player and a product: "count" is how often they have bought it, and "since" and
/// "until" are the dates of the offer. They can't buy it again between "cooldown_start" and "cooldown_end". "is_known"
/// is true if they were offered it before their latest login.
DictionaryRef OfferHistoryOf(const Player& player, const std::string& productId);
/// Returns whether the player is offered the product now. If it is a special offer, it begins when this function finds
/// for the first time that the player meets its prerequisites.
bool UpdateOffer(const Player& player, const std::string& productId, const Value& product);

} // namespace LocalServer
