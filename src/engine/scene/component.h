#pragma once

#include "engine/frame/routine.h"
#include "engine/scene/scene_node.h"

namespace Engine {

class SceneEventBase;

/// The base of all components. The engine runs these lifecycle functions, usually in this order:
///
///     OnCreate    once, when the component is on an active node for the first time, even if it is disabled
///     OnEnable    whenever the component becomes enabled on an active node, often directly after OnCreate
///     OnStart     once, before its first update
///     OnFixedUpdate, OnUpdate, OnLateUpdate    while enabled, in the order of enabling
///     OnDisable   whenever it stops being enabled on an active node
///     OnDestroy   once, if OnCreate has run
///
/// While a node stands still, an update function only runs if it hasn't run since the component was enabled. See
/// `SceneNode::StandsStill`.
///
/// If several nodes are affected at once, the functions of a parent run before those of its children. If such a
/// function throws, the error is logged with the node's path. A constructor should only set defaults. The component
/// gets its node, and the values from data files, after that.
class Component : public Object {
public:
    /// Throws `NullReferenceError` if the component is on no node, or was destroyed.
    SceneNode& Node() const {
        if (!node) [[unlikely]]
            ThrowNoNode();
        return *node;
    }
    bool HasNode() const { return node != nullptr; }
    const std::string& Name() const { return Node().Name(); }

    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return isEnabled && node && node->IsActiveInHierarchy() && !isBeingDestroyed; }
    bool IsCreated() const { return isCreated; }
    /// Whether the component was destroyed. A callback that can run late should check this before it uses the scene.
    bool IsDestroyed() const { return IsExpired(); }

    /// Destroys this component at the end of the frame. Its node stays.
    void Destroy();
    void DestroyImmediately();

    template <class T>
    Handle<T> GetComponent() const {
        return Node().GetComponent<T>();
    }
    template <class T>
    Handle<T> GetComponentInChildren(Inactive inactive = Inactive::Skip) const {
        return Node().GetComponentInChildren<T>(inactive);
    }
    template <class T>
    Handle<T> GetComponentInParent(Inactive inactive = Inactive::Skip) const {
        return Node().GetComponentInParent<T>(inactive);
    }

    /// Starts a routine, which immediately runs up to its first pause. It stops when the node is deactivated or the
    /// component is destroyed, but not when the component is only disabled. If the node is inactive, logs an error and
    /// returns null.
    Ref<RunningRoutine> StartRoutine(Routine routine);
    /// Stops a routine. Does nothing if `routine` is null.
    void StopRoutine(const Ref<RunningRoutine>& routine);
    void StopAllRoutines();

    /// Returns the type of the component and the path of its node.
    std::string ToString() const override;

    /// Describes the field "enabled". Subclasses needn't call `Inherit<Component>` in their own `Describe`, because the
    /// loader knows this field for every component.
    static void Describe(Fields<Component>& fields);

protected:
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

    /// If the node is active, runs when the application goes to the background, and when it comes back.
    virtual void OnPauseChanged(bool /*paused*/) {}
    /// If the node is active, runs when the program is about to end. All scenes still exist then.
    virtual void OnApplicationQuit() {}

    /// Runs when this node, or one above it, was moved to another parent or scene. Like `OnChildrenChanged`, it never
    /// runs before `OnCreate`.
    virtual void OnParentChanged() {}
    /// Runs when a direct child of the node was added, removed or moved among its siblings.
    virtual void OnChildrenChanged() {}

    /// Makes sure that the screen is drawn again. Call this after a visible change that doesn't affect the scene tree,
    /// such as a new colour.
    void InvalidatePicture() const;

    /// Changes a field that is visible on the screen, such as a colour. Returns whether the value was different.
    template <class T>
    bool SetAndRedraw(T& field, std::type_identity_t<T> value) {
        if (field == value)
            return false;
        field = std::move(value);
        InvalidatePicture();
        return true;
    }

    /// Override this to drop all references that may lead back to the component, such as widget data. It runs at the
    /// very end of the component's life, even if `OnCreate` never ran. Handles to the component are null by then.
    virtual void DropReferences() {}

    // `OnAttached`, `OnMoved` and `OnPlaced` are for components that are part of the node's structure, such as its
    // rectangle. They also run in templates and on inactive nodes. They must not add or remove nodes or components,
    // except that `OnAttached` may add components that this one needs.

    virtual void OnAttached() {}
    /// Runs when the local position, rotation or scale of the node was changed. A new parent can also change them, but
    /// then `OnPlaced` runs instead.
    virtual void OnMoved() {}
    /// Runs when the node itself has a new parent or scene.
    virtual void OnPlaced(Keep) {}

private:
    friend class Lifecycle;
    friend class SceneEventBase;
    friend class SceneNode;

    // These functions run only in components that don't override them. They tell the engine not to call them again for
    // this component. They are private, so that an override can't call them by mistake.
    virtual void OnFixedUpdate() { wantsTick[0] = false; }
    virtual void OnUpdate() { wantsTick[1] = false; }
    virtual void OnLateUpdate() { wantsTick[2] = false; }

    [[noreturn]] void ThrowNoNode() const;
    void EndLife();

    SceneNode* node = nullptr;
    std::vector<Ref<RunningRoutine>> routines;
    std::vector<SceneEventBase*> events;
    /// The number of times that the component was enabled. The engine's lists store this number with each component, so
    /// an entry with an older number is outdated.
    uint32_t enableCount = 0;
    std::array<bool, 3> wantsTick{true, true, true};
    bool isEnabled = true;
    bool isCreated = false;
    bool isRunning = false;
    bool isStarted = false;
    bool isBeingDestroyed = false;
};

} // namespace Engine
