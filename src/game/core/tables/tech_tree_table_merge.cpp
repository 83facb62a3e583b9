#include "game/core/tables/tech_tree.h"
#include "game/core/tables/tech_tree_table.h"
#include "game/heroes/records/hero_level_curve.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Merges an update into a table, which is changed in place. Entries that the update lacks stay.
class TechTreeMerge {
public:
    /// The overloads of `Merge` handle the different types of tables. In a simple dictionary, each entry of the update
    /// replaces the entry with the same key.
    template <class K, class V>
    static void Merge(Dictionary<K, V>& current, const Dictionary<K, V>& update, bool removeNullOrEmpty) {
        ReplaceEntries(current, update, removeNullOrEmpty);
    }

    /// Merges each inner dictionary of the update into the one that has the same key in the table. Removes null rows
    /// from the result, because `TechTreeDictionary` only skips the null rows of the outer dictionary.
    template <class K, class InnerKey, class V>
    static void Merge(Dictionary<K, Dictionary<InnerKey, V>>& current,
                      const Dictionary<K, Dictionary<InnerKey, V>>& update, bool removeNullOrEmpty) {
        for (const auto& [key, inner] : update) {
            if (!current.TryAdd(key, inner))
                Merge(current.At(key), inner, removeNullOrEmpty);
            if constexpr (isRef<V>)
                current.At(key).RemoveWhere([](const InnerKey&, const V& row) { return !row; });
            if (removeNullOrEmpty && current.At(key).IsEmpty())
                current.Remove(key);
        }
    }

    /// The update of a curve may contain only some of its levels, so it doesn't replace the existing record. It is
    /// applied to a copy, because records in tables must not change.
    static void Merge(Dictionary<int, Ref<HeroLevelCurve>>& current, const Dictionary<int, Ref<HeroLevelCurve>>& update,
                      bool) {
        for (const auto& [key, record] : update) {
            Ref<HeroLevelCurve>& currentCurve = current[key];
            if (currentCurve) {
                const auto updated = New<HeroLevelCurve>(*currentCurve);
                updated->ApplyPartialUpdate(record);
                currentCurve = updated;
            } else {
                currentCurve = record;
            }
        }
    }

    /// Each item of the update replaces the item for which `Equals` returns true, such as the unfolding with the same
    /// key and level. If there is none, the item is added at the end of the list.
    template <class T>
    static void Merge(std::vector<Ref<T>>& current, const std::vector<Ref<T>>& update, bool) {
        for (const Ref<T>& item : update) {
            const auto equal = std::ranges::find_if(current, [&](const Ref<T>& each) { return AreEqual(each, item); });
            if (equal != current.end())
                *equal = item;
            else if (item)
                current.push_back(item);
        }
    }

    static void Merge(StringsTechTree& current, const StringsTechTree& update, bool) {
        ReplaceEntries(current.generic, update.generic, /*removeNullOrEmpty=*/false);
    }

    /// Replaces each entry as a whole, even if it is a container.
    template <class K, class V>
    static void ReplaceEntries(Dictionary<K, V>& current, const Dictionary<K, V>& update, bool removeNullOrEmpty) {
        for (const auto& [key, value] : update) {
            if (removeNullOrEmpty && value == V())
                current.Remove(key);
            else
                current.Set(key, value);
        }
    }
};

template <class Table>
constexpr bool isDictionary = false;
template <class K, class V>
constexpr bool isDictionary<Dictionary<K, V>> = true;

} // namespace

void TechTreeTable::Merge(TechTree& current, const TechTree& update) const {
    if (!IsInAnswers() || !IsPresent(update))
        return;
    CreateIfAbsent(current);
    const auto merge = [this](const auto& currentTable, const auto& updateTable) {
        // With the rule `ReplaceRows`, which only dictionaries have, inner dictionaries aren't merged but replaced.
        if constexpr (isDictionary<std::remove_cvref_t<decltype(*currentTable)>>) {
            if (mergeRule == MergeRule::ReplaceRows)
                return TechTreeMerge::ReplaceEntries(*currentTable, *updateTable, /*removeNullOrEmpty=*/false);
        }
        TechTreeMerge::Merge(*currentTable, *updateTable, mergeRule == MergeRule::RemoveNullOrEmpty);
    };
    CallWithThisTable(merge, current, update);
}

} // namespace Pellory
