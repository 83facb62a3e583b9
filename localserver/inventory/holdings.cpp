#include "localserver/common/attributes.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "runtime/format.h"

// The things that a player has a certain amount of: points, resources, items and energy.

namespace LocalServer {
namespace {

Value& AmountOfPoints(const Player& player, int) {
    return player.Rows("bank_account")["points"];
}

Value& AmountOfResource(const Player& player, int type) {
    return DictionaryAt(player.Rows("resources"), ToText(type))["amount"];
}

Value& AmountOfItem(const Player& player, int id) {
    const DictionaryRef item = DictionaryAt(player.Rows("user_items"), ToText(id));
    item["counter_unit_id"] = id;
    item["last_modified"] = player.Now();
    return item["count"];
}

/// Returns the amount up to which the player's energy grows. In spite of the attribute's name, there is no other part
/// of this amount.
int64_t EnergyCapOf(const Player& player) {
    constexpr float scale = 10000;
    return static_cast<int64_t>(Attribute(player, "pve_energy_cap_addition") / scale);
}

/// Adds the energy that has grown since the last update, and returns the record of this type of energy. Energy grows
/// only at the end of an interval. An update doesn't restart the current interval.
DictionaryRef UpdateEnergy(const Player& player, int type) {
    const DictionaryRef energy = player.RequireRow("user_energy", type);
    const auto number = [&](const char* key) { return energy.At(key).As<int64_t>(); };
    const int64_t intervals = (player.Now() - number("last_update_time")) / number("rate_interval");
    const int64_t grown = number("last_update_amount") + intervals * number("rate");
    // Energy stops growing at the cap, but the player may already have more than that.
    energy["last_update_amount"] = std::max(number("last_update_amount"), std::min(grown, EnergyCapOf(player)));
    energy["last_update_time"] = number("last_update_time") + intervals * number("rate_interval");
    return energy;
}

Value& AmountOfEnergy(const Player& player, int type) {
    return UpdateEnergy(player, type)["last_update_amount"];
}

auto NameIn(const char* table) {
    return [table](int id) { return World::RequireRow(table, id).Get("name").ToString(); };
}

/// Returns a function that gets the player's value for a prerequisite. For example, `ValueInRow("user_items", "count")`
/// finds the item whose id is in the prerequisite, and returns how many of it the player has.
PrerequisiteFunction ValueInRow(const char* member, const char* key) {
    return [=](const Player& player, const std::string& id) { return player.Row(member, id).Get(key); };
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "bank_account"});
    game.AddMember({.key = "resources"});
    game.AddMember({.key = "user_items"});
    game.AddMember({.key = "user_energy"});
    game.OnNewPlayer([](const Player& player) {
        for (const auto& [type, energy] : player.Rows("user_energy"))
            energy.AsDictionary().Set("last_update_time", player.Now());
    });

    const auto nameOfPoints = [](int) { return World::Table("strings").Get("generic").Get("name_points").ToString(); };
    game.AddReward(RewardType::Points, {.ownedAmount = AmountOfPoints, .nameOf = nameOfPoints});
    game.AddReward(RewardType::Resource, {.ownedAmount = AmountOfResource, .nameOf = NameIn("resource_infos")});
    game.AddReward(RewardType::Item, {.ownedAmount = AmountOfItem, .nameOf = NameIn("items")});
    game.AddReward(RewardType::Energy, {.ownedAmount = AmountOfEnergy, .nameOf = NameIn("energy")});
    game.AddPrerequisite("items_owned", ValueInRow("user_items", "count"));
});

} // namespace

} // namespace LocalServer
