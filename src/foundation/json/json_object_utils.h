#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// Deep copies between a JSON tree and plain data, such as widget data and view arguments, which
/// holds only texts, 32-bit integers, single-precision numbers, truth values, lists and dictionaries.
class JsonObjectUtils {
public:
    /// Leaves nulls out. An integer beyond 32 bits throws `OverflowError`.
    static void PopulateDictionaryWithJson(const ValueDictionary& jsonObject, const ValueDictionary& targetDictionary);

    /// Also leaves out real numbers and truth values.
    static void PopulateListWithJson(const ValueList& jsonArray, const ValueList& targetList);

    /// Whatever is not plain data becomes null. A name that the target has throws `ArgumentError`.
    static void PopulateJsonWithDictionary(const ValueDictionary& dict, const ValueDictionary& targetJsonObject);
    static void PopulateJsonWithList(const ValueList& list, const ValueList& targetJsonList);
};

} // namespace Nuvo
