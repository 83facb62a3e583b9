/*
 * Finds differences between what the client shows and what the server holds. `ShownGoods` turns
 * the client's stores into one dictionary, and `GoodsAtOdds` compares each entry with the server's
 * saved member of the same name. `Compare` descends through both sides and describes each
 * difference with its path, so an empty result means that nothing differs.
 */
#include "tests/launch/goods.h"

#include "game/core/stores/user_store.h"
#include "game/equipment/model/equipment_store.h"
#include "game/events/model/clanchests/clan_reward_store.h"
#include "game/events/records/clan_chest.h"
#include "game/heroes/model/hero_store.h"
#include "game/home/model/city_store.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/research/model/requirement_store.h"
#include "runtime/codec.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

/// Writes the rows of a store as JSON. The keys are the ids of the rows.
template <class Rows>
DictionaryRef Write(const Rows& rows) {
    // `const` fixes the reference, not the dictionary behind it, so rows can still be added.
    const DictionaryRef written;
    for (const auto& [id, row] : rows)
        written[ToText(id)] = ToValue(row);
    return written;
}

// Lets a missing member match a zero, as when one side leaves out an amount that the other writes
// as 0.
bool IsNothing(const Value& value) {
    return value.IsNull() || (value.IsNumber() && value.As<double>() == 0);
}

void Compare(const std::string& path, const Value& shown, const Value& held, std::vector<std::string>& differences) {
    // Lists of different lengths aren't compared element by element. They reach the text
    // comparison at the end and yield one difference for the whole list.
    if (shown.IsList() && held.IsList() && shown.AsList().Count() == held.AsList().Count()) {
        for (int i = 0; i < shown.AsList().Count(); ++i)
            Compare(Format("{0}[{1}]", path, i), shown.AsList()[i], held.AsList()[i], differences);
        return;
    }
    if (shown.IsDictionary()) {
        // If the server holds no dictionary here, the default stands in, and each row shown is
        // reported by itself.
        const auto heldRows = held.AsOrDefault<DictionaryRef>();
        for (const auto& [key, value] : shown.AsDictionary()) {
            // Reports a whole row that only the client has. Single members that only the client has are ignored,
            // because the server saves only the members that it uses.
            if (heldRows.Contains(key))
                Compare(path + "." + key, value, heldRows.At(key), differences);
            else if (value.IsDictionary())
                differences.push_back(path + "." + key + " is only shown");
        }
        // The opposite direction, for rows the first loop can't meet. Here too, only whole rows
        // count.
        for (const auto& [key, value] : heldRows) {
            if (value.IsDictionary() && shown.Get(key).IsNull())
                differences.push_back(path + "." + key + " is only held");
        }
        return;
    }
    // Numbers may differ by less than 0.01, so 5 and 5.004 are the same, while 5 and 5.02 aren't.
    // Anything else must have the same text, unless both sides are null or zero.
    const bool isSame = shown.IsNumber() && held.IsNumber()
                            ? std::abs(shown.As<double>() - held.As<double>()) < 0.01
                            : shown.ToString() == held.ToString() || (IsNothing(shown) && IsNothing(held));
    if (!isSame)
        differences.push_back(Format("{0} is shown as {1} and held as {2}", path, shown, held));
}

} // namespace

// The keys must be the names under which the server saves these members, since they are used to
// look them up.
DictionaryRef ShownGoods() {
    return {
        {"bank_account", DictionaryRef{{"points", BankStore::Instance().Points()}}},
        {"resources", Write(ResourceStore::Instance().serverResources)},
        {"unlootable_resources", Write(ResourceStore::Instance().unlootableResources)},
        {"user_energy", Write(ResourceStore::Instance().userEnergy)},
        {"user_items", Write(ItemStore::Instance().userItems)},
        {"user_heroes", Write(HeroStore::Instance().userHeroes)},
        {"hero_healing_timers", Write(HeroStore::Instance().heroHealingTimers)},
        {"user_equipment_instances", Write(EquipmentStore::Instance().userEquipmentInstances)},
        {"user_requirements", Write(RequirementStore::Instance().userRequirements)},
        {"user_lands", Write(CityStore::Instance().userLands)},
        {"constructions", Write(CityStore::Instance().userConstructions)},
        {"user_clan_chests", Write(ClanRewardStore::Instance().chests)},
    };
}

std::vector<std::string> GoodsAtOdds(LocalServer::TestServer& server) {
    return GoodsAtOdds(server, UserStore::Instance().UserId(), ShownGoods());
}

// Takes the goods as an argument, so they can also be a copy made earlier or belong to a user
// other than the current one.
std::vector<std::string> GoodsAtOdds(LocalServer::TestServer& server, int userId, const DictionaryRef& shownGoods) {
    std::vector<std::string> differences;
    for (const auto& [member, shown] : shownGoods)
        Compare(member, shown, server.Saved(member, userId), differences);
    return differences;
}

} // namespace Pellory
