#pragma once

#include "localserver/core/call.h"
#include "localserver/core/reward.h"

// What the store sells. The products are `data/server/products/`, and beside the members that the client knows they
// have
//
//     contents             what a purchase gives, from which the lists for the client are made
//     waits_for            the prerequisites without which the player is not offered it
//     lasts                for how many seconds it is then on offer
//     subscription_seconds for how long a purchase grants the product's rows of "iap_subscription_attributes"
//
// Those with a price in `data/server/prices.json`, in cents, are sold for real money, the others for their "costs".

namespace LocalServer {

enum class Currency { RealMoney, Own };

/// Refuses the call when there is no such product.
const Value& ProductOf(Currency currency, const std::string& productId);
std::vector<Reward> ContentsOf(const Value& product);

/// The products of one kind that the player is offered now, as the client lists them.
ValueList ProductsFor(const Player& player, Currency currency);

/// What is saved about the player and the product: "count", "cooldown_start", "cooldown_end", "since" and "until",
/// which are the times between which it is on offer, and whether it "is_known" from an earlier login.
ValueDictionary DealingsIn(const Player& player, const std::string& productId);
bool IsOffered(const Player& player, const std::string& productId, const Value& product);

} // namespace LocalServer
