#pragma once

#include "runtime/codec.h"
#include "runtime/value.h"

namespace Pellory {

/// The converter of a member that decides its record's class. The member has two spellings, of
/// which the camel-case one wins, so the chooser of the class reads it with `Find` and sets it.
struct TypeTag {
    template <class T>
    static T Find(const ValueDictionary& data, std::string_view camelKey, std::string_view snakeKey,
                  ReadContext& context) {
        const std::string_view key = data.Contains(camelKey) ? camelKey : snakeKey;
        const ReadContext::Step step(context, key);
        return FromValue<T>(data.Get(key), context);
    }

    template <class T>
    static void Read(const Value&, T&, ReadContext&) {}

    template <class T>
    static Value Write(const T& source, WriteContext& context) {
        return ToValue(source, context);
    }
};

} // namespace Pellory
