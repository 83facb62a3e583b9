#include "game/research/ui/tree/research_tree_connection_mapper.h"

#include "engine/canvas/rect_transform.h"
#include "foundation/logging/logging.h"
#include "foundation/pools/object_pool.h"
#include "game/core/tables/tech_tree_view.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/ui/requirement_prerequisites.h"
#include "game/research/ui/tree/research_tree_connection.h"
#include "observation/observation_set.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Returns the other requirements, with their levels, that the player needs before they can start the first level of
/// this one.
std::vector<Ref<BasicPrerequisite>> ConditionsOf(const Requirement& requirement) {
    std::vector<Ref<BasicPrerequisite>> conditions;
    const Ref<RequirementLevel> first = requirement.levels.Get(1);
    if (!first) {
        Logging::LogError("Requirement {0} is missing stats for level: {1}", requirement.id, 1);
        return conditions;
    }
    const Ref<PrerequisiteSet>& set = first->prerequisites;
    if (const Ref<BasePrerequisite> rule =
            set ? set->prerequisites.Get(RequirementPrerequisiteGroupFactory::GROUP) : nullptr)
        rule->ForEachLeaf(
            // `Ref<BasicPrerequisite>` needs a pointer that isn't const. The prerequisites aren't changed through it.
            [&](const BasicPrerequisite& leaf) { conditions.emplace_back(const_cast<BasicPrerequisite*>(&leaf)); });
    // `CreateConnections` creates the lines in this order. The line to the first condition comes last, so that the
    // pieces that it adds are drawn above the unfilled pieces of this requirement's other lines.
    std::ranges::reverse(conditions);
    return conditions;
}

} // namespace

/// The "robot" of one line. It observes the prerequisite at the end of the line. When the player meets the
/// prerequisite, it fills the line with colour from there to the research, one piece after the other.
class ResearchTreeConnectionMapper::ResearchTreeConnectionListenerRobot : public Object {
public:
    ResearchTreeConnectionListenerRobot(ResearchTreeConnectionMapper& mapper, Ref<BasicPrerequisite> condition)
        : mapper(&mapper), condition(std::move(condition)) {}

    /// Adds a piece of the line. The pieces must be added in order, from the research to the prerequisite.
    void ConnectVisualOuputComponent(Handle<ResearchTreeConnection> segment) {
        unfilledPieces.push_back(std::move(segment));
    }

    void InitializeObservationDirective() {
        if (isConditionMet)
            return;
        auto& userRequirements = RequirementStore::Instance().userRequirements;
        const BasicPrerequisite& prerequisite = *condition;
        const int id = *prerequisite.prerequisiteId;
        observations.ObserveKey(userRequirements, id,
                                {this, &ResearchTreeConnectionListenerRobot::FillLineIfConditionMet});
        FillLineIfConditionMet(/*oldRequirement=*/nullptr, userRequirements.Get(id));
        wasCheckedSinceStart = true;
    }

    void RevokeObservationDirective() {
        observations.Clear();
        wasCheckedSinceStart = false;
    }

    /// Ends the observation for good, because the line is removed.
    void SendToPasture() {
        unfilledPieces.clear();
        RevokeObservationDirective();
    }

private:
    /// Begins to fill the line if the prerequisite is met.
    void FillLineIfConditionMet(const Ref<UserRequirement>& /*oldRequirement*/,
                                const Ref<UserRequirement>& userRequirement) {
        const BasicPrerequisite& prerequisite = *condition;
        if (!prerequisite.IsMetBy(userRequirement ? userRequirement->level : 0))
            return;
        isConditionMet = true;
        observations.Clear();
        FillNextPiece();
    }

    /// Fills the next piece of the line, and runs again when this piece is full. After the last piece, removes this
    /// listener.
    void FillNextPiece() {
        const bool isLineFull = unfilledPieces.empty();
        if (isLineFull)
            return mapper->RemoveConnectionListener(*this);
        const Handle<ResearchTreeConnection> segment = unfilledPieces.back();
        unfilledPieces.pop_back();
        const bool isFirstToFill = segment->Fill({this, &ResearchTreeConnectionListenerRobot::FillNextPiece},
                                                 /*skipAnimation=*/!wasCheckedSinceStart);
        if (isFirstToFill)
            mapper->ActivateConnection(*segment);
    }

    /// The object that has created this listener.
    Handle<ResearchTreeConnectionMapper> mapper;
    /// The prerequisite that is observed.
    Ref<BasicPrerequisite> condition;
    bool isConditionMet = false;
    /// Whether the prerequisite has been checked since the observation began. If the first check finds that it is met,
    /// the line is filled without an animation.
    bool wasCheckedSinceStart = false;
    /// The pieces of the line that `FillNextPiece` hasn't reached yet, in the order from the research to the
    /// prerequisite. It takes the last one next.
    std::vector<Handle<ResearchTreeConnection>> unfilledPieces;
    ObservationSet observations;
};

ResearchTreeConnectionMapper::ResearchTreeConnectionMapper() = default;
ResearchTreeConnectionMapper::~ResearchTreeConnectionMapper() = default;

void ResearchTreeConnectionMapper::SetupConnectionContainers(Handle<RectTransform> inactive,
                                                             Handle<RectTransform> active) {
    inactiveConnectionContainer = std::move(inactive);
    activeConnectionContainer = std::move(active);
}

void ResearchTreeConnectionMapper::CreateConnections(const ResearchTreeLayout& layout) {
    for (const Ref<Requirement>& dependent : layout.GetCellRequirementList()) {
        if (!dependent)
            continue;
        for (const Ref<BasicPrerequisite>& condition : ConditionsOf(*dependent))
            CreateLine(layout, *dependent, condition);
    }
}

void ResearchTreeConnectionMapper::StartObserving() {
    // This iterates over a copy, because a listener removes itself from the list as soon as its line is full.
    for (const auto& listener : std::vector(connectionListeners))
        listener->InitializeObservationDirective();
}

void ResearchTreeConnectionMapper::StopObserving() {
    for (const auto& listener : connectionListeners)
        listener->RevokeObservationDirective();
}

void ResearchTreeConnectionMapper::Clean() {
    for (const auto& [step, piece] : piecesByStep) {
        if (piece)
            piece->Despawn();
    }
    piecesByStep.Clear();
    // The listeners stop observing for good, because their lines are gone.
    for (const auto& listener : std::exchange(connectionListeners, {}))
        listener->SendToPasture();
}

void ResearchTreeConnectionMapper::Describe(Fields<ResearchTreeConnectionMapper>& fields) {
    fields.Add("pool", &ResearchTreeConnectionMapper::connectionPool)
        .Add("left", &ResearchTreeConnectionMapper::leftOffset)
        .Add("top", &ResearchTreeConnectionMapper::topOffset)
        .Add("stepWidth", &ResearchTreeConnectionMapper::indexWidth)
        .Add("stepHeight", &ResearchTreeConnectionMapper::indexHeight);
}

void ResearchTreeConnectionMapper::CreateLine(const ResearchTreeLayout& layout, const Requirement& dependent,
                                              const Ref<BasicPrerequisite>& condition) {
    const std::optional<int> id = condition->prerequisiteId;
    const Ref<Requirement> prerequisite = id ? RequirementTechTreeUtils::GetRequirement(*id) : nullptr;
    if (!IsActiveRow(prerequisite)) {
        return Logging::Log(
            "{0}: Prerequisite does not exist in techtree or is inactive! Requirement: {1} Prerequisite: {2}",
            Logging::GetLogPrefix(this), dependent.id, id);
    }
    if (prerequisite->type != dependent.type || prerequisite->category != dependent.category)
        return;
    const auto steps = layout.Route(dependent, *prerequisite);
    if (!steps)
        return;

    // The listener fills these pieces of the line when the player meets the condition.
    const auto listener = New<ResearchTreeConnectionListenerRobot>(*this, condition);
    for (const ResearchTreeLayout::Step& step : *steps) {
        const Handle<ResearchTreeConnection> pieceOfLine = GetConnection(step, layout.ColumnCount());
        listener->ConnectVisualOuputComponent(pieceOfLine);
    }
    connectionListeners.push_back(listener);
}

/// Returns the piece that shows this step of a line. All lines that contain the step share this piece.
Handle<ResearchTreeConnection> ResearchTreeConnectionMapper::GetConnection(ResearchTreeLayout::Step step,
                                                                           int columnCount) {
    Handle<ResearchTreeConnection>& piece = piecesByStep[step];
    if (!piece) {
        piece = connectionPool->Spawn<ResearchTreeConnection>();
        // `ActivateConnection` moves the piece to the other container when it begins to fill with colour.
        piece->Node().SetParent(&inactiveConnectionContainer->Node(), Keep::Local);
        const auto [startPlace, endPlace] = step;
        piece->SetupPosition(PositionOf(startPlace, columnCount), PositionOf(endPlace, columnCount));
    }
    return piece;
}

Vector2 ResearchTreeConnectionMapper::PositionOf(int place, int columnCount) const {
    const int row = place / columnCount;
    const int column = place % columnCount;
    return {leftOffset + indexWidth * static_cast<float>(column), -topOffset - indexHeight * static_cast<float>(row)};
}

void ResearchTreeConnectionMapper::ActivateConnection(ResearchTreeConnection& connection) const {
    connection.Node().SetParent(&activeConnectionContainer->Node(), Keep::Local);
}

void ResearchTreeConnectionMapper::RemoveConnectionListener(const ResearchTreeConnectionListenerRobot& listener) {
    std::erase_if(connectionListeners, [&](const auto& candidate) { return candidate.Get() == &listener; });
}

} // namespace Pellory
