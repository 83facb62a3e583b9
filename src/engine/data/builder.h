#pragma once

#include "engine/data/blueprint.h"
#include "engine/scene/scene_node.h"
#include "runtime/codec.h"

namespace Engine {

/// Builds nodes and components from a blueprint. It first creates all objects and then sets their fields, so that a
/// field can refer to any of the objects. Throws `DataError` with the file and line.
class Builder : private ReadContext {
public:
    /// Creates all nodes and components of the blueprint. They are in no scene, and their fields aren't set yet. The
    /// blueprint must exist until `SetFields` has run.
    Ref<SceneNode> Create(const Blueprint& blueprint);
    /// Adds a settings asset, whose fields `SetFields` will set.
    void Add(Ref<Object> settings, const TypeInfo& type, const FieldSet& fields);

    /// Sets the fields of all objects. Then runs the steps that `Fields::AfterRead` has added for them.
    void SetFields();

private:
    struct ObjectToFill {
        bool IsNode() const { return !type; }

        Ref<Object> object;
        Handle<SceneNode> node;
        /// The type of `object`, or null if it is a node.
        const TypeInfo* type;
        const FieldSet* fields;
    };

    void Populate(SceneNode& node, const Blueprint& blueprint);
    void RememberIds(const std::vector<std::string>& ids, const Ref<Object>& object);
    void SetField(const ObjectToFill& target, const std::string& key, const Value& value);
    Ref<Object> FindReferenced(const std::string& reference) const;

    bool IsHandWritten() const override { return true; }
    bool DropsNull() const override { return false; }
    void OnUnknownMember() override;
    Ref<Object> Resolve(const Value& reference, const WantedType& wanted) override;

    std::vector<ObjectToFill> objectsToFill;
    Dictionary<std::string, Ref<Object>> objectsById;
    /// The node to which "@self" refers at this moment.
    Handle<SceneNode> selfNode;
};

/// Runs the steps that `Fields::AfterRead` has added for a type. Must be called after the fields of an object were set
/// one by one.
void RunAfterReadSteps(Object& object, const TypeInfo& type, ReadContext& context);

/// Returns a component of this type on `node` that isn't in `used` yet, and adds it to `used`. If there is none,
/// adds a new component to the node. There may be one already, because a component can add others that it needs.
Ref<Component> FindUnusedOrAddComponent(SceneNode& node, const TypeInfo& type, std::vector<Ref<Component>>& used);

/// Looks for an object of the wanted type. Tries the object itself, then its node, and then the components on this node
/// and beneath it. Returns null if none of them has the type.
Ref<Object> FindWantedIn(const Ref<Object>& object, const WantedType& wanted);

} // namespace Engine
