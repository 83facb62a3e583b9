#include "localserver/home/production.h"

#include "localserver/common/attributes.h"
#include "localserver/core/feature.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr double secondsPerMinute = 60;
/// The "production_cap" of a resource is the amount that is produced in this time. Production stops when so much waits
/// to be collected.
constexpr double minutesToFill = 30;
/// A new player's resources start as if they had been produced for this long, so that there is something to collect.
constexpr int initialSeconds = 60;

double UncollectedAmount(const Value& resource, int64_t now) {
    const auto seconds = static_cast<double>(now - resource.Get("production_start_time").AsOr(now));
    return std::min(seconds * resource.Get("rate").AsOrDefault<double>(),
                    resource.Get("production_cap").AsOrDefault<double>());
}

const Feature feature([](Game& game) {
    game.OnNewPlayer([](const Player& player) {
        UpdateProduction(player);
        for (const auto& [type, resource] : player.Rows("resources"))
            resource.AsDictionary().Set("production_start_time", player.Now() - initialSeconds);
    });
});

} // namespace

void UpdateProduction(const Player& player) {
    for (const auto& [type, resource] : player.Rows("resources")) {
        const double perMinute = Attribute(player, Format("res{0}_production", type));
        const double rate = perMinute / secondsPerMinute;
        if (rate == resource.Get("rate").AsOrDefault<double>())
            continue;
        // Keeps the uncollected amount, as far as the new cap allows: sets the start date as if the new rate had
        // produced this amount. At a rate of 0, the cap is 0 too, so the amount is lost.
        const double secondsAtNewRate = rate > 0 ? UncollectedAmount(resource, player.Now()) / rate : 0;
        const DictionaryRef record = resource.AsDictionary();
        record["rate"] = rate;
        record["production_cap"] = perMinute * minutesToFill;
        record["production_start_time"] = player.Now() - static_cast<int64_t>(secondsAtNewRate);
    }
}

int64_t TakeProduce(const Player& player, int resourceType) {
    const Value& resource = player.Row("resources", resourceType);
    const auto amount = static_cast<int64_t>(UncollectedAmount(resource, player.Now()));
    if (amount > 0)
        resource.AsDictionary().Set("production_start_time", player.Now());
    return amount;
}

} // namespace LocalServer
