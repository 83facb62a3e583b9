#pragma once

#include "runtime/fields.h"
#include "runtime/files.h"

// One object to a file. Loading a missing file gives nothing; so does a damaged one, which is logged
// and deleted, so that a cache heals itself. Saving throws what goes wrong.

namespace Nuvo {

namespace Serialization {
/// Hands the file's content, if there is one, to `read`, and deletes the file should that throw.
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
    /// Also nothing when the file holds another type.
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
