/*
 * Builds the list of fields through which the tables are converted from and to JSON one at a time.
 * Simple members and tables both become a `TechTreeField` with a name and two functions, so code
 * that runs over the list needn't tell them apart. `All` builds the list once, in an order that
 * suits parallel reading.
 */
#include "game/core/tables/tech_tree_field.h"

#include "game/core/tables/tech_tree.h"
#include "game/core/tables/tech_tree_table.h"
#include "runtime/fields.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

template <class T>
TechTreeField HeaderField(const char* name, T TechTree::* member) {
    return {name, [=](std::string_view json, TechTree& tables) { tables.*member = FromJson<T>(json, name); },
            [=](const TechTree& tables) { return ToJson(tables.*member); }};
}

TechTreeField TableField(const TechTreeTable& table) {
    // Both functions keep a reference to `table`, so it must live as long as the field, which
    // `All` holds in a static variable.
    const auto read = [&table](std::string_view json, TechTree& tables) {
        ReadContext context(table.Name());
        table.ReadJson(json, tables, context);
    };
    return {table.Name(), read, [&table](const TechTree& tables) { return table.WriteJson(tables); }};
}

/// Puts the fields first that take longest to read, so that the worker threads don't begin a long one last.
void SortForParallelReading(std::vector<TechTreeField>& fields) {
    // Relative times. A field that is missing here counts as 0.
    const Dictionary<std::string, int> readingTimes{
        {"requirements", 16089},
        {"competitions", 14776},
        {"items", 4955},
        {"heroAbilities", 4056},
        {"heroTiers", 3951},
        {"buildings", 3458},
        {"tutorials", 3257},
        {"heroRanks", 1966},
        {"pves", 1447},
        {"resourceNodes", 1122},
        {"landDetails", 775},
        {"clanChests", 676},
        {"attributeCurves", 271},
        {"heroLevelCurves", 260},
        {"groupRoles", 241},
        {"groupPermissions", 241},
        {"unfoldings", 150},
        {"strings", 136},
        {"clanChestGroups", 81},
        {"inventoryCategories", 51},
        {"requirementCategories", 44},
        {"techTreeLanguage", 31},
        {"equipment", 20},
        {"actionRecords", 20},
        {"isPartial", 10},
        {"version", 5},
    };
    // The times are negated so that the longest comes first: `requirements` gets -16089 and
    // precedes `competitions` with -14776. `dataModelVersion` isn't listed, gets 0 and so comes
    // after `version` with -5.
    SortBy(fields, [&](const TechTreeField& field) { return -readingTimes.Get(field.name); });
}

} // namespace

const std::vector<TechTreeField>& TechTreeField::All() {
    // `TechTreeFieldsTask` matches failures to fields by their index in this list, so the order
    // must stay the same between calls.
    static const std::vector<TechTreeField> all = [] {
        std::vector fields{
            HeaderField("version", &TechTree::version),
            HeaderField("dataModelVersion", &TechTree::dataModelVersion),
            HeaderField("isPartial", &TechTree::isPartial),
            HeaderField("techTreeLanguage", &TechTree::techTreeLanguage),
        };
        for (const TechTreeTable& table : TechTreeTable::All())
            fields.push_back(TableField(table));
        SortForParallelReading(fields);
        return fields;
    }();
    return all;
}

} // namespace Pellory
