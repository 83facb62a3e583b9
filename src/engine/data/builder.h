#pragma once

#include "engine/data/blueprint.h"
#include "engine/scene/scene_node.h"
#include "runtime/codec.h"

namespace Engine {

/// Makes nodes and components from a blueprint, in two steps, so that references may point forward
/// and templates may refer to one another. Throws `DataError` with the file and line.
class Builder : private ReadContext {
public:
    /// The whole tree, in no scene and with no field set yet. The blueprint must outlive the builder.
    Ref<SceneNode> Create(const Blueprint& blueprint);
    /// Queues the fields of a settings asset.
    void Add(Ref<Object> settings, const TypeInfo& type, const FieldSet& fields);

    /// Then runs the after-read steps of every object.
    void SetFields();

private:
    struct Pending {
        Ref<Object> object;
        Handle<SceneNode> node;
        /// Null for a node.
        const TypeInfo* type;
        const FieldSet* fields;
    };

    void Populate(SceneNode& node, const Blueprint& blueprint);
    void Name(const std::vector<std::string>& ids, const Ref<Object>& object);
    void SetField(const Pending& target, const std::string& key, const Value& value);
    Ref<Object> FindReferenced(const std::string& reference) const;

    bool IsHandWritten() const override { return true; }
    bool DropsNull() const override { return false; }
    void OnUnknownMember() override;
    Ref<Object> Resolve(const Value& reference, const WantedType& wanted) override;

    std::vector<Pending> pending;
    Dictionary<std::string, Ref<Object>> named;
    Handle<SceneNode> currentNode;
};

/// For an object whose fields were set one by one: runs its type's `Fields::AfterRead` steps.
void FinishReading(Object& object, const TypeInfo& type, ReadContext& context);

/// A new component of that type on `node`; or one that another component added as its requirement
/// and that is not among `claimed` yet. Adds it to `claimed`.
Ref<Component> ClaimComponent(SceneNode& node, const TypeInfo& type, std::vector<Ref<Component>>& claimed);

/// What `object` offers of the wanted type: itself, a component's node, or a component on the node
/// or beneath it. Null when there is nothing.
Ref<Object> FindWanted(const Ref<Object>& object, const WantedType& wanted);

} // namespace Engine
