#include "runtime/dictionary.h"

namespace Engine::Detail {

void ThrowChangedWhileWalking() {
    throw InvalidOperationError("The collection was changed while it was being walked");
}

void ThrowKeyNotFound(const std::string& key) {
    throw KeyNotFoundError("The key '" + key + "' is not in the dictionary");
}

void ThrowDuplicateKey(const std::string& key) {
    throw ArgumentError("The key '" + key + "' is already in the dictionary");
}

} // namespace Engine::Detail
