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
#include "runtime/format.h"

// Players can hire the heroes of other players as allies. A hero can be the ally of only one player at a time. Another
// player can hire the hero away by paying a higher price.

namespace LocalServer {
namespace {

constexpr const char* dealsKey = "ally_deals";
constexpr const char* statsKey = "ally_stats_info";
constexpr const char* costsKey = "ally_costs";
constexpr int priceResource = 2;
constexpr int pricePerLevel = 50;
constexpr int basisPointsPerStat = 100;
constexpr size_t maxFound = 50;
/// The stats of a hero that determine their multipliers as an ally: the first stat is for "biome1_attack_multiplier",
/// the second for "biome2_attack_multiplier", and so on.
constexpr std::array statsOfBiomes{"fitness", "wits", "charm", "style", "luck"};

struct Ally {
    Player offering;
    ValueDictionary hero;

    int Type() const { return hero.At("hero_type").As<int>(); }

    /// Returns the record of the hero's last hiring, such as the price and the player who has the hero as an ally
    /// ("owner_id"). Null if nobody has ever hired the hero.
    const Value& Deal() const { return offering.Row(dealsKey, Type()); }
    int64_t Cost() const { return Deal().Get("cost").AsOr<int64_t>(pricePerLevel * (hero.At("level").As<int>() + 1)); }
    int64_t PreviousCost() const { return Deal().Get("previous_cost").AsOr<int64_t>(); }
    std::optional<int> OwnerId() const { return Deal().Get("owner_id").TryAs<int>(); }
    void SetDeal(const ValueDictionary& changes) const {
        offering.Rows(dealsKey)[ToText(Type())] = With(Deal().AsOr<ValueDictionary>(), changes);
    }
    std::string Name() const { return World::RequireRow("hero", Type()).Get("name").ToString(); }
};

std::string MultiplierKey(size_t biomeIndex) {
    return Format("biome{0}_attack_multiplier", biomeIndex + 1);
}

ValueDictionary Record(const Ally& ally) {
    const ValueDictionary record = ProfileOf(ally.offering);
    record["ally_id"] = ally.Type();
    record["cost"] = ally.Cost();
    record["previous_cost"] = ally.PreviousCost();
    if (const auto ownerId = ally.OwnerId())
        record["owner"] = ProfileOf({ally.offering.state, *ownerId});
    for (size_t i = 0; i < statsOfBiomes.size(); ++i)
        record[MultiplierKey(i)] = StatOf(ally.hero, statsOfBiomes[i]) * basisPointsPerStat;
    return record;
}

std::vector<Ally> OfferedBy(const Player& player) {
    std::vector<Ally> allies;
    for (const auto& [type, hero] : player.Rows("user_heroes")) {
        if (hero.Get("active") == Value(true))
            allies.push_back({player, hero.AsDictionary()});
    }
    return allies;
}

/// Returns the player's allies. Each login needs them, so this searches the saved players without loading all of them.
std::vector<Ally> HiredBy(const Player& player) {
    std::vector<Ally> hired;
    for (const std::string& type : World::Table("hero").AsDictionary().Keys()) {
        const std::string path = Format("{0}.{1}.owner_id", dealsKey, type);
        for (const Player& offering : Player::Where(player.state, path, player.Id()))
            hired.push_back({offering, offering.RequireRow("user_heroes", type)});
    }
    return hired;
}

void UpdateStats(const Player& player) {
    const ValueDictionary stats{{"count", 0}, {"max_count", static_cast<int>(Attribute(player, "ally_slots"))}};
    int64_t totalCost = 0;
    const std::vector<Ally> allies = HiredBy(player);
    for (const Ally& ally : allies) {
        totalCost += ally.PreviousCost();
        const ValueDictionary record = Record(ally);
        for (size_t i = 0; i < statsOfBiomes.size(); ++i) {
            Value& sum = stats[MultiplierKey(i)];
            sum = sum.AsOr(0) + record.At(MultiplierKey(i)).As<int>();
        }
    }
    stats["count"] = static_cast<int>(allies.size());
    stats["total_cost"] = totalCost;
    player[statsKey] = stats;
}

void AnswerWith(Call& call, const char* key, const std::vector<Ally>& allies) {
    const ValueList records = ListAt(call.answer, key);
    for (const Ally& ally : allies)
        records.Add(Record(ally));
}

Ally NamedAlly(const Call& call) {
    const Player offering(call.state, call.Int("ally_user_id"));
    const Value& hero = offering.Row("user_heroes", call.Int("ally_id"));
    if (hero.Get("active") != Value(true))
        throw Refusal("You can't hire this Razeze. Choose another Razeze.");
    return {offering, hero.AsDictionary()};
}

Ally OwnAlly(const Call& call, const Player& player) {
    const Ally ally = NamedAlly(call);
    if (ally.OwnerId() != player.Id())
        throw Refusal(Format("{0} is no longer your ally.", ally.Name()));
    return ally;
}

Value CostsOf(const Player& player) {
    const ValueDictionary costs;
    for (const Ally& ally : OfferedBy(player))
        costs[ToText(ally.Type())] = ally.Cost();
    return costs;
}

void SearchByCost(Call& call, const Player& player) {
    const int64_t least = call.Long("min_cost"), most = call.Long("max_cost");
    std::vector<Ally> found;
    for (const auto& [id, card] : call.state.Cards()) {
        for (const auto& [type, cost] : card.Get(costsKey).AsOr<ValueDictionary>()) {
            const bool isMeant = id != player.Id() && least <= cost.As<int64_t>() && cost.As<int64_t>() <= most;
            if (isMeant && found.size() < maxFound) {
                const Player offering(call.state, id);
                found.push_back({offering, offering.RequireRow("user_heroes", type)});
            }
        }
    }
    AnswerWith(call, "allies", found);
}

void SearchByName(Call& call, const Player& player) {
    for (const Player& offering : FindByName(player, call.Text("ally_username")))
        AnswerWith(call, "allies", OfferedBy(offering));
}

/// Notifies a player that `owner` has hired or dropped the ally.
void Report(const Player& player, NoticeType type, const Ally& ally, const Player& owner, const std::string& message,
            ValueDictionary amounts) {
    const ValueDictionary data = std::move(amounts);
    data["message"] = message;
    data["ally_id"] = ally.Type();
    for (const auto& [prefix, user] : {std::pair("ally_", &ally.offering), std::pair("owner_", &owner)}) {
        for (const char* key : {"user_id", "username", "avatar_type", "avatar_id"})
            data[std::string(prefix) + key] = user->Saved().Get("user").Get(key);
    }
    Notify(player, type, data);
    player.state.Push({.userId = player.Id()}, {{"updated_ally", Record(ally)}});
}

/// Pays out the price of an ally. A tenth goes to the player to whom the hero belongs, and the rest to the player from
/// whom the hero was hired away, if there is one.
void ShareOut(const Ally& ally, const Player& buyer, std::optional<int> loserId, int64_t cost, int64_t previousCost) {
    const std::string buyerName = buyer.Saved().Get("user").Get("username").ToString();
    const int64_t share = cost / 10;
    AddEarnings(ally.offering, priceResource, share);
    Report(ally.offering, NoticeType::AllyHired, ally, buyer,
           Format("{0} has hired your Razeze {1} as an ally", buyerName, ally.Name()),
           {{"cost", cost}, {"previous_cost", previousCost}, {"profit", share}});
    if (!loserId)
        return;
    const Player loser(ally.offering.state, *loserId);
    AddEarnings(loser, priceResource, cost - share);
    Report(loser, NoticeType::AllySold, ally, buyer,
           Format("{0} has hired {1}, who is no longer your ally", buyerName, ally.Name()),
           {{"cost", cost}, {"previous_cost", previousCost}, {"profit", cost - share - previousCost}});
    UpdateStats(loser);
}

void Charge(const Player& player, int64_t cost) {
    try {
        LocalServer::Charge(player, {RewardType::Resource, priceResource, cost});
    } catch (const Refusal& refusal) {
        throw Refusal(refusal.what(), {{"code", "insufficient_resources"}});
    }
}

void LetGo(const Player& player, const Ally& ally) {
    ally.SetDeal({{"owner_id", nullptr}, {"cost", ally.PreviousCost()}});
    UpdateStats(player);
    Report(ally.offering, NoticeType::AllyDropped, ally, player,
           Format("Your Razeze {1} is no longer {0}'s ally", player["user"].Get("username"), ally.Name()), {});
}

/// Refuses the call if the player has no free slot for another ally. A neighbour drops an ally instead, to make room
/// for the new one.
void MakePlace(const Player& player) {
    const std::vector<Ally> hired = HiredBy(player);
    if (std::ssize(hired) < static_cast<int>(Attribute(player, "ally_slots")))
        return;
    if (!IsNeighbour(player))
        throw Refusal("You can't have more allies right now. Drop one of your allies first.");
    LetGo(player, hired.front());
}

void Buy(Call& call, const Player& player) {
    const Ally ally = NamedAlly(call);
    const std::optional<int> loserId = ally.OwnerId();
    const int64_t cost = ally.Cost(), previousCost = ally.PreviousCost();
    RequireUnfolded(player, "ALLY");
    if (ally.offering.Id() == player.Id() || loserId == player.Id())
        throw Refusal(Format("You can't hire {0}: this Razeze already works for you.", ally.Name()));
    if (cost > call.Long("expected_cost"))
        throw Refusal("The price of this ally has changed. Check the new price and try again.",
                      {{"code", "ally_price_mismatch"}, {"data", ValueDictionary{{"updated_ally", Record(ally)}}}});
    MakePlace(player);
    Charge(player, cost);

    ally.SetDeal({{"owner_id", player.Id()}, {"previous_cost", cost}, {"cost", cost + cost / 4}});
    UpdateStats(player);
    ShareOut(ally, player, loserId, cost, previousCost);
    call.answer["updated_ally"] = Record(ally);
}

int64_t RefundFor(const Ally& ally) {
    return ally.PreviousCost() / 2;
}

void Drop(Call& call, const Player& player) {
    const Ally ally = OwnAlly(call, player);
    Grant(player, {RewardType::Resource, priceResource, RefundFor(ally)});
    LetGo(player, ally);
    call.answer["updated_ally"] = Record(ally);
}

void GetAlly(Call& call) {
    call.answer = Record(NamedAlly(call));
}

const Feature feature([](Game& game) {
    game.AddMember({.key = statsKey});
    game.AddToCard(costsKey, CostsOf);
    game.OnLogin([](Call& call) { UpdateStats(call.Caller()); });
    game.OnDeletedPlayer([](const Player& player) {
        for (const Ally& ally : HiredBy(player))
            LetGo(player, ally);
    });
    game.AddCall("game/ally/get_ally_stats_info/", [](Call& call, const Player& player) {
        UpdateStats(player);
        call.answer[statsKey] = player[statsKey];
    });
    game.AddCall("game/ally/get_offered_allies/", [](Call& call) {
        AnswerWith(call, "user_allies", OfferedBy({call.state, call.Int("ally_user_id")}));
    });
    game.AddCall("game/ally/get_allies/",
                 [](Call& call, const Player& player) { AnswerWith(call, "allies", HiredBy(player)); });
    game.AddCall("game/ally/get_ally/", GetAlly);
    game.AddCall("game/ally/search_allies/", SearchByCost);
    game.AddCall("game/ally/search_allies_by_username/", SearchByName);
    game.AddCall("game/ally/buy_ally/", Buy);
    game.AddCall("game/ally/get_drop_ally_refund/",
                 [](Call& call, const Player& player) { call.answer["amount"] = RefundFor(OwnAlly(call, player)); });
    game.AddCall("game/ally/drop_ally/", Drop);
});

} // namespace
} // namespace LocalServer
