#pragma once

#include "foundation/ui/actionable_button_state_handler.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/groups/ui/group_display_setting.h"
#include "ui/views/view_layer_pair.h"

namespace Engine {
class InputField;
}

namespace Pellory {

struct Group;
struct GroupChanges;

/// Why a group cannot be saved. The first that holds is the one reported.
NAMED_ENUM(NotSavableState, TAG_EMPTY, NAME_EMPTY, COST_NOT_AVAILABLE, NO_FIELDS_ARE_MODIFIED);

/// Founds a group, or edits the player's own, whose name and tag then stay as they are.
class CreateEditGroupPopulator final : public ViewWidgetPopulator {
public:
    using NotSavableStateError = NotActionableStateError<NotSavableState>;

    static ValueList BuildCreateArgs() { return {Mode::Create}; }
    static ValueList BuildEditArgs(int groupId) { return {Mode::Edit, groupId}; }

    static void Describe(Fields<CreateEditGroupPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    enum class Mode { Create, Edit };

    void WritePermissions();
    /// The card of a group that the player has just joined may still be on its way.
    void TakeCard();
    void OnPointsUpdate();
    void OnValueChanged(std::string);
    void OnStateUpdate();
    void SetNotSavable(NotSavableState state, bool holds);
    void OnAutoJoinToggled(bool isOn);

    GroupChanges GetFields() const;
    /// Whether it has told the player what is missing.
    bool ExplainIfNotSavable() const;
    void RuntimeOnCreateClicked();
    void RuntimeOnEditClicked();
    void OnDisbandClicked();

    Ref<GroupDisplaySetting> displaySettings;
    Ref<GroupInputSetting> inputSettings;
    ViewLayerPair groupInfoView;
    ViewLayerPair groupListView;
    Handle<InputField> tagInput;
    Handle<InputField> nameInput;
    Handle<InputField> descriptionInput;
    std::vector<NotSavableStateError> notSavableStateErrors;

    ActionableButtonStateHandler<NotSavableState> saveActionableButtonStateHandler;
    Mode mode = Mode::Create;
    int groupId = 0;
    /// As it was when the screen opened.
    Ref<Group> group;
    /// As the input took it, which holds no more than its limit.
    std::string descriptionBefore;
    bool isCostAvailable = false;
    bool autoAcceptJoin = true;
};

} // namespace Pellory
