/*
 * Fills two dropdowns from the settings of the mini games, and opens the launcher's view with the
 * chosen type and level. `currentSettings` connects the parts: `StartRuntimePopulating` sets it,
 * the dropdown handlers change it or its `selectedLevel`, and the `on_start` callback reads the
 * type and the level from it. Arguments bypass the dropdowns, because `RuntimeSetup` passes them
 * straight to `StartMiniGame`.
 */
#include "engine/controls/dropdown.h"
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/minigame/model/streamer_settings.h"
#include "game/minigame/ui/mini_game_launcher_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Lets a designer choose any level and play it. If the view's arguments contain a type of game and a level, this level
/// starts immediately.
class MiniGameSelectLevelPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<MiniGameSelectLevelPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    Ref<MiniGameSettings> GetMiniGameSettings(MiniGameType type) const;
    void UpdateDropdowns();
    static void SetupDropdown(Dropdown& dropdown, const std::vector<std::string>& options, int selected);
    void OnGameUpdated(int index);
    void OnLevelUpdated(int index);
    void StartMiniGame(MiniGameType type, int level);

    ViewLayerPair miniGameViewPair;
    ViewLayerPair editorViewPair;
    Handle<Dropdown> gameTypeDropdown;
    Handle<Dropdown> selectedLevelDropdown;
    std::vector<Ref<StreamerSettings>> gameSettings;
    MiniGameType defaultGameType = MiniGameType::STREAMER;
    Ref<MiniGameSettings> currentSettings;
};

} // namespace

void MiniGameSelectLevelPopulator::Describe(Fields<MiniGameSelectLevelPopulator>& fields) {
    using Self = MiniGameSelectLevelPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("launcher", &Self::miniGameViewPair)
        .Add("editor", &Self::editorViewPair)
        .Add("games", &Self::gameTypeDropdown)
        .Add("levels", &Self::selectedLevelDropdown)
        .Add("settings", &Self::gameSettings);
}

void MiniGameSelectLevelPopulator::RuntimeInitialize() {
    // Reads the settings when the callback runs, not when it is added, so the latest choice
    // counts. `currentSettings` is first set in `StartRuntimePopulating`.
    AddCallback("on_start", [this] { StartMiniGame(currentSettings->Type(), currentSettings->selectedLevel); });
    // Closes this view, because it wouldn't show the changes made in the editor.
    AddCallback("on_edit", [this] {
        DismissView();
        ViewManager::Instance().PresentView(editorViewPair);
    });
    gameTypeDropdown->onValueChanged.Add({this, &MiniGameSelectLevelPopulator::OnGameUpdated});
    selectedLevelDropdown->onValueChanged.Add({this, &MiniGameSelectLevelPopulator::OnLevelUpdated});
}

void MiniGameSelectLevelPopulator::RuntimeSetup(const ListRef& args) {
    // A list that isn't empty must hold both values, the type first and then the level.
    if (!args.IsEmpty())
        StartMiniGame(args.Get(0).As<MiniGameType>(), args.Get(1).As<int>());
}

void MiniGameSelectLevelPopulator::StartRuntimePopulating() {
    // `gameSettings` needs an entry of the default type, because the result is used here without a
    // check for null.
    currentSettings = GetMiniGameSettings(defaultGameType);
    currentSettings->Initialize();
    UpdateDropdowns();
}

// Returns the first match, or null if no settings have this type.
Ref<MiniGameSettings> MiniGameSelectLevelPopulator::GetMiniGameSettings(MiniGameType type) const {
    const auto settings =
        std::ranges::find(gameSettings, type, [](const auto& candidate) { return candidate->Type(); });
    return settings != gameSettings.end() ? *settings : nullptr;
}

void MiniGameSelectLevelPopulator::UpdateDropdowns() {
    std::vector<std::string> games;
    const EnumNames& gameTypes = NamesOf(MiniGameType());
    for (const EnumNames::Member& member : gameTypes.Members())
        games.push_back(member.name);
    std::vector<std::string> levels;
    // The levels are listed from 0, so a position in the dropdown is the level itself. With three
    // levels, the options are `Level 0` to `Level 2`.
    for (int level = 0; level < currentSettings->LevelsCount(); ++level)
        levels.push_back(Format(LocalizedString("Level {0}"), level));
    // The types are numbered from 0, so the number of a type is also its index in the dropdown.
    SetupDropdown(*gameTypeDropdown, games, static_cast<int>(currentSettings->Type()));
    SetupDropdown(*selectedLevelDropdown, levels, currentSettings->selectedLevel);
}

void MiniGameSelectLevelPopulator::SetupDropdown(Dropdown& dropdown, const std::vector<std::string>& options,
                                                 int selected) {
    // The options come first, since `selected` is a position in the new list. Setting the value
    // without a notification keeps `OnLevelUpdated`, which gets here through `UpdateDropdowns`,
    // from being called again.
    dropdown.SetOptions(options);
    dropdown.SetValueWithoutNotify(selected);
}

void MiniGameSelectLevelPopulator::OnGameUpdated(int index) {
    // The dropdown lists the names of the enum, whether or not a type has settings. Choosing a
    // type without settings falls back to the default type.
    const Ref<MiniGameSettings> chosen = GetMiniGameSettings(static_cast<MiniGameType>(index));
    currentSettings = chosen ? chosen : GetMiniGameSettings(defaultGameType);
}

void MiniGameSelectLevelPopulator::OnLevelUpdated(int index) {
    currentSettings->selectedLevel = index;
    UpdateDropdowns();
}

void MiniGameSelectLevelPopulator::StartMiniGame(MiniGameType type, int level) {
    DismissView();
    ViewManager::Instance().PresentView(miniGameViewPair, MiniGameLauncherPopulator::BuildArgs(type, level));
}

const Registration miniGameSelectLevelPopulator([](TypeRegistry& types) { types.Add<MiniGameSelectLevelPopulator>(); });

} // namespace Pellory
