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

/// Draws a line from each research to those that its first level needs, and lights it once the need is met.
/// Lines that take the same step share its segment.
class ResearchTreeConnectionMapper : public Object {
public:
    ResearchTreeConnectionMapper();
    ~ResearchTreeConnectionMapper() override;

    /// The parents of the dark segments and of the lit ones.
    void SetupConnectionContainers(Handle<RectTransform> inactive, Handle<RectTransform> active);
    /// No line leads to a research without a first level.
    void CreateConnections(const ResearchTreeLayout& layout);
    /// What is met already is lit at once. Any other line fills from its prerequisite's end when its turn comes.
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
    /// Of the first place, from the top left corner of the containers.
    float leftOffset = 0;
    float topOffset = 0;
    /// From place to place: the width of a cell, and half the height of a row.
    float indexWidth = 0;
    float indexHeight = 0;

    Handle<RectTransform> inactiveConnectionContainer;
    Handle<RectTransform> activeConnectionContainer;
    Dictionary<ResearchTreeLayout::Step, Handle<ResearchTreeConnection>> connectionLocations;
    std::vector<Ref<ResearchTreeConnectionListenerRobot>> connectionListeners;
};

} // namespace Pellory
