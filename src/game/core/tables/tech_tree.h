#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <memory>

namespace Pellory {

/// The server's own texts.
struct StringsTechTree {
    Dictionary<std::string, std::string> generic;

    static void Describe(Fields<StringsTechTree>& fields);
};

/// The game's configuration tables, as the store keeps them. Everything else reads them through an
/// `AccessibleTechTree`. `TechTreeTable::All` lists them.
struct TechTree : Object {
    /// Null while absent. The views share it, so it is changed in place.
    template <class Content>
    using Table = std::shared_ptr<Content>;

    int version = 0;
    /// The layout of the records that the tables were read into.
    int dataModelVersion = 0;
    /// Whether this holds only some of the server's tables.
    bool isPartial = false;
    /// The language of the tables' texts.
    std::optional<std::string> techTreeLanguage;

#define TABLE(member, key, code, name, rule, ...) Table<__VA_ARGS__> member;
#include "game/core/tables/tech_tree_tables.def"

    /// Every table is absent but `strings`, which is empty.
    TechTree();
    ~TechTree() override;

    /// Gives every absent table an empty one. Throws `DataError`, with nothing changed, when the
    /// tables were laid out for another build.
    void Validate();

    /// Lists the buildings.
    std::string ToString() const override;
};

} // namespace Pellory
