#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

struct Reward;
struct RewardDescription;

/// Shows a list of rewards. `boxName` and `boxLevel` describe the chest that contains them, if there is one.
class RewardGridPopulator : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const std::vector<Ref<Reward>>& rewards, const std::optional<std::string>& boxName = {},
                             std::optional<int> boxLevel = {}, const Completion<>& onDismiss = {});

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void OnDidTransition(TransitionType transition);

    std::vector<Ref<Reward>> rewards;
    std::optional<std::string> boxName;
    std::optional<int> boxLevel;
    Completion<> onDismiss;
};

/// Shows which rewards players get for each score when they work together with a rival in the city. The view's only
/// argument is the `WorldPve`.
class CollabRewardDetailPopulator : public ViewWidgetPopulator {
protected:
    void RuntimeSetup(const ListRef& args) override;
};

/// Creates a cell for each reward that the parent populator provides. The view finds the cells under the key "rewards".
class RewardGridChildPopulator : public ChildWidgetPopulator {
public:
    static constexpr const char* POPULATOR_DATA_KEY = "populator_data";

    /// Returns the data that the parent populator must write under the key of the grid.
    static DictionaryRef PopulateWidgetData(const std::vector<Ref<Reward>>& rewards);

    void OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) override;
};

/// Like `RewardGridChildPopulator`, but for `RewardDescription`s. They describe rewards that the player can get, such
/// as the possible contents of a chest.
class RewardDescriptionGridChildPopulator : public ChildWidgetPopulator {
public:
    static constexpr const char* POPULATOR_DATA_KEY = "populator_data";

    static DictionaryRef PopulateWidgetData(const std::vector<Ref<RewardDescription>>& descriptions);

    void OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) override;
};

} // namespace Pellory
