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
    /// The price with its currency, as the app store shows it.
    std::string text;
    double amount = 0;
    std::string currencyCode;
};

/// A product as the app store describes it.
struct PlatformProduct : Object {
    explicit PlatformProduct(ProductDefinition definition, std::optional<ProductPrice> price = {})
        : definition(std::move(definition)), price(std::move(price)) {}

    ProductDefinition definition;
    /// Empty if the app store hasn't sent the price.
    std::optional<ProductPrice> price;
};

} // namespace Engine
