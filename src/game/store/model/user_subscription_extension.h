/*
 * Offers a check on a user's subscription that needs no instance.
 */
#pragma once

namespace Pellory {

struct UserSubscription;

class UserSubscriptionExtension {
public:
    static bool IsActive(const UserSubscription& subscription);
};

} // namespace Pellory
