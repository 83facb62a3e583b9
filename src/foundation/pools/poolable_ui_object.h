#pragma once

#include "foundation/pools/base_poolable_object.h"

namespace Engine {
class CanvasGroup;
class RectTransform;
} // namespace Engine

namespace Nuvo {

/// A pooled interface element. Once given back it stays active, but is invisible and inert.
class PoolableUIObject : public BasePoolableObject {
public:
    /// Whether it blocks pointer hits while it is handed out.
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
