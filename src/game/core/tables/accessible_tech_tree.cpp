/*
 * Builds the views through which the game reads the configuration tables. For each table in the
 * shared list, the constructor checks that it exists, chooses the object for lookups, and stores
 * this in the view with the table's code and name. Most views share the table itself, but
 * unfoldings are first copied into groups.
 */
#include "game/core/tables/accessible_tech_tree.h"

#include "foundation/localization/localized_string.h"
#include "game/common/records/unfolding.h"
#include "game/core/tables/tech_tree.h"
#include "game/core/tables/tech_tree_table.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

/// Returns the object in which the game's code looks up rows, through a `TechTreeView`. This is the table itself,
/// except for the types that the overloads below handle.
template <class Content>
std::shared_ptr<const Content> LookupTableOf(const std::shared_ptr<Content>& table) {
    return table;
}

std::shared_ptr<const Dictionary<std::string, std::string>>
LookupTableOf(const std::shared_ptr<StringsTechTree>& table) {
    // This pointer leads to `generic`, but shares ownership of the whole `StringsTechTree`, so the
    // dictionary can't outlive its owner.
    return {table, &table->generic};
}

// Groups the unfoldings by their key, because each level of an unfolding has its own row.
auto LookupTableOf(const std::shared_ptr<std::vector<Ref<Unfolding>>>& table) {
    const auto unfoldingsByKey = std::make_shared<Dictionary<std::string, std::vector<Ref<Unfolding>>>>();
    for (const Ref<Unfolding>& unfolding : *table) {
        // Null rows have no key and are left out. Rows with the keys a, b, a give two groups, and
        // the rows in a group keep the table's order.
        if (unfolding)
            (*unfoldingsByKey)[unfolding->key].push_back(unfolding);
    }
    return unfoldingsByKey;
}

template <class View, class Content>
void InitializeView(View& view, const std::shared_ptr<Content>& table, const char* code, const char* name) {
    // Must come before `LookupTableOf`, because some overloads dereference the table.
    if (!table)
        throw InvalidOperationError(Format("The table {0} is absent: validate the tables first", code));
    view = {LookupTableOf(table), code, LocalizedString(name)};
}

void InitializeView(AccessibleStringsTechTree& view, const std::shared_ptr<StringsTechTree>& table, const char* code,
                    const char* name) {
    InitializeView(view.generic, table, code, name);
}

} // namespace

// The header declares the members from the same list, so a new entry there gets both its member
// and its initialization. The macro needs `this->`, because the plain name means the parameter,
// which has already been moved from.
AccessibleTechTree::AccessibleTechTree(Ref<TechTree> techTree) : techTree(std::move(techTree)) {
#define TABLE(member, key, code, name, ...) InitializeView(member, this->techTree->member, code, name);
#include "game/core/tables/tech_tree_tables.def"
}

// Defined here because the header only forward-declares `TechTree`.
AccessibleTechTree::~AccessibleTechTree() = default;

int AccessibleTechTree::Version() const {
    return techTree->version;
}

int AccessibleTechTree::DataModelVersion() const {
    return techTree->dataModelVersion;
}

bool AccessibleTechTree::IsPartial() const {
    return techTree->isPartial;
}

const std::optional<std::string>& AccessibleTechTree::TechTreeLanguage() const {
    return techTree->techTreeLanguage;
}

std::string AccessibleTechTree::ToString() const {
    std::string text = "TECH TREE CONTENTS";
    // Counts the entries in the tables themselves, not in the views.
    for (const TechTreeTable& table : TechTreeTable::All())
        text += Format("\n{0}: {1}", table.Name(), table.Count(*techTree));
    return text;
}

} // namespace Pellory
