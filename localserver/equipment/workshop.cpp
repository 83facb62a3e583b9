#include "localserver/common/once.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/equipment/furniture.h"
#include "localserver/home/production.h"
#include "runtime/format.h"
#include "runtime/text.h"

#include <algorithm>

// Improves furniture, and recycles it.

namespace LocalServer {
namespace {

/// Returns the value that the piece has reached on track A, B or C.
Value& ProgressionOf(const ValueDictionary& piece, const std::string& track) {
    return piece.At(ToLower(track) + "_progression");
}

/// In the table "equipment", the row of a piece has some members once for each track, such as "a_upgrade_track_id" for
/// track A. Returns the one for `track`. `member` is its key without the track, such as "upgrade_track_id".
const Value& MemberFor(const std::string& track, const ValueDictionary& piece, const char* member) {
    return UsesOf(piece).Get(ToLower(track) + "_" + member);
}

/// Returns the rows that a price list has for a level. If `determinant` names a track, there are several lists, and the
/// piece's value on this track decides which one applies.
ValueList RowsOfCurve(const std::string& kind, const Value& curveId, const Value& determinant,
                      const ValueDictionary& piece, int level) {
    Value listId = curveId;
    if (!determinant.IsNull()) {
        const Value& lists = World::Table("equipment_" + kind + "_2d_curves").Get(curveId.AsText());
        listId = lists.Get(ProgressionOf(piece, determinant.AsText()).ToString()).Get(kind + "_1d_curve_id");
    }
    const Value& list = World::Table("equipment_" + kind + "_1d_curves").Get(listId.AsOr<std::string>());
    return list.Get(ToText(level)).AsOr<ValueList>();
}

std::vector<Reward> CostsOfStep(const ValueDictionary& piece, const std::string& track, int target) {
    std::vector<Reward> costs;
    for (const Value& row : RowsOfCurve("upgrade_cost", MemberFor(track, piece, "upgrade_cost_curve_id"),
                                        MemberFor(track, piece, "upgrade_cost_determinant"), piece, target))
        costs.push_back(Reward::Read(row));
    return costs;
}

void RequireGates(const ValueDictionary& piece, const Value& step) {
    for (const char* track : {"a", "b", "c"}) {
        if (ProgressionOf(piece, track).As<int>() < step.Get(Format("min_{0}", track)).AsOr<int>())
            throw Refusal(
                Format("To improve this furniture further, raise its {0} first.", *track == 'b' ? "tier" : "level"));
    }
}

/// Gives the piece the style for its new tier, if there is one, such as "single_bed2".
void Refine(const ValueDictionary& piece, int tier) {
    const std::string style = RecordOf(piece).Get("base_style_id").AsText() + ToText(tier);
    if (!World::Table("equipment_styles").Get(style).IsNull())
        piece["style_id_override"] = style;
}

void Upgrade(Call& call, const Player& player) {
    const ValueDictionary piece = RequirePiece(call, player, call.Long("user_equipment_instance_id"));
    const std::string track = call.Text("progression_type");
    if (track != "A" && track != "B" && track != "C")
        Call::RefuseParameter("progression_type");
    if (call.Long("amount") != 0)
        throw Refusal("Items that give experience are for Razezes, not for furniture.");
    const int target = ProgressionOf(piece, track).As<int>() + 1;
    const Value& steps =
        World::Table("equipment_upgrade_tracks").Get(MemberFor(track, piece, "upgrade_track_id").AsOr<std::string>());
    const Value& step = steps.Get(ToText(target));
    call.Expect("expected_target_level", target);
    if (!step.Get("active").AsOr(false))
        throw Refusal("This furniture can't be improved any further.");
    RequireGates(piece, step);
    Charge(player, CostsOfStep(piece, track, target));

    ProgressionOf(piece, track) = target;
    if (track == "B")
        Refine(piece, target);
    const Value& experience =
        World::Table("equipment_xp_curves").Get(MemberFor(track, piece, "xp_curve_id").AsOr<std::string>());
    if (const Value& least = experience.Get(ToText(target)).Get("xp_required"); !least.IsNull())
        piece[ToLower(track) + "_xp"] = least;
    if (IsWorn(piece) &&
        !MayWear(player, piece.At("attached_entity_type").As<EntityType>(), piece.At("attached_entity_id").As<int>(),
                 piece.At("attached_slot_id").AsText(), piece))
        PutAway(piece);
    UpdateProduction(player);
}

/// Returns what the player gets for a piece according to one row of the price list. Some amounts are random.
std::vector<Reward> PaymentOf(const Value& row) {
    const Value& draw = row.Get("reward_descriptions");
    return draw.IsNull() ? std::vector{Reward::Read(row)} : Draw(draw);
}

/// Adds a reward to the list. If the list already has this kind of reward, their amounts are added up.
void Collect(std::vector<Reward>& collected, const Reward& reward) {
    const auto same = std::ranges::find_if(
        collected, [&](const Reward& other) { return other.type == reward.type && other.id == reward.id; });
    if (same == collected.end())
        collected.push_back(reward);
    else
        same->amount += reward.amount;
}

std::vector<Reward> WorthOf(const ValueDictionary& piece) {
    const Value& record = RecordOf(piece);
    const Value& track = record.Get("sell_value_determinant_1d");
    if (track.IsNull())
        throw Refusal("This kind of furniture can't be recycled.");
    std::vector<Reward> worth;
    for (const Value& row :
         RowsOfCurve("sell_value", record.Get("sell_value_curve_id"), record.Get("sell_value_determinant_2d"), piece,
                     ProgressionOf(piece, track.AsText()).As<int>())) {
        for (const Reward& reward : PaymentOf(row))
            worth.push_back(reward);
    }
    return worth;
}

void SellAll(Call& call, const Player& player, const std::vector<int64_t>& instanceIds) {
    std::vector<Reward> collected;
    for (const int64_t id : instanceIds) {
        for (const Reward& reward : WorthOf(RequirePiece(call, player, id)))
            Collect(collected, reward);
        player.Rows(piecesKey)[ToText(id)] = nullptr;
    }
    UpdateProduction(player);
    const ValueList answer = ListAt(call.answer, "collected_rewards");
    for (const Reward& reward : collected) {
        Grant(player, reward);
        answer.Add(reward.Write());
    }
}

void Sell(Call& call, const Player& player) {
    SellAll(call, player, {call.Long("user_equipment_instance_id")});
}

void SellMany(Call& call, const Player& player) {
    SellAll(call, player, call.Longs("user_equipment_instance_ids"));
}

const Feature feature([](Game& game) {
    const std::vector<std::string> changed{piecesKey, "resources", "user_items", "bank_account"};
    for (const std::string path : {"game/equipment/land/", "game/equipment/hero/"}) {
        game.AddCall(path + "apply_xp_and_upgrade_progression_level", Once(Upgrade, changed));
        game.AddCall(path + "sell", Sell);
        game.AddCall(path + "sell_many", Once(SellMany, changed));
    }
});

} // namespace
} // namespace LocalServer
