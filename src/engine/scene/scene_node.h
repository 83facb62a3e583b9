#pragma once

#include "engine/math/affine.h"
#include "engine/scene/fast_cast.h"
#include "runtime/ref.h"

#include <string_view>
#include <vector>

namespace Engine {

class Component;
class Scene;

/// Whether a search skips inactive nodes or includes them.
enum class Inactive { Skip, Include };

/// Whether a node keeps its transform in the world or its local transform when it gets another parent.
enum class Keep { World, Local };

/// A node in the tree of a scene. It has a name, a transform, components and children.
///
/// Its parent or its scene owns it. All other code should use a `Handle`. A node that is in no scene is a template. It
/// is never active, so lifecycle functions such as `OnCreate` don't run.
class SceneNode final : public Object {
public:
    /// Creates a node beneath `parent`. If `parent` is null, the node becomes a root of the active scene.
    static Handle<SceneNode> Create(std::string name, Handle<SceneNode> parent = nullptr);
    /// Creates a node that is in no scene. The caller owns it.
    static Ref<SceneNode> CreateTemplate(std::string name);

    ~SceneNode() override;

    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    const std::string& Tag() const { return tag; }
    void SetTag(std::string value) { tag = std::move(value); }
    /// Returns the number of the node's layer, from 0 to 31. `Layers` has the names.
    int Layer() const { return layer; }
    void SetLayer(int value);

    /// Returns the names of all nodes from the root down to this one.
    std::string Path(std::string_view separator = ">") const;
    std::string ToString() const override { return Path(); }

    // Activation and destruction of the node

    bool IsActiveSelf() const { return isActiveSelf; }
    /// Whether the node is in a scene, and the node and all nodes above it are active.
    bool IsActiveInHierarchy() const { return isActiveInHierarchy; }
    void SetActive(bool active);
    /// Activates several nodes. All of them are active before the first `OnCreate` runs.
    static void ActivateTogether(const std::vector<Handle<SceneNode>>& nodes);

    /// Destroys the node and everything beneath it at the end of the frame.
    void Destroy();
    void DestroyAfter(double seconds);
    void DestroyImmediately();
    /// Makes the node a root that stays when scenes are loaded or unloaded.
    void SurviveSceneLoads();

    /// Whether this node, or a node above it, was set to be still. A component of a still node is only updated if it
    /// hasn't been updated since it was enabled.
    bool StandsStill() const { return standsStill; }
    void SetStill(bool still);

    // The node's place in the scene tree

    Handle<Scene> GetScene() const;
    Handle<SceneNode> Parent() const { return parent; }
    /// Returns the parent without counting a reference, which is faster for going up the tree. Null for a root. Don't
    /// store the pointer.
    SceneNode* NodeAbove() const { return parent; }
    SceneNode& Root();
    /// Whether this node is `ancestor` itself or beneath it.
    bool IsDescendantOf(const SceneNode& ancestor) const;

    /// Makes the node the last child of another node. Does nothing if that node already is its parent. If `newParent`
    /// is null, the node becomes a root of its scene.
    void SetParent(Handle<SceneNode> newParent, Keep keptTransform = Keep::World);
    void MoveToScene(Scene& target);

    /// Returns a reference to the list that the node itself uses. Copy it before a loop that may run lifecycle
    /// functions or change the tree.
    const std::vector<Ref<SceneNode>>& Children() const { return children; }
    int ChildCount() const { return static_cast<int>(children.size()); }
    SceneNode& Child(int index) const;
    /// Finds a node beneath this one by a path of names, such as "Panel/Title". Returns null if there is none.
    Handle<SceneNode> Find(std::string_view path) const;

    int SiblingIndex() const;
    /// Moves the node to another position among its siblings. The index is clamped to the valid range.
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling() { SetSiblingIndex(INT32_MAX); }

    // The transform. Functions without "Local" in their name use world space.

    Vector3 LocalPosition() const { return localPosition; }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalEulerAngles() const { return localRotation.EulerAngles(); }
    Vector3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
    void SetLocalScale(Vector3 scale);

    Vector3 Position() const { return LocalToWorld().origin; }
    Quaternion Rotation() const;
    Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
    /// Returns the product of the scales of this node and its parents. This is inexact if a node is rotated and a node
    /// above it has different scales for its axes.
    Vector3 WorldScale() const;
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetEulerAngles(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }

    Vector3 Right() const { return Rotation() * Vector3::Right(); }
    Vector3 Up() const { return Rotation() * Vector3::Up(); }
    Vector3 Forward() const { return Rotation() * Vector3::Forward(); }

    const Affine& LocalToWorld() const;
    Affine WorldToLocal() const;
    Vector3 TransformPoint(Vector3 local) const { return LocalToWorld().MapPoint(local); }
    Vector3 InverseTransformPoint(Vector3 world) const { return WorldToLocal().MapPoint(world); }

    /// Returns a number that increases whenever any node changes in a way that can affect the picture, for example when
    /// it moves, gets another parent or gains a component. Code can compare the number to find out quickly that nothing
    /// has changed.
    static uint64_t ChangeCount();
    /// Returns a number that increases with each change of this node or a node beneath it. A movement of the parent
    /// doesn't count.
    uint64_t ChangesWithin() const { return changesWithin; }

    // Components of the node. `T` may also be an interface that components implement.

    /// Adds a new component. If the node is active, `OnCreate` has run when this returns.
    template <class T, class... Args>
    Handle<T> AddComponent(Args&&... args) {
        const Ref<T> component = New<T>(std::forward<Args>(args)...);
        Attach(component);
        return component;
    }

    template <class T>
    Handle<T> GetOrAddComponent() {
        const Handle<T> existing = GetComponent<T>();
        return existing ? existing : AddComponent<T>();
    }

    void Attach(Ref<Component> component);
    const std::vector<Ref<Component>>& Components() const { return components; }
    /// Returns a number that increases whenever a component is added or removed. Code that stores the result of a
    /// component search can compare the number to see whether the result is outdated.
    uint32_t ComponentVersion() const { return componentVersion; }

    template <class T>
    Handle<T> GetComponent() const {
        return FindFirst<T>(Reach::Self, Inactive::Include);
    }
    template <class T>
    std::vector<Handle<T>> GetComponents() const {
        return FindAll<T>(Reach::Self, Inactive::Include);
    }

    /// Searches this node first, then the nodes beneath it, depth first. By default, an inactive child is skipped with
    /// everything beneath it. It doesn't matter whether this node itself is active.
    template <class T>
    Handle<T> GetComponentInChildren(Inactive inactive = Inactive::Skip) const {
        return FindFirst<T>(Reach::Children, inactive);
    }
    template <class T>
    std::vector<Handle<T>> GetComponentsInChildren(Inactive inactive = Inactive::Skip) const {
        return FindAll<T>(Reach::Children, inactive);
    }

    /// Searches this node first, then its parents from the nearest to the root. By default, inactive nodes are skipped,
    /// except in a template.
    template <class T>
    Handle<T> GetComponentInParent(Inactive inactive = Inactive::Skip) const {
        return FindFirst<T>(Reach::Parents, inactive);
    }
    template <class T>
    std::vector<Handle<T>> GetComponentsInParent(Inactive inactive = Inactive::Skip) const {
        return FindAll<T>(Reach::Parents, inactive);
    }

    static void Describe(Fields<SceneNode>& fields);

private:
    friend class Component;
    friend class Lifecycle;
    template <class T, class... Args>
    friend auto New(Args&&...);

    enum class Reach { Self, Children, Parents };

    /// The state of a component search. It stores all matches in `all`, or only the first one if `all` is null. The
    /// pointers are already cast to the wanted type.
    struct Search {
        bool IsOver() const { return first && !all; }
        void Add(void* match);

        void* (*cast)(Object&);
        std::vector<void*>* all;
        void* first = nullptr;
    };

    explicit SceneNode(std::string name);

    template <class T>
    T* Run(Reach reach, Inactive inactive, std::vector<void*>* all) const {
        Search search{[](Object& component) -> void* { return FastCast<T>(component); }, all};
        Collect(search, reach, inactive);
        return static_cast<T*>(search.first);
    }

    template <class T>
    Handle<T> FindFirst(Reach reach, Inactive inactive) const {
        return Run<T>(reach, inactive, nullptr);
    }

    template <class T>
    std::vector<Handle<T>> FindAll(Reach reach, Inactive inactive) const {
        std::vector<void*> found;
        Run<T>(reach, inactive, &found);
        std::vector<Handle<T>> handles;
        for (void* component : found)
            handles.emplace_back(static_cast<T*>(component));
        return handles;
    }

    void Collect(Search& search, Reach reach, Inactive inactive) const;
    void CollectSubtree(std::vector<Ref<Component>>& found) const;

    std::vector<Ref<SceneNode>>* Siblings() const;
    void Relocate(SceneNode* newParent, Scene* newScene, Keep keptTransform);
    void RemoveFromSiblings();
    void UpdateSceneAndActivity();
    void InheritState();
    void Detach(Component& component);
    void EndLife();

    void MarkMoved();
    void InvalidateWorldTransform();
    /// Makes sure that the screen is drawn again.
    void InvalidatePicture();

    std::string name;
    std::string tag;
    int layer = 0;
    bool isActiveSelf = true;
    bool isActiveInHierarchy = false;
    bool standsStillSelf = false;
    bool standsStill = false;
    bool isBeingDestroyed = false;

    Scene* scene = nullptr;
    SceneNode* parent = nullptr;
    std::vector<Ref<SceneNode>> children;
    std::vector<Ref<Component>> components;
    uint32_t componentVersion = 0;
    uint64_t changesWithin = 0;

    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale = Vector3::One();
    mutable Affine localToWorld;
    mutable bool isWorldStale = true;
};

} // namespace Engine
