#pragma once

#include "engine/data/instantiate.h"
#include "foundation/routines/coroutine_utility.h"

namespace Engine {
class CanvasGroup;
} // namespace Engine

namespace Nuvo {

/// Functions to copy components and to find them. They copy the fields that a component lists in its `Describe`.
class ComponentExtension {
public:
    template <class T>
    static Handle<T> AddComponentCopy(SceneNode& node, const T& source) {
        return CopyComponent(source, node).template As<T>();
    }

    /// Copies the fields of `other` into `component`, and returns `component`. If their types differ, changes nothing
    /// and returns null.
    template <class T>
    static Handle<T> GetCopyOf(Component& component, const T& other) {
        if (typeid(component) != typeid(other))
            return nullptr;
        CopyFields(other, component);
        return dynamic_cast<T*>(&component);
    }

    template <class Interface>
    static Handle<Interface> GetInterfaceComponent(const Component& component) {
        return component.GetComponent<Interface>();
    }
};

class BehaviourExtension {
public:
    static Ref<RunningRoutine>
    StartCoroutineWithCompletionCallback(Component& host, Routine routine,
                                         CoroutineUtility::IteratorCompletionCallback onComplete);
    static Ref<RunningRoutine>
    StartCoroutineWithCompletionCallback(Component& host, CoroutineUtility::IteratorCreator create,
                                         CoroutineUtility::IteratorCompletionCallback onComplete);

    /// Destroys all children at the end of the frame.
    static void DestroyChildren(const SceneNode& parent);
};

class CanvasGroupExtension {
public:
    static void SetVisibleInteractable(CanvasGroup& group, bool active);
};

} // namespace Nuvo
