#pragma once

#include "runtime/equality.h"

#include <bit>
#include <cstdint>
#include <iterator>
#include <optional>
#include <string>
#include <vector>

namespace Engine::Detail {

[[noreturn]] void ThrowChangedWhileWalking();

/// Defines how keys are passed, hashed and compared. Text keys are passed as `std::string_view`, so that looking up a
/// key creates no string.
template <class K>
struct KeyTraits {
    using Lookup = const K&;
    static size_t Hash(const K& key) { return HashOf(key); }
    static bool Equal(const K& a, const K& b) { return AreEqual(a, b); }
};

template <>
struct KeyTraits<std::string> {
    using Lookup = std::string_view;
    static size_t Hash(std::string_view key) { return std::hash<std::string_view>()(key); }
    static bool Equal(std::string_view a, std::string_view b) { return a == b; }
};

/// The storage of `Dictionary` and `HashSet`. The entries are in the order of insertion, with gaps where entries were
/// removed. A hash index with open addressing refers to them. A small table has no index, and is searched entry by
/// entry.
template <class K, class Entry>
class OrderedTable {
    using Traits = KeyTraits<K>;

public:
    using Lookup = typename Traits::Lookup;

    template <class Table, class Item>
    class Iterator {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = Entry;
        using difference_type = std::ptrdiff_t;
        using pointer = Item*;
        using reference = Item&;

        Iterator() = default;
        Iterator(Table* table, uint32_t position) : table(table), position(position), version(table->version) {}

        Item& operator*() const {
            CheckUnchanged();
            return *table->entries[position];
        }
        Item* operator->() const { return &**this; }

        Iterator& operator++() {
            CheckUnchanged();
            position = table->NextPresent(position + 1);
            return *this;
        }
        Iterator operator++(int) { return std::exchange(*this, std::next(*this)); }

        bool operator==(const Iterator& other) const { return position == other.position; }

    private:
        void CheckUnchanged() const {
            if (version != table->version) [[unlikely]]
                ThrowChangedWhileWalking();
        }

        Table* table = nullptr;
        uint32_t position = 0;
        uint32_t version = 0;
    };

    using MutableIterator = Iterator<OrderedTable, Entry>;
    using ConstIterator = Iterator<const OrderedTable, const Entry>;

    OrderedTable() = default;
    OrderedTable(const OrderedTable&) = default;
    OrderedTable(OrderedTable&& other) noexcept { Swap(other); }
    OrderedTable& operator=(OrderedTable other) noexcept {
        Swap(other);
        return *this;
    }

    int Count() const { return static_cast<int>(count); }

    MutableIterator Begin() { return {this, firstPresent}; }
    MutableIterator End() { return {this, Size()}; }
    ConstIterator Begin() const { return {this, firstPresent}; }
    ConstIterator End() const { return {this, Size()}; }

    Entry* Find(Lookup key) { return const_cast<Entry*>(std::as_const(*this).Find(key)); }
    const Entry* Find(Lookup key) const {
        const uint32_t position = FindPosition(key);
        return position == noPosition ? nullptr : &*entries[position];
    }

    /// Adds an entry. The table must not contain its key yet.
    Entry& Append(Entry&& entry) {
        const bool isFull = index.empty() ? Size() >= maxSizeWithoutIndex : Size() * 2 >= index.size();
        if (isFull)
            Rebuild();
        entries.emplace_back(std::move(entry));
        if (!index.empty())
            AddToIndex(Size() - 1);
        ++count;
        ++version;
        return *entries.back();
    }

    /// Removes an entry and returns it. The entry isn't destroyed here, because its destructor may use this table.
    std::optional<Entry> Extract(Lookup key) {
        const uint32_t position = FindPosition(key);
        if (position == noPosition)
            return std::nullopt;
        std::optional<Entry> removed = std::exchange(entries[position], std::nullopt);
        --count;
        ++version;
        firstPresent = NextPresent(firstPresent);
        const bool hasMostlyGaps = Size() > maxSizeWithoutIndex && count * 4 < Size();
        if (hasMostlyGaps)
            Rebuild();
        return removed;
    }

    void Clear() {
        if (!entries.empty())
            *this = OrderedTable();
    }

    void Reserve(size_t capacity) { entries.reserve(capacity); }

private:
    static constexpr uint32_t maxSizeWithoutIndex = 16;
    static constexpr uint32_t noPosition = UINT32_MAX;

    static const K& KeyOf(const Entry& entry) {
        if constexpr (std::is_same_v<K, Entry>)
            return entry;
        else
            return entry.key;
    }

    uint32_t Size() const { return static_cast<uint32_t>(entries.size()); }

    uint32_t NextPresent(uint32_t position) const {
        while (position < Size() && !entries[position])
            ++position;
        return position;
    }

    bool HasKeyAt(uint32_t position, Lookup key) const {
        return entries[position] && Traits::Equal(KeyOf(*entries[position]), key);
    }

    /// Returns the slot of the index where the search for a key begins. Ids and addresses often have regular distances.
    /// The multiplication spreads them over the whole index.
    size_t HomeSlot(Lookup key) const { return (Traits::Hash(key) * 0x9E3779B97F4A7C15 >> 32) & (index.size() - 1); }
    size_t NextSlot(size_t slot) const { return (slot + 1) & (index.size() - 1); }

    uint32_t FindPosition(Lookup key) const {
        if (index.empty()) {
            for (uint32_t position = firstPresent; position < Size(); ++position) {
                if (HasKeyAt(position, key))
                    return position;
            }
            return noPosition;
        }
        size_t slot = HomeSlot(key);
        while (index[slot] != noPosition && !HasKeyAt(index[slot], key))
            slot = NextSlot(slot);
        return index[slot];
    }

    /// Adds an entry to the index. Reuses the slot of a removed entry if it can. So searches don't become slower when
    /// keys are removed and added again and again.
    void AddToIndex(uint32_t position) {
        size_t slot = HomeSlot(KeyOf(*entries[position]));
        while (index[slot] != noPosition && entries[index[slot]])
            slot = NextSlot(slot);
        index[slot] = position;
    }

    /// Removes the gaps between the entries, and creates an index that fits the number of entries.
    void Rebuild() {
        if (count != Size())
            std::erase_if(entries, [](const std::optional<Entry>& entry) { return !entry; });
        firstPresent = 0;
        index.assign(count < maxSizeWithoutIndex ? 0 : std::bit_ceil(size_t{count} * 3), noPosition);
        for (uint32_t position = 0; !index.empty() && position < count; ++position)
            AddToIndex(position);
    }

    void Swap(OrderedTable& other) noexcept {
        entries.swap(other.entries);
        index.swap(other.index);
        std::swap(count, other.count);
        std::swap(firstPresent, other.firstPresent);
        ++version;
        ++other.version;
    }

    std::vector<std::optional<Entry>> entries;
    std::vector<uint32_t> index;
    uint32_t count = 0;
    uint32_t firstPresent = 0;
    uint32_t version = 0;
};

} // namespace Engine::Detail
