#pragma once

#include "runtime/ref.h"
#include "runtime/time_span.h"

namespace Pellory {

struct Energy;
struct UserEnergy;

/// The player's energy as it is now, computed from the server's last report.
class UserEnergyExtension {
public:
    static constexpr float ATTRIBUTE_PERCENT_BASE = 10000;

    /// Null when the tables lack it.
    static Ref<Energy> GetEnergy(const UserEnergy& energy);
    /// An attribute decides the cap of `PVE` energy; other kinds have their record's.
    static double GetCap(const UserEnergy& energy);

    /// Only whole intervals count, unless `fractional`. What is above the cap stays.
    static double GetCurrentAmount(const UserEnergy& energy, bool fractional = false, int offsetSeconds = 0);
    static int GetDisplayedAmount(const UserEnergy& energy, int offsetSeconds = 0);

    /// These three are zero for energy that is full or does not grow.
    static TimeSpan GetTimeToFull(const UserEnergy& energy);
    static TimeSpan TimeToFullFromAmount(const UserEnergy& energy, double amount);
    static TimeSpan GetTimeToRefresh(const UserEnergy& energy);
    /// The seconds between increments that can be seen, or -1 when none will come.
    static float GetRefreshInterval(const UserEnergy& energy);

    /// These two are timestamps of the server's.
    static int64_t GetTimeWhenFullInSeconds(const UserEnergy& energy);
    static int64_t GetTimeToRefreshInSeconds(const UserEnergy& energy);
};

class EnergyExtension {
public:
    /// The catalogue's base cap until the server has reported that energy. `energy` may be null.
    static int GetOwnedCap(const Ref<Energy>& energy);
};

} // namespace Pellory
