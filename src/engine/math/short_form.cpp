#include "engine/math/short_form.h"

#include "runtime/format.h"

namespace Engine {

Value ExpandShortForm(const Value& data, const FieldTable& table, ReadContext& context) {
    if (data.IsDictionary())
        return data;
    const ListRef numbers =
        data.IsList() ? data.AsList()
                      : Value(Split(ReplaceAll(data.ToString(), ",", " "), " ", SplitOptions::RemoveEmpty)).AsList();
    const int keyCount = static_cast<int>(table.All().size());
    // A single number is used for every key, and the last number can be left out.
    const int count = numbers.Count() == 1 ? keyCount : numbers.Count();
    if (count != keyCount && count != keyCount - 1)
        context.Fail(Format("expected {0} numbers, found {1}", keyCount, count));
    const DictionaryRef members;
    for (int i = 0; i < count; ++i)
        members.Set(table.All()[i].Key(), numbers[i % numbers.Count()]);
    return members;
}

} // namespace Engine
