#pragma once

#include "game/core/tables/tech_tree_view.h"

namespace Pellory {

struct StringsTechTree;
struct TechTree;
struct Unfolding;

struct AccessibleStringsTechTree {
    TechTreeDictionary<std::string, std::string> generic;
};

/// What a table's content is read through.
template <class Content>
struct TechTreeViewOf;

template <class K, class V>
struct TechTreeViewOf<Dictionary<K, V>> {
    using Type = TechTreeDictionary<K, V>;
};

template <class T>
struct TechTreeViewOf<std::vector<T>> {
    using Type = TechTreeList<T>;
};

template <>
struct TechTreeViewOf<StringsTechTree> {
    using Type = AccessibleStringsTechTree;
};

/// Grouped by feature when the view is made; unlike the others, it does not follow a merge.
template <>
struct TechTreeViewOf<std::vector<Ref<Unfolding>>> {
    using Type = TechTreeDictionary<std::string, std::vector<Ref<Unfolding>>>;
};

/// The configuration tables as the game reads them: `tables.items[id]` is the item, or null.
class AccessibleTechTree : public Object {
public:
    /// The tables must have been validated.
    explicit AccessibleTechTree(Ref<TechTree> techTree);
    ~AccessibleTechTree() override;

    int Version() const;
    int DataModelVersion() const;
    bool IsPartial() const;
    const std::optional<std::string>& TechTreeLanguage() const;

    /// How many entries each table has.
    std::string ToString() const override;

#define TABLE(member, key, code, name, rule, ...) TechTreeViewOf<__VA_ARGS__>::Type member;
#include "game/core/tables/tech_tree_tables.def"

private:
    Ref<TechTree> techTree;
};

} // namespace Pellory
