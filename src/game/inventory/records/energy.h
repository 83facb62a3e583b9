#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

#include <optional>

namespace Pellory {

/// The record of one type of energy in the tables.
struct Energy : SharedRecord {
    enum class Type { PVE = 1, TROOP_HEAL = 2 };

    std::string name;
    std::string description;
    int energyType = 0;
    std::string displayedAsset;
    int baseCap = 0;
    int baseRate = 0;
    std::optional<int> inventoryCategoryId;
    int sortOrder = 0;
    bool active = false;

    static void Describe(Fields<Energy>& fields);
};

/// The player's energy of one type at the time `lastUpdateTime`. `UserEnergyExtension` computes the current amount from
/// it.
struct UserEnergy : Object {
    /// An `Energy::Type`.
    int energyType = 0;
    /// How much energy the player gains every `rateInterval` seconds.
    double rate = 0;
    double cap = 0;
    int rateInterval = 0;
    double lastUpdateAmount = 0;
    int64_t lastUpdateTime = 0;
    uint64_t rowVersion = 0;

    static void Describe(Fields<UserEnergy>& fields);
};

} // namespace Pellory
