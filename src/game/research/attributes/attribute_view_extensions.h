#pragma once

#include "game/research/model/attribute.h"
#include "game/research/model/attribute_source.h"

namespace Pellory {

class AttributeRenderOptionsExtensions {
public:
    /// False for null.
    static bool ShouldDisplay(const Ref<AttributeRenderOptions>& options);
    /// The order of display: by falling category, then by sort order.
    static int CompareTo(const AttributeRenderOptions& options, const AttributeRenderOptions& other);
};

class AttributeViewExtensions {
public:
    /// That of the first attribute in the order of display which has one, or empty.
    static std::string GetAnyAttributeIcon(const AttributeValues& attributes);
};

} // namespace Pellory
