#include "localserver/realm/shields.h"

#include "localserver/common/rewards.h"
#include "localserver/core/world.h"
#include "localserver/realm/city.h"

namespace LocalServer {
namespace {

constexpr int shieldedState = 1;
constexpr const char* expiryKey = "shield_expiry_time";
// The statuses of a home are a dictionary by type. Each of them is a dictionary, too, in which `defaultScopeKey` has
// the time when the status ends.
constexpr const char* shieldPreventionKey = "1000";
constexpr const char* defaultScopeKey = "0";

DictionaryRef CityRecordOf(const Player& player) {
    return player.Rows("user_city");
}

/// A player who has attacked somebody can't use a shield for a while. Returns when this ends, or 0. The time must never
/// be saved as null, because clients would then assume that it never ends.
int64_t EndOfShieldPrevention(const Player& player) {
    const Value statuses = CityRecordOf(player).Get("user_city_statuses");
    return statuses.Get(shieldPreventionKey).Get(defaultScopeKey).AsOrDefault<int64_t>();
}

} // namespace

bool IsShielded(State& state, const DictionaryRef& home) {
    return home.Get("state") == Value(shieldedState) && home.Get("state_expiry_time").As<int64_t>() > state.Now();
}

void RaiseShield(const Call& call, const Player& player, const Value& item) {
    const Value expected = call.Parsed<DictionaryRef>("client_state").Get(expiryKey);
    if (expected != CityRecordOf(player).Get(expiryKey))
        throw Refusal("The protection of your home has changed in the meantime. Please try again.");
    if (EndOfShieldPrevention(player) > player.Now())
        throw Refusal(
            "You can't use a Do Not Disturb Sign so soon after you attacked another player. Try again later.");
    Charge(player, {RewardType::Item, item.Get("id").As<int>(), 1});
    SetShield(player, player.Now() + item.Get("value").As<int64_t>());
}

void SetShield(const Player& player, int64_t end) {
    const DictionaryRef home = HomeOf(player);
    const bool isUp = end > player.Now();
    home["state"] = isUp ? Value(shieldedState) : Value();
    home["state_expiry_time"] = isUp ? Value(end) : Value();
    CityRecordOf(player)[expiryKey] = end;
}

void DropShield(const Player& player) {
    if (IsShielded(player.state, HomeOf(player)))
        SetShield(player, player.Now());
}

void ForbidShieldAfterAttack(const Player& player, int targetLevel) {
    const int levelsBelowAttacker = HomeOf(player).At("level").As<int>() - targetLevel;
    int64_t seconds = 0;
    // The attacker can't use a shield for some time. The setting maps level differences to this time, in seconds. For
    // example, the time for "2" applies if the target's home is at least 2 levels lower than the attacker's. The time
    // for "0" also applies if the target's home is higher.
    for (const auto& [minLevelsBelowAttacker, duration] :
         World::Setting("config").Get("battle_fury_durations").AsDictionary()) {
        if (std::stoi(minLevelsBelowAttacker) <= std::max(levelsBelowAttacker, 0))
            seconds = std::max(seconds, duration.As<int64_t>());
    }
    const DictionaryRef statuses = DictionaryAt(CityRecordOf(player), "user_city_statuses");
    DictionaryAt(statuses, shieldPreventionKey)[defaultScopeKey] =
        std::max(EndOfShieldPrevention(player), player.Now() + seconds);
}

} // namespace LocalServer
