#pragma once

#include "engine/math/affine.h"
#include "engine/scene/fast_cast.h"
#include "runtime/ref.h"

#include <string_view>
#include <vector>

namespace Engine {

class Component;
class Scene;

/// Whether a search also looks into nodes that are not active.
enum class Inactive { Skip, Include };

/// What a node keeps when it gets another parent.
enum class Keep { World, Local };

/// A place in a scene's tree: a name, a transform, components and children.
///
/// Its parent or scene owns it; everyone else holds a `Handle`. A node in no scene is a template:
/// it is never active, so its components' hooks do not run.
class SceneNode final : public Object {
public:
    /// Under `parent`, or without one at the top of the active scene.
    static Handle<SceneNode> Create(std::string name, Handle<SceneNode> parent = nullptr);
    /// In no scene, owned by the caller.
    static Ref<SceneNode> CreateTemplate(std::string name);

    ~SceneNode() override;

    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    const std::string& Tag() const { return tag; }
    void SetTag(std::string value) { tag = std::move(value); }
    /// From 0 to 31; see `Layers`.
    int Layer() const { return layer; }
    void SetLayer(int value);

    /// The names from the root down to this node.
    std::string Path(std::string_view separator = ">") const;
    std::string ToString() const override { return Path(); }

    // Activity and destruction

    bool IsActiveSelf() const { return isActiveSelf; }
    /// It and all its parents are active, and it is in a scene.
    bool IsActiveInHierarchy() const { return isActiveInHierarchy; }
    void SetActive(bool active);
    /// All are active before the first hook runs.
    static void ActivateTogether(const std::vector<Handle<SceneNode>>& nodes);

    /// Destroys it, with everything beneath it, at the end of the frame.
    void Destroy();
    void DestroyAfter(double seconds);
    void DestroyImmediately();
    /// Makes it a root that outlives the loading and unloading of scenes.
    void SurviveSceneLoads();

    /// At and beneath a still node, components take no steps but their first. Everything else goes on.
    bool IsStill() const { return isStill; }
    void SetStill(bool still);

    // The tree

    Handle<Scene> GetScene() const;
    Handle<SceneNode> Parent() const { return parent; }
    /// The same for a walk upward, which should not count references. Null at the top, and not to be stored.
    SceneNode* NodeAbove() const { return parent; }
    SceneNode& Root();
    /// True for itself too.
    bool IsDescendantOf(const SceneNode& ancestor) const;

    /// Null makes it a root of its scene. It becomes the last child.
    void SetParent(Handle<SceneNode> newParent, Keep keep = Keep::World);
    void MoveToScene(Scene& target);

    /// The live list: copy it before a walk that may run hooks or change the tree.
    const std::vector<Ref<SceneNode>>& Children() const { return children; }
    int ChildCount() const { return static_cast<int>(children.size()); }
    SceneNode& Child(int index) const;
    /// By a path of names such as "Panel/Title"; null when there is none.
    Handle<SceneNode> Find(std::string_view path) const;

    int SiblingIndex() const;
    /// Clamped to the siblings.
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling() { SetSiblingIndex(INT32_MAX); }

    // The transform; without "Local", in world space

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
    /// The product of the scales; exact unless a rotation lies between uneven ones.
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

    /// Rises whenever any node moves, changes place, layer or activity, or gains or loses a
    /// component, so that a system can tell cheaply that nothing did.
    static uint64_t ChangeCount();
    /// The same for this node and all beneath it. To be carried along by a parent is no change.
    uint64_t ChangesWithin() const { return changesWithin; }

    // Components. `T` may be an interface.

    /// On an active node, its creation hooks have run when this returns.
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
    /// Rises when a component comes or goes, for those who remember a search.
    uint32_t ComponentVersion() const { return componentVersion; }

    template <class T>
    Handle<T> GetComponent() const {
        return FindFirst<T>(Reach::Self, Inactive::Include);
    }
    template <class T>
    std::vector<Handle<T>> GetComponents() const {
        return FindAll<T>(Reach::Self, Inactive::Include);
    }

    /// This node first, then its descendants depth first. A child that is switched off is skipped
    /// with all beneath it, whether or not this node is active.
    template <class T>
    Handle<T> GetComponentInChildren(Inactive inactive = Inactive::Skip) const {
        return FindFirst<T>(Reach::Children, inactive);
    }
    template <class T>
    std::vector<Handle<T>> GetComponentsInChildren(Inactive inactive = Inactive::Skip) const {
        return FindAll<T>(Reach::Children, inactive);
    }

    /// This node first, then its parents upward.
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

    /// Collects components as the wanted type: all of them, or only the first.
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
    void Relocate(SceneNode* newParent, Scene* newScene, Keep keep);
    void Unlink();
    void UpdateSubtreeState();
    void InheritState();
    void Detach(Component& component);
    void Release();

    void MarkMoved();
    void InvalidateWorld();
    void CountChange();

    std::string name;
    std::string tag;
    int layer = 0;
    bool isActiveSelf = true;
    bool isActiveInHierarchy = false;
    bool isStillSelf = false;
    bool isStill = false;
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
