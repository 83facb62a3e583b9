/*
 * Lets code handle configuration tables of different types through one interface without type
 * parameters. `TypedAccess` implements it with two member pointers, one to the table in a
 * `TechTree` and one to its view in an `AccessibleTechTree`, and each `TechTreeTable` gets one
 * such object from its constructor. The work that depends on the type is left to the overloads in
 * `TableDetail`, to `TableCodec` and to `TechTreeMerge`. Tables are held by shared pointers, so
 * trees and views can refer to the same object, and a merge that changes it in place shows in all
 * of them.
 */
#pragma once

#include "game/common/records/unfolding.h"
#include "game/core/tables/accessible_tech_tree.h"
#include "game/core/tables/table_codec.h"
#include "game/core/tables/tech_tree_merge.h"
#include "game/core/tables/tech_tree_table.h"

namespace Pellory {

/// What a table does by its type.
class TechTreeTable::Access {
public:
    virtual ~Access() = default;

    /// Nothing for an absent table.
    virtual std::optional<int> Count(const TechTree& tables) const = 0;
    // Puts an empty table in place, even if the tree already has one.
    virtual void Create(TechTree& tables) const = 0;
    virtual void Read(std::string_view text, TechTree& tables, ReadContext& context) const = 0;
    virtual Value Write(const TechTree& tables) const = 0;
    virtual void MakeView(const TechTree& tables, AccessibleTechTree& views, std::string code,
                          std::string name) const = 0;
    virtual void Share(const TechTree& from, TechTree& to) const = 0;
    // Both trees must contain the table, because it is dereferenced without a check.
    virtual void Merge(TechTree& current, const TechTree& update, MergeRule rule) const = 0;
};

namespace TableDetail {

// Counts only the outer keys: a dictionary with two keys whose inner dictionaries hold five rows
// counts as 2.
template <class K, class V>
int CountOf(const Dictionary<K, V>& table) {
    return table.Count();
}

// Null items count too.
template <class T>
int CountOf(const std::vector<T>& table) {
    return static_cast<int>(table.size());
}

inline int CountOf(const StringsTechTree& table) {
    return table.generic.Count();
}

/// What a table's view looks at: as a rule, the table itself.
template <class Content>
std::shared_ptr<const Content> Viewed(const std::shared_ptr<Content>& table) {
    return table;
}

// The returned pointer refers to the member `generic` but shares ownership of the whole table, so
// the table lives as long as the view.
inline auto Viewed(const std::shared_ptr<StringsTechTree>& table) {
    return std::shared_ptr<const Dictionary<std::string, std::string>>(table, &table->generic);
}

// Groups the list by key, keeping its order within each group and skipping null items. Three items
// with the keys "a", "b", "a" give two entries, and "a" holds the first and third. The result is a
// separate dictionary, so items merged into the list later appear only in a newly made view.
inline auto Viewed(const std::shared_ptr<std::vector<Ref<Unfolding>>>& table) {
    const auto byKey = std::make_shared<Dictionary<std::string, std::vector<Ref<Unfolding>>>>();
    for (const Ref<Unfolding>& unfolding : *table) {
        if (unfolding)
            (*byKey)[unfolding->key].push_back(unfolding);
    }
    return byKey;
}

// Returns null for the text "null". Text that starts a container skips that test, which spares
// large tables a second parse.
template <class Content>
std::shared_ptr<Content> ParseTable(std::string_view text, ReadContext& context) {
    JsonReader reader(text, context.Path());
    if (!reader.IsAtContainer() && Json::Parse(text, context.Path()).IsNull())
        return nullptr;
    const auto table = std::make_shared<Content>();
    TableCodec<Content>::Read(reader, *table, context);
    reader.ExpectEnd();
    return table;
}

} // namespace TableDetail

template <class Content, class View>
class TechTreeTable::TypedAccess final : public Access {
public:
    // The member pointers belong to no particular tree, so one object serves every `TechTree` and
    // `AccessibleTechTree`.
    TypedAccess(std::shared_ptr<Content> TechTree::* table, View AccessibleTechTree::* view)
        : table(table), view(view) {}

    std::optional<int> Count(const TechTree& tables) const override {
        return tables.*table ? std::optional(TableDetail::CountOf(*(tables.*table))) : std::nullopt;
    }

    void Create(TechTree& tables) const override { tables.*table = std::make_shared<Content>(); }

    void Read(std::string_view text, TechTree& tables, ReadContext& context) const override {
        // The member is assigned only after parsing has succeeded. If parsing throws, the tree
        // keeps its previous table.
        tables.*table = TableDetail::ParseTable<Content>(text, context);
    }

    Value Write(const TechTree& tables) const override {
        WriteContext context;
        return tables.*table ? TableCodec<Content>::Write(*(tables.*table), context) : Value();
    }

    void MakeView(const TechTree& tables, AccessibleTechTree& views, std::string code,
                  std::string name) const override {
        // The strings have their view one level deeper, in `generic`. The choice is made at
        // compile time, because the assignment for one kind of view needn't compile for the other.
        if constexpr (std::is_same_v<View, AccessibleStringsTechTree>)
            (views.*view).generic = {TableDetail::Viewed(tables.*table), std::move(code), std::move(name)};
        else
            views.*view = {TableDetail::Viewed(tables.*table), std::move(code), std::move(name)};
    }

    // Copies the pointer, not the content, so a later `Merge` into either tree changes the table
    // in both.
    void Share(const TechTree& from, TechTree& to) const override { to.*table = from.*table; }

    void Merge(TechTree& current, const TechTree& update, MergeRule rule) const override {
        // The test is made at compile time, so types that `MergeDict` doesn't accept still
        // compile. For them, `OneLevel` falls through to the ordinary merge, without removal of
        // null or empty entries.
        if constexpr (requires { TechTreeMerge::MergeDict(*(current.*table), *(update.*table), false); }) {
            if (rule == MergeRule::OneLevel)
                return TechTreeMerge::MergeDict(*(current.*table), *(update.*table), false);
        }
        TechTreeMerge::Merge(*(current.*table), *(update.*table), rule == MergeRule::RemoveNullOrEmpty);
    }

private:
    std::shared_ptr<Content> TechTree::* table;
    View AccessibleTechTree::* view;
};

// Deduces both types from the member pointers. `TechTreeTable` itself stays free of them, so
// tables of different types fit into one list.
template <class Content, class View>
TechTreeTable::TechTreeTable(const char* name, const char* key, const char* code, const char* displayName,
                             std::shared_ptr<Content> TechTree::* table, View AccessibleTechTree::* view,
                             MergeRule rule)
    : name(name), key(key), code(code), displayName(displayName), mergeRule(rule),
      access(static_cast<const Access*>(new TypedAccess<Content, View>(table, view))) {}

// Names each member once, so that a table cannot be paired with another's view or cache file.
#define TABLE(member, key, code, displayName, ...)                                                                     \
    TechTreeTable(#member, key, code, displayName, &TechTree::member,                                                  \
                  &AccessibleTechTree::member __VA_OPT__(, ) __VA_ARGS__)

} // namespace Pellory
