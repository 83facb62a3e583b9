#pragma once

#include "game/core/tables/tech_tree.h"
#include "runtime/codec.h"

namespace Pellory {

/// Takes null for an empty container, and fails on anything else.
void ExpectNull(JsonReader& reader, std::string_view container, const ReadContext& context);

/// Reads and writes a table's content as `Codec` would, but needs only declarations of the records.
/// The code of all the tables' containers is slow to compile; this way a change to a record leaves it alone.
/// `table` is the member of `TechTree`.
template <auto table, class T>
struct TableCodec {
    static void Read(JsonReader& reader, T& target, ReadContext& context) {
        Engine::Detail::Stream(reader, target, context);
    }
    static Value Write(const T& source, WriteContext& context) { return ToValue(source, context); }
};

/// Defined, for the record of each table, in `table_codec.cpp`.
template <auto table, class T>
struct TableCodec<table, Ref<T>> {
    static void Read(JsonReader& reader, Ref<T>& target, ReadContext& context);
    static Value Write(const Ref<T>& source, WriteContext& context);
};

template <auto table, class T>
struct TableCodec<table, std::vector<T>> {
    static void Read(JsonReader& reader, std::vector<T>& target, ReadContext& context) {
        if (!reader.TryEnterArray())
            return ExpectNull(reader, "a list", context);
        for (int index = 0; reader.NextItem(); ++index) {
            const ReadContext::Step step(context, index);
            TableCodec<table, T>::Read(reader, target.emplace_back(), context);
            if (!Engine::Detail::BelongsInList(target.back(), context))
                target.pop_back();
        }
    }

    static Value Write(const std::vector<T>& source, WriteContext& context) {
        const ValueList items;
        for (const T& item : source)
            items.Add(TableCodec<table, T>::Write(item, context));
        return items;
    }
};

template <auto table, class K, class V>
struct TableCodec<table, Dictionary<K, V>> {
    static void Read(JsonReader& reader, Dictionary<K, V>& target, ReadContext& context) {
        if (!reader.TryEnterObject())
            return ExpectNull(reader, "a dictionary", context);
        std::string spare;
        for (std::string_view key; reader.NextMember(key, spare);) {
            const ReadContext::Step step(context, key);
            TableCodec<table, V>::Read(reader, target[FromValue<K>(key, context)], context);
        }
    }

    static Value Write(const Dictionary<K, V>& source, WriteContext& context) {
        const ValueDictionary members;
        for (const auto& [key, value] : source)
            members.Set(Value(key).ToString(), TableCodec<table, V>::Write(value, context));
        return members;
    }
};

} // namespace Pellory
