#pragma once

#include "foundation/pools/base_poolable_object.h"

namespace Engine {
class CanvasGroup;
class RectTransform;
} // namespace Engine

namespace Nuvo {

/// A pooled element of the user interface. After it has returned to its pool, its node remains active, but the player
/// can't see or use it.
class PoolableUIObject : public BasePoolableObject {
public:
    /// Whether pointers can hit the element while it is in use. If false, they go through it.
    bool shouldEnableBlocksRaycasts = false;

    static void Describe(Fields<PoolableUIObject>& fields);

    CanvasGroup& GetCanvasGroup() const;
    RectTransform& GetRectTransform() const;

protected:
    void OnAttached() override;
    void Setup() override;
    bool ReturnToPool() override;

private:
    void SetShown(bool shown);

    Handle<CanvasGroup> canvasGroup;
};

} // namespace Nuvo
