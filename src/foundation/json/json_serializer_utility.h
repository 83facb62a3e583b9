#pragma once

#include "runtime/fields.h"

#include <iosfwd>

namespace Nuvo {

/// The type into which `JsonSerializerUtility::DeserializeNonGeneric` converts JSON. It can be chosen at run time.
struct JsonType {
    Value (*read)(std::string_view text, ReadContext& context);

    /// Returns the `JsonType` for a `T`. If you pass it to `DeserializeNonGeneric`, the result is a `Value` that
    /// contains a `T`. Call `As<T>()` on the result to get the `T`.
    template <class T>
    static JsonType Of() {
        return {[](std::string_view text, ReadContext& context) {
            if constexpr (std::is_class_v<T> && !isRef<T> && !std::is_convertible_v<T, Value>)
                return Value::Box(FromJson<T>(text, context));
            else
                return Value(FromJson<T>(text, context));
        }};
    }
};

/// Reads a JSON document from a stream, or writes one to it. Can be used on any thread. Throws `IoError` if the stream
/// can't be read or written.
///
/// `Serialize` and `Deserialize` take the stream by value, and so close it even if they throw:
/// `Deserialize<Table>(std::ifstream(path))`.
class JsonSerializerUtility {
public:
    template <class T, std::derived_from<std::ostream> Stream>
    static void Serialize(const T& value, Stream stream, JsonWriteOptions settings = {}) {
        WriteAll(stream, ToJson(value, settings));
    }

    template <class T, std::derived_from<std::istream> Stream>
    static T Deserialize(Stream stream, ReadContext&& settings = ReadContext()) {
        return FromJson<T>(ReadAll(stream), settings);
    }

    template <std::derived_from<std::istream> Stream>
    static Value DeserializeNonGeneric(Stream stream, JsonType objectType, ReadContext&& settings = ReadContext()) {
        return objectType.read(ReadAll(stream), settings);
    }

    /// Writes the fields of a record as the members of one JSON object, even if the type has set another function with
    /// `Fields::WriteWith`. Writes nothing if `obj` is null. Throws `DataError` if a field is a list or a dictionary.
    template <Described T>
    static void GenericWriteJson(std::ostream& writer, const Ref<T>& obj) {
        if (obj)
            WriteFlat(writer, FieldsOf<T>(), obj.Get());
    }

    static bool ShouldJsonIgnoreField(const Field& field, const void* record) { return !field.IsWritten(record); }

private:
    static std::string ReadAll(std::istream& stream);
    static void WriteAll(std::ostream& stream, std::string_view text);
    static void WriteFlat(std::ostream& writer, const FieldTable& fields, const void* record);
};

} // namespace Nuvo
