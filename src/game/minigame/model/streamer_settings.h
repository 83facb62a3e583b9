#pragma once

#include "engine/assets/asset.h"
#include "game/minigame/model/level.h"
#include "runtime/value.h"

namespace Pellory {

struct UserCounterUnit;

/// One kind of mini game. All its screens share the one asset.
struct MiniGameSettings : Asset {
    virtual MiniGameType Type() const = 0;
    virtual int LevelsCount() const = 0;
    /// To be called by every screen that opens.
    virtual void Initialize() = 0;

    /// Chosen on the level select or in the editor, and moved on by a win.
    int selectedLevel = 0;
};

/// The streamer game's levels: those that are shipped, and behind them those that were made on this device.
class StreamerSettings final : public MiniGameSettings {
public:
    using Item = Streamer::Item;
    using Level = Streamer::Level;
    using Items = std::vector<Ref<Item>>;

    MiniGameType Type() const override { return MiniGameType::STREAMER; }
    int LevelsCount() const override { return static_cast<int>(levels.size()); }
    void Initialize() override;

    void AddLevel(const Ref<Level>& level);
    /// Whether `levels` has it from the start. Such a level cannot be deleted.
    bool IsShipped(int levelIndex) const { return levelIndex < originalLevels.value_or(INT_MAX); }
    /// Keeps the levels that were made here.
    void Save() const;

    // A level in the form in which designers hand it on. Reading one throws a `DataError` for anything else.
    static std::string WriteLevel(const Level& level);
    static Ref<Level> ReadLevel(std::string_view text);

    /// Gives `items` one of each default kind, and their pictures.
    void ValidateItems(Items& items) const;
    static Ref<Item> GetItemWithType(const Items& items, Streamer::ItemType type);

    /// The wins of all levels are counted together, so level 2 is completed by the third.
    bool IsCompleted(int levelIndex) const;
    Ref<UserCounterUnit> GetCounterUnitFromLevel(int levelIndex) const;
    static Ref<UserCounterUnit> GetCounterUnit(int counterUnitId);

    /// Counts a run that was played to its end, and then announces how it ended.
    void CompleteLevel(bool won, int levelIndex, const Completion<>& onCounted = {});

    static void Describe(Fields<StreamerSettings>& fields);

    /// One of each kind, with its picture.
    Items defaultItems;
    std::vector<Ref<Level>> levels;

    Event<> OnLevelWon;
    Event<> OnLevelFailed;

private:
    /// `onDone` runs whether or not it was granted.
    void PurchaseItem(int counterUnitId, const Callback<>& onDone) const;
    void LoadSavedLevels();
    static Ref<Level> LevelFrom(const Value& data);
    bool HasLevel(int levelIndex) const { return levelIndex >= 0 && levelIndex < LevelsCount(); }

    /// How many were shipped; unknown before the first initialisation.
    std::optional<int> originalLevels;
    /// What was saved but can't be read here. It is saved again with the others.
    ValueList unreadLevels;
};

} // namespace Pellory
