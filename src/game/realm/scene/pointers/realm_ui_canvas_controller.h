#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Canvas;
class CanvasGroup;
class RectTransform;
} // namespace Engine

namespace Nuvo {
class BaseObjectPool;
}

namespace Pellory {

/// The canvas in front of the city. It contains the pointers and the minimap's markers, and their object pools.
class RealmUICanvasController final : public Component {
public:
    static void Describe(Fields<RealmUICanvasController>& fields);

    Handle<Canvas> canvas;

    Handle<BaseObjectPool> realmPointerObjectPool;
    Handle<BaseObjectPool> minimapSitePointerObjectPool;
    Handle<BaseObjectPool> minimapMarchPointerObjectPool;
    Handle<BaseObjectPool> minimapGroupMemberPointerObjectPool;
    Handle<BaseObjectPool> minimapBookmarkObjectPool;
    Handle<BaseObjectPool> zoneLabelObjectPool;
    /// The parent of the marker for the place that the camera showed before the minimap was opened.
    Handle<RectTransform> minimapIndicatorArea;

    // Each of the next canvas groups contains one kind of marker on the minimap. The player can hide each kind with a
    // button.

    Handle<CanvasGroup> marchCanvasGroup;
    Handle<CanvasGroup> zoneCanvasGroup;
    Handle<CanvasGroup> groupCanvasGroup;

protected:
    /// Makes the camera of the user interface draw this canvas.
    void OnCreate() override;
};

} // namespace Pellory
