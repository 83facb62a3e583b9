#pragma once

#include "engine/math/vector.h"
#include "game/research/ui/tree/research_tree_layout.h"
#include "runtime/fields_fwd.h"

namespace Engine {
class RectTransform;
}

namespace Nuvo {
class ObjectPool;
struct BasicPrerequisite;
} // namespace Nuvo

namespace Pellory {

class ResearchTreeConnection;

/// Draws lines from the researches to the prerequisites of their first levels. A line is filled with colour when its
/// prerequisite is met. Lines that run along the same way share their pieces.
class ResearchTreeConnectionMapper : public Object {
public:
    ResearchTreeConnectionMapper();
    ~ResearchTreeConnectionMapper() override;

    /// Sets the nodes that contain the pieces of the lines. Each piece moves from `inactive` to `active` when it begins
    /// to fill with colour.
    void SetupConnectionContainers(Handle<RectTransform> inactive, Handle<RectTransform> active);
    /// Creates the lines between the researches of `layout`.
    void CreateConnections(const ResearchTreeLayout& layout);
    /// Fills the lines whose prerequisites are met. The others are filled as soon as their prerequisites are met, with
    /// an animation that begins at the prerequisite.
    void StartObserving();
    void StopObserving();
    /// Removes every line.
    void Clean();

    static void Describe(Fields<ResearchTreeConnectionMapper>& fields);

private:
    class ResearchTreeConnectionListenerRobot;

    void CreateLine(const ResearchTreeLayout& layout, const Requirement& dependent,
                    const Ref<BasicPrerequisite>& condition);
    Handle<ResearchTreeConnection> GetConnection(ResearchTreeLayout::Step step, int columnCount);
    Vector2 PositionOf(int place, int columnCount) const;
    void ActivateConnection(ResearchTreeConnection& connection) const;
    void RemoveConnectionListener(const ResearchTreeConnectionListenerRobot& listener);

    Handle<ObjectPool> connectionPool;
    /// The centre of the tree's top left cell, measured from the top left corner of the nodes that contain the lines.
    float leftOffset = 0;
    float topOffset = 0;
    /// The distances between neighbouring points of the grid on which the lines run. `indexWidth` is the width of a
    /// cell, and `indexHeight` is half the height of a cell.
    float indexWidth = 0;
    float indexHeight = 0;

    Handle<RectTransform> inactiveConnectionContainer;
    Handle<RectTransform> activeConnectionContainer;
    Dictionary<ResearchTreeLayout::Step, Handle<ResearchTreeConnection>> piecesByStep;
    std::vector<Ref<ResearchTreeConnectionListenerRobot>> connectionListeners;
};

} // namespace Pellory
