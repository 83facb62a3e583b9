/*
 * Works out production on demand from a start time, a rate and a cap, so nothing has to run while
 * the player is away. Changing the rate moves the start time, and collecting resets it.
 */
#include "localserver/game/production.h"

#include "localserver/game/rules.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr double secondsPerMinute = 60;
/// Production stops after this long without a collection.
constexpr double minutesToFill = 30;

double Waiting(const Value& resource, int64_t now) {
    const auto seconds = static_cast<double>(now - resource.Get("production_start_time").AsOr(now));
    return std::min(seconds * resource.Get("rate").AsOr<double>(), resource.Get("production_cap").AsOr<double>());
}

} // namespace

void UpdateProduction(const Household& household) {
    for (const auto& [type, resource] : household.Rows("resources")) {
        const double perMinute = Attribute(household, Format("res{0}_production", type));
        const double rate = perMinute / secondsPerMinute;
        if (rate == resource.Get("rate").AsOr<double>())
            continue;
        // Uses the old rate, so it must come before the record changes. With 60 waiting and a new
        // rate of 2 per second, the start moves to 30 seconds ago.
        const double headStart = rate > 0 ? Waiting(resource, household.Now()) / rate : 0;
        const ValueDictionary record = resource.AsDictionary();
        record["rate"] = rate;
        record["production_cap"] = perMinute * minutesToFill;
        record["production_start_time"] = household.Now() - static_cast<int64_t>(headStart);
    }
}

int64_t TakeProduce(const Household& household, int resourceType) {
    const Value& resource = household.Row("resources", resourceType);
    const auto amount = static_cast<int64_t>(Waiting(resource, household.Now()));
    // If less than one whole unit is waiting, the start time stays, so that fraction keeps
    // growing.
    if (amount > 0)
        resource.AsDictionary().Set("production_start_time", household.Now());
    return amount;
}

} // namespace LocalServer
