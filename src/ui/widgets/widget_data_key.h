#pragma once

#include "runtime/codec.h"

namespace Nuvo {

class WidgetModel;

NAMED_ENUM(WidgetDataKeyType, STRING, INTEGER);

/// One step into widget data: a dictionary's key or a list's index. Data writes it as its text.
struct WidgetDataKey {
    WidgetDataKey() = default;
    WidgetDataKey(std::string key) : keyAsString(std::move(key)) {}
    WidgetDataKey(const char* key) : keyAsString(key) {}
    WidgetDataKey(int index) : keyAsInt(index), keyType(WidgetDataKeyType::INTEGER) {}
    WidgetDataKey(std::string key, int index, WidgetDataKeyType type)
        : keyAsString(std::move(key)), keyAsInt(index), keyType(type) {}

    bool IsEmpty() const { return keyAsString.empty(); }
    /// The text of a `STRING` key; empty for any other.
    std::string_view DictionaryKey() const;

    std::string ToString() const;
    bool operator==(const WidgetDataKey&) const = default;
    int32_t GetHashCode() const { return CombineHashes(keyAsString, keyAsInt, keyType); }

    std::string keyAsString;
    int keyAsInt = 0;
    WidgetDataKeyType keyType = WidgetDataKeyType::STRING;
};

NAMED_ENUM(WidgetCondition, NONE, INVERTED, EQUALS, NOT_EQUALS, GREATER_THAN, GREATER_THAN_OR_EQUAL, LESS_THAN,
           LESS_THAN_OR_EQUAL, DEFINED, UNDEFINED);

/// A key with a test of its value. Only the key takes part in equality.
struct WidgetConditionDataKey : WidgetDataKey {
    /// The form that data uses: "ready", "!ready", "hero?" (present and not null), "!hero?", or a
    /// comparison with a number by `==`, `!=`, `>`, `>=`, `<` or `<=`, as in "count > 0".
    static WidgetConditionDataKey Parse(std::string_view text);

    /// Whether it asks only if the key is there. Such a test must hear of changes to any key.
    bool TestsPresence() const;

    /// Throws when the key is missing (unless it tests presence) or the value does not convert.
    bool GetConditionalResult(const WidgetModel& model) const;

    WidgetCondition conditionType = WidgetCondition::NONE;
    float conditionValue = -1;
};

} // namespace Nuvo

template <>
struct Engine::Codec<Nuvo::WidgetDataKey> {
    static void Read(const Value& data, Nuvo::WidgetDataKey& target, ReadContext& context);
    static Value Write(const Nuvo::WidgetDataKey& source, WriteContext&) { return Value::Box(source); }
};

template <>
struct Engine::Codec<Nuvo::WidgetConditionDataKey> {
    static void Read(const Value& data, Nuvo::WidgetConditionDataKey& target, ReadContext& context);
    static Value Write(const Nuvo::WidgetConditionDataKey& source, WriteContext&) { return Value::Box(source); }
};
