#include "localserver/realm/spoils.h"

#include "localserver/common/attributes.h"
#include "localserver/common/rewards.h"
#include "localserver/core/world.h"
#include "localserver/heroes/skills.h"
#include "localserver/realm/defence.h"
#include "localserver/realm/encounters.h"
#include "localserver/realm/marches.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* capAttribute = "encounter_loot_protected_cap";
/// Attackers take at most a quarter of the unprotected resources at a home.
constexpr int shareOfSpoils = 4;
/// The amount of the resource Status that each winner of an attack on a home receives. Clients show this reward before
/// the attack, so the winners get it even if there is nothing to take.
constexpr Reward fame{RewardType::Resource, 4, 20};

bool IsLootable(const Reward& held) {
    return held.type == RewardType::Resource &&
           World::RequireRow("resource_infos", held.id).Get("is_lootable") == Value(true);
}

void AddLoot(const ValueList& loot, const Player& owner, Reward reward, int64_t amount) {
    reward.amount = amount;
    const ValueDictionary record = reward.Write();
    record["owner_type"] = OwnerType::Player;
    record["owner_id"] = owner.Id();
    loot.Add(record);
}

/// Divides an amount among the winners and adds their shares to the loot. Returns how much the loser has lost.
int64_t Share(const ValueList& loot, const Player& loser, const Reward& held, int64_t amount,
              const std::vector<ValueDictionary>& winners) {
    const int64_t share = IsLootable(held) ? amount / static_cast<int64_t>(winners.size()) : 0;
    if (share <= 0)
        return 0;
    int64_t taken = 0;
    for (const ValueDictionary& march : winners) {
        const Player winner = OwnerOf(loser.state, march);
        const int64_t load = std::min<int64_t>(share, CarryOf(HeroOf(winner, march)));
        AddLoot(loot, winner, held, load);
        taken += load;
    }
    AddLoot(loot, loser, held, -taken);
    return taken;
}

} // namespace

int64_t ProtectedAmount(const Player& player) {
    auto amount = static_cast<int64_t>(Attribute(player, capAttribute));
    for (const ValueDictionary& hero : DefendersAtHome(player))
        amount += SumOfSkills(hero, SkillSource::Hero, capAttribute);
    for (const ValueDictionary& march : HelpersAt(player.state, HomeOf(player)))
        amount +=
            SumOfSkills(HeroOf(OwnerOf(player.state, march), march), SkillSource::OtherPlayersDefender, capAttribute);
    return amount;
}

ValueList ShareSpoils(const Player& loser, const std::vector<ValueDictionary>& winners) {
    const ValueList loot;
    const int64_t safe = ProtectedAmount(loser);
    for (const auto& [type, resource] : loser.Rows("resources")) {
        Reward held{RewardType::Resource, std::stoi(type), resource.Get("amount").As<int64_t>()};
        held.amount = Share(loot, loser, held, (held.amount - safe) / shareOfSpoils, winners);
        Charge(loser, held);
    }
    for (const ValueDictionary& march : winners)
        AddLoot(loot, OwnerOf(loser.state, march), fame, fame.amount);
    return loot;
}

ValueList ShareLootOf(const Player& loser, const ValueDictionary& march, const std::vector<ValueDictionary>& winners) {
    const ValueList loot;
    const int64_t safe = static_cast<int64_t>(Attribute(loser, capAttribute)) +
                         SumOfSkills(HeroOf(loser, march), SkillSource::Hero, capAttribute);
    for (const Value& carried :
         loser.Row("user_march_rewards", march.At("object_id").As<int64_t>()).AsOr<ValueList>()) {
        const Reward held = Reward::Read(carried);
        carried.AsDictionary().Set("amount", held.amount - Share(loot, loser, held, held.amount - safe, winners));
    }
    return loot;
}

} // namespace LocalServer
