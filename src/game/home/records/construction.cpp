/*
 * Compares running constructions and explorations by content, and names their fields for `Fields`.
 * Both comparisons share one check of the timer.
 */
#include "game/home/records/construction.h"

#include "runtime/equality.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

// A template, because the two records have the same timer fields but no common base that declares
// them.
template <class Timer>
bool HaveSameTimer(const Timer& a, const Timer& b) {
    return a.startDate == b.startDate && a.completionDate == b.completionDate && a.helpRequested == b.helpRequested &&
           a.rewardedVideoWatchCount == b.rewardedVideoWatchCount;
}

} // namespace

bool Construction::Equals(const Object& other) const {
    const auto* that = dynamic_cast<const Construction*>(&other);
    // The cast gives null for an object of another class, which then counts as different.
    return that && HaveSameTimer(*this, *that) && levelRegenUnitId == that->levelRegenUnitId && level == that->level;
}

int32_t Construction::GetHashCode() const {
    // `Equals` compares all three of these fields, so equal constructions have equal hashes.
    // Adding `landId` here would break that.
    return CombineHashes(startDate, levelRegenUnitId, level);
}

void Construction::Describe(Fields<Construction>& fields) {
    fields.Add("start_date", &Construction::startDate)
        .Add("completion_date", &Construction::completionDate)
        .Add("help_requested", &Construction::helpRequested)
        .Add("rewarded_video_watch_count", &Construction::rewardedVideoWatchCount)
        .Add("land_id", &Construction::landId)
        .Add("level_regen_unit_id", &Construction::levelRegenUnitId)
        .Add("level", &Construction::level);
}

void Exploration::Describe(Fields<Exploration>& fields) {
    fields.Add("start_date", &Exploration::startDate)
        .Add("completion_date", &Exploration::completionDate)
        .Add("help_requested", &Exploration::helpRequested)
        .Add("rewarded_video_watch_count", &Exploration::rewardedVideoWatchCount)
        .Add("land_id", &Exploration::landId);
}

bool ExplorationExtension::Equals(const Exploration& exploration, const Ref<Exploration>& other) {
    // A null `other` counts as different. `Exploration` doesn't override `Equals` itself, so
    // comparing by content needs this function.
    return other && HaveSameTimer(exploration, *other);
}

} // namespace Pellory
