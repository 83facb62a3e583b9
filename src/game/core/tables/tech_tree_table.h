#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

#include <string>
#include <vector>

namespace Nuvo {
struct ResponseHookCallback;
}

namespace Pellory {

struct TechTree;
struct TechTreeUpdate;

/// One of the configuration tables, for code that treats all tables in the same way. It can be used on any thread, as
/// long as no two threads use the same table of the same `TechTree`.
class TechTreeTable {
public:
    /// Returns all tables, in the order of `TechTree`'s members.
    static const std::vector<TechTreeTable>& All();

    /// The name of the table's member in `TechTree`, and of its file in the cache.
    const std::string& Name() const { return name; }
    /// The key of the table in the member "tech_tree" of answers. Empty if no answer contains the table.
    const std::string& Key() const { return key; }
    bool IsInAnswers() const { return !key.empty(); }
    /// The name that `TechTreeView::TreeCode` returns for this table, such as "building". Unlike `Key`, it is never
    /// empty.
    const std::string& Code() const { return code; }

    bool IsPresent(const TechTree& tables) const;
    /// Returns the number of entries, or 0 if the table is absent.
    int Count(const TechTree& tables) const;
    void CreateIfAbsent(TechTree& tables) const;

    /// Replaces the table by the one in `text`, or removes it if `text` is "null". If reading fails, throws `DataError`
    /// and changes nothing.
    void ReadJson(std::string_view text, TechTree& tables, ReadContext& context) const;
    /// Returns the table as JSON text, which `ReadJson` can read.
    std::string WriteJson(const TechTree& tables) const;

    /// Returns a hook for this table. The hook stores the table from an answer in `update`. If the table can't be read,
    /// the hook adds the table's name to `update.unreadTables` instead. `update` must be a member of `owner`.
    ResponseHookCallback MakeHook(const Object& owner, TechTreeUpdate& update) const;
    /// Merges the table in `update` into the one in `current`. Does nothing if the table is absent in `update`.
    void Merge(TechTree& current, const TechTree& update) const;

private:
    enum class Member {
#define TABLE(member, ...) member,
#include "game/core/tables/tech_tree_tables.def"
    };
    /// How an update is merged into a table. `ByShape` depends on the type of the table; see `TechTreeMerge`.
    /// `RemoveNullOrEmpty` does the same, and also removes entries that become null or empty. `ReplaceRows` replaces
    /// each entry that the update contains as a whole, even if it is a dictionary.
    enum class MergeRule { ByShape, RemoveNullOrEmpty, ReplaceRows };

    TechTreeTable(Member member, const char* name, const char* key, const char* code, MergeRule mergeRule)
        : member(member), name(name), key(key), code(code), mergeRule(mergeRule) {}

    /// Calls `action` once, with this table from each of the `trees` as arguments.
    template <class Action, class... Trees>
    auto CallWithThisTable(Action action, Trees&... trees) const {
        switch (member) {
#define TABLE(member, ...)                                                                                             \
    case Member::member: return action(trees.member...);
#include "game/core/tables/tech_tree_tables.def"
        }
    }

    Member member;
    std::string name;
    std::string key;
    std::string code;
    MergeRule mergeRule;
};

} // namespace Pellory
