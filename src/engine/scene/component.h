#pragma once

#include "engine/frame/routine.h"
#include "engine/scene/scene_node.h"

namespace Engine {

class SceneEventBase;

/// A behaviour on a node. The engine calls its hooks in this order:
///
///     OnCreate    once, when its node is first active, whether or not it is enabled
///     OnEnable    whenever it becomes enabled on an active node; directly after its own OnCreate
///     OnStart     once, before its first step
///     OnFixedUpdate, OnUpdate, OnLateUpdate    while enabled and not still, in the order of enabling
///     OnDisable   whenever it stops being enabled on an active node
///     OnDestroy   once, if it was created
///
/// Parents come before children. What a hook throws is logged with the node's path.
/// A constructor only sets defaults: the node and the fields from data come after it.
class Component : public Object {
public:
    /// Throws `NullReferenceError` once the component is destroyed.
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
    /// A completion that arrives late asks this before it touches the scene.
    bool IsDestroyed() const { return IsExpired(); }

    /// Removes this component alone, at the end of the frame.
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

    /// Runs the first step at once. The routine stops when the node is deactivated or this component
    /// destroyed, but not when it is merely disabled. On an inactive node: an error line, and null.
    Ref<RunningRoutine> StartRoutine(Routine routine);
    /// Null is allowed.
    void StopRoutine(const Ref<RunningRoutine>& routine);
    void StopAllRoutines();

    /// The type and the node's path.
    std::string ToString() const override;

    /// Lists "enabled". The loader knows it for every component, so subclasses need not inherit it.
    static void Describe(Fields<Component>& fields);

protected:
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

    /// The application went to the background, or came back.
    virtual void OnPauseChanged(bool /*paused*/) {}
    /// The program is about to end; everything still exists.
    virtual void OnApplicationQuit() {}

    /// This node or one above it has a new parent. Heard once created, as is the next.
    virtual void OnParentChanged() {}
    /// A direct child came, went or changed its place among its siblings.
    virtual void OnChildrenChanged() {}

    /// Says that the picture changed in a way that the scene tree does not show.
    void InvalidatePicture() const;

    /// Stores a value that the picture depends on, such as a colour. Returns whether it differed.
    template <class T>
    bool ChangeVisibly(T& field, std::type_identity_t<T> value) {
        if (field == value)
            return false;
        field = std::move(value);
        InvalidatePicture();
        return true;
    }

    /// The last call, made even if it was never created, when handles to it read as null already.
    /// Drop whatever could lead back to this component, such as widget data.
    virtual void DropReferences() {}

    // For components that are part of their node's structure, such as its rectangle. These three
    // are also called in templates and on inactive nodes, and must not add or remove anything
    // except that `OnAttached` may add the components that this one requires.

    virtual void OnAttached() {}
    /// The node's own local position, rotation or scale was set.
    virtual void OnMoved() {}
    /// The node itself has a new parent or scene.
    virtual void OnPlaced(Keep) {}

private:
    friend class Lifecycle;
    friend class SceneEventBase;
    friend class SceneNode;

    // Private so that no override calls them: reaching one tells the engine to stop calling it.
    virtual void OnFixedUpdate() { wantsTick[0] = false; }
    virtual void OnUpdate() { wantsTick[1] = false; }
    virtual void OnLateUpdate() { wantsTick[2] = false; }

    [[noreturn]] void ThrowNoNode() const;
    void Release();

    SceneNode* node = nullptr;
    std::vector<Ref<RunningRoutine>> routines;
    std::vector<SceneEventBase*> events;
    /// Counts the times it was enabled, which tells its current entries in the engine's lists from stale ones.
    uint32_t enableCount = 0;
    std::array<bool, 3> wantsTick{true, true, true};
    bool isEnabled = true;
    bool isCreated = false;
    bool isRunning = false;
    bool isStarted = false;
    bool isBeingDestroyed = false;
};

} // namespace Engine
