#pragma once

#include "game/core/tables/tech_tree.h"
#include "runtime/codec.h"

namespace Pellory {

/// Reads a value where a container was expected. Null counts as an empty container, and anything else is an error.
void ExpectNull(JsonReader& reader, std::string_view container, const ReadContext& context);

/// Reads and writes the content of a table, as `Codec` does. Only `table_codec.cpp` contains the code for the records,
/// so other files needn't be compiled again when a record changes. `table` is the pointer to the table's member of
/// `TechTree`.
template <auto table, class T>
struct TableCodec {
    static void Read(JsonReader& reader, T& target, ReadContext& context) {
        Engine::Detail::ReadJson(reader, target, context);
    }
    static Value Write(const T& source, WriteContext& context) { return ToValue(source, context); }
};

/// Reads and writes one record. The functions are defined in `table_codec.cpp`, for the record type of each table.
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
        const ListRef items;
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
        const DictionaryRef members;
        for (const auto& [key, value] : source)
            members.Set(Value(key).ToString(), TableCodec<table, V>::Write(value, context));
        return members;
    }
};

} // namespace Pellory
