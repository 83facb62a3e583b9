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

/// A piece of furniture that the player can buy. The fields `aProgression`, `bProgression` and `cProgression` are its
/// level, tier and rarity.
struct EquipmentProduct : SharedRecord {
    int64_t equipmentId = 0;
    std::string productId;
    int aProgression = 0;
    int bProgression = 0;
    int cProgression = 0;
    std::optional<int> overrideSortOrder;
    std::vector<Ref<Reward>> costs;
    Ref<PrerequisiteSet> prerequisites;
    SharedDictionary style;
    bool active = false;
    std::optional<int64_t> startDate;
    std::optional<int64_t> endDate;

    static void Describe(Fields<EquipmentProduct>& fields);
};

/// The ids that identify a product.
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
    /// Returns the product with these ids, or null if the tables lack it.
    static Ref<EquipmentProduct> FromTuple(const EquipmentProductKey& key);

    /// Returns the record of the product's equipment, even if it is inactive. Logs an error if the tables lack it.
    static Ref<Equipment> GetEquipmentTechTree(const EquipmentProduct& product);
    static int GetSortOrder(const EquipmentProduct& product);
    /// Whether the server's time is within the product's start and end dates.
    static bool IsLive(const EquipmentProduct& product);
    static bool IsOnSale(const EquipmentProduct& product) { return product.active && IsLive(product); }

    /// Calls `callback` whenever the result of the product's prerequisites may have changed. To end this, pass the
    /// callback to `PrerequisiteService::RemoveObservation`.
    static void ObservePrerequisites(const EquipmentProduct& product, const ObserverCallback<>& callback);

    /// Returns a temporary piece that represents the product, for example when the player tries it out in a room. Its
    /// id is negative, unlike the id of a real piece.
    static Ref<UserEquipmentInstance> AsDummyUserEquipmentInstance(const EquipmentProduct& product);
};

/// Sorts products by their sort order, the lowest first.
struct EquipmentProductComparer {
    int operator()(const Ref<EquipmentProduct>& first, const Ref<EquipmentProduct>& second) const;
};

} // namespace Pellory
