#pragma once

#include "engine/data/blueprint.h"
#include "engine/data/template_scope.h"

namespace Engine {

class Catalogue;

/// Turns the XML of a file into a blueprint, or into the fields of a settings asset. Replaces templates, parameters and
/// slots by their content. Throws `DataError` with the file and line.
class Expander {
public:
    explicit Expander(const Catalogue& catalogue);

    /// Returns the blueprint of a file. For a `<Scene>`, the children of this blueprint are the scene's root nodes.
    Blueprint ExpandNode(const XmlElement& root, std::string name);
    FieldSet ExpandSettings(const XmlElement& root, const TypeInfo& type);

private:
    using Attributes = Dictionary<std::string, std::string>;

    TemplateScope OpenScope(const XmlElement& body, Blueprint& rootNode, std::string fileAndLineOfUse = {});
    bool IsComponent(const std::string& tag) const;
    const XmlElement& TemplateNamed(const std::string& tag, const ScopedElement& where) const;

    void ApplyFile(const XmlElement& root, Blueprint& node);
    void ApplyContent(const std::vector<ScopedElement>& content, Blueprint& node);
    void ApplyElement(const ScopedElement& element, Attributes attributes, Blueprint& node);
    /// `body` is the template's own element, such as `<Template tag="Reveal" populator="?" preview="">`. Its
    /// attributes, except for "tag", are the parameters with their default values. "?" marks a parameter that has none.
    /// `usage` is the element that uses the template.
    void ApplyTemplate(const XmlElement& body, const ScopedElement& usage, Attributes attributes, Blueprint& node);
    void ApplyAttributes(const Attributes& attributes, const ScopedElement& element, Blueprint& node);
    void ApplyComponent(const ScopedElement& element, Blueprint& node);

    const TypeInfo* ComponentTypeForAttribute(const std::string& key) const;

    const Catalogue& catalogue;
    const Kit& kit;
    int scopeCount = 0;
    int depth = 0;
};

} // namespace Engine
