/*
 * Works out energy amounts and refill times from a stored record and the present server time,
 * without changing the record. `GetCurrentAmount` projects the last known amount forward up to
 * `GetCap`. The times until full and until the next gain build on its fractional result, and the
 * timestamps add the server time to them.
 */
#include "game/inventory/model/user_energy_extension.h"

#include "game/common/attributes/attribute_service.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/resource_store.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

double SecondsSinceUpdate(const UserEnergy& energy) {
    return TimeSyncStore::Instance().CurrentServerTimestamp() - energy.lastUpdateTime;
}

// Rounds up, so the timestamp isn't before the event: 1000.2 plus 5.5 seconds gives 1006.
int64_t TimestampAfter(TimeSpan span) {
    return SaturatingCast<int64_t>(std::ceil(TimeSyncStore::Instance().CurrentServerTimestamp() + span.TotalSeconds()));
}

bool CanGrowFrom(const UserEnergy& energy, double amount) {
    return energy.rate > 0 && amount < UserEnergyExtension::GetCap(energy);
}

} // namespace

Ref<Energy> UserEnergyExtension::GetEnergy(const UserEnergy& energy) {
    return TechTreeStore::Tables().energy[energy.energyType];
}

double UserEnergyExtension::GetCap(const UserEnergy& energy) {
    if (energy.energyType != static_cast<int>(Energy::Type::PVE))
        return energy.cap;
    // For this type of energy, the attributes contain the whole cap.
    return AttributeService::Query(PelloryAttributeGroups::PVE_ENERGY_CAP_ADDITION) / ATTRIBUTE_PERCENT_BASE;
}

double UserEnergyExtension::GetCurrentAmount(const UserEnergy& energy, bool fractional, int offsetSeconds) {
    const double cap = GetCap(energy);
    if (energy.lastUpdateAmount >= cap || energy.rate <= 0)
        return energy.lastUpdateAmount;
    // Energy without an interval refills immediately.
    if (energy.rateInterval == 0)
        return cap;
    // The lower bound of 0 keeps a server time before `lastUpdateTime` from reducing the amount.
    // With an amount of 10, a rate of 2, an interval of 60 and 150 seconds, 2.5 intervals pass:
    // the result is 14, or 15 if `fractional` is set.
    const double elapsedSeconds = std::max(SecondsSinceUpdate(energy) + offsetSeconds, 0.0);
    const double intervals = elapsedSeconds / energy.rateInterval;
    const double countedIntervals = fractional ? intervals : std::floor(intervals);
    return std::min(energy.lastUpdateAmount + countedIntervals * energy.rate, cap);
}

int UserEnergyExtension::GetDisplayedAmount(const UserEnergy& energy, int offsetSeconds) {
    return SaturatingCast<int>(GetCurrentAmount(energy, /*fractional=*/false, offsetSeconds));
}

TimeSpan UserEnergyExtension::GetTimeToFull(const UserEnergy& energy) {
    // Whole intervals alone would ignore the part of the current interval that has already passed.
    return TimeToFullFromAmount(energy, GetCurrentAmount(energy, /*fractional=*/true));
}

TimeSpan UserEnergyExtension::TimeToFullFromAmount(const UserEnergy& energy, double amount) {
    if (!CanGrowFrom(energy, amount))
        return TimeSpan::Zero();
    // With 15 of 100, a rate of 2 and an interval of 60, this is 85 / 2 * 60 = 2550 seconds.
    return TimeSpan::FromSeconds((GetCap(energy) - amount) / energy.rate * energy.rateInterval);
}

TimeSpan UserEnergyExtension::GetTimeToRefresh(const UserEnergy& energy) {
    // The interval is checked first because `fmod` gives no number for a divisor of 0.
    if (energy.rateInterval <= 0 || !CanGrowFrom(energy, GetCurrentAmount(energy, /*fractional=*/true)))
        return TimeSpan::Zero();
    // After 150.7 seconds with an interval of 60, the remainder of 30.7 is cut to 30, which leaves
    // 30 seconds.
    const double elapsedInInterval = std::floor(std::fmod(SecondsSinceUpdate(energy), energy.rateInterval));
    return TimeSpan::FromSeconds(energy.rateInterval - elapsedInInterval);
}

float UserEnergyExtension::GetRefreshInterval(const UserEnergy& energy) {
    constexpr float never = -1;
    const double amount = GetCurrentAmount(energy);
    if (!CanGrowFrom(energy, amount))
        return never;
    if (energy.rateInterval >= 2)
        return static_cast<float>(energy.rateInterval);
    // The energy grows every second, perhaps by a fraction. The displayed amount only changes at the next whole number.
    const float missingFraction = std::ceil(static_cast<float>(amount)) - static_cast<float>(amount);
    // At a whole number, a full unit is still missing. With a rate of 0.25, an amount of 12.25
    // takes 0.75 / 0.25 = 3 seconds, and 12 takes 4.
    const float toNextUnit = missingFraction > 0.0001f ? missingFraction : 1;
    return std::max(static_cast<float>(toNextUnit / energy.rate), 1.0f);
}

int64_t UserEnergyExtension::GetTimeWhenFullInSeconds(const UserEnergy& energy) {
    return TimestampAfter(GetTimeToFull(energy));
}

// If the energy is full or doesn't refill, this is the present server time rounded up, not 0.
int64_t UserEnergyExtension::GetTimeToRefreshInSeconds(const UserEnergy& energy) {
    return TimestampAfter(GetTimeToRefresh(energy));
}

int EnergyExtension::GetOwnedCap(const Ref<Energy>& energy) {
    // A null `energy` looks up type 0, and gives 0 if the player has no record of that type.
    if (const Ref<UserEnergy> ownedEnergy = ResourceStore::Instance().userEnergy.Get(energy ? energy->energyType : 0))
        return SaturatingCast<int>(UserEnergyExtension::GetCap(*ownedEnergy));
    return energy ? energy->baseCap : 0;
}

} // namespace Pellory
