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

/// A group of attributes that a piece of furniture has. Their values depend on one of the piece's tracks, `vector1d`.
/// If `vector2d` is set, they also depend on that track.
struct CalculableAttributeCluster {
    std::optional<EquipmentProgressionType> vector2d;
    EquipmentProgressionType vector1d;
    int curveInputOffset;
    std::string attributeClusterId;
};

std::optional<CalculableAttributeCluster> DrawnCluster(const Ref<Equipment>& record, int64_t equipmentId,
                                                       int64_t unlockId, int64_t poolItemId) {
    const Ref<EquipmentAttributeUnlock> unlock = record ? record->attributeUnlocks.Get(unlockId) : nullptr;
    if (!unlock) {
        Logging::LogError("Missing EquipmentAttributeUnlock: {0} on Equipment {1}", unlockId, equipmentId);
        return std::nullopt;
    }
    const Ref<EquipmentAttributePool> pool = TechTreeStore::Tables().equipmentAttributePools[unlock->attributePoolId];
    if (!IsInUse(pool)) {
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
    return {{pool->vector2d, pool->vector1d, unlock->curveInputOffset, item->attributeClusterId}};
}

std::vector<CalculableAttributeCluster> UnlockedClusters(const UserEquipmentInstance& piece,
                                                         const Extension::Unlocks& injected) {
    if (piece.isKnownByLooks)
        return {};
    Extension::Unlocks drawn = EquipmentStore::Instance().userEquipmentAttributeUnlocks.Get(piece.instanceId);
    for (const auto& [unlockId, unlock] : injected)
        drawn.Set(unlockId, unlock);

    const Ref<Equipment> record = Extension::GetEquipmentTechTree(piece);
    std::vector<CalculableAttributeCluster> clusters;
    for (const auto& [unlockId, unlock] : drawn) {
        if (const auto cluster = DrawnCluster(record, piece.equipmentId, unlockId, unlock->poolItemId))
            clusters.push_back(*cluster);
    }
    if (!record)
        return clusters;
    for (const auto& [unlockId, unlock] : record->staticAttributeUnlocks) {
        if (AbstractEquipmentAttributeUnlockExtension::CanUnlockWithInstance(*unlock, piece))
            clusters.push_back(
                {unlock->vector2d, unlock->vector1d, unlock->curveInputOffset, unlock->attributeClusterId});
    }
    return clusters;
}

Ref<EquipmentAttribute2DCurve> Row2D(const UserEquipmentInstance& piece, const CalculableAttributeCluster& cluster,
                                     const std::string& curveId) {
    const auto* curve = TechTreeStore::Tables().equipmentAttribute2dCurves.Find(curveId);
    if (!curve) {
        Logging::LogError("Missing EquipmentAttribute2DCurve {0} for attribute cluster {1}", curveId,
                          cluster.attributeClusterId);
        return nullptr;
    }
    const int determinant = Extension::GetTrackProgression(piece, *cluster.vector2d);
    if (const Ref<EquipmentAttribute2DCurve> row = curve->Get(determinant); IsInUse(row))
        return row;
    Logging::LogError("Missing EquipmentAttribute2DCurveItem {0} from EquipmentAttribute1DCurve {1}", determinant,
                      curveId);
    return nullptr;
}

std::optional<int64_t> ReadCurve(const UserEquipmentInstance& piece, const CalculableAttributeCluster& cluster,
                                 const std::string& curveId) {
    const Ref<EquipmentAttribute2DCurve> scaling = cluster.vector2d ? Row2D(piece, cluster, curveId) : nullptr;
    if (cluster.vector2d && !scaling)
        return std::nullopt;
    const std::string& curve1dId = scaling ? scaling->attribute1dCurveId : curveId;
    const auto* curve = TechTreeStore::Tables().equipmentAttribute1dCurves.Find(curve1dId);
    if (!curve) {
        Logging::LogError("Missing EquipmentAttribute1DCurve {0} for attribute cluster {1}", curveId,
                          cluster.attributeClusterId);
        return std::nullopt;
    }
    const int input = Extension::GetTrackProgression(piece, cluster.vector1d) + cluster.curveInputOffset;
    if (const Ref<EquipmentAttribute1DCurveItem> row = curve->Get(input); IsInUse(row))
        return scaling ? EquipmentAttribute2DCurveExtension::Transform(*scaling, row->value) : row->value;
    Logging::LogError("Missing EquipmentAttribute1DCurveItem {0} from EquipmentAttribute1DCurve {1} (this is normal if "
                      "user equipment just changed 2D curves)",
                      input, curve1dId);
    return std::nullopt;
}

} // namespace

EquipmentAttributes UserEquipmentInstanceExtension::GetEquipmentAttributes(const Piece& piece,
                                                                           EquipmentAttributes aggregate,
                                                                           const Unlocks& injected) {
    aggregate.TryAdd(true, {});
    aggregate.TryAdd(false, {});
    for (const CalculableAttributeCluster& cluster : UnlockedClusters(piece, injected)) {
        const auto* items = TechTreeStore::Tables().equipmentAttributeClusters.Find(cluster.attributeClusterId);
        if (!items) {
            Logging::LogError("Missing EquipmentAttributeClusterItem cluster {0} for Equipment {1}",
                              cluster.attributeClusterId, piece.equipmentId);
            continue;
        }
        for (const auto& [name, item] : *items) {
            if (const std::optional<int64_t> value = ReadCurve(piece, cluster, item->attributeCurveId))
                aggregate[item->isGlobal][name] += *value;
        }
    }
    return aggregate;
}

AttributeValues UserEquipmentInstanceExtension::GetCombinedEquipmentAttributes(const Piece& piece,
                                                                               AttributeValues aggregate,
                                                                               const Unlocks& injected) {
    for (const auto& [isGlobal, values] : GetEquipmentAttributes(piece, {}, injected)) {
        for (const auto& [name, value] : values) {
            if (value > 0)
                aggregate[name] += static_cast<float>(value);
        }
    }
    return aggregate;
}

AttributeSources UserEquipmentInstanceExtension::GetUserEquipmentAttributes(const Piece& piece) {
    const Ref<Equipment> record = GetEquipmentTechTree(piece);
    if (!record)
        return {};
    const EntityType wearer = EquipmentService::GetEntityTypeForEquipmentType(record->equipmentType);
    AttributeSources sources;
    for (const auto& [isGlobal, values] : GetEquipmentAttributes(piece)) {
        if (const auto sourceType = EquipmentAttributeDriver::GetSourceType(wearer, isGlobal))
            sources.Set({*sourceType, record->equipmentId}, EquipmentAttributeDriver::GetFloatifiedAttributes(values));
    }
    return sources;
}

std::string UserEquipmentInstanceExtension::GetAttributeIcon(const Piece& piece) {
    return AttributeViewExtensions::GetAnyAttributeIcon(GetCombinedEquipmentAttributes(piece));
}

} // namespace Pellory
