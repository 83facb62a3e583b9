#pragma once

#include "engine/layout/layout_interfaces.h"
#include "engine/scene/component.h"

namespace Engine {

class Canvas;
class CanvasGroup;
class Graphic;
class IGrayscaleEffect;
class RectMask;
class UIComponent;

/// A component, together with a pointer to one of the interfaces that it implements.
template <class T>
struct Role {
    bool IsLive() const { return component->IsActiveAndEnabled(); }

    Component* component;
    T* interface;
};

/// The components of a node that matter for layout and drawing, sorted by their purpose. `RectTransform` caches them,
/// so that layout and drawing need not search for them.
struct NodeRoles {
    static NodeRoles Of(const SceneNode& node);

    Canvas* canvas = nullptr;
    CanvasGroup* canvasGroup = nullptr;
    Graphic* graphic = nullptr;
    IGrayscaleEffect* grayscale = nullptr;
    RectMask* mask = nullptr;
    std::vector<UIComponent*> uiComponents;
    std::vector<Role<ILayoutElement>> layoutElements;
    std::vector<Role<ILayoutController>> layoutFitters;
    std::vector<Role<ILayoutController>> layoutGroups;
    std::vector<Role<ILayoutIgnorer>> layoutIgnorers;
};

} // namespace Engine
