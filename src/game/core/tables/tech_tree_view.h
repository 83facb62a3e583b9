#pragma once

#include "runtime/dictionary.h"

#include <algorithm>
#include <functional>
#include <memory>

namespace Pellory {

/// Whether players can still get or choose what the row describes. Other rows stay in the table, because some players
/// may still own these things.
template <class Row>
bool IsActiveRow(const Ref<Row>& row) {
    return row && row->active;
}

/// Read-only access to one table. When changes from the server are merged into the table, the view shows them
/// immediately. Only the view of the unfoldings keeps its old rows, until the game loads all tables again.
template <class Table>
class TechTreeView {
public:
    TechTreeView() = default;
    TechTreeView(std::shared_ptr<const Table> table, std::string treeCode, std::string treeName)
        : table(std::move(table)), treeCode(std::move(treeCode)), treeName(std::move(treeName)) {}

    const std::string& TreeCode() const { return treeCode; }
    /// The name of the table, in the language that was used when the view was created.
    const std::string& TreeName() const { return treeName; }

    /// Throws `NullReferenceError` if the view has no table.
    const Table& Entries() const {
        if (!table)
            Engine::Detail::ThrowNullReference(typeid(const Table*));
        return *static_cast<const Table*>(table.get());
    }

    auto begin() const { return Entries().begin(); }
    auto end() const { return Entries().end(); }

protected:
    template <class T>
    static const T& OrEmpty(const T* value) {
        static const T empty{};
        return value ? *value : empty;
    }

private:
    /// Points to a `Table`. With typed pointers for all tables, every file that reads one of them would compile slowly.
    std::shared_ptr<const void> table;
    std::string treeCode;
    std::string treeName;
};

/// Read-only access to a table that is a dictionary. `operator[]` returns an empty value if the key is missing. Rows
/// that an update has removed can stay in the table as null: loops skip them, but `Find`, `Contains` and `Count` don't.
template <class K, class V>
class TechTreeDictionary : public TechTreeView<Dictionary<K, V>> {
public:
    using TechTreeView<Dictionary<K, V>>::TechTreeView;

    class Iterator {
        using Inner = typename Dictionary<K, V>::const_iterator;

    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = typename Inner::value_type;
        using difference_type = std::ptrdiff_t;
        using pointer = typename Inner::pointer;
        using reference = typename Inner::reference;

        Iterator() = default;
        Iterator(Inner position, Inner end) : position(position), end(end) { SkipRemovedRows(); }

        reference operator*() const { return *position; }
        pointer operator->() const { return &*position; }
        Iterator& operator++() {
            ++position;
            SkipRemovedRows();
            return *this;
        }
        Iterator operator++(int) { return std::exchange(*this, std::next(*this)); }
        bool operator==(const Iterator& other) const { return position == other.position; }

    private:
        void SkipRemovedRows() {
            if constexpr (isRef<V>) {
                while (position != end && !position->value)
                    ++position;
            }
        }

        Inner position;
        Inner end;
    };

    Iterator begin() const { return {this->Entries().begin(), this->Entries().end()}; }
    Iterator end() const { return {this->Entries().end(), this->Entries().end()}; }

    int Count() const { return this->Entries().Count(); }
    bool IsEmpty() const { return Count() == 0; }
    bool Contains(const K& key) const { return Find(key) != nullptr; }
    bool Contains(const K& key, const V& value) const { return Contains(key) && AreEqual((*this)[key], value); }

    /// The reference is valid until the next update is merged into the table.
    const V& operator[](const K& key) const { return this->OrEmpty(Find(key)); }
    /// Returns a null pointer if the key is missing. If the row was removed by an update, returns a pointer to a null
    /// record.
    const V* Find(const K& key) const { return this->Entries().Find(key); }

    std::vector<K> Keys() const {
        return Collect<K>([](const auto& row) { return row.key; });
    }
    std::vector<V> Values() const {
        return Collect<V>([](const auto& row) { return row.value; });
    }
    /// Returns the rows that players can still get or choose; see `IsActiveRow`. `Values`, loops and `operator[]`
    /// include the others, too.
    std::vector<V> ActiveRows() const {
        std::vector<V> rows = Values();
        std::erase_if(rows, std::not_fn(&IsActiveRow<typename V::Target>));
        return rows;
    }

private:
    template <class T, class Get>
    std::vector<T> Collect(Get get) const {
        std::vector<T> result;
        std::transform(begin(), end(), std::back_inserter(result), get);
        return result;
    }
};

/// Read-only access to a table that is a list. `operator[]` returns an empty value for an index outside the list.
template <class T>
class TechTreeList : public TechTreeView<std::vector<T>> {
public:
    using TechTreeView<std::vector<T>>::TechTreeView;

    int Count() const { return static_cast<int>(this->Entries().size()); }
    bool IsEmpty() const { return Count() == 0; }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }

    const T& operator[](int index) const {
        return this->OrEmpty(0 <= index && index < Count() ? &this->Entries()[index] : nullptr);
    }

    /// Returns the index of the first equal item, or -1.
    int IndexOf(const T& item) const {
        const auto found =
            std::find_if(this->begin(), this->end(), [&](const T& each) { return AreEqual(each, item); });
        return found == this->end() ? -1 : static_cast<int>(found - this->begin());
    }
};

} // namespace Pellory
