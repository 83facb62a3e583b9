/*
 * Builds a tech tree from one JSON file per table, all read into the same object, and validates it
 * only when the tables are complete and the version is set.
 */
#include "tests/game/core/sample_world.h"

#include "game/core/records/pellory_config.h"
#include "game/core/tables/tech_tree_table.h"
#include "runtime/codec.h"
#include "runtime/files.h"

namespace Pellory {

std::filesystem::path SampleWorldFile(const TechTreeTable& table) {
    // A table without a key is stored under its code.
    return ShippedDataFolder() / "world" / ((table.Key().empty() ? table.Code() : table.Key()) + ".json");
}

Ref<TechTree> LoadSampleWorld() {
    const Ref<TechTree> tables = New<TechTree>();
    for (const TechTreeTable& table : TechTreeTable::All()) {
        ReadContext context(table.Name());
        table.ReadJson(ReadFile(SampleWorldFile(table)), *tables, context);
    }
    tables->dataModelVersion = PelloryConfig::Instance().techTreeDataModelVersion;
    tables->Validate();
    return tables;
}

} // namespace Pellory
