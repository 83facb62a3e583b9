#pragma once

#include "runtime/ref.h"
#include "runtime/time_span.h"

namespace Pellory {

struct Energy;
struct UserEnergy;

/// Computes the player's current energy from the record that the server last sent.
class UserEnergyExtension {
public:
    static constexpr float ATTRIBUTE_PERCENT_BASE = 10000;

    /// Returns the record of this type of energy, or null if the tables lack it.
    static Ref<Energy> GetEnergy(const UserEnergy& energy);
    /// Returns the amount up to which the energy refills. For `PVE` energy, this is computed from an attribute, and for
    /// other types it is `energy.cap`.
    static double GetCap(const UserEnergy& energy);

    /// Returns the amount that the player will have in `offsetSeconds`. Energy is gained in intervals, and only
    /// complete intervals count unless `fractional` is set. An amount that is already above the cap isn't reduced.
    static double GetCurrentAmount(const UserEnergy& energy, bool fractional = false, int offsetSeconds = 0);
    static int GetDisplayedAmount(const UserEnergy& energy, int offsetSeconds = 0);

    /// This and the next two functions return zero if the energy is full or doesn't refill.
    static TimeSpan GetTimeToFull(const UserEnergy& energy);
    static TimeSpan TimeToFullFromAmount(const UserEnergy& energy, double amount);
    static TimeSpan GetTimeToRefresh(const UserEnergy& energy);
    /// Returns roughly how many seconds pass between two increases of the displayed amount. Returns -1 if the energy is
    /// full or doesn't refill.
    static float GetRefreshInterval(const UserEnergy& energy);

    /// This and the next function return timestamps of the server.
    static int64_t GetTimeWhenFullInSeconds(const UserEnergy& energy);
    static int64_t GetTimeToRefreshInSeconds(const UserEnergy& energy);
};

class EnergyExtension {
public:
    /// Returns the amount up to which the energy refills. Until the server has sent the player's energy, this is the
    /// base cap from the tables. `energy` may be null.
    static int GetOwnedCap(const Ref<Energy>& energy);
};

} // namespace Pellory
