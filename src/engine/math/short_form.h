#pragma once

#include "runtime/fields.h"

namespace Engine {

/// Spreads "1 2 3", "1, 2, 3" or a list over the keys of `table`, in order. One number fills them
/// all, and one fewer than there are keys leaves the last as it was. A dictionary stays as it is.
Value ExpandShortForm(const Value& data, const FieldTable& table, ReadContext& context);

/// A reader for `Fields::ReadWith` that lets a struct of numbers be written on one line.
template <class T>
void ReadShortForm(const Value& data, T& target, ReadContext& context) {
    FieldsOf<T>().ReadMembers(ExpandShortForm(data, FieldsOf<T>(), context), &target, context);
}

} // namespace Engine
