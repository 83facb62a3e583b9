#include "foundation/logging/logging.h"
#include "game/common/attributes/attribute_view_extensions.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_attribute_driver.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/equipment_attribute.h"
#include "game/equipment/records/equipment_attribute_unlock.h"

namespace Pellory {
namespace {

using Extension = UserEquipmentInstanceExtension;

/// A group of attributes that a piece of furniture has. Their values depend on one or two of the piece's tracks.
struct CalculableAttributeCluster {
    std::optional<EquipmentProgressionType> secondTrack;
    EquipmentProgressionType firstTrack;
    /// Is added to the piece's value of `firstTrack` before the attributes' values are looked up.
    int curveInputOffset;
    std::string attributeClusterId;
};

/// Returns the attributes that the server has chosen at random for this unlock. `poolItemId` is its choice from the
/// unlock's pool. Logs an error and returns null if they aren't found.
std::optional<CalculableAttributeCluster> FindClusterOfUnlock(const Ref<Equipment>& equipment, int64_t equipmentId,
                                                              int64_t unlockId, int64_t poolItemId) {
    const Ref<EquipmentAttributeUnlock> unlock = equipment ? equipment->attributeUnlocks.Get(unlockId) : nullptr;
    if (!unlock) {
        Logging::LogError("Missing EquipmentAttributeUnlock: {0} on Equipment {1}", unlockId, equipmentId);
        return std::nullopt;
    }
    const Ref<EquipmentAttributePool> pool = TechTreeStore::Tables().equipmentAttributePools[unlock->attributePoolId];
    if (!IsActiveRow(pool)) {
        Logging::LogError("Missing EquipmentAttributePool {0} for EquipmentAttributeUnlock: {1} on Equipment {2}",
                          unlock->attributePoolId, unlockId, equipmentId);
        return std::nullopt;
    }
    const Ref<EquipmentAttributePoolItem> item = pool->poolItems.Get(poolItemId);
    if (!item) {
        Logging::LogError("Missing EquipmentAttributePoolItem {0} in EquipmentAttributePool {1} for "
                          "EquipmentAttributeUnlock: {2} on Equipment {3}",
                          poolItemId, unlock->attributePoolId, unlockId, equipmentId);
        return std::nullopt;
    }
    // `vector1d` and `vector2d` name the tracks on which the values depend.
    return CalculableAttributeCluster{.secondTrack = pool->vector2d,
                                      .firstTrack = pool->vector1d,
                                      .curveInputOffset = unlock->curveInputOffset,
                                      .attributeClusterId = item->attributeClusterId};
}

/// Returns the groups of attributes that the piece has unlocked. Returns none if only the look of the piece is known,
/// as in another player's home.
std::vector<CalculableAttributeCluster> UnlockedClusters(const UserEquipmentInstance& piece,
                                                         const Extension::Unlocks& randomAttributesOfGift) {
    if (piece.isOnlyLookKnown)
        return {};
    // The server has chosen the attributes of these unlocks at random, and `poolItemId` names its choice. The store
    // only has those of the player's own pieces, and not of a gift from another player.
    Extension::Unlocks randomUnlocks = EquipmentStore::Instance().userEquipmentAttributeUnlocks.Get(piece.instanceId);
    for (const auto& [unlockId, unlock] : randomAttributesOfGift)
        randomUnlocks.Set(unlockId, unlock);

    const Ref<Equipment> equipment = Extension::GetEquipmentTechTree(piece);
    std::vector<CalculableAttributeCluster> clusters;
    for (const auto& [unlockId, unlock] : randomUnlocks) {
        if (const auto cluster = FindClusterOfUnlock(equipment, piece.equipmentId, unlockId, unlock->poolItemId))
            clusters.push_back(*cluster);
    }
    if (!equipment)
        return clusters;
    // `vector1d` and `vector2d` name the tracks on which the values depend.
    for (const auto& [unlockId, unlock] : equipment->staticAttributeUnlocks) {
        if (AbstractEquipmentAttributeUnlockExtension::CanUnlockWithInstance(*unlock, piece))
            clusters.push_back({.secondTrack = unlock->vector2d,
                                .firstTrack = unlock->vector1d,
                                .curveInputOffset = unlock->curveInputOffset,
                                .attributeClusterId = unlock->attributeClusterId});
    }
    return clusters;
}

/// Returns the curve's row for the piece's value on the second track. This row names the curve for the first track.
/// Logs an error and returns null if there is no active row.
Ref<EquipmentAttribute2DCurve> Find2DCurveRow(const UserEquipmentInstance& piece,
                                              const CalculableAttributeCluster& cluster, const std::string& curveId) {
    const auto* curveRows = TechTreeStore::Tables().equipmentAttribute2dCurves.Find(curveId);
    if (!curveRows) {
        Logging::LogError("Missing EquipmentAttribute2DCurve {0} for attribute cluster {1}", curveId,
                          cluster.attributeClusterId);
        return nullptr;
    }
    const int progression = Extension::GetTrackProgression(piece, *cluster.secondTrack);
    if (const Ref<EquipmentAttribute2DCurve> row = curveRows->Get(progression); IsActiveRow(row))
        return row;
    // This message calls the 2D curve a 1D curve.
    Logging::LogError("Missing EquipmentAttribute2DCurveItem {0} from EquipmentAttribute1DCurve {1}", progression,
                      curveId);
    return nullptr;
}

/// Returns the piece's value of one attribute in the cluster, a group of attributes that depend on the same tracks.
/// `curveId` names the attribute's curve. Logs an error and returns null if there is no value.
std::optional<int64_t> FindAttributeValue(const UserEquipmentInstance& piece, const CalculableAttributeCluster& cluster,
                                          const std::string& curveId) {
    // If the values depend on two tracks, `curveId` is that of a 2D curve. The second track selects a row of this
    // curve. The row names a 1D curve for the first track, and says how to change its values.
    const bool is2dCurve = cluster.secondTrack.has_value();
    const Ref<EquipmentAttribute2DCurve> curve2dRow = is2dCurve ? Find2DCurveRow(piece, cluster, curveId) : nullptr;
    if (is2dCurve && !curve2dRow)
        return std::nullopt;
    const std::string& curve1dId = curve2dRow ? curve2dRow->attribute1dCurveId : curveId;
    const auto* curve1d = TechTreeStore::Tables().equipmentAttribute1dCurves.Find(curve1dId);
    if (!curve1d) {
        // Names the curve from which the search began, which may be a 2D curve.
        Logging::LogError("Missing EquipmentAttribute1DCurve {0} for attribute cluster {1}", curveId,
                          cluster.attributeClusterId);
        return std::nullopt;
    }
    const int curveInput = Extension::GetTrackProgression(piece, cluster.firstTrack) + cluster.curveInputOffset;
    if (const Ref<EquipmentAttribute1DCurveItem> row = curve1d->Get(curveInput); IsActiveRow(row))
        return curve2dRow ? EquipmentAttribute2DCurveExtension::Transform(*curve2dRow, row->value) : row->value;
    Logging::LogError("Missing EquipmentAttribute1DCurveItem {0} from EquipmentAttribute1DCurve {1} (this is normal if "
                      "user equipment just changed 2D curves)",
                      curveInput, curve1dId);
    return std::nullopt;
}

} // namespace

EquipmentAttributes UserEquipmentInstanceExtension::GetEquipmentAttributes(const Piece& piece,
                                                                           EquipmentAttributes sumSoFar,
                                                                           const Unlocks& randomAttributesOfGift) {
    // The result always has both entries, even if the piece has no such attributes.
    sumSoFar.TryAdd(/*isGlobal=*/true, {});
    sumSoFar.TryAdd(/*isGlobal=*/false, {});
    // A cluster is a group of attributes whose values depend on the same tracks of the piece.
    for (const auto& cluster : UnlockedClusters(piece, randomAttributesOfGift)) {
        const auto* items = TechTreeStore::Tables().equipmentAttributeClusters.Find(cluster.attributeClusterId);
        if (!items) {
            Logging::LogError("Missing EquipmentAttributeClusterItem cluster {0} for Equipment {1}",
                              cluster.attributeClusterId, piece.equipmentId);
            continue;
        }
        for (const auto& [name, item] : *items) {
            if (const std::optional<int64_t> value = FindAttributeValue(piece, cluster, item->attributeCurveId))
                sumSoFar[item->isGlobal][name] += *value;
        }
    }
    return sumSoFar;
}

AttributeValues UserEquipmentInstanceExtension::GetCombinedEquipmentAttributes(const Piece& piece,
                                                                               AttributeValues sumSoFar,
                                                                               const Unlocks& randomAttributesOfGift) {
    for (const auto& [isGlobal, values] : GetEquipmentAttributes(piece, /*sumSoFar=*/{}, randomAttributesOfGift)) {
        for (const auto& [name, value] : values) {
            if (value > 0)
                sumSoFar[name] += static_cast<float>(value);
        }
    }
    return sumSoFar;
}

AttributeSources UserEquipmentInstanceExtension::GetUserEquipmentAttributes(const Piece& piece) {
    const Ref<Equipment> equipment = GetEquipmentTechTree(piece);
    if (!equipment)
        return {};
    const EntityType wearerType = EquipmentService::GetEntityTypeForEquipmentType(equipment->equipmentType);
    AttributeSources sources;
    for (const auto& [isGlobal, values] : GetEquipmentAttributes(piece)) {
        if (const auto sourceType = EquipmentAttributeDriver::GetSourceType(wearerType, isGlobal))
            sources.Set({*sourceType, equipment->equipmentId},
                        EquipmentAttributeDriver::GetFloatifiedAttributes(values));
    }
    return sources;
}

std::string UserEquipmentInstanceExtension::GetAttributeIcon(const Piece& piece) {
    return AttributeViewExtensions::GetAnyAttributeIcon(GetCombinedEquipmentAttributes(piece));
}

} // namespace Pellory
