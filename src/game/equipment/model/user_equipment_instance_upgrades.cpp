#include "foundation/logging/logging.h"
#include "game/common/records/reward_description.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_progression_type_extension.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/equipment_sell_value.h"
#include "game/equipment/records/equipment_upgrade.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

using Extension = UserEquipmentInstanceExtension;
using Track = EquipmentProgressionType;

Ref<EquipmentXPCurveItem> XpRow(const UserEquipmentInstance& piece, Track track, int offset = 0) {
    const Ref<Equipment> record = Extension::GetEquipmentTechTree(piece);
    const int value = Extension::GetTrackProgression(piece, track) + offset;
    return record ? PelloryEquipmentExtension::GetXpCurve(*record, track).Get(value) : nullptr;
}

int64_t XpAtLevelStart(const UserEquipmentInstance& piece) {
    const Ref<EquipmentXPCurveItem> row = XpRow(piece, Track::A);
    return row ? row->xpRequired : 0;
}

/// Returns the next step of `track`, or null if the track is at its maximum.
Ref<EquipmentUpgradeTrackItem> NextStep(const UserEquipmentInstance& piece, Track track) {
    const Ref<Equipment> record = Extension::GetEquipmentTechTree(piece);
    const int target = Extension::GetTrackProgression(piece, track) + 1;
    const auto step = record ? PelloryEquipmentExtension::GetUpgradeTrackItem(*record, track, target) : nullptr;
    return IsInUse(step) ? step : nullptr;
}

/// Returns the key under which the table `equipmentUpgradeCost1dCurves` contains the costs of raising `track`. Empty if
/// raising it is free. Logs an error and returns null if the tables have no key for the piece's current values.
std::optional<std::string> CostCurveId(const UserEquipmentInstance& piece, const Equipment& record, Track track) {
    const std::string curveId = PelloryEquipmentExtension::GetUpgradeCostCurveId(record, track);
    const std::optional<Track> determinant = PelloryEquipmentExtension::GetUpgradeCostDeterminant(record, track);
    if (!determinant)
        return curveId;
    const auto* curve = TechTreeStore::Tables().equipmentUpgradeCost2dCurves.Find(curveId);
    if (!curve)
        return "";
    const int value = Extension::GetTrackProgression(piece, *determinant);
    if (const Ref<EquipmentUpgradeCost2DCurve> row = curve->Get(value))
        return row->upgradeCost1dCurveId;
    Logging::LogError("Missing 2D curves for cost curve id {0} progression {1}.", curveId, value);
    return std::nullopt;
}

/// Returns the key under which the table `equipmentSellValue1dCurves` contains the rewards for selling the piece. Logs
/// an error and returns null if the tables have no key for the piece's current values.
std::optional<std::string> SellCurveId(const UserEquipmentInstance& piece, const Equipment& record) {
    if (!PelloryEquipmentExtension::IsSellable(record)) {
        Logging::LogError("Missing equipment sell value curve or determinant: {0}", piece.equipmentId);
        return std::nullopt;
    }
    if (!record.sellValueDeterminant2D)
        return record.sellValueCurveId;
    const int value = Extension::GetTrackProgression(piece, *record.sellValueDeterminant2D);
    const auto row = TechTreeStore::Tables().equipmentSellValue2dCurves[*record.sellValueCurveId].Get(value);
    if (row && !row->sellValue1dCurveId.empty())
        return row->sellValue1dCurveId;
    Logging::LogError("Missing 2D curves for sell curve id {0} progression {1}.", record.sellValueCurveId, value);
    return std::nullopt;
}

std::vector<Ref<RewardDescription>> DescriptionsOf(const EquipmentSellValue1DCurve& row) {
    if (row.rewardType == RewardType::ROLL)
        return row.rewardDescriptions;
    const Reward fixed(row.rewardType, row.rewardId, SaturatingCast<int64_t>(row.amount));
    return {ICloneableRewardExtensions::AsRewardDescription(fixed)};
}

std::string WithTrackName(const LocalizedString& pattern, Track track) {
    return Format(pattern, EquipmentProgressionTypeExtension::DisplayName(track).ToString());
}

} // namespace

int64_t UserEquipmentInstanceExtension::GetXpRequired(const Piece& piece, Track track) {
    const Ref<EquipmentXPCurveItem> row = XpRow(piece, track);
    return IsInUse(row) ? row->xpRequired : 0;
}

int64_t UserEquipmentInstanceExtension::GetXpTowardsNextLevel(const Piece& piece) {
    return piece.aXP - XpAtLevelStart(piece);
}

std::optional<int64_t> UserEquipmentInstanceExtension::GetRequiredXpProgress(const Piece& piece) {
    const Ref<EquipmentXPCurveItem> next = XpRow(piece, Track::A, 1);
    return IsInUse(next) ? std::optional(next->xpRequired - XpAtLevelStart(piece)) : std::nullopt;
}

std::optional<int64_t> UserEquipmentInstanceExtension::GetNextLevelNeededXp(const Piece& piece) {
    const std::optional<int64_t> span = GetRequiredXpProgress(piece);
    return span ? std::optional(std::max<int64_t>(*span - GetXpTowardsNextLevel(piece), 0)) : std::nullopt;
}

bool UserEquipmentInstanceExtension::IsMaxProgression(const Piece& piece, Track track) {
    return !NextStep(piece, track);
}

bool UserEquipmentInstanceExtension::IsProgressionGated(const Piece& piece, Track track) {
    return IsMaxProgression(piece, track) || GetGatingTrack(piece, track);
}

std::optional<Track> UserEquipmentInstanceExtension::GetGatingTrack(const Piece& piece, Track track) {
    const Ref<EquipmentUpgradeTrackItem> step = NextStep(piece, track);
    for (const Track gate : EquipmentUpgradeTrackItemExtension::GATING_PROGRESSION_TYPES) {
        if (step &&
            GetTrackProgression(piece, gate) < EquipmentUpgradeTrackItemExtension::GetMinProgression(*step, gate))
            return gate;
    }
    return std::nullopt;
}

int UserEquipmentInstanceExtension::GetMaxProgression(const Piece& piece, Track track) {
    const Ref<Equipment> record = GetEquipmentTechTree(piece);
    const int current = GetTrackProgression(piece, track);
    return record ? PelloryEquipmentExtension::GetMaxProgression(*record, track, current) : current;
}

int UserEquipmentInstanceExtension::GetMaxUngatedProgression(const Piece& piece, Track track, Track gatingTrack) {
    int highest = GetTrackProgression(piece, track);
    const Ref<Equipment> record = GetEquipmentTechTree(piece);
    if (!record)
        return highest;
    const int gate = GetTrackProgression(piece, gatingTrack);
    for (const auto& [value, step] : PelloryEquipmentExtension::GetUpgradeTrack(*record, track)) {
        if (IsInUse(step) && EquipmentUpgradeTrackItemExtension::GetMinProgression(*step, gatingTrack) <= gate)
            highest = std::max(highest, value);
    }
    return highest;
}

std::optional<std::vector<Ref<Reward>>> UserEquipmentInstanceExtension::GetUpgradeCost(const Piece& piece,
                                                                                       Track track) {
    if (IsMaxProgression(piece, track))
        return std::nullopt;
    const std::optional<std::string> curveId = CostCurveId(piece, *GetEquipmentTechTree(piece), track);
    if (!curveId)
        return std::nullopt;
    std::vector<Ref<Reward>> costs;
    const auto& curve = TechTreeStore::Tables().equipmentUpgradeCost1dCurves[*curveId];
    for (const Ref<EquipmentUpgradeCost1DCurve>& row : curve.Get(GetTrackProgression(piece, track) + 1))
        costs.push_back(EquipmentUpgradeCost1DCurveExtension::GetCost(*row));
    return costs;
}

bool UserEquipmentInstanceExtension::CanUpgrade(const Piece& piece) {
    return CanUpgradeTrack(piece, Track::A) || CanUpgradeTrack(piece, Track::B) || CanUpgradeTrack(piece, Track::C);
}

bool UserEquipmentInstanceExtension::CanUpgradeTrack(const Piece& piece, Track track, bool ignoreCost) {
    std::string reason;
    return CanUpgradeTrackWithReason(piece, track, reason, ignoreCost);
}

bool UserEquipmentInstanceExtension::CanUpgradeTrackWithReason(const Piece& piece, Track track, std::string& reason,
                                                               bool ignoreCost) {
    const auto isAffordable = [&] {
        const auto costs = GetUpgradeCost(piece, track);
        return costs && ICloneableRewardExtensions::CanAfford(*costs);
    };
    if (!piece.active)
        return false;
    if (IsMaxProgression(piece, track))
        reason = WithTrackName("This furniture is at max {0}!", track);
    else if (const std::optional<Track> gate = GetGatingTrack(piece, track))
        reason = WithTrackName("Increase this furniture's {0} first!", *gate);
    else if (!ignoreCost && !isAffordable())
        reason = LocalizedString("Missing required materials!").ToString();
    else
        return true;
    return false;
}

std::vector<Ref<RewardDescription>> UserEquipmentInstanceExtension::GetSellRewardDescriptions(const Piece& piece) {
    const Ref<Equipment> record = GetKind(piece);
    const std::optional<std::string> curveId = record ? SellCurveId(piece, *record) : std::nullopt;
    if (!curveId)
        return {};
    const int value = GetTrackProgression(piece, *record->sellValueDeterminant1D);
    const auto* rows = TechTreeStore::Tables().equipmentSellValue1dCurves[*curveId].Find(value);
    if (!rows) {
        Logging::LogError("Missing 1D curves for sell curve id {0} progression {1}.", curveId, value);
        return {};
    }
    std::vector<Ref<RewardDescription>> descriptions;
    for (const Ref<EquipmentSellValue1DCurve>& row : *rows)
        std::ranges::copy(DescriptionsOf(*row), std::back_inserter(descriptions));
    return descriptions;
}

} // namespace Pellory
