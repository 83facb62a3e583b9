#pragma once

#include "game/common/records/reward_type.h"
#include "game/equipment/records/equipment_types.h"
#include "game/store/records/rewarded_video_reward_type.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"
#include "runtime/hash_set.h"

namespace Pellory {

struct EncounterConfig;
struct PricingConfig;
struct Reward;

struct ProfileRewardDisplayConfig : Object {
    RewardType rewardType = RewardType::RESOURCE;
    int rewardId = 2;
    std::string category = "Uncategorized";
    int categorySortOrder = 0;
    int sortOrder = 0;
    std::string displayName;

    static void Describe(Fields<ProfileRewardDisplayConfig>& fields);
};

/// The limits, switches and periods with which the server controls the client. Times are in seconds, unless a comment
/// names another unit. If an answer leaves out a member, it gets its default value, not its previous one.
struct GameConfig : Object {
    static constexpr int EXPERIMENT_EVENTS_FLUSH_INTERVAL_DEFAULT = 30;
    static constexpr int DEFAULT_WS_DISCONNECT_TOLERANCE = 5;

    Ref<PricingConfig> pricing;
    std::vector<std::string> supportedLanguages;
    int maxBookmarkSlots = 0;
    int startLandId = 0;
    int heroFormation = 0;
    int keysForClanChest = 0;
    /// The id of the item that players spend to change their name. If this is null, they can't change it.
    std::optional<int> tutorialRenameTokenId = 0;
    float marchSpeedBase = 0;
    /// Maps an `Intent` to a factor for the speed of marches with this intent.
    Dictionary<int, float> marchSpeedMultipliers;
    Dictionary<std::string, std::string> marchComponentTroopNameOverrides;
    /// How many seconds the player can't raise a shield after attacking another player. The keys are texts such as "2",
    /// which means that the attacked player was at least two levels lower.
    Dictionary<std::string, uint64_t> battleFuryDurations;
    Dictionary<std::string, int> localPushCountLimits;
    float loadingTipsInterval = 0;

    Dictionary<uint64_t, int> rallyDurationLevels;
    Dictionary<uint64_t, int> wonderRallyDurationLevels;
    Dictionary<uint64_t, int> competitionRallyDurationLevels;
    Dictionary<uint64_t, int> raidRallyDurationLevels;
    std::vector<int> raidAllowedBiomeIds;
    Dictionary<std::string, uint64_t> attributeMaxValues;
    Dictionary<std::string, std::vector<int>> siteTypePrimaryMarchTypes;
    /// In minutes.
    int enemyMarchWarningGlowDuration = 0;
    int maxArtifactSlots = 0;

    float speedupOverspendWarningRatio = 0;
    int speedupOverspendWarningSeconds = 0;
    Dictionary<EquipmentProgressionType, int> equipmentProgressionVectorXpResourceTypes;
    int baseHeroHealingSlots = 0;
    /// Maps thresholds to the names of difficulties. The client divides the rival's influence by the hero's, and uses
    /// the highest threshold below the result.
    Dictionary<float, std::string> pveAttackDifficultyRating;
    Dictionary<int, std::string> pveCollabDifficultyRating;
    Ref<EncounterConfig> pelloryEncounterConfig;
    std::vector<int> startingHeroChoices;
    std::vector<int> lootableCounterUnitIds;
    /// How many seconds a march needs to leave a building with several sites, and again to enter one.
    int multisiteMarchDelay = 0;
    /// The types of timers that the player must complete by a tap.
    HashSet<int> manualCompletionTimerTypes;
    Dictionary<std::string, int> maxNumOfEndedQuestsToKeepPerUiView;

    int usernameMinLength = 4;
    int usernameMaxLength = 16;
    std::string usernameAllowedCharRegexString = R"(^\w+$)";

    bool forumEnabled = false;
    bool iapEnabled = false;
    bool pvpAllyAttackMultiplierCapEnabled = false;
    bool heroBiomeAttributeMultiply = true;
    bool soloPvpEncounterEnabled = false;
    bool groupInviteEnabled = false;

    int realmUnlockTownhallLevel = 0;
    int chatGlobalUnlockTownhallLevel = 0;
    int chatGroupUnlockTownhallLevel = 0;
    int minSoloPvpEncounterTargetLevel = 5;
    int minRallyPvpEncounterTargetLevel = 0;
    /// Maps the key of a feature, such as "REALM", to the level up to which it is unlocked. This level counts instead
    /// of the one that the player has reached.
    Dictionary<std::string, int> unfoldingOverrides;

    int pingPeriod = 0;
    int userCityPollPeriod = 0;
    int worldPollPeriod = 0;
    int clanRealmStatePollPeriod = 0;
    int shardRealmStatePollPeriod = 0;
    int questsPollPeriod = 0;
    int storyQuestsPollPeriod = 0;
    int competitionsPollPeriod = 0;
    int crossPromoPollPeriod = 3600;
    int actionRecordPollPeriod = 0;
    int timerHelpsPollPeriod = 120;
    int worldSegmentSubscriptionExpiryPeriod = 60;
    int groupStatusPollPeriod = 123;
    int noticesPollPeriod = 0;
    int noticesBackupPollDelay = 0;
    int noticesPeriodicBackupPollPeriod = 0;
    int chatPollPeriod = 0;
    int mailPollPeriod = 0;
    int defaultUserSubscriptionPollPeriod = 0;
    int worldObjectCacheExpiryPeriod = 30;
    int iapReceiptCheckInterval = 300;
    int friendOnlineStatusPollPeriod = 111;
    float userWorldCompletionPollDelay = 0;
    float shardWorldCompletionPollDelay = 0;
    float userWorldDataPollDelay = 0;
    float shardWorldDataPollDelay = 0;

    bool wsRouteRequest = false;
    /// Whether the client sends pings even while the WebSocket is closed. Pings are calls, so they can also be sent
    /// over HTTP.
    bool wsPingEnabled = false;
    int wsDisconnectTolerance = -1;
    bool verifyClientShrineState = false;
    bool subscribeToWonderSiteSegments = false;
    bool requestControlFlowEnabled = false;
    float realmObjectBatchPollPeriod = 2;
    int realmObjectBatchPollMaxSize = 10;

    std::string bundleTheme;
    bool eventResourceEnabled = false;
    bool eventResourceTradeable = false;
    std::optional<int> eventResourceTaxRate;
    bool eventResourceScoutable = false;
    bool eventResourceLootable = false;
    std::string eventResourceAssetName = "Event";
    std::vector<Ref<ProfileRewardDisplayConfig>> profileRewardDisplays;

    std::string secondBuilderProductId = "vorlance.subscription.builder2";
    Dictionary<uint64_t, std::string> dragonUnlockProductIds;
    Dictionary<int, std::vector<Ref<Reward>>> pelloryAlphaPveLoots;
    int reignDeclarationMinTownHallLevel = 6;
    Dictionary<std::string, int> ruleRealmWonderCaptureScoreMap;
    Dictionary<std::string, int> ruleRealmWonderControlScoreMap;
    int ruleRealmWonderControlScorePeriod = 0;

    bool storeIapPurchasesEnabled = true;
    bool storePointsPurchasesEnabled = true;
    int tutorialSessionDuration = 600;
    bool restartAlerts = true;

    float resourceCapSafeThreshold = 0.65f;
    float resourceCapWarningThreshold = 1;
    float resourceMinimumCollectionThreshold = 0;
    bool isPassiveResourceCollection = false;
    float heroHealthRatioToTreatAsStressed = 0;

    int experimentEventsFlushInterval = EXPERIMENT_EVENTS_FLUSH_INTERVAL_DEFAULT;
    /// Limits how many videos the player can watch for each type of reward. There is no limit if the type is missing
    /// here, or if its value is -1.
    Dictionary<RewardedVideoRewardType, int> rewardedVideoWatchLimitsByType;

    int reportedMessageContextMaxLength = 0;
    int reportedMessageContextMinLength = 0;
    int reportedMessageCooldownSeconds = 0;
    int groupChatMaxLength = 0;
    int globalChatMaxLength = 0;
    int crossGlobalChatMaxLength = 0;
    std::vector<std::string> worldMaturityTags;

    int WsDisconnectTolerance() const {
        return wsDisconnectTolerance < 0 ? DEFAULT_WS_DISCONNECT_TOLERANCE : wsDisconnectTolerance;
    }
    bool ExperimentEventsFlushEnabled() const { return experimentEventsFlushInterval > 0; }

    static void Describe(Fields<GameConfig>& fields);
};

} // namespace Pellory
