/*
 * Copies a tree in two passes. The first creates the nodes and components and records which copy
 * belongs to which original; the second moves the field values across, so a reference can be
 * redirected even if its target comes later in the tree. The finished copy is then placed, wired
 * and activated, in this order. Copying the fields of a single component uses the same code
 * without the first pass, so nothing is recorded and references keep their targets.
 */
#include "engine/data/instantiate.h"

#include "engine/animation/animator.h"
#include "engine/assets/asset.h"
#include "engine/data/builder.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_manager.h"

namespace Engine {
namespace {

// Looks up the dynamic type, so a reference to the base class finds the derived component.
// `Populate` calls this while the copy is still outside any scene, so a failure adds nothing to
// one.
const TypeInfo& RegisteredType(const Component& component) {
    const TypeInfo* type = TypeRegistry::Instance().Find(typeid(component));
    if (!type)
        throw InvalidOperationError("Cannot copy " + component.ToString() + ": its type is not registered");
    return *type;
}

/// Copies nodes and components. To copy a field, this writes it to a value, and reads the value into the copy.
/// References to copied objects are replaced by references to their copies.
class Cloner : ReadContext, WriteContext {
public:
    Ref<SceneNode> Clone(const SceneNode& original) {
        const Ref<SceneNode> copy = SceneNode::CreateTemplate(original.Name());
        Populate(original, *copy);
        for (const auto& [from, to] : components)
            CopyFields(*from, *to);
        // Gives the copies the pose that the originals have without their animators.
        for (const auto& [from, to] : components) {
            if (const auto* animator = dynamic_cast<const Animator*>(from.Get()))
                animator->GiveRestPoseToCopies([this](const SceneNode& node) { return CopyOf(node).As<SceneNode>(); });
        }
        return copy;
    }

    // Returns null for an object that isn't part of the cloned tree.
    Ref<Object> CopyOf(const Object& original) const { return copies.Get(&original); }

    // Both components must have the same type, because the fields of `from` are applied to the
    // address of `to` without a check.
    void CopyFields(const Component& from, Component& to) {
        const void* source = TypeInfo::AddressOfMostDerivedObject(from);
        const TypeInfo& type = RegisteredType(from);
        for (const Field& field : type.fields().All()) {
            const Step step(*this, field.Key());
            // A skipped field isn't reset, so an existing target keeps its former value there.
            if (field.IsWritten(source))
                field.Read(Detach(field.Write(source, *this)), TypeInfo::AddressOfMostDerivedObject(to), *this);
        }
        RunAfterReadSteps(to, type, *this);
        // "enabled" isn't one of the described fields, so it is copied separately.
        to.SetEnabled(from.IsEnabled());
    }

private:
    /// Copies a list or dictionary, because the original component and its copy must not share one.
    static Value Detach(const Value& value) { return value.DeepClone(); }

    void Populate(const SceneNode& from, SceneNode& to) {
        copies.Set(&from, &to);
        to.SetTag(from.Tag());
        to.SetLayer(from.Layer());
        to.SetActive(from.IsActiveSelf());
        to.SetLocalPosition(from.LocalPosition());
        to.SetLocalRotation(from.LocalRotation());
        to.SetLocalScale(from.LocalScale());
        // If a node has two components of one type, `used` stops the second from being paired with
        // the copy of the first.
        std::vector<Ref<Component>> used;
        for (const Ref<Component>& component : from.Components()) {
            const Ref<Component> copy = FindUnusedOrAddComponent(to, RegisteredType(*component), used);
            copies.Set(component.Get(), copy);
            components.emplace_back(component, copy);
        }
        for (const Ref<SceneNode>& child : from.Children())
            Populate(*child, *SceneNode::Create(child->Name(), &to));
    }

    bool IsShared(const Object& object) const override {
        return dynamic_cast<const Asset*>(&object) || dynamic_cast<const Component*>(&object) ||
               dynamic_cast<const SceneNode*>(&object);
    }

    bool DropsNull() const override { return false; }

    Ref<Object> Resolve(const Value& reference, const WantedType& wanted) override {
        const Ref<Object> original = ReadContext::Resolve(reference, wanted);
        // Falls back to the original, which keeps references to assets and to nodes outside the
        // tree.
        return copies.Get(original.Get(), original);
    }

    Dictionary<const Object*, Ref<Object>> copies;
    // Pairs of original and copy, which `Clone` visits once the whole tree exists.
    std::vector<std::pair<Ref<Component>, Ref<Component>>> components;
};

Handle<SceneNode> AddCopyToScene(Ref<SceneNode> copy, const SceneNode& original, Handle<SceneNode> parent,
                                 Keep keptTransform) {
    // The copy has no parent yet, so its local transform is its transform in the world.
    if (keptTransform == Keep::World) {
        // For example, an original at world x = 12 gives the copy a local x of 12. Under an
        // unrotated, unscaled parent at x = 10, `SetParent` then turns this into 2.
        copy->SetLocalPosition(original.Position());
        copy->SetLocalRotation(original.Rotation());
        copy->SetLocalScale(original.WorldScale());
    }
    return AddToScene(std::move(copy), std::move(parent), keptTransform);
}

} // namespace

Handle<SceneNode> Instantiate(const SceneNode& original, Handle<SceneNode> parent, Keep keptTransform) {
    return AddCopyToScene(Cloner().Clone(original), original, std::move(parent), keptTransform);
}

Handle<SceneNode> AddToScene(Ref<SceneNode> tree, Handle<SceneNode> parent, Keep keptTransform) {
    // Remembered because the next step overwrites it; a tree that was inactive stays so.
    const bool isActive = tree->IsActiveSelf();
    // The tree is activated last, so that `OnCreate` finds it wired and in its place.
    tree->SetActive(false);
    if (parent)
        tree->SetParent(parent, keptTransform);
    else
        tree->MoveToScene(SceneManager::ActiveScene());
    Detail::WireTree(*tree);
    tree->SetActive(isActive);
    return tree;
}

// Even a field that refers to `original` itself still refers to it in the copy.
Handle<Component> CopyComponent(const Component& original, SceneNode& target) {
    const Ref<Component> copy = RegisteredType(original).create().Cast<Component>();
    target.Attach(copy);
    CopyFields(original, *copy);
    return copy;
}

void CopyFields(const Component& original, Component& target) {
    Cloner().CopyFields(original, target);
}

// The cloner outlives the copying because its records tell which new component belongs to
// `original`, even among several of one type.
Handle<Component> Detail::InstantiateNodeOf(const Component& original, Handle<SceneNode> parent, Keep keptTransform) {
    Cloner cloner;
    AddCopyToScene(cloner.Clone(original.Node()), original.Node(), std::move(parent), keptTransform);
    return cloner.CopyOf(original).As<Component>();
}

void Detail::WireTree(const SceneNode& tree) {
    // Inactive ones must be included, since `AddToScene` has just deactivated the root. An error
    // in one component is logged, and the others are still wired.
    for (const Handle<Component>& component : tree.GetComponentsInChildren<Component>(Inactive::Include))
        RunAndLogErrors(component.Get(), [&] { TypeRegistry::Instance().RunWirings(*component); });
}

} // namespace Engine
