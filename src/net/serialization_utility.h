#pragma once

#include "runtime/fields.h"
#include "runtime/files.h"

// These classes store one object in each file. `Load` returns null if the file is missing or damaged, and deletes a
// damaged file. `Save` throws if it fails.

namespace Nuvo {

namespace Serialization {
/// Passes the content of the file to `read`, if the file exists. If this fails, logs the error and deletes the file.
void LoadOrDelete(const std::filesystem::path& filename, const std::function<void(const std::string&)>& read);
} // namespace Serialization

class JsonSerializationUtility {
public:
    template <class T>
    static std::optional<T> Load(const std::filesystem::path& filename) {
        std::optional<T> result;
        Serialization::LoadOrDelete(filename, [&](const std::string& text) { result = FromJson<T>(text); });
        return result;
    }

    template <class T>
    static void Save(const std::filesystem::path& filename, const T& data) {
        WriteFileAtomically(filename, ToJson(data));
    }
};

class BinarySerializationUtility {
public:
    /// Loads an object from the file. Returns null if the file is missing or damaged, or if it contains another type.
    template <class T>
    static std::optional<T> Load(const std::filesystem::path& filename) {
        std::optional<T> result;
        Serialization::LoadOrDelete(filename, [&](const std::string& bytes) {
            if (const std::optional<Value> data = Decode(bytes, typeid(T)))
                result = FromValue<T>(*data);
        });
        return result;
    }

    template <class T>
    static void Save(const std::filesystem::path& filename, const T& data) {
        WriteFileAtomically(filename, Encode(ToValue(data), typeid(T)));
    }

private:
    static std::string Encode(const Value& data, const std::type_info& type);
    static std::optional<Value> Decode(const std::string& bytes, const std::type_info& type);
};

} // namespace Nuvo
