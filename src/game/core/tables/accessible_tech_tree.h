#pragma once

#include "game/core/tables/tech_tree_view.h"

namespace Pellory {

struct StringsTechTree;
struct TechTree;
struct Unfolding;

struct AccessibleStringsTechTree {
    TechTreeDictionary<std::string, std::string> generic;
};

/// Maps the type of a table to the class through which the game reads it. For example, a `Dictionary` is read through a
/// `TechTreeDictionary`.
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

/// Groups the unfoldings by feature. This happens only once, so the groups don't show changes that are merged into the
/// table later.
template <>
struct TechTreeViewOf<std::vector<Ref<Unfolding>>> {
    using Type = TechTreeDictionary<std::string, std::vector<Ref<Unfolding>>>;
};

/// Lets the game read the configuration tables. For example, `tables.items[id]` is the item with this id, or null.
class AccessibleTechTree : public Object {
public:
    /// Call `TechTree::Validate` for the tables first.
    explicit AccessibleTechTree(Ref<TechTree> techTree);
    ~AccessibleTechTree() override;

    int Version() const;
    int DataModelVersion() const;
    bool IsPartial() const;
    const std::optional<std::string>& TechTreeLanguage() const;

    /// Lists how many entries each table has.
    std::string ToString() const override;

#define TABLE(member, key, code, name, rule, ...) TechTreeViewOf<__VA_ARGS__>::Type member;
#include "game/core/tables/tech_tree_tables.def"

private:
    Ref<TechTree> techTree;
};

} // namespace Pellory
