#include "engine/scene/lifecycle.h"

#include "engine/scene/component.h"
#include "engine/scene/scene_manager.h"
#include "runtime/console.h"

namespace Engine {
namespace {

struct Entry {
    Handle<Component> component;
    uint32_t enableCount;
    bool wasTicked = false;
};

struct Lists {
    std::vector<Entry> enabledSinceLastTick;
    std::array<std::vector<Entry>, 3> ticking;
    std::vector<Callback<>> pendingDestructions;
};

constinit Lists lists;

void Call(Component& component, void (Component::*function)()) {
    RunAndLogErrors(&component, [&] { (component.*function)(); });
}

} // namespace

void Lifecycle::EnableOrDisable(Component& component) {
    const Detail::CallGuard keptAlive(component.GetLifeline());
    const auto isOnActiveNode = [&] { return component.node && component.node->IsActiveInHierarchy(); };
    if (isOnActiveNode() && !component.isBeingDestroyed && !component.isCreated) {
        component.isCreated = true;
        Call(component, &Component::OnCreate);
    }

    if (component.isRunning != component.IsActiveAndEnabled()) {
        component.isRunning = !component.isRunning;
        if (component.node)
            component.node->InvalidatePicture();
        if (component.isRunning) {
            // If the component is disabled and enabled again before the next tick, this count shows that its first
            // entry is outdated.
            ++component.enableCount;
            lists.enabledSinceLastTick.push_back({&component, component.enableCount});
        }
        Call(component, component.isRunning ? &Component::OnEnable : &Component::OnDisable);
    }
    if (!isOnActiveNode())
        component.StopAllRoutines();
}

void Lifecycle::EnableOrDisable(const SceneNode& subtree) {
    std::vector<Ref<Component>> components;
    subtree.CollectSubtree(components);
    for (const Ref<Component>& component : components)
        EnableOrDisable(*component);
}

void Lifecycle::StartPending() {
    // `OnStart` may enable further components. They are added to this list while the loop runs, so they start in the
    // same pass.
    for (size_t i = 0; i < lists.enabledSinceLastTick.size(); ++i) {
        const Entry entry = std::move(lists.enabledSinceLastTick[i]);
        Component* component = entry.component.Get();
        // The component has been destroyed or disabled since this entry was added.
        if (!component || !component->isRunning || component->enableCount != entry.enableCount)
            continue;
        const Detail::CallGuard keptAlive(component->GetLifeline());
        for (size_t kind = 0; kind < lists.ticking.size(); ++kind) {
            if (component->wantsTick[kind])
                lists.ticking[kind].push_back(entry);
        }
        if (!std::exchange(component->isStarted, true))
            Call(*component, &Component::OnStart);
    }
    lists.enabledSinceLastTick.clear();
}

void Lifecycle::Tick(TickKind tickKind) {
    static constexpr std::array functions{&Component::OnFixedUpdate, &Component::OnUpdate, &Component::OnLateUpdate};
    const auto kind = static_cast<size_t>(tickKind);
    const auto isStale = [&](const Entry& entry) {
        const Component* component = entry.component.Get();
        // A component that was disabled and enabled again has a new entry, with the current `enableCount`.
        return !component || !component->isRunning || component->enableCount != entry.enableCount ||
               !component->wantsTick[kind];
    };

    StartPending();
    for (Entry& entry : lists.ticking[kind]) {
        if (isStale(entry))
            continue;
        // Some nodes needn't move now, such as characters behind a dialog. Their components are only updated if they
        // haven't been updated since they were enabled.
        const bool wasTicked = std::exchange(entry.wasTicked, true);
        if (wasTicked && entry.component->Node().StandsStill())
            continue;
        const Detail::CallGuard keptAlive(entry.component->GetLifeline());
        Call(*entry.component, functions[kind]);
    }
    std::erase_if(lists.ticking[kind], isStale);
}

void Lifecycle::Notify(std::vector<Ref<Component>> components, void (Component::*function)()) {
    for (const Ref<Component>& component : components) {
        if (component->isCreated && !component->isBeingDestroyed)
            Call(*component, function);
    }
}

void Lifecycle::AnnouncePause(bool paused) {
    for (const Handle<Component>& handle : SceneManager::FindComponents<Component>()) {
        if (const Ref<Component> component = handle; component && component->isCreated)
            RunAndLogErrors(component.Get(), [&] { component->OnPauseChanged(paused); });
    }
}

void Lifecycle::AnnounceQuit() {
    const std::vector<Handle<Component>> components = SceneManager::FindComponents<Component>();
    Notify({components.begin(), components.end()}, &Component::OnApplicationQuit);
}

void Lifecycle::DestroyAtEndOfFrame(Callback<> destroy) {
    lists.pendingDestructions.push_back(std::move(destroy));
}

void Lifecycle::DestroyPending() {
    while (!lists.pendingDestructions.empty()) {
        for (const Callback<>& destroy : std::exchange(lists.pendingDestructions, {}))
            destroy();
    }
}

bool Lifecycle::TryBeginDestruction(Component& component) {
    if (std::exchange(component.isBeingDestroyed, true))
        return false;
    // A component that is being destroyed no longer counts as active, so this disables it.
    EnableOrDisable(component);
    if (component.isCreated)
        Call(component, &Component::OnDestroy);
    return true;
}

void Lifecycle::AnnounceDestruction(const SceneNode& subtree) {
    // Repeat the search until it finds nothing more to destroy, because `OnDestroy` may move further nodes into this
    // subtree. It may also move nodes out of it, unless their `isBeingDestroyed` is already set.
    bool hasRunAny = true;
    while (hasRunAny) {
        hasRunAny = false;
        std::vector<Ref<Component>> components;
        subtree.CollectSubtree(components);
        for (const Ref<Component>& component : components) {
            if (!component->node || !component->node->IsDescendantOf(subtree))
                continue;
            // Marks the nodes from this component up to the root of the subtree, which is already marked. Nodes aren't
            // marked earlier, so that the `OnDestroy` of another component can still move them.
            for (SceneNode* node = component->node; !node->isBeingDestroyed; node = node->parent)
                node->isBeingDestroyed = true;
            hasRunAny |= TryBeginDestruction(*component);
        }
    }
}

void Lifecycle::Reset() {
    DestroyPending();
    lists = Lists();
}

} // namespace Engine
