#pragma once

#include "game/events/ui/gauntlet/i_widget_data_convertable_model.h"
#include "observation/observable.h"

namespace Pellory {

class AbstractTimerTracker;

/// A gauntlet to its screens, which observe it and select one of its days, and one of that day's trials groups.
class IGauntletQuestModel : public virtual IObservable<>, public IWidgetDataConvertableModel {
public:
    /// The hero whose shards the biggest milestone pays, or -1.
    virtual int HeroId() const = 0;
    /// The bar quest's.
    virtual int QuestId() const = 0;
    virtual bool IsStarted() const = 0;
    virtual bool IsCompleted() const = 0;
    /// It is over without being completed.
    virtual bool IsFailed() const = 0;
    /// May be null.
    virtual const Ref<AbstractTimerTracker>& TimeTracker() const = 0;
    virtual int SelectedDay() const = 0;
    virtual int SelectedTrialsGroup() const = 0;
    virtual Value HudIcon() const = 0;

    /// Also selects the day's first group.
    virtual void SetDay(int number) = 0;
    virtual void SetTrialsGroup(int number) = 0;
};

} // namespace Pellory
