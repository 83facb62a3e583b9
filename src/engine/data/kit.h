#pragma once

#include "engine/data/xml_element.h"

namespace Engine {

/// Everything that the `<Kit>` files define for the other data files. docs/data.md describes the format. The
/// `XmlElement` objects belong to the catalogue.
struct Kit {
    /// Adds the definitions of a `<Kit>` file. Throws `DataError` if the file is invalid, for example if a name is
    /// defined twice.
    void Add(const XmlElement& root);
    /// Whether the attribute is "when", "unless" or "slot". These attributes control how templates are expanded, so
    /// they can't set fields or parameters.
    static bool IsReserved(std::string_view attribute);

    Dictionary<std::string, std::string> constants;
    Dictionary<std::string, const XmlElement*> templates;
    /// The additional attributes that all nodes can have. Maps the name of each attribute to the `<Attribute>` element
    /// that defines it. If a node has the attribute, the content of this element is added to the node.
    Dictionary<std::string, const XmlElement*> attributes;
    /// `<Attributes>` elements, each of which names a component. The fields of these components can be written as
    /// attributes of any node.
    std::vector<const XmlElement*> componentsWithAttributes;
};

} // namespace Engine
