#include "localserver/cast/deeds.h"
#include "localserver/chat/notices.h"
#include "localserver/common/attributes.h"
#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/inventory/earnings.h"
#include "localserver/players/names.h"
#include "localserver/players/profiles.h"
#include "localserver/realm/fighters.h"
#include "runtime/format.h"

// Players can hire the heroes of other players as allies. A hero can be the ally of only one player at a time. Another
// player can hire the hero away by paying a higher price.

namespace LocalServer {
namespace {

constexpr const char* dealsKey = "ally_deals";
constexpr const char* totalsKey = "ally_stats_info";
constexpr const char* costsKey = "ally_costs";
constexpr int priceResource = 2;
constexpr int pricePerLevel = 50;
constexpr int basisPointsPerStatPoint = 100;
constexpr size_t maxAlliesFound = 50;

struct Ally {
    /// The player to whom the hero belongs. Clients call the player who has hired the hero the ally's "owner".
    Player lender;
    DictionaryRef hero;

    int HeroType() const { return hero.At("hero_type").As<int>(); }

    /// Returns the record of the hero's last hiring, such as the price and the player who has the hero as an ally
    /// ("owner_id"). Null if nobody has ever hired the hero.
    const Value& Deal() const { return lender.Row(dealsKey, HeroType()); }
    int64_t Cost() const { return Deal().Get("cost").AsOr<int64_t>(pricePerLevel * (hero.At("level").As<int>() + 1)); }
    /// Returns what the latest hirer has paid, or 0 if nobody has ever hired the hero. `Cost` is the price for the next
    /// one.
    int64_t PricePaidByHirer() const { return Deal().Get("previous_cost").AsOrDefault<int64_t>(); }
    std::optional<int> HirerId() const { return Deal().Get("owner_id").TryAs<int>(); }
    void SetDeal(const DictionaryRef& changes) const {
        lender.Rows(dealsKey)[ToText(HeroType())] = With(Deal().AsOrDefault<DictionaryRef>(), changes);
    }
    std::string Name() const { return World::RequireRow("hero", HeroType()).Get("name").ToString(); }
};

DictionaryRef RecordOfAlly(const Ally& ally) {
    const DictionaryRef record = ProfileOf(ally.lender);
    // Clients identify an ally by the lender and this id. They call the hirer the ally's owner.
    record["ally_id"] = ally.HeroType();
    record["cost"] = ally.Cost();
    record["previous_cost"] = ally.PricePaidByHirer();
    if (const auto hirerId = ally.HirerId())
        record["owner"] = ProfileOf({ally.lender.state, *hirerId});
    // Each of these stats of the ally also raises the same stat of the hirer's own heroes in fights.
    for (size_t i = 0; i < statsRaisedByAllies.size(); ++i)
        record[KeyOfAllyBonus(i)] = StatOf(ally.hero, statsRaisedByAllies[i]) * basisPointsPerStatPoint;
    return record;
}

/// Returns all heroes whom the player owns. Other players can hire them as allies.
std::vector<Ally> AlliesOfferedBy(const Player& player) {
    std::vector<Ally> allies;
    for (const auto& [heroType, hero] : player.Rows("user_heroes")) {
        if (IsHired(hero))
            allies.push_back({player, hero.AsDictionary()});
    }
    return allies;
}

/// Returns the player's allies. Each login needs them, so this searches the saved players without loading all of them.
std::vector<Ally> AlliesHiredBy(const Player& player) {
    std::vector<Ally> hired;
    for (const std::string& heroType : World::Table("hero").AsDictionary().Keys()) {
        const std::string pathOfHirerId = Format("{0}.{1}.owner_id", dealsKey, heroType);
        for (const Player& lender : Player::Where(player.state, pathOfHirerId, player.Id()))
            hired.push_back({lender, lender.RequireRow("user_heroes", heroType)});
    }
    return hired;
}

void UpdateAllyTotals(const Player& player) {
    const std::vector<Ally> allies = AlliesHiredBy(player);
    const DictionaryRef totals{{"count", static_cast<int>(allies.size())},
                               {"max_count", static_cast<int>(Attribute(player, "ally_slots"))}};
    int64_t totalCost = 0;
    for (const Ally& ally : allies) {
        totalCost += ally.PricePaidByHirer();
        const DictionaryRef record = RecordOfAlly(ally);
        for (size_t i = 0; i < statsRaisedByAllies.size(); ++i) {
            const std::string bonusKey = KeyOfAllyBonus(i);
            Value& totalBonus = totals[bonusKey];
            totalBonus = totalBonus.AsOr(0) + record.At(bonusKey).As<int>();
        }
    }
    totals["total_cost"] = totalCost;
    player[totalsKey] = totals;
}

void AnswerWithAllies(Call& call, const char* key, const std::vector<Ally>& allies) {
    const ListRef records = ListAt(call.answer, key);
    for (const Ally& ally : allies)
        records.Add(RecordOfAlly(ally));
}

Ally RequireAlly(const Call& call) {
    const Player lender(call.state, call.Int("ally_user_id"));
    const Value& hero = lender.Row("user_heroes", call.Int("ally_id"));
    if (!IsHired(hero))
        throw Refusal("You can't hire this Razeze. Choose another Razeze.");
    return {lender, hero.AsDictionary()};
}

Ally RequireHiredAlly(const Call& call, const Player& player) {
    const Ally ally = RequireAlly(call);
    if (ally.HirerId() != player.Id())
        throw Refusal(Format("{0} is no longer your ally.", ally.Name()));
    return ally;
}

Value CostsOfOfferedAllies(const Player& player) {
    const DictionaryRef costs;
    for (const Ally& ally : AlliesOfferedBy(player))
        costs[ToText(ally.HeroType())] = ally.Cost();
    return costs;
}

void SearchByCost(Call& call, const Player& player) {
    const int64_t minCost = call.Long("min_cost"), maxCost = call.Long("max_cost");
    std::vector<Ally> found;
    for (const auto& [id, card] : call.state.Cards()) {
        for (const auto& [heroType, cost] : card.Get(costsKey).AsOrDefault<DictionaryRef>()) {
            const bool matches = id != player.Id() && minCost <= cost.As<int64_t>() && cost.As<int64_t>() <= maxCost;
            if (matches && found.size() < maxAlliesFound) {
                const Player lender(call.state, id);
                found.push_back({lender, lender.RequireRow("user_heroes", heroType)});
            }
        }
    }
    AnswerWithAllies(call, "allies", found);
}

void SearchByName(Call& call, const Player& player) {
    for (const Player& lender : FindByName(player, call.Text("ally_username")))
        AnswerWithAllies(call, "allies", AlliesOfferedBy(lender));
}

/// Adds a player's id, name and picture to a notice, under keys that begin with `prefix`.
void AddUser(const DictionaryRef& data, const std::string& prefix, const Player& player) {
    for (const char* key : {"user_id", "username", "avatar_type", "avatar_id"})
        data[prefix + key] = player.Saved().Get("user").Get(key);
}

/// Notifies a player that `hirer` has hired or dropped the ally. `data` contains the amounts for the notice, if there
/// are any.
void NotifyOfHiring(const Player& player, NoticeType type, const Ally& ally, const Player& hirer,
                    const std::string& message, const DictionaryRef& data) {
    data["message"] = message;
    // Clients call the hirer the ally's owner. They expect the hero in "ally_id", but the lender in the other members
    // with "ally_".
    data["ally_id"] = ally.HeroType();
    AddUser(data, "ally_", ally.lender);
    AddUser(data, "owner_", hirer);
    Notify(player, type, data);
    player.state.Push({.userId = player.Id()}, {{"updated_ally", RecordOfAlly(ally)}});
}

/// Pays out the price of an ally. A tenth goes to the player to whom the hero belongs, and the rest to the player from
/// whom the hero was hired away, if there is one.
void PayOutPrice(const Ally& ally, const Player& buyer, std::optional<int> previousHirerId, int64_t cost,
                 int64_t paidByPreviousHirer) {
    const std::string buyerName = buyer.Saved().Get("user").Get("username").ToString();
    const int64_t shareOfLender = cost / 10;
    AddEarnings(ally.lender, priceResource, shareOfLender);
    NotifyOfHiring(ally.lender, NoticeType::AllyHired, ally, buyer,
                   Format("{0} has hired your Razeze {1} as an ally", buyerName, ally.Name()),
                   {{"cost", cost}, {"previous_cost", paidByPreviousHirer}, {"profit", shareOfLender}});
    if (!previousHirerId)
        return;
    const Player previousHirer(ally.lender.state, *previousHirerId);
    AddEarnings(previousHirer, priceResource, cost - shareOfLender);
    NotifyOfHiring(previousHirer, NoticeType::AllySold, ally, buyer,
                   Format("{0} has hired {1}, who is no longer your ally", buyerName, ally.Name()),
                   {{"cost", cost},
                    {"previous_cost", paidByPreviousHirer},
                    {"profit", cost - shareOfLender - paidByPreviousHirer}});
    UpdateAllyTotals(previousHirer);
}

void ChargePrice(const Player& player, int64_t cost) {
    try {
        Charge(player, {RewardType::Resource, priceResource, cost});
    } catch (const Refusal& refusal) {
        throw Refusal(refusal.what(), {{"code", "insufficient_resources"}});
    }
}

void EndHiring(const Player& player, const Ally& ally) {
    ally.SetDeal({{"owner_id", nullptr}, {"cost", ally.PricePaidByHirer()}});
    UpdateAllyTotals(player);
    NotifyOfHiring(ally.lender, NoticeType::AllyDropped, ally, player,
                   Format("Your Razeze {1} is no longer {0}'s ally", player["user"].Get("username"), ally.Name()),
                   /*data=*/{});
}

/// Refuses the call if the player has no free slot for another ally. A neighbour drops an ally instead, to make room
/// for the new one.
void MakeRoomForAlly(const Player& player) {
    const std::vector<Ally> allies = AlliesHiredBy(player);
    const bool hasFreeSlot = std::ssize(allies) < static_cast<int>(Attribute(player, "ally_slots"));
    if (hasFreeSlot)
        return;
    if (!IsNeighbour(player))
        throw Refusal("You can't have more allies right now. Drop one of your allies first.");
    EndHiring(player, allies.front());
}

void BuyAlly(Call& call, const Player& player) {
    const Ally ally = RequireAlly(call);
    const std::optional<int> previousHirerId = ally.HirerId();
    const int64_t cost = ally.Cost(), paidByPreviousHirer = ally.PricePaidByHirer();
    RequireUnfolded(player, "ALLY");
    if (ally.lender.Id() == player.Id() || previousHirerId == player.Id())
        throw Refusal(Format("You can't hire {0}: this Razeze already works for you.", ally.Name()));
    if (cost > call.Long("expected_cost"))
        throw Refusal("The price of this ally has changed. Check the new price and try again.",
                      {{"code", "ally_price_mismatch"}, {"data", DictionaryRef{{"updated_ally", RecordOfAlly(ally)}}}});
    MakeRoomForAlly(player);
    ChargePrice(player, cost);

    const int64_t nextCost = cost + cost / 4;
    ally.SetDeal({{"owner_id", player.Id()}, {"previous_cost", cost}, {"cost", nextCost}});
    UpdateAllyTotals(player);
    // `paidByPreviousHirer` is only needed for the notices.
    PayOutPrice(ally, player, previousHirerId, cost, paidByPreviousHirer);
    call.answer["updated_ally"] = RecordOfAlly(ally);
}

int64_t RefundFor(const Ally& ally) {
    return ally.PricePaidByHirer() / 2;
}

void DropAlly(Call& call, const Player& player) {
    const Ally ally = RequireHiredAlly(call, player);
    Grant(player, {RewardType::Resource, priceResource, RefundFor(ally)});
    EndHiring(player, ally);
    call.answer["updated_ally"] = RecordOfAlly(ally);
}

void GetAlly(Call& call) {
    call.answer = RecordOfAlly(RequireAlly(call));
}

const Feature feature([](Game& game) {
    game.AddMember({.key = totalsKey});
    game.AddToCard(costsKey, CostsOfOfferedAllies);
    game.OnLogin([](Call& call) { UpdateAllyTotals(call.Caller()); });
    game.OnDeletedPlayer([](const Player& player) {
        for (const Ally& ally : AlliesHiredBy(player))
            EndHiring(player, ally);
    });
    game.AddCall("game/ally/get_ally_stats_info/", [](Call& call, const Player& player) {
        UpdateAllyTotals(player);
        call.answer[totalsKey] = player[totalsKey];
    });
    game.AddCall("game/ally/get_offered_allies/", [](Call& call) {
        AnswerWithAllies(call, "user_allies", AlliesOfferedBy({call.state, call.Int("ally_user_id")}));
    });
    game.AddCall("game/ally/get_allies/",
                 [](Call& call, const Player& player) { AnswerWithAllies(call, "allies", AlliesHiredBy(player)); });
    game.AddCall("game/ally/get_ally/", GetAlly);
    game.AddCall("game/ally/search_allies/", SearchByCost);
    game.AddCall("game/ally/search_allies_by_username/", SearchByName);
    game.AddCall("game/ally/buy_ally/", BuyAlly);
    game.AddCall("game/ally/get_drop_ally_refund/", [](Call& call, const Player& player) {
        call.answer["amount"] = RefundFor(RequireHiredAlly(call, player));
    });
    game.AddCall("game/ally/drop_ally/", DropAlly);
});

} // namespace
} // namespace LocalServer
