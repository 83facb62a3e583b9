#pragma once

#include "runtime/callback.h"

#include <vector>

namespace Engine {

class Component;
class SceneNode;

enum class TickKind { Fixed, Update, Late };

/// Runs the lifecycle functions of components, such as `OnEnable`. Only the scene tree and the frame loop should use
/// this class.
///
/// `EnableOrDisable` runs the functions that are due after a change, such as the activation of a node. These functions
/// may change the scene tree, too.
class Lifecycle {
public:
    static void EnableOrDisable(Component& component);
    static void EnableOrDisable(const SceneNode& subtree);

    /// Starts the components that were enabled since the last tick. Then runs the update function for this kind of
    /// tick, such as `OnLateUpdate`, of the running components.
    static void Tick(TickKind kind);

    /// Calls `function` on those components whose `OnCreate` has begun and that aren't being destroyed.
    static void Notify(std::vector<Ref<Component>> components, void (Component::*function)());
    static void AnnouncePause(bool paused);
    static void AnnounceQuit();

    static void DestroyAtEndOfFrame(Callback<> destroy);
    static void DestroyPending();
    /// Runs `OnDisable` if the component was active, and then `OnDestroy` if its `OnCreate` has run. Returns false if
    /// the component is already being destroyed.
    static bool TryBeginDestruction(Component& component);
    static void AnnounceDestruction(const SceneNode& subtree);

    static void Reset();

private:
    static void StartPending();
};

} // namespace Engine
