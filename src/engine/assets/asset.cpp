/*
 * Turns an asset into readable text.
 */
#include "engine/assets/asset.h"

namespace Engine {

std::string Asset::ToString() const {
    // `*this` makes `typeid` yield the derived class, not `Asset`.
    return assetName + " (" + ShortTypeName(typeid(*this)) + ")";
}

} // namespace Engine
