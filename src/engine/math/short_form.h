#pragma once

#include "runtime/fields.h"

namespace Engine {

/// Converts the short form of a struct of numbers, such as "1 2 3", into a dictionary with the keys of `table`. The
/// last number can be left out, and a single number is used for every key. A dictionary is returned unchanged.
Value ExpandShortForm(const Value& data, const FieldTable& table, ReadContext& context);

/// Reads a struct of numbers that is written in short form, such as "1 2 3". It is meant for `Fields::ReadWith`.
template <class T>
void ReadShortForm(const Value& data, T& target, ReadContext& context) {
    FieldsOf<T>().ReadMembers(ExpandShortForm(data, FieldsOf<T>(), context), &target, context);
}

} // namespace Engine
