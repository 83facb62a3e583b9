#include "game/core/stores/preference_store.h"

#include "foundation/logging/logging.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Pellory {
namespace {

/// The times at which the game has requested a review in the app store, or 0. The names of the slots have no meaning.
using ReviewDatesBySlot = Dictionary<std::string, int64_t>;

std::string SlotName(int index) {
    return Format("Slot_{0}", index);
}

/// Returns the latest `count` dates, in the first slots. `slots` must contain at least as many.
ReviewDatesBySlot KeepLatestReviewDates(const ReviewDatesBySlot& slots, int count) {
    std::vector<int64_t> dates = slots.Values();
    std::ranges::sort(dates, std::greater());
    ReviewDatesBySlot latest;
    for (int i = 0; i < count; ++i)
        latest.Add(SlotName(i), dates.at(i));
    return latest;
}

} // namespace

PreferenceStore::PreferenceStore() {
    InitializeMap<std::string>(MINI_GAME_DATA);
    InitializeMap<int64_t>(KEY_REVIEW_SLOTS_DICTIONARY);
    // "Vantle" is the engine.
    InitializeStringCache(LAST_VANTLE_VERSION_KEY);
    InitializeBoolCache(CLEAR_TECH_TREE_KEY, /*defaultValue=*/false);
    InitializeFloatCache(KEY_MASTER_VOLUME_AMOUNT, DEFAULT_MASTER_VOLUME_AMOUNT);
    InitializeFloatCache(KEY_MUSIC_VOLUME_AMOUNT, DEFAULT_MUSIC_VOLUME_AMOUNT);
    InitializeFloatCache(KEY_MINIMAP_ZOOM_RATIO, 0);
    for (const std::string_view key :
         {KEY_LAST_REVIEW_ASK_DATE, KEY_LAST_REVIEW_DATE, KEY_MINIMAP_TOGGLE_FLAGS,
          KEY_MINIMAP_SELECTED_INTERIOR_CATEGORY, KEY_LAST_CROSSPROMO_ID_VIEWED, KEY_LAST_CROSSPROMO_ID})
        InitializeIntCache(key, 0);
    // There may be no slots yet, or an earlier build may have stored another number of them.
    CorrectReviewSlotCount();
}

// Loads a dictionary from the preferences. A damaged one counts as missing, because an exception here would keep the
// game from starting.
template <class V>
void PreferenceStore::InitializeMap(std::string_view key) {
    try {
        InitializeDictCache<std::string, V>(key);
    } catch (const DataError& error) {
        Logging::LogWarning("Ignoring a damaged preference: {0}", error.what());
    }
}

std::optional<Dictionary<std::string, std::string>> PreferenceStore::MiniGameData() const {
    return GetDict<std::string, std::string>(MINI_GAME_DATA);
}

void PreferenceStore::SetMiniGameData(const Dictionary<std::string, std::string>& data) {
    UpdateDict(MINI_GAME_DATA, data);
}

void PreferenceStore::SetVolume(std::string_view key, float amount, const Event<float>& changed) {
    amount = Clamp01(amount);
    if (amount == GetFloat(key))
        return;
    UpdateFloat(key, amount);
    changed.Invoke(amount);
}

ReviewDatesBySlot PreferenceStore::ReviewSlots() const {
    return GetDict<std::string, int64_t>(KEY_REVIEW_SLOTS_DICTIONARY).value_or(ReviewDatesBySlot());
}

void PreferenceStore::SetReviewSlots(const ReviewDatesBySlot& slots) {
    UpdateDict(KEY_REVIEW_SLOTS_DICTIONARY, slots);
}

void PreferenceStore::SetReviewSlot(std::string_view slot, int64_t value) {
    ReviewDatesBySlot slots = ReviewSlots();
    slots.Set(slot, value);
    SetReviewSlots(slots);
}

void PreferenceStore::CorrectReviewSlotCount() {
    ReviewDatesBySlot slots = ReviewSlots();
    if (slots.Count() == EXPECTED_REVIEW_SLOT_COUNT)
        return;
    if (slots.Count() > EXPECTED_REVIEW_SLOT_COUNT)
        slots = KeepLatestReviewDates(slots, EXPECTED_REVIEW_SLOT_COUNT);
    // Each slot contains the date of a review that the game has requested, or 0. Earlier builds may have stored only
    // the latest date, which then goes into the first slot.
    if (slots.IsEmpty())
        slots.Add(SlotName(0), LastReviewDate());
    // Normally, the numbers go on after the existing slots. If one of them is already taken, `%` also tries lower ones.
    for (int i = slots.Count(); slots.Count() < EXPECTED_REVIEW_SLOT_COUNT; ++i)
        slots.TryAdd(SlotName(i % EXPECTED_REVIEW_SLOT_COUNT), /*value=*/0);
    SetReviewSlots(slots);
}

} // namespace Pellory
