#pragma once

#include "engine/tween/tween.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/awaited_list.h"
#include "runtime/fields_fwd.h"
#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Nuvo {
class EnhancedGridWidget;
class NativeInputField;
} // namespace Nuvo

namespace Pellory {

class ChatInput;
class ReportMessageBehaviour;
struct WallComment;
struct WallPacket;

/// The comments on a player's profile. Other players can write them, and the profile's owner can delete them. This
/// class fills the widget data of the tab that shows them.
class ProfileWall : public Object {
public:
    ProfileWall();
    ~ProfileWall() override;

    /// `whenFilled` runs after the widget data has changed. It must refresh the view.
    void Initialize(Callback<> whenFilled);
    /// Writes the comments that are already known into `pageData`, and requests the current ones.
    void Show(int ownerId, const DictionaryRef& pageData);

    // The functions from here to `OnReportClicked` are callbacks of the wall's widgets.

    void OnAfterReload(const Handle<EnhancedGridWidget>& grid);
    void OnPost(const std::string& text);
    void OnEditToggle();
    void OnCommentSelected(int commentId);
    void OnSelectAll();
    void OnDeleteSelected();
    void OnMessageClicked(const Ref<WallComment>& comment);
    void OnReportClicked(const ListRef& args);

    static void Describe(Fields<ProfileWall>& fields);

private:
    void FetchComments();
    /// Puts the comments at the top of the list. If the list already contains one of them, the old one is removed.
    void AddToTop(const std::vector<Ref<WallComment>>& comments);
    /// Writes the comments into the widget data of the tab.
    void PopulatePage();
    void PopulateCell(const DictionaryRef& cell, const Ref<WallComment>& comment) const;
    void OnPosted(const Ref<WallPacket>& packet);
    void Delete(const std::vector<int>& commentIds);

    std::string messageClickedParamsKey = "message_clicked_params";
    std::string reportClickedParamsKey = "report_clicked_params";
    Ease wallScrollEase = Ease::Linear;
    float wallScrollSeconds = 0.25f;
    Handle<NativeInputField> wallInputField;
    LocalizedString deleteConfirmationTitle = "Are you sure?";
    LocalizedString deleteConfirmationMessage = "The selected comments will be deleted. You can't get them back.";
    Handle<ReportMessageBehaviour> reportMessageBehaviour;

    Callback<> onFilled;
    AwaitedList commentListStatus{{this, [this] { onFilled(); }}};
    DictionaryRef page;
    int profileOwnerId = 0;
    bool isOwnUser = false;
    /// The newest comment is the first.
    std::vector<Ref<WallComment>> wallComments;
    /// The comments that the player has written since this class last requested the wall's comments. The answer to that
    /// request may not contain them.
    std::vector<Ref<WallComment>> commentsWrittenSinceFetch;
    /// The cells of the comments. They are reused when the comments change.
    ListRef wallDataList;
    Ref<ChatInput> wallInput;
    bool isInWallEditMode = false;
    HashSet<int> selectedWallComments;
    /// Whether the grid must scroll to the newest comment after it has been reloaded.
    bool scrollToTopOnReload = false;
};

} // namespace Pellory
