/*
 * Keeps the comments on one player's wall and turns them into the widget data of a page. `Show`
 * picks the owner and the page and starts a request, whose answer replaces the list, while the
 * answer to a new post is merged in at the top. Changes to the list, the selection or the edit
 * mode end in `PopulatePage`, which rewrites the cells and flags from the members. Deleting works
 * on a set of selected ids and waits for a confirmation. `Initialize` must run before `Show`,
 * because it sets `onFilled`, through which the view learns of new data.
 */
#include "game/profile/ui/profile_wall.h"

#include "foundation/logging/logging.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/chat_store.h"
#include "game/chat/model/wall.h"
#include "game/chat/records/private_message.h"
#include "game/chat/ui/chat_input.h"
#include "game/chat/ui/conversations/private_chat_widget_data_factory.h"
#include "game/chat/ui/reports/report_message_behaviour.h"
#include "game/chat/ui/ui_chat_service.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/core/stores/user_store.h"
#include "runtime/fields.h"
#include "runtime/text.h"
#include "ui/text/native_input_field.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"

namespace Pellory {
namespace {

// Returns 0 for a comment that has no user, so callers don't need a null check of their own.
int WriterOf(const WallComment& comment) {
    return comment.user ? comment.user->userId : 0;
}

bool IsOwnComment(const WallComment& comment) {
    return WriterOf(comment) == UserStore::Instance().UserId();
}

} // namespace

// The header only forward-declares `ChatInput`, so the constructor and destructor are defined
// here, where its header is included.
ProfileWall::ProfileWall() = default;
ProfileWall::~ProfileWall() = default;

// Nothing else in this class assigns `wallInputField` or `reportMessageBehaviour`. `Initialize`
// uses both, so they must have been set by then.
void ProfileWall::Describe(Fields<ProfileWall>& fields) {
    using Self = ProfileWall;
    fields.Add("messageClickedParamsKey", &Self::messageClickedParamsKey)
        .Add("reportClickedParamsKey", &Self::reportClickedParamsKey)
        .Add("scrollEase", &Self::wallScrollEase)
        .Add("scrollSeconds", &Self::wallScrollSeconds)
        .Add("field", &Self::wallInputField)
        .Add("deleteTitle", &Self::deleteConfirmationTitle)
        .Add("deleteMessage", &Self::deleteConfirmationMessage)
        .Add("reports", &Self::reportMessageBehaviour);
}

void ProfileWall::Initialize(Callback<> whenFilled) {
    onFilled = std::move(whenFilled);
    wallInput = New<ChatInput>(wallInputField, Callback<>{this, &ProfileWall::FetchComments});
    reportMessageBehaviour->Initialize({this, &ProfileWall::FetchComments});
}

void ProfileWall::Show(int ownerId, const DictionaryRef& pageData) {
    // From now on, the status of the list, such as a failure, is also written into this page's data.
    if (!page.IsSameAs(pageData))
        commentListStatus.Add(pageData);
    page = pageData;
    const int previousOwnerId = std::exchange(profileOwnerId, ownerId);
    // If the same owner is shown again, the old comments stay visible until the answer arrives.
    // For another owner they must go at once, or they would appear on the wrong wall. The
    // selection needs no clearing here, because `PopulatePage` drops ids that are no longer in the
    // list.
    if (ownerId != previousOwnerId) {
        wallComments.clear();
        commentListStatus.Reset();
    }
    isOwnUser = profileOwnerId == UserStore::Instance().UserId();
    PopulatePage();
    FetchComments();
}

void ProfileWall::FetchComments() {
    // Must happen before the request starts, so that the vector collects what is posted while the
    // answer is on its way. Example: comment 9 is posted during the request and the answer holds 5
    // and 4. The answer replaces the list, then 9 is put back on top, which gives 9, 5, 4.
    commentsWrittenSinceFetch.clear();
    const auto onAnswer = [this](const Ref<WallPacket>& packet) {
        wallComments = packet->comments;
        AddToTop(commentsWrittenSinceFetch);
    };
    // With `call`, the view can show that the comments are being loaded, or that this has failed. A failed call is
    // usually repeated later. So it doesn't need the option `retry`.
    const auto call = commentListStatus.TrackCall(/*repeatAfterFailure=*/{this, &ProfileWall::FetchComments});
    WallAPI::GetWallComments(profileOwnerId, {this, call.OnSuccess(onAnswer)}, {this, call.OnFailure()},
                             /*retry=*/false);
}

// `comments` must not be `wallComments` itself, because the list is changed while `comments` is
// still being read.
void ProfileWall::AddToTop(const std::vector<Ref<WallComment>>& comments) {
    const auto isReplaced = [&](const Ref<WallComment>& oldComment) {
        return std::ranges::any_of(
            comments, [&](const auto& comment) { return oldComment && comment && comment->id == oldComment->id; });
    };
    // Old copies are removed before the insertion. In the reverse order, the new comments would
    // match their own ids and be erased too. With 5, 4 in the list and 5 passed in, the result is
    // 5, 4 and not 5, 5, 4.
    std::erase_if(wallComments, isReplaced);
    wallComments.insert(wallComments.begin(), comments.begin(), comments.end());
    PopulatePage();
}

void ProfileWall::PopulatePage() {
    // An answer may still arrive after the view has been destroyed.
    const bool isViewDestroyed = !reportMessageBehaviour;
    if (isViewDestroyed)
        return;
    // Removes null entries first, since the code below and the other methods read `comment->id`
    // without a check.
    std::erase(wallComments, nullptr);
    // Comments are selected in order to delete them, so this deselects those that are no longer on the wall.
    selectedWallComments.RemoveWhere([&](int id) {
        return std::ranges::none_of(wallComments, [id](const auto& comment) { return comment->id == id; });
    });
    wallDataList.Items().resize(wallComments.size());
    for (int i = 0; i < wallDataList.Count(); ++i) {
        // Cells added by the resize don't hold a dictionary yet. Existing ones keep theirs and are
        // overwritten.
        if (!wallDataList[i].IsDictionary())
            wallDataList[i] = DictionaryRef();
        PopulateCell(wallDataList[i].AsDictionary(), wallComments[static_cast<size_t>(i)]);
    }
    page["wall_list"] = wallDataList;
    page["selected_comments_amount"] = ToText(selectedWallComments.Count());
    page["is_player_owner"] = isOwnUser;
    // At most one of the next three flags is true. The owner gets `is_edit_mode` or
    // `is_manage_enabled`, depending on the mode, and a visitor can get only `is_post_enabled`.
    page["is_edit_mode"] = isOwnUser && isInWallEditMode;
    page["is_manage_enabled"] = isOwnUser && !isInWallEditMode;
    page["is_post_enabled"] = !isOwnUser && !isInWallEditMode;
    page["is_empty"] = wallComments.empty();
    page["total_comments"] = ToText(wallComments.size());
    // `onFilled` is reached only through the callback that `commentListStatus` holds, so the
    // status is updated last, when the page is complete.
    commentListStatus.SetIsEmpty(wallComments.empty());
}

void ProfileWall::PopulateCell(const DictionaryRef& cell, const Ref<WallComment>& comment) const {
    // A comment is shown like a private message to the owner of the profile.
    const auto message = New<PrivateMessage>();
    message->id = comment->id;
    message->fromUserId = WriterOf(*comment);
    message->toUserId = profileOwnerId;
    message->timestamp = comment->timestamp;
    message->message = comment->comment;
    // Runs before the assignments below, so that they win if both write the same key.
    PrivateChatWidgetDataFactory::PopulatePrivateMessage(cell, *message, comment->user);
    cell["username_text"] = comment->user ? comment->user->username : "";
    cell["group_tag_text"] = comment->user ? comment->user->groupTag : "";
    cell["cell_identifier"] = "post_row";
    cell["data_identifier"] = comment->id;
    cell["is_edit_mode"] = isOwnUser && isInWallEditMode;
    cell["reporting_enabled"] = !IsOwnComment(*comment);
    cell["is_selected_to_delete"] = selectedWallComments.Contains(comment->id);
    cell["comment_selected_params"] = ListRef{comment->id};
    reportMessageBehaviour->PopulateMessage(cell, comment->id);
    // The click passes the comment itself to `OnMessageClicked`, whereas a selection passes just
    // the id to `OnCommentSelected`.
    cell[messageClickedParamsKey] = ListRef{comment};
    // These are the arguments of `ReportMessageBehaviour::OnReportClicked`. Because of the last one, the player must
    // wait between two reports.
    cell[reportClickedParamsKey] =
        ListRef{comment->comment, comment->timestamp,          WriterOf(*comment),
                profileOwnerId,   ReportedMessageSource::WALL, ChatStore::Instance().lastReportedWallCommentTimestamp};
}

// The flag is cleared even if the grid is empty, so one post causes at most one scroll. Index 0
// exists only if the grid has data.
void ProfileWall::OnAfterReload(const Handle<EnhancedGridWidget>& grid) {
    const bool shouldScroll = std::exchange(scrollToTopOnReload, false);
    if (shouldScroll && !grid->DataList().IsEmpty())
        grid->JumpToDataIndex(0, {.ease = wallScrollEase, .seconds = wallScrollSeconds});
}

void ProfileWall::OnPost(const std::string& text) {
    if (BlockStoreUtils::IsBlockedUser(profileOwnerId))
        return PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic,
                                                                 LocalizedString("Unblock player to post!"));
    // `Send` runs this at once, unless the text is empty or already being sent. It passes callbacks that can clear the
    // input field or tell the player about a failure.
    const auto postComment = [&](const auto& success, const auto& failure) {
        // Copies `success`, because the answer arrives after `Send` has returned. The handle lets
        // `success` run even if the wall has been destroyed by then; only the update of the list
        // is skipped.
        const auto onPosted = [success, self = Handle<ProfileWall>(this)](const Ref<WallPacket>& packet) {
            success(packet);
            if (self)
                self->OnPosted(packet);
        };
        WallAPI::PostWallComment(profileOwnerId, text, onPosted, failure, /*retry=*/false);
    };
    wallInput->Send<Ref<WallPacket>>(text, postComment);
}

void ProfileWall::OnPosted(const Ref<WallPacket>& packet) {
    if (!packet || packet->comments.empty())
        return Logging::LogWarning("Having an issue posting wall comment, response is null!");
    // This answer contains only the new comment. If the last request for the others has failed, requests them again.
    // This comes first, because it clears `commentsWrittenSinceFetch`.
    if (commentListStatus.IsMissing())
        FetchComments();
    // Inserting at the front keeps the newest first: after posts 8 and 9, the vector holds 9, 8.
    commentsWrittenSinceFetch.insert(commentsWrittenSinceFetch.begin(), packet->comments.begin(),
                                     packet->comments.end());
    // Set before the list changes, so that the reload that follows already finds it.
    scrollToTopOnReload = true;
    AddToTop(packet->comments);
}

void ProfileWall::OnEditToggle() {
    isInWallEditMode = !isInWallEditMode;
    PopulatePage();
}

void ProfileWall::OnCommentSelected(int commentId) {
    // `Remove` tells whether the id was selected, so one click selects a comment and the next
    // deselects it.
    if (!selectedWallComments.Remove(commentId))
        selectedWallComments.Add(commentId);
    PopulatePage();
}

void ProfileWall::OnSelectAll() {
    // Comparing counts is enough, because `PopulatePage` has removed selected ids that aren't on
    // the wall. With 2 of 3 comments selected, this selects all 3; the next call deselects them.
    const bool areAllSelected = selectedWallComments.Count() == std::ssize(wallComments);
    selectedWallComments.Clear();
    if (!areAllSelected) {
        for (const Ref<WallComment>& comment : wallComments)
            selectedWallComments.Add(comment->id);
    }
    PopulatePage();
}

void ProfileWall::OnDeleteSelected() {
    if (selectedWallComments.IsEmpty())
        return;
    // Copies the ids, because the selection can change while the popup is open, for example when a
    // new answer arrives. The ids chosen when the popup was opened are the ones deleted.
    const std::vector<int> commentIds(selectedWallComments.begin(), selectedWallComments.end());
    ConfirmationPopupController::Instance().Show(
        deleteConfirmationTitle, deleteConfirmationMessage, {this, [this, commentIds] { Delete(commentIds); }},
        LocalizedString("OK"), LocalizedString("Cancel"), {.isDestructive = true});
}

// Comments leave the list only after the request has succeeded. If it fails, the list and the
// selection stay as they are. `PopulatePage` then also drops the deleted ids from the selection.
void ProfileWall::Delete(const std::vector<int>& commentIds) {
    const auto onDeleted = [this, commentIds](const Ref<WallPacket>&) {
        std::erase_if(wallComments, [&](const auto& comment) { return std::ranges::count(commentIds, comment->id); });
        PopulatePage();
    };
    WallAPI::DeleteWallComments(commentIds, {this, onDeleted}, GetPlayerFacingFailureCallback(),
                                /*retry=*/false);
}

// The player's own comments can't be picked for a report, which matches `reporting_enabled` in
// `PopulateCell`.
void ProfileWall::OnMessageClicked(const Ref<WallComment>& comment) {
    if (!IsOwnComment(*comment))
        reportMessageBehaviour->SetSelectedMessageId(comment->id);
}

// `args` is the list that `PopulateCell` stores under `reportClickedParamsKey`, so its order must
// match what the behaviour expects.
void ProfileWall::OnReportClicked(const ListRef& args) {
    reportMessageBehaviour->OnReportClicked(args);
}

} // namespace Pellory
