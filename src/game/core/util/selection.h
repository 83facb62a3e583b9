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
        Iterator(const Rows& rows, const Test& keep) : position(rows.begin()), last(rows.end()), keep(&keep) { Skip(); }

        const Ref<T>& operator*() const { return position->value; }
        bool operator==(std::default_sentinel_t) const { return position == last; }

        Iterator& operator++() {
            ++position;
            Skip();
            return *this;
        }

    private:
        void Skip() {
            while (position != last && !(position->value && (*keep)(*position->value)))
                ++position;
        }

        typename Rows::const_iterator position;
        typename Rows::const_iterator last;
        const Test* keep;
    };

    Selection(Source source, Test keep) : source(source), keep(std::move(keep)) {}

    Iterator begin() const { return {source(), keep}; }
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
    Test keep;
};

} // namespace Pellory
