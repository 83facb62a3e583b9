#include "localserver/realm/shields.h"

#include "localserver/common/rewards.h"
#include "localserver/core/world.h"
#include "localserver/realm/city.h"

namespace LocalServer {
namespace {

constexpr int shielded = 1;
constexpr const char* expiryKey = "shield_expiry_time";
constexpr const char* preventionStatus = "1000";
constexpr const char* everywhere = "0";

ValueDictionary CityOf(const Player& player) {
    return player.Rows("user_city");
}

/// Until when the player cannot use a shield, or 0. The saved time must never be null, which tells clients that the
/// status has no end.
int64_t PreventionEnd(const Player& player) {
    const Value statuses = CityOf(player).Get("user_city_statuses");
    return statuses.Get(preventionStatus).Get(everywhere).AsOr<int64_t>();
}

} // namespace

bool IsShielded(State& state, const ValueDictionary& home) {
    return home.Get("state") == Value(shielded) && home.Get("state_expiry_time").As<int64_t>() > state.Now();
}

void RaiseShield(const Call& call, const Player& player, const Value& item) {
    const Value expected = call.Parsed<ValueDictionary>("client_state").Get(expiryKey);
    if (expected != CityOf(player).Get(expiryKey))
        throw Refusal("Your Do Not Disturb Sign has changed in the meantime. Please try again.");
    if (PreventionEnd(player) > player.Now())
        throw Refusal("You've caused drama lately, so you can't use a Do Not Disturb Sign yet. Try again later.");
    Charge(player, {RewardType::Item, item.Get("id").As<int>(), 1});
    SetShield(player, player.Now() + item.Get("value").As<int64_t>());
}

void SetShield(const Player& player, int64_t end) {
    const ValueDictionary home = HomeOf(player);
    const bool isUp = end > player.Now();
    home["state"] = isUp ? Value(shielded) : Value();
    home["state_expiry_time"] = isUp ? Value(end) : Value();
    CityOf(player)[expiryKey] = end;
}

void DropShield(const Player& player) {
    if (IsShielded(player.state, HomeOf(player)))
        SetShield(player, player.Now());
}

void PreventShield(const Player& player, int targetLevel) {
    const int levelsLower = HomeOf(player).At("level").As<int>() - targetLevel;
    int64_t seconds = 0;
    // The keys say by how many levels the target was lower. "0" is also for targets of a higher level.
    for (const auto& [levels, duration] : World::Setting("config").Get("battle_fury_durations").AsDictionary()) {
        if (std::stoi(levels) <= std::max(levelsLower, 0))
            seconds = std::max(seconds, duration.As<int64_t>());
    }
    const ValueDictionary statuses = DictionaryAt(CityOf(player), "user_city_statuses");
    DictionaryAt(statuses, preventionStatus)[everywhere] = std::max(PreventionEnd(player), player.Now() + seconds);
}

} // namespace LocalServer
