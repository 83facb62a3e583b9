#pragma once

#include "engine/scene/component.h"
#include "runtime/console.h"

#include <algorithm>

namespace Engine {

/// Returns the nearest node with an enabled `Handler`: `node` itself, or the first one on the way up the scene tree.
/// Null if there is none.
template <class Handler>
Handle<SceneNode> FindHandlerNode(Handle<SceneNode> node) {
    const auto handles = [](const Ref<Component>& each) { return each->IsActiveAndEnabled() && each.Is<Handler>(); };
    while (node && std::ranges::none_of(node->Components(), handles))
        node = node->Parent();
    return node;
}

/// Calls a function of each enabled `Handler` on the node. Does nothing if `node` is null. If the function throws, the
/// error is logged.
template <class Handler, class Function, class... Args>
void Dispatch(Handle<SceneNode> node, Function function, const Args&... args) {
    if (!node)
        return;
    for (const Ref<Component>& component : std::vector(node->Components())) {
        auto* handler = dynamic_cast<Handler*>(component.Get());
        if (handler && component->IsActiveAndEnabled())
            RunAndLogErrors(component.Get(), [&] { std::invoke(function, *handler, args...); });
    }
}

} // namespace Engine
