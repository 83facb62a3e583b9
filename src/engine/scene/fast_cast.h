#pragma once

#include "runtime/object.h"

#include <optional>
#include <unordered_map>

namespace Engine {

/// Does a `dynamic_cast`, but remembers the result for each class, which makes it faster. Must only be used on the main
/// thread.
template <class T>
T* FastCast(Object& object) {
    if constexpr (std::is_final_v<T>) {
        return dynamic_cast<T*>(&object);
    } else {
        /// Maps each class to the position of `T` in its objects, in bytes. The position is null if the class isn't
        /// derived from `T`.
        static std::unordered_map<const std::type_info*, std::optional<std::ptrdiff_t>> offsets;
        auto* bytes = reinterpret_cast<std::byte*>(&object);
        const auto [known, isNew] = offsets.try_emplace(&typeid(object));
        if (T* found = isNew ? dynamic_cast<T*>(&object) : nullptr)
            known->second = reinterpret_cast<std::byte*>(found) - bytes;
        return known->second ? reinterpret_cast<T*>(bytes + *known->second) : nullptr;
    }
}

} // namespace Engine
