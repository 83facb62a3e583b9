#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct UserHero;

/// Lets the player pick one of the given heroes.
class HeroSelectionPopupPopulator final : public ViewWidgetPopulator {
public:
    using HeroAction = Callback<void(const Ref<UserHero>&)>;
    using HeroPredicate = Callback<bool(const Ref<UserHero>&)>;

    /// Returns the arguments of this view. If `heroTypes` is not set, the view offers all of the player's own heroes.
    /// Heroes for whom `disabledPredicate` returns true are shown, but can't be picked.
    static ListRef BuildArgs(const HeroAction& onSelect, std::optional<int> initialHeroType,
                             const std::optional<std::vector<int>>& heroTypes = {},
                             const HeroPredicate& disabledPredicate = {});

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnHeroItemSelect(int index);
    bool IsDisabled(const Ref<UserHero>& hero) const;

    std::optional<int> initialHeroType;
    std::vector<int> heroTypes;
    HeroAction selectUserHeroAction;
    HeroPredicate disabledPredicate;
    /// The hero type of each cell.
    std::vector<int> shownHeroTypes;
};

} // namespace Pellory
