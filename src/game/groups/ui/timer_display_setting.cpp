/*
 * Turns a timer into the title and description shown to the player. A lookup by timer type and
 * scope type picks a pair of text formats, and `TimerStringUtils` supplies the name and the value
 * that go into them. Timers arrive either as records or as trackers; a tracker is first copied
 * into a temporary record, so both take the same path. The formats themselves come from data,
 * through the `Describe` functions and the registration at the end.
 */
#include "game/groups/ui/timer_display_setting.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/home/records/building.h"
#include "game/research/records/requirement.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// The key in `scopeTypeDisplaySettings` for timers without a scope type.
constexpr int noScopeType = -1;

// Lets tables with different record types share one null check. A null record gives an empty text,
// so the format is still filled in.
template <class Record>
std::string NameOf(const Ref<Record>& record) {
    return record ? record->name : std::string();
}

std::string FormatTimerText(const LocalizedString& format, const TimerBase& timer) {
    return Format(format, TimerStringUtils::GetResultName(timer), TimerStringUtils::GetResultValue(timer));
}

// Copies what the lookup and the formatting read from a timer. If `GetResultName`,
// `GetResultValue` or `GetDisplaySetting` comes to depend on another field, copy it here too, or
// texts for trackers will see only its default.
Ref<TimerBase> RecordOf(const AbstractTimerTracker& tracker) {
    const auto timer = New<TimerBase>();
    timer->timerType = tracker.GetTimerType();
    timer->scopeType = tracker.GetScopeType();
    timer->scopeId = tracker.GetScopeId();
    timer->fireResultId = tracker.GetFireResultId();
    timer->fireResultValue = tracker.GetFireResultValue();
    return timer;
}

} // namespace

std::string TimerStringUtils::GetResultName(const TimerBase& timer) {
    if (!timer.fireResultId)
        return {};
    const AccessibleTechTree& tables = TechTreeStore::Tables();
    // The timer type decides which table the id belongs to, so the same id can mean a building for
    // one timer and a hero for another. Types without a case get an empty name.
    switch (timer.timerType) {
    case TimerType::CONSTRUCTION: return NameOf(tables.buildings[*timer.fireResultId]);
    case TimerType::RESEARCH: return NameOf(tables.requirements[*timer.fireResultId]);
    case TimerType::HERO_TIER:
    case TimerType::HERO_RANK: {
        const Ref<Hero>& hero = tables.heroes[*timer.fireResultId];
        // A hero is named only if the timer also carries a result value. With hero id 7 and value
        // 3 the text gets the hero's name; with hero id 7 and no value it stays empty.
        const bool hasNewTierOrRank = timer.fireResultValue.has_value();
        return hero && hasNewTierOrRank ? HeroExtension::GetName(*hero) : std::string();
    }
    default: return {};
    }
}

// Tests whether a value is present, not whether it is zero, so a value of 0 is still formatted.
std::string TimerStringUtils::GetResultValue(const TimerBase& timer) {
    return timer.fireResultValue ? LocalizationUtility::FormatDecimal(*timer.fireResultValue) : std::string();
}

// Goes from the specific to the general. For a RESEARCH timer with scope type 5, it takes the
// entry for 5 under RESEARCH, else the default of RESEARCH, and the overall default only if
// RESEARCH has no entry at all. The result refers into this object, so it must not outlive it.
const TimerDisplaySetting::DisplaySetting& TimerDisplaySetting::GetDisplaySetting(TimerType timerType,
                                                                                  std::optional<int> scopeType) const {
    const ScopeTypeDisplaySetting* typeSetting = timerTypeDisplaySettings.Find(timerType);
    if (!typeSetting)
        return defaultDisplaySetting;
    // A missing scope type is looked up as -1, so data can give such timers their own texts
    // instead of the default of their type.
    const DisplaySetting* scopeSetting = typeSetting->scopeTypeDisplaySettings.Find(scopeType.value_or(noScopeType));
    return scopeSetting ? *scopeSetting : typeSetting->defaultDisplaySetting;
}

std::string TimerDisplaySetting::GetTitle(const TimerBase& timer) const {
    return FormatTimerText(GetDisplaySetting(timer.timerType, timer.scopeType).titleFormat, timer);
}

std::string TimerDisplaySetting::GetDescription(const TimerBase& timer) const {
    return FormatTimerText(GetDisplaySetting(timer.timerType, timer.scopeType).descriptionFormat, timer);
}

// The temporary record lives until the whole expression is done, and the text is returned by
// value, so nothing refers to the record afterwards.
std::string TimerDisplaySetting::GetTitle(const AbstractTimerTracker& tracker) const {
    return GetTitle(*RecordOf(tracker));
}

std::string TimerDisplaySetting::GetDescription(const AbstractTimerTracker& tracker) const {
    return GetDescription(*RecordOf(tracker));
}

// These strings are the names that data uses for the fields. Renaming one means changing the data
// as well.
void TimerDisplaySetting::DisplaySetting::Describe(Fields<DisplaySetting>& fields) {
    fields.Add("title", &DisplaySetting::titleFormat).Add("description", &DisplaySetting::descriptionFormat);
}

void TimerDisplaySetting::ScopeTypeDisplaySetting::Describe(Fields<ScopeTypeDisplaySetting>& fields) {
    fields.Add("scopeTypes", &ScopeTypeDisplaySetting::scopeTypeDisplaySettings)
        .Add("default", &ScopeTypeDisplaySetting::defaultDisplaySetting);
}

void TimerDisplaySetting::Describe(Fields<TimerDisplaySetting>& fields) {
    fields.Add("timerTypes", &TimerDisplaySetting::timerTypeDisplaySettings)
        .Add("default", &TimerDisplaySetting::defaultDisplaySetting);
}

const Registration timerDisplaySetting([](TypeRegistry& types) { types.Add<TimerDisplaySetting>(); });

} // namespace Pellory
