/*
 * Holds the palette of the interface and the singleton through which code reaches it. A colour can
 * be read directly as a member, by a `ColorAssetMapping` key or by a rarity number. Lookups by key
 * go from `UIConfiguration` to the container, which answers from a dictionary built once from its
 * members. Lookups by rarity choose one of two sets and read its members each time.
 */
#pragma once

#include "engine/assets/asset.h"
#include "engine/math/color.h"
#include "engine/math/gradient.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "runtime/dictionary.h"
#include "runtime/enum_names.h"

namespace Pellory {

// The explicit numbers leave gaps between the groups, which start at 0, 10, 20 and 30. A key can
// thus be added to a group without changing the others. It also needs an entry in the dictionary
// that `ColorAssetContainer::GetColor` builds.
NAMED_ENUM(ColorAssetMapping, TITLE_NORMAL = 0, TITLE_MINOR = 1, TITLE_CLAN = 2, TITLE_OTHER = 3, USERNAME_OTHER = 10,
           TEXT_NORMAL = 20, TEXT_MINOR = 21, TEXT_META = 22, TEXT_WARNING = 23, TEXT_BENEFIT = 24,
           OUT_OF_ENERGY_TEXT = 25, TEXT_CLAN = 30, TEXT_OTHER = 31, TEXT_PUBLIC_CLAN = 32, TEXT_CURRENT_RANK = 33,
           TEXT_CHAT_ANNOUNCEMENT = 34, TEXT_CLAN_LIGHT_BG = 35);

/// The colours of the interface, named after their use. `data/settings/palette.xml` defines them.
struct ColorAssetContainer : Asset {
    // Contains colours but no thresholds, so the code that shows an amount has to choose between
    // them.
    struct ResourceInfoColor {
        Color safeCapColor;
        Color warningCapColor;
        Color overCapColor;
        Color insufficientColor;
        Color sufficientColor;

        static void Describe(Fields<ResourceInfoColor>& fields);
    };

    struct ClanColor {
        Color memberName;
        Color memberRole;

        static void Describe(Fields<ClanColor>& fields);
    };

    struct GradientColor {
        Color top;
        Color bottom;

        static void Describe(Fields<GradientColor>& fields);
    };

    struct ChatColor {
        Color chatCellColorClanTag;
        Color chatCellColorUsername;
        Color chatCellColorTimestampOwn;
        Color chatCellColorTimestampOther;
        Color chatCellColorMessageOwn;
        Color chatCellColorMessageOther;
        Color chatCellColorSystemOk;
        Color chatCellColorSystemWarning;
        Color chatTopicTitle;
        Color chatCostAvailable;
        Color chatCostUnavailable;
        GradientColor ruleRealmTopicColors;

        static void Describe(Fields<ChatColor>& fields);
    };

    struct RarityColor {
        Color basic;
        Color common;
        Color uncommon;
        Color rare;
        Color epic;

        Color GetColor(int rarityValue) const;

        static void Describe(Fields<RarityColor>& fields);
    };

    /// Returns the colour for this key, or a transparent one if the key is unknown. Changes to the colours after the
    /// first call have no effect.
    Color GetColor(ColorAssetMapping key) const;
    Color GetRarityColor(int rarityValue, bool light = false) const {
        // For example, rarity 3 gives `rarity.uncommon`, or `rarityLight.uncommon` if `light` is
        // true.
        return (light ? rarityLight : rarity).GetColor(rarityValue);
    }

    static void Describe(Fields<ColorAssetContainer>& fields);

    Gradient blueGradient;
    Gradient goldGradient;
    Gradient purpleGradient;
    Gradient redGradient;
    Gradient greenGradient;
    Gradient rewardOwned;

    Color rewardStar;
    Color titleNormal;
    Color titleMinor;
    Color titleClan;
    Color titleOther;
    Color usernameOther;

    Color textNormal;
    Color textMinor;
    Color textMeta;
    Color textWarning;
    Color textBenefit;
    Color outOfEnergyText;
    // The members from here to `textTextboxPlaceholderV1_5` have no key, so `GetColor` can't
    // return them.
    Color textNormalV1_5;
    Color textBenefitV1_5;
    Color textBenefitLight;
    Color textWarningV1_5;
    Color textTextboxNormalV1_5;
    Color textTextboxDisabledV_5;
    Color textTextboxPlaceholderV1_5;
    Color textClan;
    Color textClanLightBG;
    Color textOther;
    Color textPublicClan;
    Color textCurrentRank;
    Color textChatAnnouncement;

    Color troopClan;
    Color troopEnemy;
    Color troopOther;
    Color outlinedTextOffensive;
    Color outlinedTextDefensive;

    Color allyInfoStatNameText;
    Color allyInfoStatNameTextOutline;
    Color allyInfoStatValueBonusText;
    Color allyInfoStatValueBonusTextOutline;
    Color statNameText;
    Color statValueAbsoluteText;
    Color statValueBonusText;

    Color buttonTextNormal;
    Color resourceNotMet;
    Color activeTabText;
    Color inactiveTabText;
    Color leaderboardUsername;

    ResourceInfoColor resourceInfoColor;
    ClanColor clan;
    ChatColor chat;
    RarityColor rarity;
    RarityColor rarityLight;

private:
    // Mutable because the const function `GetColor` fills it on the first call. It must start
    // empty, since that is how `GetColor` knows that it has to be built.
    mutable Dictionary<ColorAssetMapping, Color> colorAssetMappings;
};

/// Gives code access to the colours of the interface.
class UIConfiguration : public SingletonBehaviour<UIConfiguration> {
public:
    // Needs `colorAsset` to be set. A subclass can override this to supply colours from elsewhere.
    virtual Color GetColor(ColorAssetMapping key) const { return colorAsset->GetColor(key); }

    static void Describe(Fields<UIConfiguration>& fields);

    Ref<ColorAssetContainer> colorAsset;
};

} // namespace Pellory
