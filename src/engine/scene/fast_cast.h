#pragma once

#include "runtime/object.h"

#include <optional>
#include <unordered_map>

namespace Engine {

/// What a `dynamic_cast` gives, without searching the bases of the same class again. On the main thread only.
template <class T>
T* FastCast(Object& object) {
    if constexpr (std::is_final_v<T>) {
        return dynamic_cast<T*>(&object);
    } else {
        /// Where `T` lies within a class, which is the same for all its objects.
        static std::unordered_map<const std::type_info*, std::optional<std::ptrdiff_t>> offsets;
        auto* bytes = reinterpret_cast<std::byte*>(&object);
        const auto [known, isNew] = offsets.try_emplace(&typeid(object));
        if (T* found = isNew ? dynamic_cast<T*>(&object) : nullptr)
            known->second = reinterpret_cast<std::byte*>(found) - bytes;
        return known->second ? reinterpret_cast<T*>(bytes + *known->second) : nullptr;
    }
}

} // namespace Engine
