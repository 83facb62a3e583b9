/*
 * Converts between JSON values and optional interned texts, either single ones or sets of them. An
 * empty optional and a JSON null stand for each other in both directions. Values that weren't
 * texts don't keep their type: the number 12 is read as "12" and written back as a text.
 */
#include "foundation/json/interned_string_converters.h"

namespace Nuvo {

void InternedStringConverter::Read(const Value& data, std::optional<InternedString>& target, ReadContext&) {
    target = data.IsNull() ? std::nullopt : std::optional(InternedString(data.ToString()));
}

Value InternedStringConverter::Write(const std::optional<InternedString>& source, WriteContext&) {
    return source ? Value(source->ToString()) : Value();
}

void InternedStringHashSetConverter::Read(const Value& data, std::optional<HashSet<InternedString>>& target,
                                          ReadContext& context) {
    target.reset();
    if (data.IsNull())
        return;
    target.emplace();
    // Equal texts collapse into one, so ["a", "b", "a"] gives a set of two. An empty list gives an
    // empty set, not an empty optional.
    for (const Value& element : FromValue<ListRef>(data, context))
        target->Add(InternedString(element.ToString()));
}

Value InternedStringHashSetConverter::Write(const std::optional<HashSet<InternedString>>& source, WriteContext&) {
    if (!source)
        return {};
    const ListRef texts;
    for (const InternedString& text : *source)
        texts.Add(text.ToString());
    return texts;
}

} // namespace Nuvo
