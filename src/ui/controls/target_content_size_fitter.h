#pragma once

#include "engine/layout/content_size_fitter.h"

namespace Nuvo {

/// Gives this component's rectangle the size that the content of another node needs. The first layout element on that
/// other node determines the size.
class TargetContentSizeFitter : public ContentSizeFitter {
public:
    void Arrange(int axis) override;

    static void Describe(Fields<TargetContentSizeFitter>& fields);

protected:
    void OnDisable() override { SetLayoutDirty(); }
    void OnRectChanged() override { SetLayoutDirty(); }
    void OnLateUpdate() override;

private:
    LayoutSizes ContentSizes(int axis) const;

    Handle<SceneNode> content;
    /// The sizes of the content when the rectangle was last arranged, along both axes.
    std::array<LayoutSizes, 2> lastContentSizes;
};

} // namespace Nuvo
