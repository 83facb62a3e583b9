/*
 * Registers the fields of the attribute records and adjusts a curve value for a piece's second
 * track. The records refer to each other by id: a pool's items name clusters, and a cluster's
 * items name an attribute and its curve.
 */
#include "game/equipment/records/equipment_attribute.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "runtime/without_nulls.h"

namespace Pellory {

void EquipmentAttributePoolItem::Describe(Fields<EquipmentAttributePoolItem>& fields) {
    fields.Add("attribute_cluster_id", &EquipmentAttributePoolItem::attributeClusterId);
}

void EquipmentAttributePool::Describe(Fields<EquipmentAttributePool>& fields) {
    fields.Add("vector_2d", &EquipmentAttributePool::vector2d)
        .Add("vector_1d", &EquipmentAttributePool::vector1d)
        .Add("max_unique_items", &EquipmentAttributePool::maxUniqueItems)
        .Add<WithoutNulls>("pool_items", &EquipmentAttributePool::poolItems)
        .Add("active", &EquipmentAttributePool::active);
}

void EquipmentAttributeClusterItem::Describe(Fields<EquipmentAttributeClusterItem>& fields) {
    fields.Add("attribute", &EquipmentAttributeClusterItem::attribute)
        .Add("attribute_curve_id", &EquipmentAttributeClusterItem::attributeCurveId)
        .Add("is_global", &EquipmentAttributeClusterItem::isGlobal);
}

void EquipmentAttribute1DCurveItem::Describe(Fields<EquipmentAttribute1DCurveItem>& fields) {
    fields.Add("value", &EquipmentAttribute1DCurveItem::value).Add("active", &EquipmentAttribute1DCurveItem::active);
}

void EquipmentAttribute2DCurve::Describe(Fields<EquipmentAttribute2DCurve>& fields) {
    fields.Add("attribute_1d_curve_id", &EquipmentAttribute2DCurve::attribute1dCurveId)
        .Add("addition", &EquipmentAttribute2DCurve::addition)
        .Add("scale", &EquipmentAttribute2DCurve::scale)
        .Add("active", &EquipmentAttribute2DCurve::active);
}

// Multiplies before dividing, because `value / InternalScale` alone would lose everything below
// 10000. The division drops the fraction, and `addition` is applied afterwards, unscaled. With
// value 250, scale 12500 and addition 10, the product 3125000 becomes 312, and the result is 322.
// A scale of 0, the default, leaves only `addition`.
int64_t EquipmentAttribute2DCurveExtension::Transform(const EquipmentAttribute2DCurve& curve, int64_t value) {
    return WrappingMultiply(value, curve.scale) / InternalScale + curve.addition;
}

} // namespace Pellory
