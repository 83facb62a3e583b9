#pragma once

#include "engine/scene/component.h"
#include "runtime/console.h"

#include <algorithm>

namespace Engine {

/// The nearest node at or above `node` with an enabled `Handler`, or null.
template <class Handler>
Handle<SceneNode> FindHandlerNode(Handle<SceneNode> node) {
    const auto handles = [](const Ref<Component>& each) { return each->IsActiveAndEnabled() && each.Is<Handler>(); };
    while (node && std::ranges::none_of(node->Components(), handles))
        node = node->Parent();
    return node;
}

/// Calls `hook` on each enabled `Handler` of `node`, which may be null. What it throws is logged.
template <class Handler, class Hook, class... Args>
void Dispatch(Handle<SceneNode> node, Hook hook, const Args&... args) {
    if (!node)
        return;
    for (const Ref<Component>& component : std::vector(node->Components())) {
        auto* handler = dynamic_cast<Handler*>(component.Get());
        if (handler && component->IsActiveAndEnabled())
            RunLogged(component.Get(), [&] { std::invoke(hook, *handler, args...); });
    }
}

} // namespace Engine
