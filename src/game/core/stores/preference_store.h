/*
 * Gives typed access to small values that the base store keeps on the device under text keys. The
 * constructor loads each key, most with a default, and then brings the review slots to their
 * expected number. After that, getters read through the base class and setters write through it.
 * Volume changes take a longer path, which limits the amount and raises an event.
 */
#pragma once

#include "app/stores/base_preference_store.h"
#include "foundation/singletons/derived_singleton.h"
#include "runtime/event.h"

namespace Pellory {

/// The game's settings, and other small values that are stored on this device.
class PreferenceStore : public DerivedSingleton<PreferenceStore, BasePreferenceStore> {
public:
    // Used until the player has stored a volume. This is the top of the range from 0 to 1.
    static constexpr float DEFAULT_MASTER_VOLUME_AMOUNT = 1;
    static constexpr float DEFAULT_MUSIC_VOLUME_AMOUNT = 1;
    // The constructor brings the stored dictionary to this size. If there are too many dates, the
    // latest are kept and renamed: 50, 90, 70 and 60 become "Slot_0" = 90, "Slot_1" = 70 and
    // "Slot_2" = 60.
    static constexpr int EXPECTED_REVIEW_SLOT_COUNT = 3;

    // Loads the values before it corrects the slots, because the correction reads both the stored
    // slots and `LastReviewDate`.
    PreferenceStore();

    /// Volumes are from 0 to 1. `SetMasterVolumeAmount` and `SetMusicVolumeAmount` limit other values to this range.
    float MasterVolumeAmount() const { return GetFloat(KEY_MASTER_VOLUME_AMOUNT); }
    // The amount is limited before it is compared with the stored one. For example, 1.5 becomes 1,
    // and if 1 is already stored, nothing is written and no event is raised.
    void SetMasterVolumeAmount(float amount) { SetVolume(KEY_MASTER_VOLUME_AMOUNT, amount, MasterVolumeChanged); }
    float MusicVolumeAmount() const { return GetFloat(KEY_MUSIC_VOLUME_AMOUNT); }
    void SetMusicVolumeAmount(float amount) { SetVolume(KEY_MUSIC_VOLUME_AMOUNT, amount, MusicVolumeChanged); }

    // The result can be empty, so check it before use. Damaged data counts as missing when the
    // store is created.
    std::optional<Dictionary<std::string, std::string>> MiniGameData() const;
    void SetMiniGameData(const Dictionary<std::string, std::string>& data);

    /// The engine's version at the last run.
    std::optional<std::string> LastEngineVersion() const { return GetString(LAST_VANTLE_VERSION_KEY); }
    void SetLastEngineVersion(const std::string& version) { UpdateString(LAST_VANTLE_VERSION_KEY, version); }

    /// Whether the next start should delete the cached tables.
    bool MustClearTechTree() const { return GetBool(CLEAR_TECH_TREE_KEY); }
    void SetClearTechTree(bool clear) { UpdateBool(CLEAR_TECH_TREE_KEY, clear); }

    /// `LastReviewAskDate` and `LastReviewDate` are timestamps of the server.
    int64_t LastReviewAskDate() const { return GetLong(KEY_LAST_REVIEW_ASK_DATE); }
    void SetLastReviewAskDate(int64_t value) { UpdateLong(KEY_LAST_REVIEW_ASK_DATE, value); }
    int64_t LastReviewDate() const { return GetLong(KEY_LAST_REVIEW_DATE); }
    void SetLastReviewDate(int64_t value) { UpdateLong(KEY_LAST_REVIEW_DATE, value); }

    /// The server's timestamps of up to three reviews that the game has requested. The keys are "Slot_0" to "Slot_2",
    /// and an unused slot has the value 0.
    Dictionary<std::string, int64_t> ReviewSlots() const;
    // Stores the slots as they are given. Their number is only corrected in the constructor, so
    // callers must keep it themselves.
    void SetReviewSlots(const Dictionary<std::string, int64_t>& slots);
    // Reads the whole dictionary, changes one entry and writes everything back. The slot's name
    // isn't checked.
    void SetReviewSlot(std::string_view slot, int64_t value);

    int MinimapToggleFlags() const { return GetInt(KEY_MINIMAP_TOGGLE_FLAGS); }
    void SetMinimapToggleFlags(int value) { UpdateInt(KEY_MINIMAP_TOGGLE_FLAGS, value); }
    int MinimapSelectedInteriorCategory() const { return GetInt(KEY_MINIMAP_SELECTED_INTERIOR_CATEGORY); }
    void SetMinimapSelectedInteriorCategory(int value) { UpdateInt(KEY_MINIMAP_SELECTED_INTERIOR_CATEGORY, value); }
    float MinimapZoomRatio() const { return GetFloat(KEY_MINIMAP_ZOOM_RATIO); }
    // Unlike the volumes, the ratio is neither limited to a range nor announced by an event.
    void SetMinimapZoomRatio(float ratio) { UpdateFloat(KEY_MINIMAP_ZOOM_RATIO, ratio); }

    int LastCrossPromoIdViewed() const { return GetInt(KEY_LAST_CROSSPROMO_ID_VIEWED); }
    void SetLastCrossPromoIdViewed(int value) { UpdateInt(KEY_LAST_CROSSPROMO_ID_VIEWED, value); }
    int LastCrossPromoId() const { return GetInt(KEY_LAST_CROSSPROMO_ID); }
    void SetLastCrossPromoId(int value) { UpdateInt(KEY_LAST_CROSSPROMO_ID, value); }

    // Raised after the new amount is stored, with the limited amount as its argument. An observer
    // that calls the getter therefore sees the new volume.
    Event<float> MasterVolumeChanged;
    Event<float> MusicVolumeChanged;

private:
    // These texts identify the data that is already stored on devices. If one is changed, the old
    // value is no longer found.
    static constexpr std::string_view MINI_GAME_DATA = "mini_game_data";
    static constexpr std::string_view LAST_VANTLE_VERSION_KEY = "last_vantle_version";
    static constexpr std::string_view CLEAR_TECH_TREE_KEY = "clear_tech_tree";
    static constexpr std::string_view KEY_MASTER_VOLUME_AMOUNT = "masterVolume_amount";
    static constexpr std::string_view KEY_MUSIC_VOLUME_AMOUNT = "musicVolume_amount";
    static constexpr std::string_view KEY_REVIEW_SLOTS_DICTIONARY = "last_review_slots";
    static constexpr std::string_view KEY_MINIMAP_ZOOM_RATIO = "minimap_zoom_ratio";
    static constexpr std::string_view KEY_LAST_REVIEW_ASK_DATE = "last_review_ask_date";
    static constexpr std::string_view KEY_LAST_REVIEW_DATE = "last_review_date";
    static constexpr std::string_view KEY_MINIMAP_TOGGLE_FLAGS = "minimap_toggle_flags";
    static constexpr std::string_view KEY_MINIMAP_SELECTED_INTERIOR_CATEGORY = "minimap_selected_interior_category";
    static constexpr std::string_view KEY_LAST_CROSSPROMO_ID_VIEWED = "last_cross_promo_id_viewed";
    static constexpr std::string_view KEY_LAST_CROSSPROMO_ID = "last_cross_promo_id";

    // The body is in the source file, so only code there can instantiate this template.
    template <class V>
    void InitializeMap(std::string_view key);
    void SetVolume(std::string_view key, float amount, const Event<float>& changed);
    // If there are no slots and the last review date is 500, the result is "Slot_0" = 500,
    // "Slot_1" = 0 and "Slot_2" = 0.
    void CorrectReviewSlotCount();
};

} // namespace Pellory
