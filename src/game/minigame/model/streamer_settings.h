#pragma once

#include "engine/assets/asset.h"
#include "game/minigame/model/level.h"
#include "runtime/value.h"

namespace Pellory {

struct UserCounterUnit;

/// The settings of one kind of mini game. All screens of the mini game use the same object, so a change by one screen
/// applies to all of them.
struct MiniGameSettings : Asset {
    virtual MiniGameType Type() const = 0;
    virtual int LevelsCount() const = 0;
    /// Prepares the levels. Every screen that plays or edits levels must call this first.
    virtual void Initialize() = 0;

    /// The index of the level chosen on the level selection or in the editor. After a won run, the next level is
    /// chosen, if there is one.
    int selectedLevel = 0;
};

/// The levels of the streamer game: first the shipped ones, then those that were created on this device.
class StreamerSettings final : public MiniGameSettings {
public:
    using Item = Streamer::Item;
    using Level = Streamer::Level;
    using Items = std::vector<Ref<Item>>;

    MiniGameType Type() const override { return MiniGameType::STREAMER; }
    int LevelsCount() const override { return static_cast<int>(levels.size()); }
    void Initialize() override;

    void AddLevel(const Ref<Level>& level);
    /// Whether the level is shipped with the game. Such a level can't be deleted.
    bool IsShipped(int levelIndex) const { return levelIndex < shippedLevelsCount.value_or(INT_MAX); }
    /// Saves the levels that were created on this device.
    void Save() const;

    // This and the next function convert a level to the text by which designers exchange levels, and back. `ReadLevel`
    // throws a `DataError` if the text isn't a level.
    static std::string WriteLevel(const Level& level);
    static Ref<Level> ReadLevel(std::string_view text);

    /// Adds a copy of each default item whose type is missing in `items`. Then copies the picture of each default item
    /// to the item of the same type.
    void ValidateItems(Items& items) const;
    static Ref<Item> GetItemWithType(const Items& items, Streamer::ItemType type);

    /// Whether the player has won often enough to complete this level. All shipped levels share one counter of wins, so
    /// the level with index 2 is completed by the third win.
    bool IsCompleted(int levelIndex) const;
    Ref<UserCounterUnit> GetCounterUnitFromLevel(int levelIndex) const;
    static Ref<UserCounterUnit> GetCounterUnit(int counterUnitId);

    /// Reports a finished run to the server, which counts it. Then invokes `OnLevelWon` or `OnLevelFailed`, and
    /// `onCounted`, even if the server has refused.
    void CompleteLevel(bool won, int levelIndex, const Completion<>& onCounted = {});

    static void Describe(Fields<StreamerSettings>& fields);

    /// One item of each type, with its picture.
    Items defaultItems;
    std::vector<Ref<Level>> levels;

    Event<> OnLevelWon;
    Event<> OnLevelFailed;

private:
    /// Counts a finished or won run of a level. The server keeps the count as an inventory item, so this asks for one
    /// more of the item `counterUnitId`. `onDone` also runs if the server refuses.
    void CountRun(int counterUnitId, const Callback<>& onDone) const;
    void LoadSavedLevels();
    static Ref<Level> LevelFrom(const Value& data);
    bool HasLevel(int levelIndex) const { return levelIndex >= 0 && levelIndex < LevelsCount(); }

    /// The number of shipped levels. Null before the first call of `Initialize`.
    std::optional<int> shippedLevelsCount;
    /// The saved levels that couldn't be read. `Save` writes them again unchanged, so that they aren't lost.
    ListRef unreadableLevels;
};

} // namespace Pellory
