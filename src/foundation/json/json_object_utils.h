#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// Copies JSON trees into plain data, and back. Plain data is meant for widget data and view arguments. It only
/// consists of texts, 32-bit integers, single-precision numbers, bools, lists and dictionaries.
class JsonObjectUtils {
public:
    /// Copies all members except nulls. Items of lists are left out if they are nulls, real numbers or bools. Throws
    /// `OverflowError` if an integer doesn't fit into 32 bits.
    static void PopulateDictionaryWithJson(const DictionaryRef& jsonObject, const DictionaryRef& targetDictionary);

    /// Copies all items except nulls, real numbers and bools. Throws `OverflowError` if an integer doesn't fit into 32
    /// bits.
    static void PopulateListWithJson(const ListRef& jsonArray, const ListRef& targetList);

    /// Copies all entries. Values that aren't plain data become null. Throws `ArgumentError` if the target already has
    /// one of the keys.
    static void PopulateJsonWithDictionary(const DictionaryRef& dict, const DictionaryRef& targetJsonObject);
    static void PopulateJsonWithList(const ListRef& list, const ListRef& targetJsonList);
};

} // namespace Nuvo
