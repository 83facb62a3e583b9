#pragma once

#include "game/events/ui/gauntlet/i_widget_data_convertable_model.h"
#include "observation/observable.h"

namespace Pellory {

class AbstractTimerTracker;

/// The interface through which screens use a gauntlet. They observe it, and select one of its days and one quest of
/// this day.
class IGauntletQuestModel : public virtual IObservable<>, public IWidgetDataConvertableModel {
public:
    /// The id of the hero whose shards are a reward of the biggest milestone, or -1.
    virtual int HeroId() const = 0;
    /// The id of the quest whose stages are the gauntlet's milestones.
    virtual int QuestId() const = 0;
    virtual bool IsStarted() const = 0;
    virtual bool IsCompleted() const = 0;
    /// Whether the gauntlet has ended without being completed.
    virtual bool IsFailed() const = 0;
    /// The tracker that counts down to the end of the gauntlet. May be null.
    virtual const Ref<AbstractTimerTracker>& TimeTracker() const = 0;
    virtual int SelectedDay() const = 0;
    virtual int SelectedTrialsGroup() const = 0;
    virtual Value HudIcon() const = 0;

    /// Selects the day and its first quest. Does nothing if the day is already selected.
    virtual void SetDay(int number) = 0;
    virtual void SetTrialsGroup(int number) = 0;
};

} // namespace Pellory
