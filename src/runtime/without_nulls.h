#pragma once

#include "runtime/codec.h"

namespace Engine {

/// A converter that leaves out the null rows of a dictionary:
///
///     fields.Add<WithoutNulls>("stats", &Building::stats);
///
/// Use it for dictionaries that the server always sends complete. All others must keep null rows, because null in an
/// update means that the row was removed.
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
