#pragma once

#include "runtime/codec.h"
#include "runtime/value.h"

namespace Pellory {

/// Handles a JSON member that says which class a record has, such as "hook_type". `Find` reads it to choose the class,
/// before the record is created. `Read` is called later, with the record's other members, and does nothing.
struct TypeTag {
    template <class T>
    static T Find(const DictionaryRef& data, std::string_view camelKey, std::string_view snakeKey,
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
