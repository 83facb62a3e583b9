#pragma once

#include "observation/observable.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>
#include <vector>

namespace Pellory {

struct Equipment;
struct Reward;
struct UserEquipmentInstance;

/// A store offer of one piece, at these values of its tracks.
struct EquipmentProduct : SharedRecord {
    int64_t equipmentId = 0;
    std::string productId;
    int aProgression = 0;
    int bProgression = 0;
    int cProgression = 0;
    std::optional<int> overrideSortOrder;
    std::vector<Ref<Reward>> costs;
    Ref<PrerequisiteSet> prerequisites;
    ValueDictionary style;
    bool active = false;
    std::optional<int64_t> startDate;
    std::optional<int64_t> endDate;

    static void Describe(Fields<EquipmentProduct>& fields);
};

/// Names a product.
struct EquipmentProductKey {
    int64_t equipmentId = 0;
    std::string productId;

    bool operator==(const EquipmentProductKey&) const = default;
    int32_t GetHashCode() const { return CombineHashes(equipmentId, productId); }

    static void Describe(Fields<EquipmentProductKey>& fields);
};

class EquipmentProductExtension {
public:
    static EquipmentProductKey ToTuple(const EquipmentProduct& product);
    /// Null when the tables lack it.
    static Ref<EquipmentProduct> FromTuple(const EquipmentProductKey& key);

    /// Active or not. A missing one is logged.
    static Ref<Equipment> GetEquipmentTechTree(const EquipmentProduct& product);
    static int GetSortOrder(const EquipmentProduct& product);
    /// Whether its dates allow it to be sold now, by the server's clock. Both ends count.
    static bool IsLive(const EquipmentProduct& product);
    static bool IsOnSale(const EquipmentProduct& product) { return product.active && IsLive(product); }

    /// Undone by `PrerequisiteService::RemoveObservation`.
    static void ObservePrerequisites(const EquipmentProduct& product, const ObserverCallback<>& callback);

    /// A piece that stands for the product in previews. Its id is negative, unlike any real one.
    static Ref<UserEquipmentInstance> AsDummyUserEquipmentInstance(const EquipmentProduct& product);
};

/// By rising sort order.
struct EquipmentProductComparer {
    int operator()(const Ref<EquipmentProduct>& first, const Ref<EquipmentProduct>& second) const;
};

} // namespace Pellory
