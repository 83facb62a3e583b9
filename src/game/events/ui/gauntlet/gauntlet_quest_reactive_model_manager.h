#pragma once

#include "foundation/singletons/singleton.h"
#include "game/events/ui/gauntlet/gauntlet_quest_model.h"
#include "observation/observation_set.h"

namespace Pellory {

/// Keeps the model of the current gauntlet. After the gauntlet has ended, its model stays until the server removes the
/// quest or a new gauntlet begins.
class GauntletQuestReactiveModelManager final : public Singleton<GauntletQuestReactiveModelManager> {
public:
    /// Returns the manager. The first call creates it.
    static GauntletQuestReactiveModelManager& Instance();

    /// Observes the quests, and asks the server for changes. Each screen about the gauntlet calls this when it starts.
    void Subscribe();
    void Unsubscribe() { observations.Clear(); }

    /// Notifies its observers when there is a new model.
    SimpleObservable<>& QuestStarted() { return questStarted; }
    /// Notifies its observers just before the model is removed.
    SimpleObservable<>& QuestEnded() { return questEnded; }
    /// Returns the model of the current gauntlet, or null if there is none.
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
