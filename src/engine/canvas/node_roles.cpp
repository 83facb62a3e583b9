#include "engine/canvas/node_roles.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_mask.h"

#include <unordered_map>

namespace Engine {
namespace {

/// Where `T` lies within a class of component. Searching a class's bases is slow, and the answer
/// is the same for all its objects.
template <class T>
T* CastOf(Component& component) {
    static std::unordered_map<const std::type_info*, std::optional<std::ptrdiff_t>> offsets;
    auto* bytes = reinterpret_cast<std::byte*>(&component);
    const auto [known, isNew] = offsets.try_emplace(&typeid(component));
    if (T* found = isNew ? dynamic_cast<T*>(&component) : nullptr)
        known->second = reinterpret_cast<std::byte*>(found) - bytes;
    return known->second ? reinterpret_cast<T*>(bytes + *known->second) : nullptr;
}

template <class T>
void Note(Component& component, T*& first) {
    if (!first)
        first = CastOf<T>(component);
}

template <class T>
void Note(Component& component, std::vector<Role<T>>& all) {
    if (T* found = CastOf<T>(component))
        all.push_back({&component, found});
}

} // namespace

NodeRoles NodeRoles::Of(const SceneNode& node) {
    NodeRoles roles;
    for (const Ref<Component>& component : node.Components()) {
        if (UIComponent* listener = CastOf<UIComponent>(*component))
            roles.listeners.push_back(listener);
        Note(*component, roles.canvas);
        Note(*component, roles.canvasGroup);
        Note(*component, roles.graphic);
        Note(*component, roles.mask);
        Note(*component, roles.elements);
        Note(*component, CastOf<ILayoutGroup>(*component) ? roles.groups : roles.fitters);
        Note(*component, roles.ignorers);
    }
    return roles;
}

} // namespace Engine
