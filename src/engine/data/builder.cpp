#include "engine/data/builder.h"

#include "engine/assets/assets.h"
#include "engine/data/type_registry.h"
#include "engine/scene/component.h"
#include "runtime/text_notes.h"

#include <algorithm>

namespace Engine {

Ref<SceneNode> Builder::Create(const Blueprint& blueprint) {
    const Ref<SceneNode> root = SceneNode::CreateTemplate(blueprint.name);
    Populate(*root, blueprint);
    return root;
}

void Builder::Add(Ref<Object> settings, const TypeInfo& type, const FieldSet& fields) {
    objectsToFill.push_back({std::move(settings), /*node=*/nullptr, &type, &fields});
}

void Builder::Populate(SceneNode& node, const Blueprint& blueprint) {
    RememberIds(blueprint.ids, &node);
    // Nodes have no `TypeInfo`.
    objectsToFill.push_back({.object = &node, .node = &node, .type = nullptr, .fields = &blueprint.fields});
    // A component may exist already, because another one has added it. `FindUnusedOrAddComponent` adds its result to
    // this list, so that no two blueprints get the same component.
    std::vector<Ref<Component>> used;
    for (const ComponentBlueprint& each : blueprint.components) {
        const Ref<Component> component = FindUnusedOrAddComponent(node, *each.type, used);
        RememberIds(each.ids, component);
        objectsToFill.push_back({component, &node, each.type, &each.fields});
    }
    for (const Blueprint& child : blueprint.children)
        Populate(*SceneNode::Create(child.name, &node), child);
}

void Builder::RememberIds(const std::vector<std::string>& ids, const Ref<Object>& object) {
    for (const std::string& id : ids)
        objectsById.Set(id, object);
}

void Builder::SetFields() {
    const std::vector<ObjectToFill> targets = std::exchange(objectsToFill, {});
    for (const ObjectToFill& target : targets) {
        selfNode = target.node;
        for (const auto& [key, data] : *target.fields) {
            try {
                SetField(target, key, data.value);
            } catch (const std::exception& error) {
                // Most errors already begin with the path of the value, such as "states.0.length".
                const std::string_view message = error.what();
                const std::string field = message.starts_with(key) ? "" : key + ": ";
                throw DataError(data.place + ": " + field + std::string(message));
            }
        }
    }
    // These steps run last, because they may use the fields that were set above. Nodes have none.
    for (const ObjectToFill& target : targets) {
        if (!target.IsNode())
            RunAfterReadSteps(*target.object, *target.type, *this);
    }
}

void Builder::SetField(const ObjectToFill& target, const std::string& key, const Value& value) {
    // While `step` exists, `Fail` names the key.
    const Step step(*this, key);
    const FieldTable& table = target.IsNode() ? FieldsOf<SceneNode>() : target.type->fields();
    if (const Field* field = table.Find(key))
        field->Read(value, TypeInfo::AddressOfMostDerivedObject(*target.object), *this);
    else
        // `Expander` has refused unknown keys, so this key is "enabled", which every component has.
        target.object.Cast<Component>()->SetEnabled(FromValue<bool>(value, *this));
}

void Builder::OnUnknownMember() {
    Fail("there is no such field");
}

Ref<Object> Builder::Resolve(const Value& reference, const WantedType& wanted) {
    // Data files write references as texts.
    if (!reference.IsText())
        return ReadContext::Resolve(reference, wanted);
    const std::string& text = reference.AsText();
    if (text.empty())
        return nullptr;
    const Ref<Object> found =
        text.starts_with('@') ? FindWantedIn(FindReferenced(text), wanted) : Assets::Find(text, wanted);
    // `TemplateScope` may have added the number of its scope to the id, as a note. The message shows the reference
    // without this note.
    if (!found)
        Fail("there is no " + ShortTypeName(wanted.type) + " at '" + WithoutNotes(text) + "'");
    return found;
}

Ref<Object> Builder::FindReferenced(const std::string& reference) const {
    // `reference` is "@id" or "@id/path".
    const size_t slash = reference.find('/');
    const std::string id = reference.substr(1, slash - 1);
    const Ref<Object> start = id == "self" ? Ref<Object>(selfNode) : objectsById.Get(id);
    if (slash == std::string::npos)
        return start;
    const Ref<SceneNode> node = start.As<SceneNode>();
    return node ? node->Find(reference.substr(slash + 1)) : nullptr;
}

void RunAfterReadSteps(Object& object, const TypeInfo& type, ReadContext& context) {
    // Reading an empty dictionary sets no field. It only runs the steps that `Fields::AfterRead` has added.
    static const Value noMembers = DictionaryRef();
    if (const FieldTable& table = type.fields(); !table.HasCustomRead())
        table.Read(noMembers, TypeInfo::AddressOfMostDerivedObject(object), context);
}

Ref<Component> FindUnusedOrAddComponent(SceneNode& node, const TypeInfo& type, std::vector<Ref<Component>>& used) {
    for (const Ref<Component>& existing : node.Components()) {
        const Component& component = *existing;
        if (typeid(component) == *type.type && std::ranges::find(used, existing) == used.end())
            return used.emplace_back(existing);
    }
    node.Attach(used.emplace_back(type.create().Cast<Component>()));
    return used.back();
}

Ref<Object> FindWantedIn(const Ref<Object>& object, const WantedType& wanted) {
    if (!object || wanted.matches(*object))
        return object;
    if (const Ref<Component> component = object.As<Component>())
        return FindWantedIn(&component->Node(), wanted);
    if (const Ref<SceneNode> node = object.As<SceneNode>()) {
        for (const Handle<Component>& component : node->GetComponentsInChildren<Component>(Inactive::Include)) {
            if (wanted.matches(*component))
                return component;
        }
    }
    return nullptr;
}

} // namespace Engine
