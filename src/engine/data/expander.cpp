#include "engine/data/expander.h"

#include "engine/assets/catalogue.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_node.h"

#include <algorithm>

namespace Engine {
namespace {

/// This limit and the next one stop templates that use themselves. No real screen comes near them.
constexpr int maxDepth = 100;
constexpr int maxScopes = 100'000;

/// Returns the type of the component with this name. If there is none, throws a `DataError` with the place of `where`,
/// which is an `XmlElement` or a `ScopedElement`.
const TypeInfo& ComponentNamed(const std::string& name, const auto& where) {
    const TypeInfo* type = TypeRegistry::Instance().Find(name);
    if (!type || !type->isComponent)
        where.Fail("there is no template or component '" + name + "'");
    return *type;
}

/// Sets a field, and moves it to the end of `fields`. Later, the fields are applied in this order. So if two of them
/// change the same thing, such as "size" and "sizeDelta", the latest one takes effect.
void SetField(FieldSet& fields, const std::string& key, Value value, const ScopedElement& where) {
    fields.Remove(key);
    fields.Add(key, {std::move(value), where.scope->PlaceOf(*where.xml)});
}

ComponentBlueprint& FindOrAddComponent(Blueprint& node, const TypeInfo& type, bool alwaysAdds = false) {
    const auto existing = std::ranges::find(node.components, &type, &ComponentBlueprint::type);
    return existing != node.components.end() && !alwaysAdds ? *existing
                                                            : node.components.emplace_back(ComponentBlueprint{&type});
}

/// Converts an element into a value. Children whose names begin with a capital letter become the items of a list.
/// Attributes and other children become the members of a dictionary. An element without attributes and children becomes
/// its text.
Value ToData(const ScopedElement& element) {
    // The author probably wanted to set a field with the name "slot".
    if (!element.targetSlot.empty())
        element.FailAsReserved("slot");
    const ListRef items;
    const DictionaryRef members;
    for (const auto& [key, value] : element.Attributes())
        members.Set(key, value);
    for (const ScopedElement& child : element.ExpandChildren()) {
        if (std::isupper(static_cast<unsigned char>(child->tag[0])))
            items.Add(ToData(child));
        else
            members.Set(child->tag, ToData(child));
    }
    if (!items.IsEmpty() && !members.IsEmpty())
        element.Fail("<" + element->tag + "> mixes items and members");
    if (!items.IsEmpty())
        return items;
    return members.IsEmpty() ? Value(element.scope->Evaluate(element->text, *element.xml)) : members;
}

void ReadFields(const ScopedElement& element, const Dictionary<std::string, std::string>& evaluatedAttributes,
                const TypeInfo& type, FieldSet& fields) {
    const auto setKnownField = [&](const std::string& key, Value value, const ScopedElement& where) {
        if (!type.fields().Find(key) && !(type.isComponent && key == "enabled"))
            where.Fail(type.name + " has no field '" + key + "'");
        SetField(fields, key, std::move(value), where);
    };
    // If the type has a field with a reserved name, the author probably wanted to set this field.
    for (const auto& [key, textInFile] : element->attributes) {
        if (Kit::IsReserved(key) && type.fields().Find(key))
            element.FailAsReserved(key);
    }
    for (const auto& [key, value] : evaluatedAttributes)
        setKnownField(key, value, element);
    for (const ScopedElement& child : element.ExpandChildren())
        setKnownField(child->tag, ToData(child), child);
}

Dictionary<std::string, std::string> AttributesOfRoot(const ScopedElement& root) {
    Dictionary<std::string, std::string> attributes = root.Attributes();
    // These attributes are for the catalogue, which has already read them.
    attributes.Remove("address");
    attributes.Remove("labels");
    if (root->tag == "Scene")
        attributes.Remove("index");
    return attributes;
}

} // namespace

Expander::Expander(const Catalogue& catalogue) : catalogue(catalogue), kit(catalogue.GetKit()) {}

Blueprint Expander::ExpandNode(const XmlElement& root, std::string name) {
    Blueprint node{std::move(name)};
    ApplyFile(root, node);
    if (root.tag == "Scene" && !node.components.empty())
        root.Fail("a scene holds nodes, not components");
    return node;
}

FieldSet Expander::ExpandSettings(const XmlElement& root, const TypeInfo& type) {
    TemplateScope scope(kit, root, 0);
    FieldSet fields;
    ReadFields({&root, &scope}, AttributesOfRoot({&root, &scope}), type, fields);
    return fields;
}

TemplateScope Expander::OpenScope(const XmlElement& body, Blueprint& rootNode, std::string fileAndLineOfUse) {
    if (++scopeCount > maxScopes)
        body.Fail("this expands without end");
    TemplateScope scope(kit, body, scopeCount, std::move(fileAndLineOfUse));
    rootNode.ids.push_back(scope.UniqueId("root"));
    return scope;
}

bool Expander::IsComponent(const std::string& tag) const {
    return tag == "Component" || (!kit.templates.Contains(tag) && TypeRegistry::Instance().Find(tag));
}

const XmlElement& Expander::TemplateNamed(const std::string& tag, const ScopedElement& where) const {
    const XmlElement* body = kit.templates.Get(tag);
    if (!body)
        where.Fail("there is no template or component '" + tag + "'");
    return *body;
}

void Expander::ApplyFile(const XmlElement& root, Blueprint& node) {
    TemplateScope scope = OpenScope(root, node);
    ApplyElement({&root, &scope}, AttributesOfRoot({&root, &scope}), node);
}

void Expander::ApplyContent(const std::vector<ScopedElement>& content, Blueprint& node) {
    for (const ScopedElement& element : content) {
        // Once an element has filled its slot, `targetSlot` no longer names this slot.
        if (!element.targetSlot.empty())
            element.Fail("there is no slot '" + element.targetSlot + "' here");
        if (IsComponent(element->tag))
            ApplyComponent(element, node);
        else if (element->tag == "Apply") // Changes this node, and isn't a child itself.
            ApplyElement(element, element.Attributes(), node);
        else
            ApplyElement(element, element.Attributes(), node.children.emplace_back(Blueprint{element->tag}));
    }
}

void Expander::ApplyElement(const ScopedElement& element, Attributes attributes, Blueprint& node) {
    if (++depth > maxDepth)
        element.Fail("this expands without end");
    const std::string& tag = element->tag;
    if (tag == "Include") {
        const std::string address = element.Require("address");
        const CatalogueEntry* entry = catalogue.FindOfKind(address, EntryKind::Node);
        if (!entry)
            element.Fail("there is nothing to include at '" + address + "'");
        attributes.Remove("address");
        node.name = entry->name;
        // The attributes and children of this element are added below, so that they can override those of the file.
        ApplyFile(entry->root, node);
    }
    std::optional<std::string> usedTemplate;
    if (tag == "Apply")
        usedTemplate = attributes.Take("template");
    else if (tag != "Node" && tag != "Scene" && tag != "Include")
        usedTemplate = tag;
    if (usedTemplate) {
        ApplyTemplate(TemplateNamed(*usedTemplate, element), element, std::move(attributes), node);
    } else {
        ApplyAttributes(attributes, element, node);
        ApplyContent(element.ExpandChildren(), node);
    }
    --depth;
}

void Expander::ApplyTemplate(const XmlElement& body, const ScopedElement& usage, Attributes attributes,
                             Blueprint& node) {
    TemplateScope scope = OpenScope(body, /*rootNode=*/node, usage.scope->FileAndLineOfUse(*usage.xml));
    for (const auto& [name, fallback] : body.attributes) {
        if (name == "tag")
            continue;
        if (Kit::IsReserved(name))
            body.Fail("a parameter cannot be named '" + name + "'");
        const std::optional<std::string> value = attributes.Take(name);
        const bool isRequired = fallback == "?";
        if (!value && isRequired)
            usage.Fail(body.Require("tag") + " needs '" + name + "'");
        scope.SetParameter(name, value ? *value : scope.Evaluate(fallback, body));
    }
    std::vector<ScopedElement> content = usage.ExpandChildren();
    // Unless they name a slot, components and `<Apply>` change the template's root node.
    for (ScopedElement& each : content)
        each.belongsToRootNode = IsComponent(each->tag) || each->tag == "Apply";
    scope.SetContent(std::move(content));

    ApplyContent(ScopedElement{&body, &scope}.ExpandChildren(), node);
    // The remaining attributes and content come last, so that they can override those of the template. `ApplyContent`
    // refuses content that names a slot which the template doesn't have.
    ApplyAttributes(attributes, usage, node);
    ApplyContent(scope.UnusedContent(), node);
}

void Expander::ApplyAttributes(const Attributes& attributes, const ScopedElement& element, Blueprint& node) {
    for (const auto& [key, value] : attributes) {
        if (key == "id") {
            node.ids.push_back(element.scope->UniqueId(value));
        } else if (key == "name") {
            node.name = value;
        } else if (FieldsOf<SceneNode>().Find(key)) {
            SetField(node.fields, key, value, element);
        } else if (const XmlElement* definition = kit.attributes.Get(key)) {
            // An attribute of the kit is a small template with the parameter "value".
            TemplateScope scope =
                OpenScope(*definition, /*rootNode=*/node, element.scope->FileAndLineOfUse(*element.xml));
            scope.SetParameter("value", value);
            ApplyContent(ScopedElement{definition, &scope}.ExpandChildren(), node);
        } else if (const TypeInfo* type = ComponentTypeForAttribute(key)) {
            SetField(FindOrAddComponent(node, *type).fields, key, value, element);
        } else {
            element.Fail("<" + element->tag + "> has no attribute '" + key + "'");
        }
    }
}

void Expander::ApplyComponent(const ScopedElement& element, Blueprint& node) {
    Attributes attributes = element.Attributes();
    // The long form `<Component of="Name">` also works if a template has the same name.
    const bool isLongForm = element->tag == "Component";
    const TypeInfo& type = ComponentNamed(isLongForm ? element.Require("of") : element->tag, element);
    if (isLongForm)
        attributes.Remove("of");
    // `another="true"` adds a component even if there already is one of this type.
    const bool alwaysAdds = attributes.Take("another") == "true";
    ComponentBlueprint& component = FindOrAddComponent(node, type, alwaysAdds);
    if (const std::optional<std::string> id = attributes.Take("id"))
        component.ids.push_back(element.scope->UniqueId(*id));
    ReadFields(element, attributes, type, component.fields);
}

const TypeInfo* Expander::ComponentTypeForAttribute(const std::string& key) const {
    for (const XmlElement* definition : kit.componentsWithAttributes) {
        // The element is `<Attributes of="Name">`.
        const std::string& componentName = definition->Require("of");
        const TypeInfo& type = ComponentNamed(componentName, /*where=*/*definition);
        if (type.fields().Find(key))
            return &type;
    }
    return nullptr;
}

} // namespace Engine
