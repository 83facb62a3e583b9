#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

#include <optional>

namespace Pellory {

/// The campaign that gives the player a promo code for another game.
struct ActiveCampaign : Object {
    int campaignId = 0;
    bool redeemed = false;
    /// The promo code. Null until the server has issued it.
    std::optional<std::string> token;
    std::optional<float> redeemedDate;
    /// The promo code is for another of our games. Whether the player has already used it there.
    bool linked = false;
    std::optional<float> linkedDate;

    static void Describe(Fields<ActiveCampaign>& fields);
};

} // namespace Pellory
