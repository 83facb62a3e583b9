#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <memory>

namespace Pellory {

/// Texts that the server sends.
struct StringsTechTree {
    Dictionary<std::string, std::string> generic;

    static void Describe(Fields<StringsTechTree>& fields);
};

/// The game's configuration tables, as `TechTreeStore` keeps them. All other code reads them through an
/// `AccessibleTechTree`. `TechTreeTable::All` lists the tables.
struct TechTree : Object {
    /// A table, or null if it is absent. The game's `TechTreeView`s point to the same object. Updates change this
    /// object and don't replace it, so that the views show the changes.
    template <class Content>
    using Table = std::shared_ptr<Content>;

    int version = 0;
    /// The version of the records' layout with which the tables were read. See
    /// `PelloryConfig::techTreeDataModelVersion`.
    int dataModelVersion = 0;
    /// Whether this holds only some of the server's tables.
    bool isPartial = false;
    /// The language of the tables' texts.
    std::optional<std::string> techTreeLanguage;

#define TABLE(member, key, code, name, rule, ...) Table<__VA_ARGS__> member;
#include "game/core/tables/tech_tree_tables.def"

    /// Creates only the table `strings`, which is empty. All other tables are absent.
    TechTree();
    ~TechTree() override;

    /// Creates an empty table for each table that is null. Throws `DataError`, and changes nothing, if
    /// `dataModelVersion` isn't the version that this build uses.
    void Validate();

    /// Returns the content of the table `buildings` as text. The other tables are left out.
    std::string ToString() const override;
};

} // namespace Pellory
