#include "game/minigame/model/streamer_settings.h"

#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/core/stores/preference_store.h"
#include "game/inventory/model/inventory_api.h"
#include "game/inventory/model/item_store.h"
#include "runtime/console.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {

void StreamerSettings::Describe(Fields<StreamerSettings>& fields) {
    fields.Add("defaultItems", &StreamerSettings::defaultItems).Add("levels", &StreamerSettings::levels);
}

void StreamerSettings::Initialize() {
    const bool isFirstCall = !shippedLevelsCount;
    if (isFirstCall) {
        shippedLevelsCount = LevelsCount();
        LoadSavedLevels();
    }
    for (const Ref<Level>& level : levels) {
        ValidateItems(level->items);
        level->Initialize();
    }
}

void StreamerSettings::LoadSavedLevels() {
    const auto data = PreferenceStore::Instance().MiniGameData();
    const std::string text = data ? data->Get(EnumName(Type())) : std::string();
    if (text.empty())
        return;
    // `RunAndLogErrors` returns false if its function throws.
    ListRef savedLevels;
    const bool isList = RunAndLogErrors(this, [&] { savedLevels = Json::Parse(text).AsList(); });
    // Treats the text as one level that can't be read, so that it isn't lost when the levels are saved.
    if (!isList)
        savedLevels.Add(text);
    for (const Value& level : savedLevels) {
        const bool isRead = RunAndLogErrors(this, [&] { levels.push_back(LevelFrom(level)); });
        if (!isRead)
            unreadableLevels.Add(level);
    }
}

void StreamerSettings::Save() const {
    const ListRef levelsToSave;
    for (int index = 0; index < LevelsCount(); ++index) {
        if (!IsShipped(index))
            levelsToSave.Add(ToValue(levels[index]));
    }
    // Saves these levels again unchanged, so that they aren't lost.
    for (const Value& level : unreadableLevels)
        levelsToSave.Add(level);
    auto data = PreferenceStore::Instance().MiniGameData().value_or(Dictionary<std::string, std::string>());
    data[EnumName(Type())] = Json::Write(levelsToSave);
    PreferenceStore::Instance().SetMiniGameData(data);
}

void StreamerSettings::AddLevel(const Ref<Level>& level) {
    ValidateItems(level->items);
    level->Initialize();
    levels.push_back(level);
}

std::string StreamerSettings::WriteLevel(const Level& level) {
    return Json::Write(ToValue(level));
}

Ref<StreamerSettings::Level> StreamerSettings::ReadLevel(std::string_view text) {
    return LevelFrom(Json::Parse(text));
}

Ref<StreamerSettings::Level> StreamerSettings::LevelFrom(const Value& data) {
    if (!data.IsDictionary())
        throw DataError("not a level");
    return FromValue<Ref<Level>>(data);
}

void StreamerSettings::ValidateItems(Items& items) const {
    // Adds the missing items, and the pictures, which the JSON of a level doesn't contain.
    for (const Ref<Item>& defaultItem : defaultItems) {
        Ref<Item> item = GetItemWithType(items, defaultItem->type);
        if (!item)
            item = items.emplace_back(New<Item>(*defaultItem));
        item->sprite = defaultItem->sprite;
    }
}

Ref<StreamerSettings::Item> StreamerSettings::GetItemWithType(const Items& items, Streamer::ItemType type) {
    const auto item = std::ranges::find(items, type, [](const Ref<Item>& candidate) { return candidate->type; });
    return item != items.end() ? *item : nullptr;
}

bool StreamerSettings::IsCompleted(int levelIndex) const {
    // The shipped levels share one counter of wins. So this assumes that they are won in their order.
    const Ref<UserCounterUnit> wins = GetCounterUnitFromLevel(levelIndex);
    return wins && wins->count > levelIndex;
}

Ref<UserCounterUnit> StreamerSettings::GetCounterUnitFromLevel(int levelIndex) const {
    return HasLevel(levelIndex) ? GetCounterUnit(levels[levelIndex]->winStateCounterUnitId) : nullptr;
}

Ref<UserCounterUnit> StreamerSettings::GetCounterUnit(int counterUnitId) {
    return ItemStore::Instance().userItems.Get(counterUnitId);
}

void StreamerSettings::CompleteLevel(bool won, int levelIndex, const Completion<>& onCounted) {
    const Callback<> notifyObservers{this, [this, won, onCounted] {
                                         (won ? OnLevelWon : OnLevelFailed).InvokeAndLogErrors();
                                         onCounted();
                                     }};
    if (!HasLevel(levelIndex))
        return notifyObservers();
    const Ref<Level> level = levels[levelIndex];
    // The server counts runs and wins separately, by two kinds of items.
    CountRun(level->completeCounterUnitId, {this, [this, won, level, notifyObservers] {
                                                if (won)
                                                    CountRun(level->winStateCounterUnitId, notifyObservers);
                                                else
                                                    notifyObservers();
                                            }});
}

/// The player "buys" the item for free. The player's claim of the rewards waits for `onDone`.
void StreamerSettings::CountRun(int counterUnitId, const Callback<>& onDone) const {
    // The level has no such item, for example because it was created in the editor.
    if (counterUnitId == 0)
        return onDone();
    ItemAPI::PurchaseItemsWithPoints(
        counterUnitId, /*amount=*/1, [onDone](const Value&) { onDone(); },
        [onDone](const Value& data, const std::string& message) {
            onDone();
            GetPlayerFacingFailureCallback()(data, message);
        });
}

const Registration streamerSettings([](TypeRegistry& types) { types.Add<StreamerSettings>(); });

} // namespace Pellory
