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

/// Draws a line from each research to the prerequisites of its first level. A line is filled when its prerequisite is
/// met. Lines that run along the same way share their segments.
class ResearchTreeConnectionMapper : public Object {
public:
    ResearchTreeConnectionMapper();
    ~ResearchTreeConnectionMapper() override;

    /// Sets the parents of the empty and of the filled segments.
    void SetupConnectionContainers(Handle<RectTransform> inactive, Handle<RectTransform> active);
    /// Creates the lines of all researches. A research without a first level has no lines to prerequisites.
    void CreateConnections(const ResearchTreeLayout& layout);
    /// Fills the lines whose prerequisites are already met. The others are filled later, with an animation that begins
    /// at the prerequisite.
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
    /// The position of the first place of `ResearchTreeLayout`, from the top left corner of the containers.
    float leftOffset = 0;
    float topOffset = 0;
    /// The distance between neighbouring places: the width of a cell, and half the height of a row.
    float indexWidth = 0;
    float indexHeight = 0;

    Handle<RectTransform> inactiveConnectionContainer;
    Handle<RectTransform> activeConnectionContainer;
    Dictionary<ResearchTreeLayout::Step, Handle<ResearchTreeConnection>> connectionLocations;
    std::vector<Ref<ResearchTreeConnectionListenerRobot>> connectionListeners;
};

} // namespace Pellory
