#pragma once

#include "runtime/enum_names.h"
#include "runtime/object.h"

#include <optional>
#include <string>

namespace Engine {

NAMED_ENUM(ProductKind, Consumable, NonConsumable, Subscription);

struct ProductDefinition {
    std::string id;
    ProductKind kind = ProductKind::Consumable;
};

struct ProductPrice {
    /// As the player's app store writes it, with the currency.
    std::string text;
    double amount = 0;
    std::string currencyCode;
};

/// The app store's own record of something that it sells.
struct PlatformProduct : Object {
    explicit PlatformProduct(ProductDefinition definition, std::optional<ProductPrice> price = {})
        : definition(std::move(definition)), price(std::move(price)) {}

    ProductDefinition definition;
    /// Nothing when the store has no listing for it.
    std::optional<ProductPrice> price;
};

} // namespace Engine
