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

Ref<EquipmentXPCurveItem> FindXpCurveRow(const UserEquipmentInstance& piece, Track track, int progressionOffset = 0) {
    const Ref<Equipment> equipment = Extension::GetEquipmentTechTree(piece);
    const int targetProgression = Extension::GetTrackProgression(piece, track) + progressionOffset;
    return equipment ? PelloryEquipmentExtension::GetXpCurve(*equipment, track).Get(targetProgression) : nullptr;
}

int64_t XpAtLevelStart(const UserEquipmentInstance& piece) {
    const Ref<EquipmentXPCurveItem> row = FindXpCurveRow(piece, Track::A);
    return row ? row->xpRequired : 0;
}

/// Returns the next step of `track`, or null if the track is at its maximum.
Ref<EquipmentUpgradeTrackItem> FindNextUpgradeStep(const UserEquipmentInstance& piece, Track track) {
    const Ref<Equipment> equipment = Extension::GetEquipmentTechTree(piece);
    const int targetProgression = Extension::GetTrackProgression(piece, track) + 1;
    const auto step =
        equipment ? PelloryEquipmentExtension::GetUpgradeTrackItem(*equipment, track, targetProgression) : nullptr;
    return IsActiveRow(step) ? step : nullptr;
}

/// Returns the key under which the table `equipmentUpgradeCost1dCurves` contains the costs of raising `track`. With an
/// empty key, raising it is free. Logs an error and returns null if the track's 2D curve lacks a row for the piece's
/// current values.
std::optional<std::string> CostCurveId(const UserEquipmentInstance& piece, const Equipment& equipment, Track track) {
    const std::string curveId = PelloryEquipmentExtension::GetUpgradeCostCurveId(equipment, track);
    const std::optional<Track> secondTrack = PelloryEquipmentExtension::GetUpgradeCostDeterminant(equipment, track);
    if (!secondTrack)
        return curveId;
    // The costs depend on two tracks, so `curveId` is that of a 2D curve.
    const auto* curve = TechTreeStore::Tables().equipmentUpgradeCost2dCurves.Find(curveId);
    // If the tables lack this curve, raising the track is free.
    if (!curve)
        return "";
    const int secondTrackProgression = Extension::GetTrackProgression(piece, *secondTrack);
    if (const Ref<EquipmentUpgradeCost2DCurve> row = curve->Get(secondTrackProgression))
        return row->upgradeCost1dCurveId;
    Logging::LogError("Missing 2D curves for cost curve id {0} progression {1}.", curveId, secondTrackProgression);
    return std::nullopt;
}

/// Returns the key under which the table `equipmentSellValue1dCurves` contains the rewards for selling the piece. Logs
/// an error and returns null if the tables have no key for the piece's current values.
std::optional<std::string> SellCurveId(const UserEquipmentInstance& piece, const Equipment& equipment) {
    if (!PelloryEquipmentExtension::IsSellable(equipment)) {
        Logging::LogError("Missing equipment sell value curve or determinant: {0}", piece.equipmentId);
        return std::nullopt;
    }
    const std::optional<Track> secondTrack = equipment.sellValueDeterminant2D;
    if (!secondTrack)
        return equipment.sellValueCurveId;
    // The rewards depend on two tracks, so `sellValueCurveId` is that of a 2D curve.
    const int secondTrackProgression = Extension::GetTrackProgression(piece, *secondTrack);
    const auto row =
        TechTreeStore::Tables().equipmentSellValue2dCurves[*equipment.sellValueCurveId].Get(secondTrackProgression);
    if (row && !row->sellValue1dCurveId.empty())
        return row->sellValue1dCurveId;
    Logging::LogError("Missing 2D curves for sell curve id {0} progression {1}.", equipment.sellValueCurveId,
                      secondTrackProgression);
    return std::nullopt;
}

std::vector<Ref<RewardDescription>> RewardDescriptionsOf(const EquipmentSellValue1DCurve& row) {
    if (row.rewardType == RewardType::ROLL)
        return row.rewardDescriptions;
    const Reward fixed(row.rewardType, row.rewardId, SaturatingCast<int64_t>(row.amount));
    return {ICloneableRewardExtensions::AsRewardDescription(fixed)};
}

std::string FormatWithTrackName(const LocalizedString& pattern, Track track) {
    return Format(pattern, EquipmentProgressionTypeExtension::DisplayName(track).ToString());
}

} // namespace

int64_t UserEquipmentInstanceExtension::GetXpRequired(const Piece& piece, Track track) {
    const Ref<EquipmentXPCurveItem> row = FindXpCurveRow(piece, track);
    return IsActiveRow(row) ? row->xpRequired : 0;
}

int64_t UserEquipmentInstanceExtension::GetXpTowardsNextLevel(const Piece& piece) {
    return piece.aXP - XpAtLevelStart(piece);
}

std::optional<int64_t> UserEquipmentInstanceExtension::GetRequiredXpProgress(const Piece& piece) {
    const Ref<EquipmentXPCurveItem> next = FindXpCurveRow(piece, Track::A, /*progressionOffset=*/1);
    return IsActiveRow(next) ? std::optional(next->xpRequired - XpAtLevelStart(piece)) : std::nullopt;
}

std::optional<int64_t> UserEquipmentInstanceExtension::GetNextLevelNeededXp(const Piece& piece) {
    const std::optional<int64_t> xpOfWholeLevel = GetRequiredXpProgress(piece);
    return xpOfWholeLevel ? std::optional(std::max<int64_t>(*xpOfWholeLevel - GetXpTowardsNextLevel(piece), 0))
                          : std::nullopt;
}

bool UserEquipmentInstanceExtension::IsMaxProgression(const Piece& piece, Track track) {
    return !FindNextUpgradeStep(piece, track);
}

bool UserEquipmentInstanceExtension::IsProgressionGated(const Piece& piece, Track track) {
    return IsMaxProgression(piece, track) || GetGatingTrack(piece, track);
}

std::optional<Track> UserEquipmentInstanceExtension::GetGatingTrack(const Piece& piece, Track track) {
    const Ref<EquipmentUpgradeTrackItem> step = FindNextUpgradeStep(piece, track);
    if (!step)
        return std::nullopt;
    for (const Track gatingTrack : EquipmentUpgradeTrackItemExtension::GATING_PROGRESSION_TYPES) {
        const int requiredProgression = EquipmentUpgradeTrackItemExtension::GetMinProgression(*step, gatingTrack);
        if (GetTrackProgression(piece, gatingTrack) < requiredProgression)
            return gatingTrack;
    }
    return std::nullopt;
}

int UserEquipmentInstanceExtension::GetMaxProgression(const Piece& piece, Track track) {
    const Ref<Equipment> equipment = GetEquipmentTechTree(piece);
    const int current = GetTrackProgression(piece, track);
    return equipment ? PelloryEquipmentExtension::GetMaxProgression(*equipment, track, current) : current;
}

int UserEquipmentInstanceExtension::GetMaxUngatedProgression(const Piece& piece, Track track, Track gatingTrack) {
    int highest = GetTrackProgression(piece, track);
    const Ref<Equipment> equipment = GetEquipmentTechTree(piece);
    if (!equipment)
        return highest;
    const int gatingProgression = GetTrackProgression(piece, gatingTrack);
    for (const auto& [progression, step] : PelloryEquipmentExtension::GetUpgradeTrack(*equipment, track)) {
        if (IsActiveRow(step) &&
            EquipmentUpgradeTrackItemExtension::GetMinProgression(*step, gatingTrack) <= gatingProgression)
            highest = std::max(highest, progression);
    }
    return highest;
}

std::optional<std::vector<Ref<Reward>>> UserEquipmentInstanceExtension::GetUpgradeCost(const Piece& piece,
                                                                                       Track track) {
    if (IsMaxProgression(piece, track))
        return std::nullopt;
    // The equipment can't be null here. Without it, the track would count as being at its maximum.
    const std::optional<std::string> curveId = CostCurveId(piece, *GetEquipmentTechTree(piece), track);
    if (!curveId)
        return std::nullopt;
    std::vector<Ref<Reward>> costs;
    // An upgrade whose `curveId` is an empty text is free, because there is no such curve.
    const auto& curve = TechTreeStore::Tables().equipmentUpgradeCost1dCurves[*curveId];
    for (const auto& costRow : curve.Get(GetTrackProgression(piece, track) + 1))
        costs.push_back(EquipmentUpgradeCost1DCurveExtension::GetCost(*costRow));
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
    // For an inactive piece, `reason` stays as the caller has set it.
    if (!piece.active)
        return false;
    if (IsMaxProgression(piece, track))
        reason = FormatWithTrackName("This furniture is at max {0}!", track);
    else if (const std::optional<Track> gatingTrack = GetGatingTrack(piece, track))
        reason = FormatWithTrackName("Increase this furniture's {0} first!", *gatingTrack);
    else if (!ignoreCost && !isAffordable())
        reason = LocalizedString("Missing required materials!").ToString();
    else
        return true;
    return false;
}

std::vector<Ref<RewardDescription>> UserEquipmentInstanceExtension::GetSellRewardDescriptions(const Piece& piece) {
    const Ref<Equipment> equipment = GetEquipmentEvenIfInactive(piece);
    const std::optional<std::string> curveId = equipment ? SellCurveId(piece, *equipment) : std::nullopt;
    if (!curveId)
        return {};
    // `SellCurveId` has checked that this track is set. If the rewards also depend on a second track, `curveId` already
    // takes it into account.
    const Track firstTrack = *equipment->sellValueDeterminant1D;
    const int progression = GetTrackProgression(piece, firstTrack);
    // The curve lists the rewards for each value of the track.
    const auto* rows = TechTreeStore::Tables().equipmentSellValue1dCurves[*curveId].Find(progression);
    if (!rows) {
        Logging::LogError("Missing 1D curves for sell curve id {0} progression {1}.", curveId, progression);
        return {};
    }
    std::vector<Ref<RewardDescription>> descriptions;
    for (const Ref<EquipmentSellValue1DCurve>& row : *rows)
        std::ranges::copy(RewardDescriptionsOf(*row), std::back_inserter(descriptions));
    return descriptions;
}

} // namespace Pellory
