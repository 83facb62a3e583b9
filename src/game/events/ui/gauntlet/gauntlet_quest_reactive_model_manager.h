#pragma once

#include "foundation/singletons/singleton.h"
#include "game/events/ui/gauntlet/gauntlet_quest_model.h"
#include "observation/observation_set.h"

namespace Pellory {

/// Keeps the model of the gauntlet that the player is in, and of one that is over until the server forgets it.
class GauntletQuestReactiveModelManager final : public Singleton<GauntletQuestReactiveModelManager> {
public:
    /// Creates it on first use.
    static GauntletQuestReactiveModelManager& Instance();

    /// Follows the quests from now on, and asks the server for changes. A screen does so when it starts.
    void Subscribe();
    void Unsubscribe() { observations.Clear(); }

    /// There is a new model.
    SimpleObservable<>& QuestStarted() { return questStarted; }
    /// The model goes next.
    SimpleObservable<>& QuestEnded() { return questEnded; }
    /// Null when there is none.
    Ref<IGauntletQuestModel> Model() const { return model; }

    void PreSingletonInstanceClear() override { Unsubscribe(); }

private:
    void OnQuestsUpdated();
    Ref<StoryQuestInstance> GetBarQuestInstance() const;
    void UpdateModel(const StoryQuestInstance& barInstance);
    void CleanUpModel();

    SimpleObservable<> questStarted;
    SimpleObservable<> questEnded;
    Ref<GauntletQuestModel> model;
    ObservationSet observations;
};

} // namespace Pellory
