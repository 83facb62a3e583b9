#pragma once

#include "engine/data/instantiate.h"
#include "foundation/routines/coroutine_utility.h"

namespace Engine {
class CanvasGroup;
} // namespace Engine

namespace Nuvo {

/// Copying concerns the fields that a registered component lists.
class ComponentExtension {
public:
    template <class T>
    static Handle<T> AddComponentCopy(SceneNode& node, const T& source) {
        return CopyComponent(source, node).template As<T>();
    }

    /// Returns `component`; null, with nothing changed, when the two are of different types.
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

    /// At the end of the frame.
    static void DestroyChildren(const SceneNode& parent);
};

class CanvasGroupExtension {
public:
    static void SetVisibleInteractable(CanvasGroup& group, bool active);
};

} // namespace Nuvo
