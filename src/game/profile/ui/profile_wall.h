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

/// What others have written on a player's profile. It fills the wall's page, where visitors write and the owner tidies
/// up.
class ProfileWall : public Object {
public:
    ProfileWall();
    ~ProfileWall() override;

    /// `whenFilled` shows what was written into the page's data.
    void Initialize(Callback<> whenFilled);
    /// Fills the page's data with what is held, and asks for the comments afresh.
    void Show(int ownerId, const ValueDictionary& pageData);

    // What its widgets call.

    void OnAfterReload(const Handle<EnhancedGridWidget>& grid);
    void OnPost(const std::string& text);
    void OnEditToggle();
    void OnCommentSelected(int commentId);
    void OnSelectAll();
    void OnDeleteSelected();
    void OnMessageClicked(const Ref<WallComment>& comment);
    void OnReportClicked(const ValueList& args);

    static void Describe(Fields<ProfileWall>& fields);

private:
    void Fetch();
    /// On top, each of them once.
    void Add(const std::vector<Ref<WallComment>>& comments);
    /// From the comments that are held.
    void Rewrite();
    void PopulateCell(const ValueDictionary& cell, const Ref<WallComment>& comment) const;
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
    AwaitedList list{{this, [this] { onFilled(); }}};
    ValueDictionary page;
    int userId = 0;
    bool isOwnUser = false;
    /// The newest first.
    std::vector<Ref<WallComment>> wallComments;
    /// Since the wall was last asked for, whose answer may lack them.
    std::vector<Ref<WallComment>> commentsWrittenMeanwhile;
    /// Their cells, which are used again.
    ValueList wallDataList;
    Ref<ChatInput> wallInput;
    bool isInWallEditMode = false;
    HashSet<int> selectedWallComments;
    /// The next reload shows the newest comment.
    bool snapWallGridOnReload = false;
};

} // namespace Pellory
