/*
 * Declares the server calls for resources and items as static methods that report through
 * callbacks. The caller must pass a success callback, but may leave out the failure callback and
 * the choice about retrying.
 */
#pragma once

#include "net/base_api.h"

namespace Pellory {

struct RewardCollectingPacket;

/// The calls about the player's resources. By default, a call is repeated if the connection fails, except for the two
/// calls that use up items.
class ResourceAPI : public BaseAPI {
public:
    static void ClaimRecoveryResources(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure = {},
                                       bool retry = true);
    // `retry` is false by default here and for energy items, because a request whose answer was
    // lost may already have used up the items.
    static void UseResourceTokens(int resourceTokenId, int64_t amount, RemoteSuccessCallback<> success,
                                  RemoteFailureCallback<> failure = {}, bool retry = false);
    static void UseEnergyItems(int energyItemId, int64_t amount, RemoteSuccessCallback<> success,
                               RemoteFailureCallback<> failure = {}, bool retry = false);
    static void GetUnlootableResources(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure = {},
                                       bool retry = true);
    static void CollectUnlootableResources(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure = {},
                                           bool retry = true);
    static void CollectProducedResources(int resourceType, RemoteSuccessCallback<Ref<RewardCollectingPacket>> success,
                                         RemoteFailureCallback<> failure = {}, bool retry = true);
};

class ItemAPI : public BaseAPI {
public:
    // By default this isn't repeated either: after a lost answer, the player may already have
    // paid.
    static void PurchaseItemsWithPoints(int itemId, int amount, RemoteSuccessCallback<> success,
                                        RemoteFailureCallback<> failure = {}, bool retry = false);
};

} // namespace Pellory
