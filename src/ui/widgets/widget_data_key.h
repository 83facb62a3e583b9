#pragma once

#include "runtime/codec.h"

namespace Nuvo {

class WidgetModel;

NAMED_ENUM(WidgetDataKeyType, STRING, INTEGER);

/// One step of a path into widget data: the key of a dictionary, or the index of a list.
struct WidgetDataKey {
    WidgetDataKey() = default;
    WidgetDataKey(std::string key) : keyAsString(std::move(key)) {}
    WidgetDataKey(const char* key) : keyAsString(key) {}
    WidgetDataKey(int index) : keyAsInt(index), keyType(WidgetDataKeyType::INTEGER) {}
    WidgetDataKey(std::string key, int index, WidgetDataKeyType type)
        : keyAsString(std::move(key)), keyAsInt(index), keyType(type) {}

    bool IsEmpty() const { return keyAsString.empty(); }
    /// Returns the text of a `STRING` key. Returns an empty text for an `INTEGER` key.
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

/// A key with a condition for its value. Comparing two such keys ignores the conditions.
struct WidgetConditionDataKey : WidgetDataKey {
    /// Parses a condition as it is written in the XML of views: "ready", "!ready", "hero?" (the key exists and is not
    /// null), "!hero?", or a comparison with a number by `==`, `!=`, `>`, `>=`, `<` or `<=`, such as "count > 0".
    static WidgetConditionDataKey Parse(std::string_view text);

    /// Whether the condition only tests if the key exists. Such a condition must be tested after every change of the
    /// data, because the observers of a key aren't notified as long as the key is missing.
    bool TestsPresence() const;

    /// Returns whether the condition is true. Throws if the value has the wrong type. Also throws if the key is
    /// missing, unless the condition tests whether the key exists.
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
