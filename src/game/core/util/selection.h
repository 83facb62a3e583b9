#pragma once

#include "runtime/dictionary.h"

#include <functional>

namespace Pellory {

/// The rows of a table or a store that pass a test. Each loop reads the current rows, so a loop that adds or removes
/// rows must run over the result of `ToVector`.
template <class K, class T>
class Selection {
public:
    using Rows = Dictionary<K, Ref<T>>;
    using Source = const Rows& (*)();
    using Test = std::function<bool(const T&)>;

    class Iterator {
    public:
        Iterator(const Rows& rows, const Test& isSelected)
            : position(rows.begin()), last(rows.end()), isSelected(&isSelected) {
            SkipRejectedRows();
        }

        const Ref<T>& operator*() const { return position->value; }
        bool operator==(std::default_sentinel_t) const { return position == last; }

        Iterator& operator++() {
            ++position;
            SkipRejectedRows();
            return *this;
        }

    private:
        void SkipRejectedRows() {
            while (position != last && !(position->value && (*isSelected)(*position->value)))
                ++position;
        }

        typename Rows::const_iterator position;
        typename Rows::const_iterator last;
        const Test* isSelected;
    };

    Selection(Source source, Test isSelected) : source(source), isSelected(std::move(isSelected)) {}

    Iterator begin() const { return {source(), isSelected}; }
    std::default_sentinel_t end() const { return {}; }

    bool IsEmpty() const { return begin() == end(); }

    std::vector<Ref<T>> ToVector() const {
        std::vector<Ref<T>> rows;
        for (const Ref<T>& row : *this)
            rows.push_back(row);
        return rows;
    }

private:
    Source source;
    Test isSelected;
};

} // namespace Pellory
