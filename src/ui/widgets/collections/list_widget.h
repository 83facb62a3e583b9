#pragma once

#include "ui/widgets/collections/collection_widget.h"

#include <deque>

namespace Nuvo {

/// Shows each entry of a list with a copy of the same template. For long lists, use `EnhancedGridWidget`. By default,
/// the copies are added to this node, and its first child is the template.
class ListWidget : public CollectionWidget {
public:
    void UpdateFromCollection() override;

    /// Returns the items that show an entry at the moment, in the order of the entries.
    const std::vector<Handle<Widget>>& Items() const { return widgets; }

    static void Describe(Fields<ListWidget>& fields);
    static void Wire(ListWidget& list);

protected:
    void SetData(int index);
    Handle<Widget> GetItemAtIndex(int index);

private:
    void PoolSurplusItems();

    Ref<SceneNode> itemPrefab;
    Handle<SceneNode> contentTransform;
    std::vector<Handle<Widget>> widgets;
    std::deque<Handle<Widget>> pool;
};

} // namespace Nuvo
