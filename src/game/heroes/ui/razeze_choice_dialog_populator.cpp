/*
 * Runs a dialog in which the player compares two configured heroes, selects one and confirms.
 * `StartRuntimePopulating` builds a dictionary for each hero and closes the view if the
 * configuration is unusable. `OnHeroSelection` then changes these shared dictionaries and
 * remembers the hero type, which `ConfirmHeroSelection` sends to the hero service. The selection
 * outlives a repopulation, so it can be applied again to the new dictionaries.
 */
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "foundation/logging/logging.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/stores/config_store.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Lets the player pick one of two heroes to begin with.
class RazezeChoiceDialogPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<RazezeChoiceDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    std::optional<DictionaryRef> PopulateHero(int choice) const;
    void OnHeroSelection(int choice);
    void ConfirmHeroSelection();

    Handle<SceneNode> avatarA;
    Handle<SceneNode> avatarB;
    float animDuration = 0.2f;
    float scaleAmount = 0.15f;

    DictionaryRef heroChoiceA;
    DictionaryRef heroChoiceB;
    // Empty until the first pick. It holds the hero type and not the index, so it can be compared
    // with the configured choices when the dialog is populated again.
    std::optional<int> selectedHeroType;
};

const std::vector<int>& Choices() {
    return ConfigStore::Config().startingHeroChoices;
}

} // namespace

void RazezeChoiceDialogPopulator::RuntimeInitialize() {
    AddCallback("on_select", &RazezeChoiceDialogPopulator::OnHeroSelection);
    AddCallback("on_next", &RazezeChoiceDialogPopulator::ConfirmHeroSelection);
}

void RazezeChoiceDialogPopulator::StartRuntimePopulating() {
    widgetData["selected_razeze_name_text"] = "";
    widgetData["selected_razeze_avatar_address"] = "";
    // `PopulateHero` reads the entries 0 and 1 with `at`, which throws if they don't exist.
    // Entries after the second are ignored.
    if (Choices().size() < 2) {
        Logging::LogError("Not enough starting hero choices.");
        return DismissView();
    }
    const auto first = PopulateHero(/*choice=*/0);
    const auto second = PopulateHero(/*choice=*/1);
    if (!first || !second) {
        Logging::LogError("Invalid starting hero");
        return DismissView();
    }
    // The widget data refers to the same dictionaries, so `OnHeroSelection` can change them later.
    heroChoiceA = *first;
    heroChoiceB = *second;
    widgetData["choice_a"] = heroChoiceA;
    widgetData["choice_b"] = heroChoiceB;
    const bool ownsBoth = heroChoiceA["lives_here"].As<bool>() && heroChoiceB["lives_here"].As<bool>();
    widgetData["both_live_here"] = ownsBoth;
    // This must come before the loop below, because `OnHeroSelection` sets it to true again for a
    // restored choice.
    widgetData["is_choice_made"] = false;
    // Restores the player's choice when the dialog is shown again, for example after another popup has covered it.
    for (const int choice : {0, 1}) {
        // An empty selection equals no hero type, so nothing is selected when the dialog first
        // opens.
        if (selectedHeroType == Choices()[choice])
            OnHeroSelection(choice);
    }
    SetDirty();
}

// Returns nothing if the tables lack the hero. The index is stored in "hero_selection_args", and
// it is the same 0 or 1 that `OnHeroSelection` expects.
std::optional<DictionaryRef> RazezeChoiceDialogPopulator::PopulateHero(int choice) const {
    const Ref<Hero> hero = HeroService::GetHeroTechTree(Choices().at(choice));
    if (!hero)
        return std::nullopt;
    const bool isHired = HeroStoreUtils::GetHiredHeroes().Contains(hero->heroType);
    // "lives_here" doesn't depend on whether the hero has a room.
    return DictionaryRef{{"hero_selection_args", ListRef{choice}},
                         {"is_selected", false},
                         {"lives_here", isHired},
                         {"razeze_name_text", HeroExtension::GetName(*hero)},
                         {"razeze_description_text", hero->description},
                         {"razeze_avatar_address", HeroExtension::GetDisplayAsset(*hero)}};
}

// Also runs while the dialog is being populated, so both hero dictionaries must be filled before
// it is called.
void RazezeChoiceDialogPopulator::OnHeroSelection(int choice) {
    const bool isFirst = choice == 0;
    const DictionaryRef& chosen = isFirst ? heroChoiceA : heroChoiceB;
    selectedHeroType = Choices().at(choice);
    widgetData["is_choice_made"] = true;
    widgetData["selected_razeze_name_text"] = chosen["razeze_name_text"];
    widgetData["selected_razeze_avatar_address"] = chosen["razeze_avatar_address"];
    heroChoiceA["is_selected"] = isFirst;
    heroChoiceB["is_selected"] = !isFirst;
    // With the default `scaleAmount` of 0.15, the chosen avatar goes to 1.15 and the other to
    // 0.85. The targets are absolute, so switching back and forth doesn't add up.
    Tweens::Scale(*avatarA, isFirst ? 1 + scaleAmount : 1 - scaleAmount, animDuration);
    Tweens::Scale(*avatarB, isFirst ? 1 - scaleAmount : 1 + scaleAmount, animDuration);
    SetDirty();
}

void RazezeChoiceDialogPopulator::ConfirmHeroSelection() {
    if (!selectedHeroType)
        return Logging::LogError("The starting razeze is not selected.");
    // The sound and the dismissal wait for this callback, so the dialog isn't closed right after
    // the request.
    const auto onChosen = [this] {
        AudioController::Play("stinger.razeze.choose");
        DismissView();
    };
    UIHeroService::ChooseStartingHero(*selectedHeroType, {this, onChosen});
}

// Lists just the avatars and the animation settings. The hero dictionaries and the selection are
// left out, since they are set while the dialog runs.
void RazezeChoiceDialogPopulator::Describe(Fields<RazezeChoiceDialogPopulator>& fields) {
    using Self = RazezeChoiceDialogPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("avatarA", &Self::avatarA)
        .Add("avatarB", &Self::avatarB)
        .Add("animDuration", &Self::animDuration)
        .Add("scaleAmount", &Self::scaleAmount);
}

// The class is in an unnamed namespace, so other files can't name it. It is made known through the
// type registry instead.
const Registration razezeChoiceDialogPopulator([](TypeRegistry& types) { types.Add<RazezeChoiceDialogPopulator>(); });

} // namespace Pellory
