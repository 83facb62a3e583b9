/*
 * Sets up and checks the set of configuration tables. A new `TechTree` holds only an empty
 * `strings`; `Validate` fills the other gaps, and the store calls it before it puts new tables
 * into use.
 */
#include "game/core/tables/tech_tree.h"

#include "game/core/records/pellory_config.h"
#include "game/core/tables/tech_tree_table.h"
#include "runtime/fields.h"
#include "runtime/format.h"

namespace Pellory {

void StringsTechTree::Describe(Fields<StringsTechTree>& fields) {
    fields.Add("generic", &StringsTechTree::generic);
}

TechTree::TechTree() : strings(std::make_shared<StringsTechTree>()) {}

TechTree::~TechTree() = default;

void TechTree::Validate() {
    if (dataModelVersion != PelloryConfig::Instance().techTreeDataModelVersion)
        throw DataError("Deserialized Data Model Out Of Date!");
    for (const TechTreeTable& table : TechTreeTable::All())
        table.CreateIfAbsent(*this);
}

// Lists only the buildings. `AccessibleTechTree::ToString` says how many entries each table has.
std::string TechTree::ToString() const {
    // A null and an empty `buildings` both give `{}`. Otherwise each entry, even the last, ends
    // with a comma and a line break.
    std::string text = "{";
    if (buildings) {
        for (const auto& [id, building] : *buildings)
            text += Format("{0} {1},\n", id, building);
    }
    return text + "}";
}

} // namespace Pellory
