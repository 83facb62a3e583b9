#pragma once

#include "observation/observation_set.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

class IRazezeContentState;
class RazezeDetailContent;
struct RazezeDetailData;
struct UserHero;

/// One page of the heroes' carousel.
class RazezeDetailCellPopulator final : public ChildWidgetPopulator {
public:
    void OnBaseDictionaryChangeFromParent(const ValueDictionary& dictionary) override;

    static void Describe(Fields<RazezeDetailCellPopulator>& fields);

protected:
    void OnCreate() override;

private:
    void OnUserHeroUpdate(const Ref<UserHero>& previous, const Ref<UserHero>& current);
    void PopulateUserHero(const UserHero& hero);

    void ViewLevelUpTabScreen(int type, int tab);
    void ShowMainScreen();
    void EnableControls(bool enabled);
    void OnInventoryBar();

    Ref<RazezeDetailData> detail;
    ViewLayerPair mainLevelUpViewPair;
    ViewLayerPair inventoryScrollBarViewPair;
    Handle<RazezeDetailContent> razezeDetailContent;
    /// For each tab of the level-up view, the key of the arguments that open it there.
    std::vector<std::string> tabDataKeys;

    int heroType = 0;
    Handle<IRazezeContentState> razezeState;
    ObservationSet heroObservation;
};

} // namespace Pellory
