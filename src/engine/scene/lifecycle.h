#pragma once

#include "runtime/callback.h"

#include <vector>

namespace Engine {

class Component;
class SceneNode;

enum class TickKind { Fixed, Update, Late };

/// Calls the components' hooks. For the scene tree and the frame loop only.
///
/// Flags change first and hooks follow: each component is then brought to the state that the flags
/// ask for at that moment, so a hook may activate, move or destroy anything.
class Lifecycle {
public:
    static void Reconcile(Component& component);
    static void Reconcile(const SceneNode& subtree);

    /// Starts the components that wait for it, then steps those that are running.
    static void Tick(TickKind kind);

    /// Calls a hook of those components that have been created.
    static void Notify(std::vector<Ref<Component>> components, void (Component::*hook)());
    static void AnnouncePause(bool paused);
    static void AnnounceQuit();

    static void DestroyAtEndOfFrame(Callback<> destroy);
    static void DestroyDoomed();
    /// False when the component is being destroyed already.
    static bool RunDestroyHooks(Component& component);
    static void RunDestroyHooks(const SceneNode& subtree);

    static void Reset();

private:
    static void StartPending();
};

} // namespace Engine
