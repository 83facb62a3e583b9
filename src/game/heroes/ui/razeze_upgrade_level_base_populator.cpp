/*
 * Implements what the upgrade tabs share. Each tab receives the same selection from its parent and
 * compares the index in it with its own. The matching tab opens, lets `UpdateData` fill its widget
 * data and reports whether the maximum is reached, while the others slide their content out. The
 * result stays in `isAtMaximum`, which later decides whether a tap opens the view about the
 * maximum.
 */
#include "game/heroes/ui/razeze_upgrade_level_base_populator.h"

#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

// `BuildSelection` writes these keys and `OnBaseDictionaryChangeFromParent` reads them, so both
// must use the same constants.
constexpr const char* HERO_TYPE_DATA_KEY = "hero_type";
constexpr const char* SELECTED_TAB_DATA_KEY = "selected_tab";
constexpr const char* CELEBRATION_DATA_KEY = "celebration_action";

} // namespace

DictionaryRef RazezeUpgradeLevelBasePopulator::BuildSelection(int heroType, int tabIndex,
                                                              const Callback<void(bool)>& playMaxCelebration) {
    return {
        {HERO_TYPE_DATA_KEY, heroType}, {SELECTED_TAB_DATA_KEY, tabIndex}, {CELEBRATION_DATA_KEY, playMaxCelebration}};
}

void RazezeUpgradeLevelBasePopulator::RuntimeInitialize() {
    // The tabs have no control that reads this key at present.
    widgetData["bt_close_params"] = ListRef{"close_all_dialogs"};
    // "Attribute" stands for the hero's level, tier or rank here.
    AddCallback("on_maxed_attribute", [this] {
        // Below the maximum, a tap does nothing.
        if (isAtMaximum)
            ViewManager::Instance().PresentView(maxedAttributeViewPair,
                                                RazezeMaxedAttributePopulator::BuildArgs(progressionType));
    });
}

void RazezeUpgradeLevelBasePopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& selection) {
    // Without an index in the data, -1 matches none of the tabs, which use 0, 1 and 2, so each of
    // them closes.
    const int selectedTab = selection.Get(SELECTED_TAB_DATA_KEY).AsOr(-1);
    if (selectedTab != tabIndex) {
        ClosingAnimation();
    } else {
        content->Open();
        heroType = selection.Get(HERO_TYPE_DATA_KEY).AsOr(0);
        // `UpdateData` needs a hero. Without a hired one, the tab opens but isn't filled, and the
        // celebration callback isn't called.
        if (const Ref<UserHero> hero = RazezeDetailData::HiredHeroOrNull(heroType)) {
            detailData->UpdateProgressionButtons(widgetData, *hero);
            // `UpdateData` also returns whether the hero has reached the maximum.
            isAtMaximum = UpdateData(*hero);
            const auto playOrStopCelebration = selection.Get(CELEBRATION_DATA_KEY).AsOrDefault<Callback<void(bool)>>();
            // Runs for false as well, because that is what stops a celebration that another tab
            // has started.
            playOrStopCelebration.InvokeIfSet(isAtMaximum);
        }
    }
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(selection);
}

void RazezeUpgradeLevelBasePopulator::Describe(Fields<RazezeUpgradeLevelBasePopulator>& fields) {
    using Self = RazezeUpgradeLevelBasePopulator;
    // `tabIndex` and `progressionType` aren't registered, since the constructor of each concrete
    // tab fixes them.
    fields.Inherit<ChildWidgetPopulator>()
        .Add("detail", &Self::detailData)
        .Add("maxedAttribute", &Self::maxedAttributeViewPair)
        .Add("content", &Self::content);
}

} // namespace Pellory
