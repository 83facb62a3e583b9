/*
 * Keeps the scene tree consistent: which list owns a node, which scene it belongs to and whether
 * it is active. A change of place goes through `Relocate`, which swaps the owning list, lets
 * `InheritState` pass the scene, activity and stillness down the tree, and only then informs the
 * components. Such calls can run code that changes the tree again, so the node's own state is
 * updated first, and a local `Ref` often keeps the node alive. Destruction marks and disables the
 * node, takes it out of its list and then expires everything beneath it. Component searches all
 * end in `Collect`.
 */
#include "engine/scene/scene_node.h"

#include "engine/frame/scheduler.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/scene_manager.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Engine {
namespace {

// Shared by all nodes. `InvalidatePicture` raises it, so two equal readings mean that no node
// reported a change in between.
uint64_t changeCount = 0;

} // namespace

SceneNode::SceneNode(std::string name) : name(std::move(name)) {}

// `EndLife` empties both lists, so the loops matter for a node that is freed without being
// destroyed, such as a dropped template.
SceneNode::~SceneNode() {
    for (const Ref<Component>& component : components)
        component->EndLife();
    // Another `Ref` may keep the child alive, and its plain `parent` pointer would then dangle.
    for (const Ref<SceneNode>& child : children)
        child->parent = nullptr;
}

Handle<SceneNode> SceneNode::Create(std::string name, Handle<SceneNode> parent) {
    // A node only counts as a template until it is in a scene.
    const Ref<SceneNode> node = CreateTemplate(std::move(name));
    // `Keep::Local` leaves the new node's local transform as it is, so the node follows its
    // parent's. `Keep::World` would recompute it to hold the node in place.
    if (parent)
        node->SetParent(parent, Keep::Local);
    else
        node->MoveToScene(SceneManager::ActiveScene());
    return node;
}

Ref<SceneNode> SceneNode::CreateTemplate(std::string name) {
    return New<SceneNode>(std::move(name));
}

void SceneNode::Describe(Fields<SceneNode>& fields) {
    // The properties use the setters, so assigning one also updates activity, transform or
    // picture. `tag` affects none of these and is bound directly.
    fields.Add("tag", &SceneNode::tag)
        .Property("active", &SceneNode::IsActiveSelf, &SceneNode::SetActive)
        .Property("position", &SceneNode::LocalPosition, &SceneNode::SetLocalPosition)
        .Property("rotation", &SceneNode::LocalEulerAngles, &SceneNode::SetLocalEulerAngles)
        .Property("scale", &SceneNode::LocalScale, &SceneNode::SetLocalScale)
        .Property(
            "layer", [](const SceneNode& node) { return Layers::NameOf(node.layer); },
            [](SceneNode& node, const std::string& name) { node.SetLayer(Layers::IndexOf(name)); });
}

void SceneNode::SetLayer(int value) {
    if (value < 0 || value >= Layers::maxCount)
        throw ArgumentOutOfRangeError("There is no layer " + std::to_string(value));
    layer = value;
    InvalidatePicture();
}

std::string SceneNode::Path(std::string_view separator) const {
    // With the default separator, "Title" beneath "Panel" beneath the root "Menu" gives
    // "Menu>Panel>Title".
    return parent ? parent->Path(separator).append(separator).append(name) : name;
}

void SceneNode::SetActive(bool active) {
    if (std::exchange(isActiveSelf, active) == active)
        return;
    const Ref<SceneNode> keptAlive = this;
    // Beneath an inactive parent, the node's own flag changes but its activity in the tree
    // doesn't. Then there is nothing to enable or disable.
    const bool wasActive = isActiveInHierarchy;
    UpdateSceneAndActivity();
    if (wasActive != isActiveInHierarchy)
        Lifecycle::EnableOrDisable(*this);
}

void SceneNode::ActivateTogether(const std::vector<Handle<SceneNode>>& nodes) {
    // All nodes are active before `EnableOrDisable` runs the first `OnCreate`, so that it finds the components of the
    // others.
    for (const Handle<SceneNode>& node : nodes) {
        if (node) {
            node->isActiveSelf = true;
            node->UpdateSceneAndActivity();
        }
    }
    for (const Handle<SceneNode>& node : nodes) {
        // Tested again, since a lifecycle function of an earlier node may have destroyed this one.
        if (node)
            Lifecycle::EnableOrDisable(*node);
    }
}

void SceneNode::SetStill(bool still) {
    standsStillSelf = still;
    InheritState();
}

void SceneNode::Destroy() {
    Lifecycle::DestroyAtEndOfFrame({this, &SceneNode::DestroyImmediately});
}

void SceneNode::DestroyAfter(double seconds) {
    // When the time is up, `Destroy` only queues the node, so it still exists until the end of
    // that frame.
    Scheduler::After(seconds, {this, &SceneNode::Destroy});
}

void SceneNode::DestroyImmediately() {
    // A lifecycle function that runs below may destroy the node again. The flag turns that second
    // call into a no-op.
    if (std::exchange(isBeingDestroyed, true))
        return;
    const Ref<SceneNode> keptAlive = this;
    // A node that is being destroyed no longer counts as active, so `EnableOrDisable` disables its components.
    UpdateSceneAndActivity();
    Lifecycle::EnableOrDisable(*this);
    Lifecycle::AnnounceDestruction(*this);
    // `EndLife` clears `parent` and `scene`. The parent is therefore remembered here, and
    // `RemoveFromSiblings`, which needs them to find the list, has to run before it.
    const Handle<SceneNode> formerParent = parent;
    RemoveFromSiblings();
    EndLife();
    if (formerParent)
        Lifecycle::Notify(formerParent->components, &Component::OnChildrenChanged);
}

/// Ends the life of the node and of everything beneath it. Handles to them become null.
void SceneNode::EndLife() {
    isBeingDestroyed = true;
    Expire();
    scene = nullptr;
    parent = nullptr;
    // The list is emptied before the loop, so code that runs in a component's `EndLife` can't
    // change the list being iterated.
    for (const Ref<Component>& component : std::exchange(components, {}))
        component->EndLife();
    for (const Ref<SceneNode>& child : std::exchange(children, {}))
        child->EndLife();
}

void SceneNode::SurviveSceneLoads() {
    MoveToScene(SceneManager::SceneThatSurvivesLoads());
}

Handle<Scene> SceneNode::GetScene() const {
    return scene;
}

SceneNode& SceneNode::Root() {
    return parent ? parent->Root() : *this;
}

bool SceneNode::IsDescendantOf(const SceneNode& ancestor) const {
    return this == &ancestor || (parent && parent->IsDescendantOf(ancestor));
}

void SceneNode::SetParent(Handle<SceneNode> newParent, Keep keptTransform) {
    // `IsDescendantOf` is also true for the node itself, so this rejects both a node as its own
    // parent and a longer cycle.
    if (newParent && newParent->IsDescendantOf(*this))
        throw InvalidOperationError(Path() + " cannot be put beneath itself");
    // Without a new parent, the node stays in its scene as a root. If the new parent is a
    // template, its scene is null, and the node becomes inactive.
    Relocate(newParent.Get(), newParent ? newParent->scene : scene, keptTransform);
}

void SceneNode::MoveToScene(Scene& target) {
    Relocate(/*newParent=*/nullptr, &target, Keep::World);
}

void SceneNode::Relocate(SceneNode* newParent, Scene* newScene, Keep keptTransform) {
    if ((newParent == parent && newScene == scene) || isBeingDestroyed)
        return;
    // The list of siblings may hold the last other reference, which `RemoveFromSiblings` drops.
    const Ref<SceneNode> self = this;
    // The functions that run at the end may destroy these parents.
    const Handle<SceneNode> formerParent = parent;
    const Handle<SceneNode> nextParent = newParent;
    std::vector<Ref<Component>> movedComponents;
    CollectSubtree(movedComponents);

    // The world values must be read while `parent` is still the old one. For a root that stays a
    // root, local and world values are the same, so nothing is converted.
    if (keptTransform == Keep::World && (parent || newParent)) {
        const Vector3 position = Position();
        const Quaternion rotation = Rotation();
        // A node with a world scale of 2 that moves beneath a parent with a scale of 4 gets a
        // local scale of 0.5.
        const Vector3 parentScale = newParent ? newParent->WorldScale() : Vector3::One();
        // This divides the scales. If the parent's scale is 0 on an axis, the result is 0 there.
        localScale = Affine::InverseOf(/*position=*/{}, /*rotation=*/{}, parentScale).MapVector(WorldScale());
        localPosition = newParent ? newParent->InverseTransformPoint(position) : position;
        localRotation = newParent ? newParent->Rotation().Inverse() * rotation : rotation;
    }
    // Has to come before `parent` and `scene` change, because they determine the list. It also
    // counts the change for the former parents, while `UpdateSceneAndActivity` counts it for the
    // new ones.
    RemoveFromSiblings();
    parent = newParent;
    scene = newScene;
    if (std::vector<Ref<SceneNode>>* siblings = Siblings())
        siblings->push_back(self);
    InvalidateWorldTransform();
    UpdateSceneAndActivity();

    // Iterates over a copy, because `OnPlaced` may add or remove components.
    for (const Ref<Component>& component : std::vector(components))
        component->OnPlaced(keptTransform);
    Lifecycle::Notify(movedComponents, &Component::OnParentChanged);
    Lifecycle::EnableOrDisable(*this);
    for (const Handle<SceneNode>& each : {formerParent, nextParent}) {
        if (each)
            Lifecycle::Notify(each->components, &Component::OnChildrenChanged);
    }
}

std::vector<Ref<SceneNode>>* SceneNode::Siblings() const {
    if (parent)
        return &parent->children;
    // Null for a template without a parent: no list owns it, only the references that others hold.
    return scene ? &scene->roots : nullptr;
}

void SceneNode::RemoveFromSiblings() {
    if (std::vector<Ref<SceneNode>>* siblings = Siblings())
        siblings->erase(siblings->begin() + SiblingIndex());
    InvalidatePicture();
}

void SceneNode::UpdateSceneAndActivity() {
    InheritState();
    InvalidatePicture();
}

void SceneNode::InheritState() {
    // A root keeps the scene that `Relocate` gave it. Each node is finished before its children,
    // which read its new values.
    if (parent)
        scene = parent->scene;
    isActiveInHierarchy =
        isActiveSelf && !isBeingDestroyed && (parent ? parent->isActiveInHierarchy : scene != nullptr);
    // The components of a node that stands still are usually not updated.
    standsStill = standsStillSelf || (parent && parent->standsStill);
    for (const Ref<SceneNode>& child : children)
        child->InheritState();
}

SceneNode& SceneNode::Child(int index) const {
    if (index < 0 || index >= ChildCount())
        throw ArgumentOutOfRangeError(Path() + " has no child " + std::to_string(index));
    return *children[index];
}

Handle<SceneNode> SceneNode::Find(std::string_view path) const {
    // For "Panel/Title", `slash` is 5: the child "Panel" is found, then "Title" is searched
    // beneath it. Only the first child with a matching name is followed, even if a later namesake
    // has the rest of the path.
    const size_t slash = path.find('/');
    for (const Ref<SceneNode>& child : children) {
        if (child->name == path.substr(0, slash))
            return slash == std::string_view::npos ? Handle<SceneNode>(child) : child->Find(path.substr(slash + 1));
    }
    return nullptr;
}

int SceneNode::SiblingIndex() const {
    const std::vector<Ref<SceneNode>>* siblings = Siblings();
    if (!siblings)
        return 0;
    return static_cast<int>(std::ranges::find(*siblings, this, &Ref<SceneNode>::Get) - siblings->begin());
}

void SceneNode::SetSiblingIndex(int index) {
    std::vector<Ref<SceneNode>>* siblings = Siblings();
    if (!siblings)
        return;
    // The node itself counts, so with three siblings `INT32_MAX` becomes 2. After the removal two
    // are left, and inserting at 2 appends.
    index = Clamp(index, 0, static_cast<int>(siblings->size()) - 1);
    if (index == SiblingIndex())
        return;
    const Ref<SceneNode> self = this;
    RemoveFromSiblings();
    siblings->insert(siblings->begin() + index, self);
    if (parent)
        Lifecycle::Notify(parent->components, &Component::OnChildrenChanged);
}

void SceneNode::Attach(Ref<Component> component) {
    const bool isNodeDestroyed = IsExpired();
    if (component->node || component->IsDestroyed() || isNodeDestroyed)
        throw InvalidOperationError("Cannot add " + component->ToString() + " to " + Path());
    // The component is fully registered before `OnAttached` and `EnableOrDisable`, so code that
    // they run can already find it on the node.
    component->node = this;
    components.push_back(component);
    // `RectTransform::ComponentsByRole` then searches the components again.
    ++componentVersion;
    InvalidatePicture();
    component->OnAttached();
    Lifecycle::EnableOrDisable(*component);
}

void SceneNode::Detach(Component& component) {
    std::erase(components, &component);
    ++componentVersion;
    InvalidatePicture();
}

void SceneNode::Search::Add(void* match) {
    // `first` is set even when all matches are collected, but `IsOver` ends the search early only
    // if `all` is null.
    if (!first)
        first = match;
    if (all)
        all->push_back(match);
}

void SceneNode::Collect(Search& search, Reach reach, Inactive inactive) const {
    // In a template, which has no scene, no node is active. But it can be searched nevertheless.
    const bool countsAsActive = isActiveInHierarchy || !scene;
    // On the way up, even the node where the search begins can be skipped. On the way down it can't, because only the
    // last loop skips nodes.
    const bool isSkipped = reach == Reach::Parents && inactive == Inactive::Skip && !countsAsActive;
    if (!isSkipped) {
        for (size_t i = 0; i < components.size() && !search.IsOver(); ++i) {
            if (void* match = search.cast(*components[i]))
                search.Add(match);
        }
    }
    // A skipped node doesn't end the way up; its parents are still searched.
    if (reach == Reach::Parents && parent && !search.IsOver())
        parent->Collect(search, reach, inactive);
    if (reach == Reach::Children) {
        for (size_t i = 0; i < children.size() && !search.IsOver(); ++i) {
            // Tests the child's own flag, not its activity in the tree. That way, a search that
            // starts in an inactive node or a template still finds components.
            if (children[i]->isActiveSelf || inactive == Inactive::Include)
                children[i]->Collect(search, reach, inactive);
        }
    }
}

void SceneNode::CollectSubtree(std::vector<Ref<Component>>& found) const {
    found.insert(found.end(), components.begin(), components.end());
    for (const Ref<SceneNode>& child : children)
        child->CollectSubtree(found);
}

uint64_t SceneNode::ChangeCount() {
    return changeCount;
}

void SceneNode::InvalidatePicture() {
    ++changeCount;
    // For a node two levels beneath the root, three counters rise. Those of its children stay the
    // same.
    for (SceneNode* each = this; each; each = each->parent)
        ++each->changesWithin;
}

} // namespace Engine
