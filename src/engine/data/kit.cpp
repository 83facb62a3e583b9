/*
 * Sorts the definitions of a kit file by their tag into the tables from which templates are
 * expanded. Except for constants, the tables point into the given elements, which must therefore
 * outlive the kit.
 */
#include "engine/data/kit.h"

namespace Engine {
namespace {

template <class T>
void Define(Dictionary<std::string, T>& definitions, const std::string& name, T value, const XmlElement& where) {
    // Entries from earlier files are still there, so this also finds clashes between files. A
    // template and an attribute can share a name, because each has its own table.
    if (!definitions.TryAdd(name, std::move(value)))
        where.Fail("'" + name + "' is defined twice");
}

} // namespace

bool Kit::IsReserved(std::string_view attribute) {
    return attribute == "when" || attribute == "unless" || attribute == "slot";
}

void Kit::Add(const XmlElement& root) {
    for (const XmlElement& definition : root.children) {
        if (definition.tag == "Template") {
            Define(templates, definition.Require("tag"), &definition, /*where=*/definition);
        } else if (definition.tag == "Attribute") {
            Define(attributes, definition.Require("name"), &definition, /*where=*/definition);
        } else if (definition.tag == "Attributes") {
            // `<Attributes of="X">` lets nodes set the fields of the component X as attributes.
            componentsWithAttributes.push_back(&definition);
        } else if (definition.tag == "Constants") {
            // An attribute gap="8" defines the constant "gap" with the text "8".
            for (const auto& [name, value] : definition.attributes)
                Define(constants, name, value, /*where=*/definition);
        } else {
            definition.Fail("a kit cannot hold <" + definition.tag + ">");
        }
    }
}

} // namespace Engine
