#pragma once

#include "engine/layout/content_size_fitter.h"

namespace Nuvo {

/// Gives its rectangle the size that the first layout element of another node asks for.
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
    /// As last arranged.
    std::array<LayoutSizes, 2> fittedSizes;
};

} // namespace Nuvo
