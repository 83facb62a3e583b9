#pragma once

#include "foundation/singletons/singleton.h"
#include "game/events/model/gauntlet/gauntlet_quest_model.h"
#include "observation/observation_set.h"

namespace Pellory {

/// Keeps the model of the gauntlet that the player is in, and of one that is over until the server forgets it.
class GauntletQuestReactiveModelManager final : public Singleton<GauntletQuestReactiveModelManager> {
public:
    /// Creates it on first use.
    static GauntletQuestReactiveModelManager& Instance();

    /// Follows the quests from now on, and asks the server for changes. A screen does so when it starts.
    void Subscribe();

    /// Null when there is none.
    const Ref<GauntletQuestModel>& Model() const { return model; }

    SimpleObservable<> questStarted;
    /// There is no model by then.
    SimpleObservable<> questEnded;

    void PreSingletonInstanceClear() override { observations.Clear(); }

private:
    void OnQuestsUpdated();
    void UpdateModel();

    Ref<GauntletQuestModel> model;
    ObservationSet observations;
};

} // namespace Pellory
