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
    // A single number is used for every key. The last number can be left out, such as the alpha of a colour.
    const bool isSingle = numbers.Count() == 1;
    const int count = isSingle ? keyCount : numbers.Count();
    if (count != keyCount && count != keyCount - 1)
        context.Fail(Format("expected {0} numbers, found {1}", keyCount, count));
    const DictionaryRef members;
    for (int i = 0; i < count; ++i)
        members.Set(table.All()[i].Key(), numbers[isSingle ? 0 : i]);
    return members;
}

} // namespace Engine
