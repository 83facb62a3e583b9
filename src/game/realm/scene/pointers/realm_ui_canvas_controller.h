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

/// The canvas over the city, with the pointers and labels that stand on it. Each kind lies in its own pool, whose
/// rectangle covers the screen.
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
    /// Where the minimap says what the player was looking at.
    Handle<RectTransform> minimapIndicatorArea;

    // What the player can switch off on the minimap.

    Handle<CanvasGroup> marchCanvasGroup;
    Handle<CanvasGroup> zoneCanvasGroup;
    Handle<CanvasGroup> groupCanvasGroup;

protected:
    /// Shows the canvas through the interface's camera.
    void OnCreate() override;
};

} // namespace Pellory
