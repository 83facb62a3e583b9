/*
 * Shows the carousel of hero pages and holds the state that the pages share: the heroes' models,
 * the background and the navigation buttons. `StartRuntimePopulating` makes a cell for each hero
 * type and hands it this object as `IRazezeContentState`. A routine then waits for the grid to
 * have its cells and jumps to the chosen hero. While a jump runs, only that hero's model may be
 * created. Registered handlers are notified when the jump ends and when a model arrives, which are
 * the moments to ask again.
 */
#include "engine/canvas/canvas_group.h"
#include "engine/controls/recycling_scroller.h"
#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "engine/render/sprite.h"
#include "game/common/characters/conversation_closeup_actor.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/heroes/model/hero_roster.h"
#include "game/heroes/scene/i_razeze_content_state.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "game/home/scene/canvas_razeze_background_controller.h"
#include "observation/simple_observable.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"

#include <algorithm>

namespace Pellory {
namespace {

/// A carousel with a page for each valid hero type. It takes the same arguments as `RazezeDetailPopulator`, and opens
/// at the page of the hero whom they name.
class RazezeDetailListPopulator final : public ViewWidgetPopulator, public IRazezeContentState {
public:
    ViewController& GetMainViewController() override { return *GetViewController(); }

    // Only stores the type. The carousel doesn't move until `JumpToRazezeCell` is called.
    void SetHeroType(int value) override { heroType = value; }
    void JumpToRazezeCell() override;

    void SetupCanvas(const Handle<Camera>& camera) override;
    void SetBackground(const Ref<Sprite>& sprite) override;
    void SetBackgroundActive(bool active) override;

    // A jump can pass other heroes' pages, which shouldn't create models on the way. If the target
    // is type 7, type 5 is refused until `OnJumpComplete`.
    bool CanCreateCharacter(int type) const override { return !isJumping || type == heroType; }
    // Also true while the model is loading, because its entry already exists with a null handle. A
    // caller that needs the model itself has to check the result of `GetActorCharacter`.
    bool IsCharacterCreated(int type) const override { return actorCharacters.Contains(type); }
    Handle<ConversationCloseupActor> GetActorCharacter(int type) const override { return actorCharacters.Get(type); }
    void AddActorCharacter(int type, const Handle<ConversationCloseupActor>& actor) override;
    // The notification doesn't say which hero it concerns, so a handler has to look up its own
    // hero again.
    void AddModelAvailableHandler(const Callback<>& handler) override { characterHandlers.Observe(handler); }

    void ShowNavigationButtons() override { ShowNavigationButtons(true); }
    void HideNavigationButtons() override { ShowNavigationButtons(false); }

    static void Describe(Fields<RazezeDetailListPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;
    void OnDestroy() override;

private:
    Routine WaitForCellsAndJumpToHero();
    void OnJumpComplete();
    void ShowNavigationButtons(bool shown);

    Ref<RazezeDetailData> detailData;
    Ref<CanvasRazezeBackgroundController> backgroundTemplate;
    Handle<EnhancedGridWidget> grid;
    Handle<CanvasGroup> navigationButtonsCanvasGroup;

    // Its node lies outside this view, so this object has to destroy it explicitly.
    Handle<CanvasRazezeBackgroundController> background;
    int heroType = 0;
    /// The hero type of each cell.
    std::vector<int> heroTypes;
    /// Maps hero types to the heroes' 3D models. A model is null while it is loading.
    Dictionary<int, Handle<ConversationCloseupActor>> actorCharacters;
    // While this is true, `heroType` is the target of the jump and not necessarily the page in
    // sight.
    bool isJumping = false;
    SimpleObservable<> characterHandlers;
};

} // namespace

void RazezeDetailListPopulator::RuntimeInitialize() {
    // Creates the background below the view manager's node, so that it remains if the scene changes while the carousel
    // is open.
    background = Instantiate(*backgroundTemplate, &ViewManager::Instance().Node());
}

void RazezeDetailListPopulator::OnDestroy() {
    ViewWidgetPopulator::OnDestroy();
    // The background hangs below the view manager's node, so it would outlive this view if it
    // weren't destroyed here. The test covers a background that doesn't exist.
    if (background)
        background->Node().Destroy();
}

void RazezeDetailListPopulator::RuntimeSetup(const ListRef& args) {
    std::optional<HeroProgressionType> progression;
    // `progression` stays empty if the arguments name only a hero. A hint goes into the asset,
    // where `RazezeDetailData::UpdateProgressionButtons` reads it when it fills the buttons.
    ReadArguments(args, heroType, progression);
    if (progression)
        HeroProgressionButtons::AddNavigationHintForProgressionType(heroType, *progression,
                                                                    detailData->heroProgressionNavigationHints);
}

void RazezeDetailListPopulator::StartRuntimePopulating() {
    // Keeps a copy of the list, so that a cell's index still leads to the right hero type in the
    // later lookups.
    heroTypes = HeroRoster::Current().All();
    const CellList cells;
    // Each page gets access to this carousel, for example to share the heroes' models with the other pages.
    for (const int type : heroTypes)
        cells.Add({{"hero_params", ListRef{type, Handle<IRazezeContentState>(this)}}});
    widgetData["razezes"] = cells;
    SetDirty();
    // The grid may not have its cells yet, so the jump is left to a routine.
    StartRoutine(WaitForCellsAndJumpToHero());
}

void RazezeDetailListPopulator::StopRuntimePopulating() {
    // Remembers the hero shown, so that the carousel opens there when it is shown again.
    const RecyclingScroller& pages = grid->Scroller();
    // During a jump, `heroType` already holds the target and must not be replaced by a page on the
    // way. The counts must agree for a cell index to be valid in `heroTypes`, and an empty list
    // has no cell 0 to measure. With pages of size 1000 and a position of 2100, 2.1 rounds to
    // index 2.
    if (!isJumping && pages.CellCount() == std::ssize(heroTypes) && !heroTypes.empty())
        heroType = heroTypes.at(RoundToInt(pages.ScrollPosition() / pages.CellSize(0)));
}

Routine RazezeDetailListPopulator::WaitForCellsAndJumpToHero() {
    // With no heroes, 0 equals 0 and the wait ends; `JumpToRazezeCell` then finds no cell and
    // finishes without a jump.
    co_await Until([this] { return grid->Scroller().CellCount() == std::ssize(heroTypes); });
    JumpToRazezeCell();
}

void RazezeDetailListPopulator::JumpToRazezeCell() {
    const auto cell = std::ranges::find(heroTypes, heroType);
    // A type without a page still goes through `OnJumpComplete`, so that the flag is cleared and
    // the handlers are notified.
    if (cell == heroTypes.end())
        return OnJumpComplete();
    // Set before the jump starts. If the grid completed the jump at once, setting the flag
    // afterwards would leave it true for good.
    isJumping = true;
    const auto cellIndex = static_cast<int>(cell - heroTypes.begin());
    grid->JumpToDataIndex(cellIndex,
                          {.useSpacing = true, .onComplete = {this, &RazezeDetailListPopulator::OnJumpComplete}});
}

void RazezeDetailListPopulator::OnJumpComplete() {
    // Cleared before the notification, so that handlers that call `CanCreateCharacter` are no
    // longer refused.
    isJumping = false;
    characterHandlers.NotifyObserversSafe();
}

void RazezeDetailListPopulator::AddActorCharacter(int type, const Handle<ConversationCloseupActor>& actor) {
    // Stored before the notification, so that handlers can find the model. A null actor only marks
    // the type as loading and notifies nobody.
    actorCharacters.Set(type, actor);
    if (actor)
        characterHandlers.NotifyObserversSafe();
}

// The background must exist, so this method and the two below are for the time between
// `RuntimeInitialize` and `OnDestroy`.
void RazezeDetailListPopulator::SetupCanvas(const Handle<Camera>& camera) {
    background->SetupCanvas(camera);
}

void RazezeDetailListPopulator::SetBackground(const Ref<Sprite>& sprite) {
    background->UpdateBackground(sprite);
}

void RazezeDetailListPopulator::SetBackgroundActive(bool active) {
    background->Node().SetActive(active);
}

// The buttons' node stays active. Transparency alone wouldn't stop hidden buttons from catching
// touches, so raycasts are switched along with it.
void RazezeDetailListPopulator::ShowNavigationButtons(bool shown) {
    navigationButtonsCanvasGroup->SetAlpha(shown ? 1 : 0);
    navigationButtonsCanvasGroup->SetBlocksRaycasts(shown);
}

void RazezeDetailListPopulator::Describe(Fields<RazezeDetailListPopulator>& fields) {
    using Self = RazezeDetailListPopulator;
    // Lists only what is configured from outside. State that arises at run time, such as
    // `heroType` and the models, is left out.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("detail", &Self::detailData)
        .Add("background", &Self::backgroundTemplate)
        .Add("grid", &Self::grid)
        .Add("navigationButtons", &Self::navigationButtonsCanvasGroup);
}

const Registration razezeDetailListPopulator([](TypeRegistry& types) { types.Add<RazezeDetailListPopulator>(); });

} // namespace Pellory
