#pragma once

#include "runtime/fields_fwd.h"

#include <memory>
#include <string>
#include <vector>

namespace Nuvo {
struct ResponseHookCallback;
}

namespace Pellory {

class AccessibleTechTree;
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
    const std::string& Code() const { return code; }

    bool IsPresent(const TechTree& tables) const;
    /// 0 for an absent table.
    int Count(const TechTree& tables) const;
    void CreateIfAbsent(TechTree& tables) const;

    /// Replaces the table; "null" makes it absent. Throws `DataError`, with nothing changed.
    void ReadJson(std::string_view text, TechTree& tables, ReadContext& context) const;
    /// What `ReadJson` reads back.
    std::string WriteJson(const TechTree& tables) const;

    void MakeView(const TechTree& tables, AccessibleTechTree& views) const;

    /// Stores the table of an answer in `update`, which belongs to `owner`, or notes that it did not read.
    ResponseHookCallback MakeHook(const Object& owner, TechTreeUpdate& update) const;
    /// Changes the table of `current` in place, unless `update` lacks it.
    void Merge(TechTree& current, const TechTree& update) const;

private:
    /// What a table's shape does not say about its merge; see `TechTreeMerge`.
    enum class MergeRule { ByShape, RemoveNullOrEmpty, OneLevel };

    class Access;
    template <class Content, class View>
    class TypedAccess;

    static std::vector<TechTreeTable> WorldTables();
    static std::vector<TechTreeTable> EquipmentTables();
    static std::vector<TechTreeTable> HeroTables();
    static std::vector<TechTreeTable> PlaceTables();
    static std::vector<TechTreeTable> RewardTables();
    static std::vector<TechTreeTable> StoryTables();

    template <class Content, class View>
    TechTreeTable(const char* name, const char* key, const char* code, const char* displayName,
                  std::shared_ptr<Content> TechTree::* table, View AccessibleTechTree::* view,
                  MergeRule rule = MergeRule::ByShape);

    std::string name;
    std::string key;
    std::string code;
    /// In English.
    std::string displayName;
    MergeRule mergeRule;
    std::shared_ptr<const Access> access;
};

} // namespace Pellory
