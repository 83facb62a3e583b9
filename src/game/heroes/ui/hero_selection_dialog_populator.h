#pragma once

#include "game/heroes/ui/razeze_inventory_dialog_populator.h"
#include "ui/views/view_hash.h"

namespace Nuvo {
class EnhancedGridWidget;
}

namespace Pellory {

struct UserHero;

/// Lets the player pick one of their own heroes. A tap on the hero's card opens a bubble in which the player confirms
/// the choice.
class HeroSelectionDialogPopulator final : public RazezeInventoryDialogPopulator {
public:
    using HeroAction = Callback<void(const Ref<UserHero>&)>;
    using HeroPredicate = Callback<bool(const Ref<UserHero>&)>;

    static ListRef BuildArgs(const HeroAction& onSelect, const HeroPredicate& disabledPredicate,
                             const HeroPredicate& badgePredicate) {
        return {onSelect, disabledPredicate, badgePredicate};
    }

    static void Describe(Fields<HeroSelectionDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StopRuntimePopulating() override { OnChildClearingInteraction(); }

private:
    void PopulateData(const HeroRoster& roster) override;
    void SelectHero(int index, int heroType) override;
    void ConfirmUserHero(int index, const Ref<UserHero>& hero);
    void OnScrollChanged(Vector2 normalized, float position);
    void OnChildClearingInteraction();

    std::string childView;
    LocalizedString childViewSelectText = "Move in";
    Handle<EnhancedGridWidget> gridWidget;
    float hideChildViewOnScrollDelta = 5;

    HeroAction selectUserHeroAction;
    HeroPredicate disabledPredicate;
    /// Decides whether the bubble of a hero shows a badge. The bubble calls this function itself.
    HeroPredicate badgePredicate;

    std::optional<ViewHash> currentDisplayingChildView;
    float scrollPositionAtTimeOfChildView = 0;
};

} // namespace Pellory
