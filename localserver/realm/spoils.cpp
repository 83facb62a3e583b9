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

constexpr const char* protectionAttribute = "encounter_loot_protected_cap";
/// Attackers take at most a quarter of the unprotected resources at a home.
constexpr int lootDivisor = 4;
/// The amount of the resource Status that each winner of an attack on a home receives. Clients show this reward before
/// the attack, so the winners get it even if there is nothing to take.
constexpr Reward statusReward{RewardType::Resource, 4, 20};

bool IsLootable(const Reward& possession) {
    return possession.type == RewardType::Resource &&
           World::RequireRow("resource_infos", possession.id).Get("is_lootable") == Value(true);
}

void AddLootEntry(const ListRef& loot, const Player& owner, const Reward& reward) {
    const DictionaryRef record = reward.Write();
    record["owner_type"] = OwnerType::Player;
    record["owner_id"] = owner.Id();
    loot.Add(record);
}

/// Divides the lootable amount of one of the loser's possessions among the winners, and adds their shares to the loot.
/// Returns how much the loser has lost.
int64_t AddSharesToLoot(const ListRef& loot, const Player& loser, const Reward& possession, int64_t lootableAmount,
                        const std::vector<DictionaryRef>& winningMarches) {
    const int64_t share = IsLootable(possession) ? lootableAmount / static_cast<int64_t>(winningMarches.size()) : 0;
    if (share <= 0)
        return 0;
    int64_t totalTaken = 0;
    for (const DictionaryRef& march : winningMarches) {
        const Player winner = OwnerOf(loser.state, march);
        // The hero's whole capacity is available for this possession, even if they also take others.
        const int64_t carried = std::min<int64_t>(share, CarryCapacityOf(HeroOf(winner, march)));
        AddLootEntry(loot, winner, {possession.type, possession.id, carried});
        totalTaken += carried;
    }
    AddLootEntry(loot, loser, {possession.type, possession.id, -totalTaken});
    return totalTaken;
}

} // namespace

int64_t ProtectedAmount(const Player& player) {
    auto amount = static_cast<int64_t>(Attribute(player, protectionAttribute));
    for (const DictionaryRef& hero : DefendersAtHome(player))
        amount += SumOfSkills(hero, SkillBeneficiary::Owner, protectionAttribute);
    for (const DictionaryRef& march : HelpersAt(player.state, HomeOf(player))) {
        const Player helper = OwnerOf(player.state, march);
        amount += SumOfSkills(HeroOf(helper, march), SkillBeneficiary::DefendedCrewmate, protectionAttribute);
    }
    return amount;
}

ListRef LootHome(const Player& loser, const std::vector<DictionaryRef>& winningMarches) {
    const ListRef loot;
    const int64_t protectedAmount = ProtectedAmount(loser);
    for (const auto& [type, resource] : loser.Rows("resources")) {
        const Reward owned{RewardType::Resource, std::stoi(type), resource.Get("amount").As<int64_t>()};
        const int64_t lootableAmount = std::max<int64_t>(owned.amount - protectedAmount, 0) / lootDivisor;
        // The winners may be unable to carry the whole lootable amount. The loser only loses what they take.
        const int64_t lostAmount = AddSharesToLoot(loot, loser, owned, lootableAmount, winningMarches);
        Charge(loser, {owned.type, owned.id, lostAmount});
    }
    for (const DictionaryRef& march : winningMarches)
        AddLootEntry(loot, OwnerOf(loser.state, march), statusReward);
    return loot;
}

ListRef LootMarch(const Player& loser, const DictionaryRef& march, const std::vector<DictionaryRef>& winningMarches) {
    const ListRef loot;
    const int64_t protectedAmount = static_cast<int64_t>(Attribute(loser, protectionAttribute)) +
                                    SumOfSkills(HeroOf(loser, march), SkillBeneficiary::Owner, protectionAttribute);
    for (const Value& carried :
         loser.Row("user_march_rewards", march.At("object_id").As<int64_t>()).AsOrDefault<ListRef>()) {
        const Reward carriedReward = Reward::Read(carried);
        // In contrast to `LootHome`, this isn't divided by `lootDivisor`.
        const int64_t lootableAmount = std::max<int64_t>(carriedReward.amount - protectedAmount, 0);
        const int64_t lostAmount = AddSharesToLoot(loot, loser, carriedReward, lootableAmount, winningMarches);
        carried.AsDictionary().Set("amount", carriedReward.amount - lostAmount);
    }
    return loot;
}

} // namespace LocalServer
