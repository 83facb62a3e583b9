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

/// What a tab ranks.
struct LeaderboardSetting {
    /// The item's picture for a leaderboard of an item, unless there is another one; otherwise none.
    Value GetLeaderboardIcon() const;

    static void Describe(Fields<LeaderboardSetting>& fields);

    LocalizedString tabName;
    LeaderboardType leaderboardType{};
    /// Ranks players by how many they have of one item.
    bool isCounterUnitLeaderboard = false;
    int counterUnitId = 0;
    std::string overrideLeaderboardIcon;
    /// Explains the score.
    std::optional<ViewLayerPair> infoView;
};

/// The standing leaderboards, one a tab. Each asks the server once, when its tab is first selected. The player's own
/// line, or that of their group, is shown apart from the list.
class LeaderboardDialogPopulator final : public TabMetricsViewPopulator {
public:
    /// Opens on the tab with that number: players come first, then groups. Without arguments it is the first.
    static ValueList BuildArgs(LeaderboardType type) { return {type}; }

    static void Describe(Fields<LeaderboardDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;

private:
    struct LeaderboardState {
        explicit LeaderboardState(LeaderboardDialogPopulator& dialog) : list(dialog, tabContents) {}

        const ValueDictionary tabContents{{"is_loaded", false}, {"is_floater_visible", false}};
        AwaitedList list;
    };

    void LoadLeaderboardOnTabSelection(int tab);
    void RequestLeaderboard(int tab);
    void OnUserLeaderboardSuccess(const LeaderboardPacket& packet, int tab) const;
    void OnGroupLeaderboardSuccess(const LeaderboardPacket& packet, int tab) const;

    // Without an entry, the line says that there is no rank.
    ValueDictionary PopulateLeaderboardUser(const Ref<User>& user, const std::string& groupName,
                                            const LeaderboardDataItem* entry, const Value& icon) const;
    ValueDictionary PopulateLeaderboardGroup(std::optional<int> groupId, const std::string& name,
                                             const std::string& tag, const LeaderboardDataItem* entry,
                                             const Value& icon) const;
    ValueDictionary Standing(const LeaderboardDataItem* entry, const Value& icon) const;

    void OnLeaderboardCellClicked(LeaderboardType type, const Value& subject);
    void OnViewProfileClicked(const Value& avatarId, const Value& subject);

    LocalizedString noDataString = "—";
    LocalizedString unrankedText = "N/A";
    std::vector<LeaderboardSetting> leaderboardSettings;
    ViewLayerPair profileMiniView;
    ViewLayerPair groupInfoView;

    /// Parallel to the settings.
    std::deque<LeaderboardState> leaderboardStates;
};

} // namespace Pellory
