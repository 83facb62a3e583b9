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

/// The reasons why a group can't be saved. If there are several, the player is told the first of them.
NAMED_ENUM(NotSavableState, TAG_EMPTY, NAME_EMPTY, COST_NOT_AVAILABLE, NO_FIELDS_ARE_MODIFIED);

/// Creates a group, or edits the player's own group. The name and the tag can only be set when the group is created.
class CreateEditGroupPopulator final : public ViewWidgetPopulator {
public:
    using NotSavableStateError = NotActionableStateError<NotSavableState>;

    static ListRef BuildCreateArgs() { return {Mode::Create}; }
    static ListRef BuildEditArgs(int groupId) { return {Mode::Edit, groupId}; }

    static void Describe(Fields<CreateEditGroupPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    enum class Mode { Create, Edit };

    void FillPermissions();
    /// Fills the input fields with the group's values as soon as the store has them. Later changes of the group are
    /// ignored, so that they don't replace what the player has typed.
    void FillFieldsFromGroup();
    void OnPointsUpdate();
    void OnValueChanged(std::string);
    void OnStateUpdate();
    void SetSaveObstacle(NotSavableState obstacle, bool isPresent);
    void OnAutoJoinToggled(bool isOn);

    GroupChanges GetFields() const;
    /// If the group can't be saved, tells the player why, and returns true.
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

    ActionableButtonStateHandler<NotSavableState> saveButtonState;
    Mode mode = Mode::Create;
    int groupId = 0;
    /// The group whose values the input fields contained at first. Null until the fields have been filled, and always
    /// null while the player creates a new group.
    Ref<Group> group;
    /// The text that the description field contained at first. It may be shorter than `group->description`, because the
    /// input field limits its length.
    std::string initialDescription;
    bool isCostAvailable = false;
    bool autoAcceptJoin = true;
};

} // namespace Pellory
