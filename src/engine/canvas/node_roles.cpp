/*
 * Sorts a node's components by purpose in one pass over its component list.
 * `RectTransform::ComponentsByRole` stores the result and calls this again when the node's
 * component version differs. The result holds raw pointers and owns nothing.
 */
#include "engine/canvas/node_roles.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/grayscale_effect.h"
#include "engine/canvas/rect_mask.h"
#include "engine/scene/fast_cast.h"

namespace Engine {
namespace {

template <class T>
void SetIfFirst(Component& component, T*& first) {
    // The first match in component order wins, and later components aren't even cast.
    if (!first)
        first = FastCast<T>(component);
}

template <class T>
void AddIfMatching(Component& component, std::vector<Role<T>>& all) {
    // The component is stored beside the interface because `Role::IsLive` needs it to tell whether
    // the role is active.
    if (T* found = FastCast<T>(component))
        all.push_back({&component, found});
}

} // namespace

NodeRoles NodeRoles::Of(const SceneNode& node) {
    NodeRoles roles;
    for (const Ref<Component>& component : node.Components()) {
        if (UIComponent* uiComponent = FastCast<UIComponent>(*component))
            roles.uiComponents.push_back(uiComponent);
        SetIfFirst(*component, roles.canvas);
        SetIfFirst(*component, roles.canvasGroup);
        SetIfFirst(*component, roles.graphic);
        SetIfFirst(*component, roles.grayscale);
        SetIfFirst(*component, roles.mask);
        AddIfMatching(*component, roles.layoutElements);
        // A layout controller is either a group, which places its children, or a fitter, which resizes its own node.
        const bool isGroup = FastCast<ILayoutGroup>(*component) != nullptr;
        // Both lists hold `ILayoutController` roles, so only the destination differs. A component
        // that isn't a controller fails the cast and lands in neither.
        AddIfMatching(*component, isGroup ? roles.layoutGroups : roles.layoutFitters);
        AddIfMatching(*component, roles.layoutIgnorers);
    }
    return roles;
}

} // namespace Engine
