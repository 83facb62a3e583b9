#pragma once

#include "engine/data/xml_element.h"

namespace Engine {

/// What the `<Kit>` files define for all other data; docs/data.md describes the format.
/// The elements belong to the catalogue.
struct Kit {
    /// Throws `DataError` for an unknown definition or a name that is taken.
    void Add(const XmlElement& root);
    /// Whether an attribute steers the expansion, and so can set no field or parameter.
    static bool IsReserved(std::string_view attribute);

    Dictionary<std::string, std::string> constants;
    Dictionary<std::string, const XmlElement*> templates;
    /// Attributes that any node may carry, each with the content that it stands for.
    Dictionary<std::string, const XmlElement*> attributes;
    /// The components whose fields may be written directly on a node.
    std::vector<const XmlElement*> nodeComponents;
};

} // namespace Engine
