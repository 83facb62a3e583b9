#pragma once

#include "runtime/fields.h"

#include <iosfwd>

namespace Nuvo {

/// A type to read, chosen at run time.
struct JsonType {
    Value (*read)(std::string_view text, ReadContext& context);

    /// What is read comes back out of the value by `As<T>()`.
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

/// One JSON document to or from a stream; safe on any thread. A stream is taken by value and so
/// closed on the way out, also after a failure: `Deserialize<Table>(std::ifstream(path))`.
/// A stream that cannot be read or written throws `IoError`.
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

    /// Writes a record's fields as one flat object, passing by any writer of the record's own, and
    /// nothing at all for null. A field that is a list or a record throws `DataError`.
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
