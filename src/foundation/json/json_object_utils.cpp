#include "foundation/json/json_object_utils.h"

namespace Nuvo {
namespace {

/// Copies a JSON value into a plain one, in which integers have 32 bits and real numbers have single precision. Returns
/// null if the value is null or has a type that JSON doesn't know. Throws `OverflowError` if an integer doesn't fit
/// into 32 bits.
Value ToPlain(const Value& json) {
    if (json.IsDictionary()) {
        const DictionaryRef dictionary;
        JsonObjectUtils::PopulateDictionaryWithJson(json.AsDictionary(), dictionary);
        return dictionary;
    }
    if (json.IsList()) {
        const ListRef list;
        JsonObjectUtils::PopulateListWithJson(json.AsList(), list);
        return list;
    }
    if (json.IsInteger()) {
        if (!json.Is<int32_t>())
            throw OverflowError(json.ToString() + " does not fit 32 bits");
        return json.As<int32_t>();
    }
    if (json.IsReal())
        return json.As<float>();
    return json.IsText() || json.IsBool() ? json : Value();
}

/// Copies a plain value into a JSON value. Only accepts the types that `ToPlain` returns. All others, such as 64-bit
/// integers, become null.
Value ToJson(const Value& plain) {
    switch (plain.Kind()) {
    case ValueKind::Dictionary: {
        const DictionaryRef object;
        JsonObjectUtils::PopulateJsonWithDictionary(plain.AsDictionary(), object);
        return object;
    }
    case ValueKind::List: {
        const ListRef array;
        JsonObjectUtils::PopulateJsonWithList(plain.AsList(), array);
        return array;
    }
    case ValueKind::Text:
    case ValueKind::Int32:
    case ValueKind::Float:
    case ValueKind::Bool: return plain;
    default: return {};
    }
}

} // namespace

void JsonObjectUtils::PopulateDictionaryWithJson(const DictionaryRef& jsonObject,
                                                 const DictionaryRef& targetDictionary) {
    for (const auto& [name, token] : jsonObject) {
        if (Value plain = ToPlain(token); !plain.IsNull())
            targetDictionary.Set(name, std::move(plain));
    }
}

void JsonObjectUtils::PopulateListWithJson(const ListRef& jsonArray, const ListRef& targetList) {
    for (const Value& token : jsonArray) {
        // Lists are copied without real numbers and bools, unlike dictionaries.
        if (token.IsDictionary() || token.IsList() || token.IsText() || token.IsInteger())
            targetList.Add(ToPlain(token));
    }
}

void JsonObjectUtils::PopulateJsonWithDictionary(const DictionaryRef& dict, const DictionaryRef& targetJsonObject) {
    for (const auto& [name, plain] : dict)
        targetJsonObject.Add(name, ToJson(plain));
}

void JsonObjectUtils::PopulateJsonWithList(const ListRef& list, const ListRef& targetJsonList) {
    for (const Value& plain : list)
        targetJsonList.Add(ToJson(plain));
}

} // namespace Nuvo
