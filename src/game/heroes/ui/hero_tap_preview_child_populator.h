#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct UserHero;

/// The bubble beside a hero's card, in which the player confirms the choice or looks at the hero first.
class HeroTapPreviewChildPopulator final : public ViewWidgetPopulator {
public:
    using ConfirmAction = Callback<void(int, const Ref<UserHero>&)>;
    using HeroPredicate = Callback<bool(const Ref<UserHero>&)>;

    /// Returns the arguments of this view. `onConfirm` receives `index` and the hero.
    static ListRef BuildArgs(int index, const Ref<UserHero>& hero, const std::string& confirmText,
                             const ConfirmAction& onConfirm, bool isDisabled, const HeroPredicate& badgePredicate) {
        return {index, hero, confirmText, onConfirm, isDisabled, badgePredicate};
    }

    static void Describe(Fields<HeroTapPreviewChildPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    ViewLayerPair razezeDetailListViewPair;

    int index = 0;
    Ref<UserHero> userHero;
    std::string confirmTitle;
    ConfirmAction confirmCallback;
    bool confirmDisabled = false;
    HeroPredicate badgePredicate;
};

} // namespace Pellory
