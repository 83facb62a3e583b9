#pragma once

#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>
#include <utility>
#include <vector>

namespace Pellory {

struct Reward;
struct UserEquipmentInstance;

/// A store offer of one piece, at these values of its tracks.
struct EquipmentProduct : Object {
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
    std::optional<int> startDate;
    std::optional<int> endDate;

    static void Describe(Fields<EquipmentProduct>& fields);
};

class EquipmentProductExtension {
public:
    /// The equipment id and product id, which together name a product.
    static std::pair<int64_t, std::string> ToTuple(const EquipmentProduct& product);

    /// A piece that stands for the product in previews. Its id is negative, unlike any real one.
    static Ref<UserEquipmentInstance> AsDummyUserEquipmentInstance(const EquipmentProduct& product);
};

} // namespace Pellory
