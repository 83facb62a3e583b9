#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

#include <optional>

namespace Pellory {

/// The player's current cross-promotion campaign.
struct ActiveCampaign : Object {
    int campaignId = 0;
    bool redeemed = false;
    /// The player's promo code, once it has been issued.
    std::optional<std::string> token;
    std::optional<float> redeemedDate;
    /// The code has been used in the other game.
    bool linked = false;
    std::optional<float> linkedDate;

    static void Describe(Fields<ActiveCampaign>& fields);
};

} // namespace Pellory
