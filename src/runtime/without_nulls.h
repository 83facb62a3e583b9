#pragma once

#include "runtime/codec.h"

namespace Engine {

/// The converter of a dictionary that has all rows of its record, so that null says nothing. In an update null removes
/// a row, and therefore every other dictionary keeps it.
///
///     fields.Add<WithoutNulls>("stats", &Building::stats);
struct WithoutNulls {
    template <class K, class V>
    static void Read(const Value& data, Dictionary<K, V>& target, ReadContext& context) {
        Codec<Dictionary<K, V>>::Read(data, target, context);
        target.RemoveWhere([](const K&, const V& row) { return !row; });
    }

    template <class K, class V>
    static Value Write(const Dictionary<K, V>& source, WriteContext& context) {
        return Codec<Dictionary<K, V>>::Write(source, context);
    }
};

} // namespace Engine
