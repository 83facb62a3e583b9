#pragma once

#include "foundation/json/interned_string.h"
#include "runtime/codec.h"

// Converters for fields whose texts repeat in many records. They store each text only once. A null in JSON becomes an
// empty optional. This is how a record uses them:
//
//     fields.Add<InternedStringConverter>("category", &Item::category);

namespace Nuvo {

/// Converts any JSON value except null into a text. For example, a number becomes its digits, and a list becomes its
/// JSON.
struct InternedStringConverter {
    static void Read(const Value& data, std::optional<InternedString>& target, ReadContext& context);
    static Value Write(const std::optional<InternedString>& source, WriteContext& context);
};

struct InternedStringHashSetConverter {
    static void Read(const Value& data, std::optional<HashSet<InternedString>>& target, ReadContext& context);
    static Value Write(const std::optional<HashSet<InternedString>>& source, WriteContext& context);
};

struct InternedStringKeyedDictionaryConverter {
    template <class V>
    static void Read(const Value& data, std::optional<Dictionary<InternedString, V>>& target, ReadContext& context) {
        target.reset();
        if (data.IsNull())
            return;
        target.emplace();
        for (const auto& [name, member] : FromValue<DictionaryRef>(data, context)) {
            const ReadContext::Step step(context, name);
            target->Set(InternedString(name), FromValue<V>(member, context));
        }
    }

    template <class V>
    static Value Write(const std::optional<Dictionary<InternedString, V>>& source, WriteContext& context) {
        if (!source)
            return {};
        const DictionaryRef members;
        for (const auto& [name, value] : *source)
            members.Set(name.ToString(), ToValue(value, context));
        return members;
    }
};

} // namespace Nuvo
