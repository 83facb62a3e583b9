#include "localserver/realm/spoils.h"

#include "localserver/common/attributes.h"
#include "localserver/common/rewards.h"
#include "localserver/core/world.h"

namespace LocalServer {
namespace {

ValueDictionary LootOf(const Player& owner, Reward reward, int64_t amount) {
    reward.amount = amount;
    const ValueDictionary record = reward.Write();
    record["owner_type"] = 0;
    record["owner_id"] = owner.Id();
    return record;
}

} // namespace

int64_t ProtectedAmount(const Player& player) {
    return static_cast<int64_t>(Attribute(player, "encounter_loot_protected_cap"));
}

ValueList ShareSpoils(const Player& loser, const std::vector<Player>& winners) {
    const ValueList loot;
    const int64_t safe = ProtectedAmount(loser);
    for (const auto& [type, resource] : loser.Rows("resources")) {
        if (World::Row("resource_infos", std::stoi(type)).Get("is_lootable") != Value(true))
            continue;
        const int64_t share = (resource.Get("amount").As<int64_t>() - safe) / static_cast<int64_t>(winners.size());
        if (share <= 0)
            continue;
        const Reward taken{RewardType::Resource, std::stoi(type), share * static_cast<int64_t>(winners.size())};
        Charge(loser, taken);
        loot.Add(LootOf(loser, taken, -taken.amount));
        for (const Player& winner : winners)
            loot.Add(LootOf(winner, taken, share));
    }
    return loot;
}

} // namespace LocalServer
