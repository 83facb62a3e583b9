/*
 * Holds the records for the player's subscriptions and for the attributes that they grant.
 */
#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

struct UserSubscription : Object {
    std::string productId;
    int64_t expiryDate = 0;

    static void Describe(Fields<UserSubscription>& fields);
};

/// An attribute that a subscription grants.
struct IapSubscriptionAttribute : SharedRecord {
    // Names the subscription product, as `UserSubscription::productId` does.
    std::string productId;
    std::string attributeKey;
    int attributeValue = 0;
    std::string description;

    static void Describe(Fields<IapSubscriptionAttribute>& fields);
};

} // namespace Pellory
