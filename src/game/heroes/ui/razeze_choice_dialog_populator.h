/*
 * Declares a dialog that holds the data of two heroes, an avatar node for each, and the selected
 * hero type, which starts empty. `PopulateHero` may return nothing, so its result must be checked
 * before use.
 */
#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Lets the player pick one of two heroes to begin with.
class RazezeChoiceDialogPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<RazezeChoiceDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    std::optional<ValueDictionary> PopulateHero(int choice) const;
    void OnHeroSelection(int choice);
    void ConfirmHeroSelection();

    Handle<SceneNode> avatarA;
    Handle<SceneNode> avatarB;
    float animDuration = 0.2f;
    float scaleAmount = 0.15f;

    ValueDictionary heroChoiceA;
    ValueDictionary heroChoiceB;
    std::optional<int> selectedHeroType;
};

} // namespace Pellory
