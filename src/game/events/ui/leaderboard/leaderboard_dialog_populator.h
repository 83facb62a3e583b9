#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "ui/views/view_layer_pair.h"

#include <deque>

namespace Pellory {

struct LeaderboardDataItem;
struct LeaderboardPacket;
struct User;

NAMED_ENUM(LeaderboardType, User, Group);

/// The settings of one tab of the leaderboard dialog.
struct LeaderboardSetting {
    /// Returns `overrideLeaderboardIcon` if it is set. Otherwise returns the picture of the item by which players are
    /// ranked, or null if they are ranked by something else.
    Value GetLeaderboardIcon() const;

    static void Describe(Fields<LeaderboardSetting>& fields);

    LocalizedString tabName;
    LeaderboardType leaderboardType{};
    /// Whether the players are ranked by how many they own of one item.
    bool isCounterUnitLeaderboard = false;
    int counterUnitId = 0;
    std::string overrideLeaderboardIcon;
    /// The view that explains the score.
    std::optional<ViewLayerPair> infoView;
};

/// The dialog with the permanent leaderboards. Each leaderboard has its own tab, and is requested when the player first
/// selects this tab. The entry of the player, or of their crew, is also shown outside the list.
class LeaderboardDialogPopulator final : public TabMetricsViewPopulator {
public:
    /// Returns the arguments for opening the dialog at the tab for `type`. The value of `type` is used as the index of
    /// the tab. So the first tab must be for players, and the second one for crews.
    static ListRef BuildArgs(LeaderboardType type) { return {type}; }

    static void Describe(Fields<LeaderboardDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;

private:
    struct LeaderboardState {
        explicit LeaderboardState(LeaderboardDialogPopulator& dialog) : listStatus(dialog, tabContents) {}

        const DictionaryRef tabContents{{"is_loaded", false}, {"is_floater_visible", false}};
        AwaitedList listStatus;
    };

    void LoadLeaderboardOnTabSelection(int tab);
    void RequestLeaderboard(int tab);
    void OnUserLeaderboardSuccess(const LeaderboardPacket& packet, int tab) const;
    void OnGroupLeaderboardSuccess(const LeaderboardPacket& packet, int tab) const;

    // This and the next two functions create the data of a cell. If `entry` is null, the cell shows neither a rank nor
    // a score.
    DictionaryRef PopulateLeaderboardUser(const Ref<User>& user, const std::string& groupName,
                                          const LeaderboardDataItem* entry, const Value& icon) const;
    DictionaryRef PopulateLeaderboardGroup(std::optional<int> groupId, const std::string& name, const std::string& tag,
                                           const LeaderboardDataItem* entry, const Value& icon) const;
    DictionaryRef BuildRankedCell(const LeaderboardDataItem* entry, const Value& icon) const;

    void OnLeaderboardCellClicked(LeaderboardType type, const Value& clickedUserOrGroupId);
    void OnViewProfileClicked(const Value& avatarId, const Value& clickedUser);

    LocalizedString noDataString = "—";
    LocalizedString unrankedText = "N/A";
    std::vector<LeaderboardSetting> leaderboardSettings;
    ViewLayerPair profileMiniView;
    ViewLayerPair groupInfoView;

    /// The state of each tab, in the same order as `leaderboardSettings`.
    std::deque<LeaderboardState> leaderboardStates;
};

} // namespace Pellory
