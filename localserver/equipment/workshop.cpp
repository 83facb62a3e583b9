#include "localserver/common/idempotent.h"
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
Value& ProgressionOf(const DictionaryRef& piece, const std::string& track) {
    return piece.At(ToLower(track) + "_progression");
}

/// In the table "equipment", the row of a piece has some members once for each track, such as "a_upgrade_track_id" for
/// track A. Returns the one for `track`. `member` is its key without the track, such as "upgrade_track_id".
const Value& SettingOfTrack(const std::string& track, const DictionaryRef& piece, const char* member) {
    return EquipmentRowIfStillInGame(piece).Get(ToLower(track) + "_" + member);
}

/// Returns the rows that a price list has for `rowProgress`, such as the price of level 5. `priceKind` is
/// "upgrade_cost" or "sell_value". If `listTrack` is null, `listOrGroupId` is the id of the list. Otherwise, it is the
/// id of a group of lists, and the piece's progress on this track selects one of them. For example, there can be a list
/// for each rarity.
ListRef RowsOfPriceList(const std::string& priceKind, const Value& listOrGroupId, const Value& listTrack,
                        const DictionaryRef& piece, int rowProgress) {
    Value listId = listOrGroupId;
    if (!listTrack.IsNull()) {
        const Value& group = World::Table("equipment_" + priceKind + "_2d_curves").Get(listOrGroupId.AsText());
        listId = group.Get(ProgressionOf(piece, listTrack.AsText()).ToString()).Get(priceKind + "_1d_curve_id");
    }
    const Value& list = World::Table("equipment_" + priceKind + "_1d_curves").Get(listId.AsOrDefault<std::string>());
    return list.Get(ToText(rowProgress)).AsOrDefault<ListRef>();
}

std::vector<Reward> CostsOfStep(const DictionaryRef& piece, const std::string& track, int target) {
    std::vector<Reward> costs;
    for (const Value& row : RowsOfPriceList("upgrade_cost", SettingOfTrack(track, piece, "upgrade_cost_curve_id"),
                                            SettingOfTrack(track, piece, "upgrade_cost_determinant"), piece, target))
        costs.push_back(Reward::Read(row));
    return costs;
}

void RequireLevelsOfOtherTracks(const DictionaryRef& piece, const Value& step) {
    for (const char* track : {"a", "b", "c"}) {
        if (ProgressionOf(piece, track).As<int>() < step.Get(Format("min_{0}", track)).AsOrDefault<int>())
            throw Refusal(
                Format("To improve this furniture further, raise its {0} first.", *track == 'b' ? "tier" : "level"));
    }
}

/// Gives the piece the style for its new tier, if there is one, such as "single_bed2".
void ApplyStyleOfTier(const DictionaryRef& piece, int tier) {
    const std::string style = EquipmentRowOf(piece).Get("base_style_id").AsText() + ToText(tier);
    if (!World::Table("equipment_styles").Get(style).IsNull())
        piece["style_id_override"] = style;
}

void ImproveFurniture(Call& call, const Player& player) {
    const DictionaryRef piece = RequirePiece(call, player, call.Long("user_equipment_instance_id"));
    const std::string track = call.Text("progression_type");
    if (track != "A" && track != "B" && track != "C")
        Call::RefuseParameter("progression_type");
    const bool wantsExperience = call.Long("amount") != 0;
    if (wantsExperience)
        throw Refusal("Items that give experience are for Razezes, not for furniture.");
    Value& progression = ProgressionOf(piece, track);
    const int target = progression.As<int>() + 1;
    const Value& steps = World::Table("equipment_upgrade_tracks")
                             .Get(SettingOfTrack(track, piece, "upgrade_track_id").AsOrDefault<std::string>());
    const Value& step = steps.Get(ToText(target));
    call.Expect("expected_target_level", target);
    if (!step.Get("active").AsOr(false))
        throw Refusal("This furniture can't be improved any further.");
    RequireLevelsOfOtherTracks(piece, step);
    Charge(player, CostsOfStep(piece, track, target));

    progression = target;
    if (track == "B")
        ApplyStyleOfTier(piece, target);
    // Furniture gains experience only by being improved. For a new level, it gets the amount with which this level
    // begins.
    const Value& experienceCurve =
        World::Table("equipment_xp_curves").Get(SettingOfTrack(track, piece, "xp_curve_id").AsOrDefault<std::string>());
    if (const Value& requiredExperience = experienceCurve.Get(ToText(target)).Get("xp_required");
        !requiredExperience.IsNull())
        piece[ToLower(track) + "_xp"] = requiredExperience;
    // The improved piece may need a higher level of its hero or room.
    if (IsInSlot(piece) &&
        !HasSlotAndLevelFor(player, piece.At("attached_entity_type").As<EntityType>(),
                            piece.At("attached_entity_id").As<int>(), piece.At("attached_slot_id").AsText(), piece))
        PutAway(piece);
    UpdateProduction(player);
}

/// Returns what the player gets for a piece according to one row of the price list. Some amounts are random.
std::vector<Reward> RewardsOfRow(const Value& row) {
    const Value& randomRewards = row.Get("reward_descriptions");
    return randomRewards.IsNull() ? std::vector{Reward::Read(row)} : DrawRewards(randomRewards);
}

/// Adds a reward to the list. If the list already has this kind of reward, their amounts are added up.
void AddToTotals(std::vector<Reward>& totals, const Reward& reward) {
    const auto same = std::ranges::find_if(
        totals, [&](const Reward& other) { return other.type == reward.type && other.id == reward.id; });
    if (same == totals.end())
        totals.push_back(reward);
    else
        same->amount += reward.amount;
}

std::vector<Reward> RewardsForRecycling(const DictionaryRef& piece) {
    const Value& record = EquipmentRowOf(piece);
    // If `listTrack` isn't null, the piece's progress on this track selects a price list. The list can have several
    // rows for each progress on `rowTrack`. The player gets the rewards of all rows for the piece's progress.
    const Value &listTrack = record.Get("sell_value_determinant_2d"),
                &rowTrack = record.Get("sell_value_determinant_1d");
    if (rowTrack.IsNull())
        throw Refusal("This kind of furniture can't be recycled.");
    std::vector<Reward> rewards;
    const int progressOnRowTrack = ProgressionOf(piece, rowTrack.AsText()).As<int>();
    const ListRef rows =
        RowsOfPriceList("sell_value", record.Get("sell_value_curve_id"), listTrack, piece, progressOnRowTrack);
    for (const Value& row : rows) {
        for (const Reward& reward : RewardsOfRow(row))
            rewards.push_back(reward);
    }
    return rewards;
}

void RecycleAll(Call& call, const Player& player, const std::vector<int64_t>& instanceIds) {
    std::vector<Reward> totals;
    for (const int64_t id : instanceIds) {
        for (const Reward& reward : RewardsForRecycling(RequirePiece(call, player, id)))
            AddToTotals(totals, reward);
        player.RemoveRow(piecesKey, id);
    }
    UpdateProduction(player);
    const ListRef collectedRewards = ListAt(call.answer, "collected_rewards");
    for (const Reward& reward : totals) {
        Grant(player, reward);
        collectedRewards.Add(reward.Write());
    }
}

void Recycle(Call& call, const Player& player) {
    RecycleAll(call, player, {call.Long("user_equipment_instance_id")});
}

void RecycleMany(Call& call, const Player& player) {
    RecycleAll(call, player, call.Longs("user_equipment_instance_ids"));
}

const Feature feature([](Game& game) {
    const std::vector<std::string> changedMembers{piecesKey, "resources", "user_items", "bank_account"};
    for (const std::string path : {"game/equipment/land/", "game/equipment/hero/"}) {
        game.AddCall(path + "apply_xp_and_upgrade_progression_level", Idempotent(ImproveFurniture, changedMembers));
        game.AddCall(path + "sell", Recycle);
        game.AddCall(path + "sell_many", Idempotent(RecycleMany, changedMembers));
    }
});

} // namespace
} // namespace LocalServer
