/*
 * Runs one form that either creates a group or edits the player's own, depending on `mode`. Setup
 * reads the mode and the group ID; populating then writes the limits and observes the stores that
 * the mode needs. Changes to the texts, the toggle, the balance or the loaded group lead to
 * `SetSaveObstacle`, which adds or removes one reason against saving and updates `can_save`. For
 * an existing group, `GetFields` compares the form with the state it was filled from, so that only
 * changes are sent. Views are closed or opened only after the server has confirmed the action.
 */
#include "game/groups/ui/create_edit_group_populator.h"

#include "engine/data/type_registry.h"
#include "engine/text/input_field.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/core/stores/config_store.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/ui/group_info_populator.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "runtime/text.h"
#include "runtime/unicode.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using enum NotSavableState;

// Read from the configuration each time, so that the displayed cost, the balance check and the
// explanation for missing points share one source.
int CreationPrice() {
    return ConfigStore::Instance().Pricing().createGroupPoint;
}

} // namespace

void CreateEditGroupPopulator::Describe(Fields<CreateEditGroupPopulator>& fields) {
    using Self = CreateEditGroupPopulator;
    // The names here are independent of the members. For example, "errors" fills
    // `notSavableStateErrors`, and "settings" fills `displaySettings`.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("settings", &Self::displaySettings)
        .Add("inputSettings", &Self::inputSettings)
        .Add("groupInfoView", &Self::groupInfoView)
        .Add("groupListView", &Self::groupListView)
        .Add("tag", &Self::tagInput)
        .Add("name", &Self::nameInput)
        .Add("description", &Self::descriptionInput)
        .Add("errors", &Self::notSavableStateErrors);
}

void CreateEditGroupPopulator::RuntimeInitialize() {
    using Self = CreateEditGroupPopulator;
    AddCallback("on_create", &Self::RuntimeOnCreateClicked);
    AddCallback("on_edit", &Self::RuntimeOnEditClicked);
    AddCallback("on_disband", &Self::OnDisbandClicked);
    AddCallback("on_auto_join", &Self::OnAutoJoinToggled);
    // With `usesAllStates`, an error is logged for each state that `notSavableStateErrors` lacks.
    saveButtonState = ActionableButtonStateHandler<NotSavableState>(notSavableStateErrors, /*usesAllStates=*/true);

    // The limits must be set before `FillFieldsFromGroup` fills the inputs, because it reads the
    // description back in the form that the input has kept.
    tagInput->SetCharacterLimit(inputSettings->maxTagLength);
    nameInput->SetCharacterLimit(inputSettings->maxNameLength);
    descriptionInput->SetCharacterLimit(inputSettings->maxDescriptionLength);
    // All three inputs share one handler. It reads every field again and ignores the text that it
    // receives.
    for (const Handle<InputField>& input : {tagInput, nameInput, descriptionInput})
        input->onValueChanged.Add({this, &Self::OnValueChanged});
    widgetData["can_auto_join_initial"] = nullptr; // Until the group is known.
}

void CreateEditGroupPopulator::RuntimeSetup(const ListRef& args) {
    // The ID is optional because a new group has none yet.
    ReadArguments(args, mode, Optional(groupId));
    // This only covers the moment of opening. The player can leave the group later, so
    // `FillPermissions`, `RuntimeOnEditClicked` and the disband callback check the membership
    // again.
    if (mode == Mode::Edit && !GroupService::IsMyGroup(groupId))
        throw ArgumentError("Cannot edit a group you are not in");
}

void CreateEditGroupPopulator::StartRuntimePopulating() {
    using Self = CreateEditGroupPopulator;
    widgetData["min_tag_length"] = inputSettings->minTagLength;
    widgetData["max_tag_length"] = inputSettings->maxTagLength;
    widgetData["min_name_length"] = inputSettings->minNameLength;
    widgetData["max_name_length"] = inputSettings->maxNameLength;
    widgetData["max_description_length"] = inputSettings->maxDescriptionLength;
    widgetData["cost_resource_img"] = BankUtility::GetPointAssetName();
    widgetData["cost_amount"] = CreationPrice();

    const bool isCreating = mode == Mode::Create;
    widgetData["is_creating"] = isCreating;
    widgetData["title"] = isCreating ? displaySettings->createTitle : displaySettings->editTitle;
    if (isCreating) {
        // A new group starts with a known value, so the toggle gets it at once. For an existing
        // group, `FillFieldsFromGroup` writes it when the group is there.
        widgetData["can_auto_join_initial"] = autoAcceptJoin;
        // Only creating costs points, so an edit doesn't observe the balance.
        CallNowAndOnChange(&Self::OnPointsUpdate,
                           KeyIn(BankStore::Instance().bankAccountAmounts, BankAccountType::POINTS));
    } else {
        // The store may not contain the group yet, so this also waits for changes. After the form
        // has been filled once, further calls do nothing.
        CallNowAndOnChange(&Self::FillFieldsFromGroup, GroupStore::Instance().group);
    }
    CallNowAndOnChange(&Self::FillPermissions, GroupStore::Instance().groupInfo);
    // Writes the lengths of the texts, and whether the player can save.
    OnValueChanged({});
}

// For a new group, this gives `can_disband` false and the other two true, whatever role the player
// has. If the player leaves the group during an edit, all three become false.
void CreateEditGroupPopulator::FillPermissions() {
    const auto isAllowedTo = [this](GroupRolePower power) {
        // `HasPermission` isn't told which group is meant, so the membership in `groupId` has to
        // be checked first.
        return mode == Mode::Create || (GroupService::IsMyGroup(groupId) && GroupService::HasPermission(power));
    };
    // The mode is tested here too, because `isAllowedTo` accepts everything for a new group.
    widgetData["can_disband"] = mode == Mode::Edit && isAllowedTo(GroupRolePower::DISBAND);
    // In `EDIT_NOTICE`, the notice is the crew's description.
    widgetData["can_edit_description"] = isAllowedTo(GroupRolePower::EDIT_NOTICE);
    widgetData["can_edit_auto_join"] = isAllowedTo(GroupRolePower::ACCEPT_JOIN);
}

void CreateEditGroupPopulator::FillFieldsFromGroup() {
    const Ref<Group> ownGroup = GroupStore::Instance().group.Val();
    // `group` also serves as the mark that the form is filled. Later updates of the store
    // therefore don't overwrite what the player has typed.
    const bool areFieldsFilled = group != nullptr;
    if (areFieldsFilled || !ownGroup || ownGroup->id != groupId)
        return;
    group = ownGroup;
    // Must be set before the toggle receives the value. `OnAutoJoinToggled` compares with it, and
    // would otherwise take the toggle's echo for a choice of the player.
    autoAcceptJoin = ownGroup->autoAcceptJoin;
    widgetData["can_auto_join_initial"] = autoAcceptJoin;
    tagInput->SetText(ownGroup->tag);
    nameInput->SetText(ownGroup->name);
    descriptionInput->SetText(ownGroup->description);
    // The input field may have shortened the text.
    initialDescription = descriptionInput->GetText();
    // Has to come after `initialDescription` is set. A comparison made while the texts are being
    // filled could still see the old value and report a change.
    OnStateUpdate(); // Decides whether the player can save.
}

void CreateEditGroupPopulator::OnPointsUpdate() {
    // Having exactly the price is enough: at a price of 100, a balance of 100 passes and 99
    // doesn't.
    isCostAvailable = BankStore::Instance().Points() >= CreationPrice();
    widgetData["is_cost_available"] = isCostAvailable;
    OnStateUpdate();
}

void CreateEditGroupPopulator::OnValueChanged(std::string) {
    // Changes the text without a notification, because this function is itself the handler for
    // changes and would be called again.
    tagInput->SetTextWithoutNotify(ToUpper(tagInput->GetText()));
    // Writes two keys per field, such as `tag_length` and `tag_length_left`. At a limit of 20, a
    // text of length 12 leaves 8. Lengths are in UTF-16 units, so an emoji such as 😀 counts as 2.
    const auto writeLength = [this](const std::string& name, const InputField& input, int limit) {
        const int length = Utf16Length(input.GetText());
        widgetData[name + "_length"] = length;
        widgetData[name + "_length_left"] = limit - length;
        return length;
    };
    const int tagLength = writeLength("tag", *tagInput, inputSettings->maxTagLength);
    const int nameLength = writeLength("name", *nameInput, inputSettings->maxNameLength);
    // The description has no minimum length, so its length is only displayed and never blocks
    // saving.
    writeLength("description", *descriptionInput, inputSettings->maxDescriptionLength);
    // `TAG_EMPTY` and `NAME_EMPTY` also apply if the text is too short.
    SetSaveObstacle(TAG_EMPTY, tagLength < inputSettings->minTagLength);
    // The minimum itself is allowed: if it is 3, a name of length 2 blocks saving and one of
    // length 3 doesn't.
    SetSaveObstacle(NAME_EMPTY, nameLength < inputSettings->minNameLength);
    OnStateUpdate();
}

void CreateEditGroupPopulator::OnStateUpdate() {
    const GroupChanges changes = GetFields();
    // The mode matters here because `isCostAvailable` is only kept up to date for a new group.
    SetSaveObstacle(COST_NOT_AVAILABLE, mode == Mode::Create && !isCostAvailable);
    // Tests whether a change is present, not what it contains, so clearing the description counts
    // as a change. Until the group has been loaded there are no changes, and saving an edit stays
    // blocked.
    SetSaveObstacle(NO_FIELDS_ARE_MODIFIED, mode == Mode::Edit && !changes.description && !changes.autoAcceptJoin);
}

// All obstacles pass through here, so `can_save` and the reason given by `ExplainIfNotSavable`
// come from the same `saveButtonState`.
void CreateEditGroupPopulator::SetSaveObstacle(NotSavableState obstacle, bool isPresent) {
    widgetData["can_save"] = saveButtonState.SetNotActionableState(obstacle, isPresent);
    SetDirty();
}

void CreateEditGroupPopulator::OnAutoJoinToggled(bool isOn) {
    // Ignores an unchanged value. The toggle also runs this callback when it receives its value from the widget data.
    if (autoAcceptJoin == isOn)
        return;
    // A new group is created with this value as it is. For an existing one, `GetFields` sends it
    // only if it differs from the group's.
    autoAcceptJoin = isOn;
    // With null, the toggle no longer takes its value from the widget data, and keeps the player's choice. The obstacle
    // is removed even if the player has toggled back.
    widgetData["can_auto_join_initial"] = nullptr;
    SetSaveObstacle(NO_FIELDS_ARE_MODIFIED, /*isPresent=*/false);
}

/// Returns what the player has changed in an existing group. For a new group, returns no changes, because
/// `RuntimeOnCreateClicked` sends all fields.
GroupChanges CreateEditGroupPopulator::GetFields() const {
    GroupChanges changes;
    // Compares with the text that the input kept, not with the group's own. If a description of
    // 520 units were cut to a limit of 500, a comparison with the group's would report an edit
    // that the player never made.
    if (group && descriptionInput->GetText() != initialDescription)
        changes.description = descriptionInput->GetText();
    if (group && autoAcceptJoin != group->autoAcceptJoin)
        changes.autoAcceptJoin = autoAcceptJoin;
    return changes;
}

// Returns true if saving is blocked, after telling the player why. Both save handlers call this
// before they contact the server.
bool CreateEditGroupPopulator::ExplainIfNotSavable() const {
    const auto error = saveButtonState.GetError();
    if (!error)
        return false;
    // Missing points lead to the inventory service's view instead of a toast.
    if (error->state == COST_NOT_AVAILABLE)
        UIInventoryService::DisplayViewIfPointsUnmet(CreationPrice());
    else
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::ClanCreationError, error->errorMessage);
    return true;
}

// Previews don't run this function, nor `RuntimeOnEditClicked`.
void CreateEditGroupPopulator::RuntimeOnCreateClicked() {
    if (ExplainIfNotSavable())
        return;
    // Copies the view's hash and the target view instead of capturing `this`, so the callback
    // doesn't depend on this object when the answer arrives.
    const auto onCreated = [view = GetViewController()->viewHash, infoView = groupInfoView](const Value&) {
        ViewManager::Instance().DismissView(view);
        // The new group's ID is taken from the store, as the answer itself is ignored. If the
        // store has no active group, the form just closes.
        if (const std::optional<int> id = GroupStore::Instance().activeGroupId.Val())
            ViewManager::Instance().PresentView(infoView, GroupInfoPopulator::BuildArgs(*id));
    };
    // Unlike editing and disbanding, this isn't retried. If only the answer were lost, a second
    // request would ask for another creation.
    GroupAPI::CreateGroup(nameInput->GetText(), tagInput->GetText(), descriptionInput->GetText(), autoAcceptJoin,
                          /*allowJoin=*/true, /*usePoints=*/true, GroupService::DEFAULT_LANGUAGE, onCreated,
                          GetPlayerFacingFailureCallback(), /*retry=*/false);
}

void CreateEditGroupPopulator::RuntimeOnEditClicked() {
    // Checks the membership again, because it may have ended while the form was open.
    if (ExplainIfNotSavable() || !GroupService::IsMyGroup(groupId))
        return;
    const auto onSaved = [view = GetViewController()->viewHash](const Value&) {
        ViewManager::Instance().DismissView(view);
    };
    // Collects the changes at the moment of the click. Fields that are unchanged stay unset in the
    // request.
    GroupAPI::EditGroup(groupId, GetFields(), onSaved, GetPlayerFacingFailureCallback(),
                        /*retry=*/true);
}

void CreateEditGroupPopulator::OnDisbandClicked() {
    const auto onDisbanded = [layer = CurrentLayer(), listView = groupListView](const Value&) {
        // The layer is cleared before the list appears. In the opposite order, the list could be
        // dismissed along with it.
        ViewManager::Instance().DismissAllViewsInLayer(layer);
        ViewManager::Instance().PresentView(listView);
    };
    // Runs when the player confirms, which can be long after the click. If they are no longer in
    // the group by then, nothing is sent.
    const auto disband = [id = groupId, onDisbanded] {
        if (GroupService::IsMyGroup(id))
            GroupAPI::DeleteGroup(id, onDisbanded, GetPlayerFacingFailureCallback(), /*retry=*/true);
    };
    ConfirmationPopupController::Instance().Show(displaySettings->disbandConfirmTitle,
                                                 displaySettings->disbandConfirmMessage, disband, LocalizedString("OK"),
                                                 LocalizedString("Cancel"), {.isDestructive = true});
}

const Registration createEditGroupPopulator([](TypeRegistry& types) { types.Add<CreateEditGroupPopulator>(); });

} // namespace Pellory
