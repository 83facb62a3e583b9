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

/// One of the configuration tables, whatever it holds: for what is done to all of them alike.
/// Safe on any thread, so long as no two work on the same table of the same `TechTree`.
class TechTreeTable {
public:
    /// In the order of `TechTree`'s members.
    static const std::vector<TechTreeTable>& All();

    /// The member's name, which is also that of its file in the cache.
    const std::string& Name() const { return name; }
    /// Its member under "tech_tree" in answers; empty for a table that no answer carries.
    const std::string& Key() const { return key; }
    /// What the table is called where no key is of use.
    const std::string& Code() const { return code; }

    bool IsPresent(const TechTree& tables) const;
    /// 0 for an absent table.
    int Count(const TechTree& tables) const;
    void CreateIfAbsent(TechTree& tables) const;

    /// Replaces the table; "null" makes it absent. Throws `DataError`, with nothing changed.
    void ReadJson(std::string_view text, TechTree& tables, ReadContext& context) const;
    /// What `ReadJson` reads back.
    std::string WriteJson(const TechTree& tables) const;

    /// Stores the table of an answer in `update`, which belongs to `owner`, or notes that it did not read.
    ResponseHookCallback MakeHook(const Object& owner, TechTreeUpdate& update) const;
    /// Changes the table of `current` in place, unless `update` lacks it.
    void Merge(TechTree& current, const TechTree& update) const;

private:
    enum class Member {
#define TABLE(member, ...) member,
#include "game/core/tables/tech_tree_tables.def"
    };
    /// What a table's shape does not say about its merge.
    enum class MergeRule { ByShape, RemoveNullOrEmpty, OneLevel };

    TechTreeTable(Member member, const char* name, const char* key, const char* code, MergeRule mergeRule)
        : member(member), name(name), key(key), code(code), mergeRule(mergeRule) {}

    /// Calls `action` with the table's member of each of `trees`.
    template <class Action, class... Trees>
    auto Visit(Action action, Trees&... trees) const {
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
