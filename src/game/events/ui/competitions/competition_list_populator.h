#pragma once

#include "engine/tween/tween.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/events/records/competition_instance.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {
class EnhancedGridWidget;
}

namespace Pellory {

struct CompetitionDisplaySetting;

/// The contests that the player takes part in. It scrolls to the first with something to collect, until the player
/// scrolls elsewhere.
class CompetitionListPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<CompetitionListPopulator>& fields);

    /// The cell that shows the run in its present phase.
    static const char* GetCellIdentifier(const CompetitionInstance& instance);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void FetchContests();
    void OnDataUpdate();
    ValueDictionary CardOf(const Ref<CompetitionInstance>& instance, const Ref<UserCompetition>& userCompetition) const;
    void OnViewDetailClicked(int64_t competitionInstanceId);

    void OnDidTransition(TransitionType transition);
    void OnAfterGridReload();
    void OnScrolled(Vector2 normalizedPosition, float position);
    void ScrollToCollectableCell();

    AwaitedList list{*this, widgetData};
    Ref<CompetitionDisplaySetting> settings;
    Handle<EnhancedGridWidget> gridWidget;
    ViewLayerPair competitionDetailView;
    /// Stands for the rewards in a preview.
    ViewLayerPair collectedRewardView;
    /// How far from there the player must scroll for the list to be left alone.
    float awayFromAutoscrollThreshold = 100;
    Ease scrollTweenType = Ease::Linear;
    float scrollTweenTime = 0.25f;

    std::optional<int> collectableDataIndex;
    bool autoscrollEnabled = false;
    std::optional<float> lastAutoscrollPosition;
    bool wasAtStart = true;
};

} // namespace Pellory
