#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

struct Reward;
struct RewardDescription;

/// What came out of a chest, under its name and level.
class RewardGridPopulator : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(const std::vector<Ref<Reward>>& rewards, const std::optional<std::string>& boxName = {},
                               std::optional<int> boxLevel = {}, const Completion<>& onDismiss = {});

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void OnDidTransition(TransitionType transition);

    std::vector<Ref<Reward>> rewards;
    std::optional<std::string> boxName;
    std::optional<int> boxLevel;
    Completion<> onDismiss;
};

/// What each score against a target of the realm pays. Its one argument is the `WorldPve`.
class CollabRewardDetailPopulator : public ViewWidgetPopulator {
protected:
    void RuntimeSetup(const ValueList& args) override;
};

/// Turns the rewards that its parent hands it into the cells of "rewards".
class RewardGridChildPopulator : public ChildWidgetPopulator {
public:
    static constexpr const char* POPULATOR_DATA_KEY = "populator_data";

    /// What a parent puts under the key that the grid listens to.
    static ValueDictionary PopulateWidgetData(const std::vector<Ref<Reward>>& rewards);

    void OnBaseDictionaryChangeFromParent(const ValueDictionary& dictionary) override;
};

/// The same for reward descriptions.
class RewardDescriptionGridChildPopulator : public ChildWidgetPopulator {
public:
    static constexpr const char* POPULATOR_DATA_KEY = "populator_data";

    static ValueDictionary PopulateWidgetData(const std::vector<Ref<RewardDescription>>& descriptions);

    void OnBaseDictionaryChangeFromParent(const ValueDictionary& dictionary) override;
};

} // namespace Pellory
