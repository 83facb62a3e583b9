/*
 * Finds the interface's colours by key or by rarity, and names the fields of the colour structures
 * so that data can fill them. `GetColor` builds a dictionary from the members on its first call
 * and answers from it afterwards, so the members must be filled before that. The `Describe`
 * functions mirror the nesting of the structures: the container names its groups, and each group
 * names its own colours. A new colour needs a member and an entry in `Describe`; if it should have
 * a key, it also needs an enumerator and an entry in the dictionary.
 */
#include "game/common/ui/widgets/color_asset_container.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

Color ColorAssetContainer::GetColor(ColorAssetMapping key) const {
    using enum ColorAssetMapping;
    // An empty dictionary means that it hasn't been built yet. The list below always has entries,
    // so later calls skip this block.
    if (colorAssetMappings.IsEmpty()) {
        // Each enumerator of `ColorAssetMapping` has one entry here. The compiler doesn't enforce
        // this: an enumerator without an entry would simply give a transparent colour.
        colorAssetMappings = {
            {TITLE_NORMAL, titleNormal},
            {TITLE_MINOR, titleMinor},
            {TITLE_CLAN, titleClan},
            {TITLE_OTHER, titleOther},
            {USERNAME_OTHER, usernameOther},
            {TEXT_NORMAL, textNormal},
            {TEXT_MINOR, textMinor},
            {TEXT_META, textMeta},
            {TEXT_WARNING, textWarning},
            {TEXT_BENEFIT, textBenefit},
            {OUT_OF_ENERGY_TEXT, outOfEnergyText},
            {TEXT_CLAN, textClan},
            {TEXT_OTHER, textOther},
            {TEXT_PUBLIC_CLAN, textPublicClan},
            {TEXT_CURRENT_RANK, textCurrentRank},
            {TEXT_CHAT_ANNOUNCEMENT, textChatAnnouncement},
            {TEXT_CLAN_LIGHT_BG, textClanLightBG},
        };
    }
    // The fallback applies to values outside the list, such as the number 5 cast to the enum. The
    // text would then be invisible, but no error is raised.
    return colorAssetMappings.Get(key, Color::Clear());
}

Color ColorAssetContainer::RarityColor::GetColor(int rarityValue) const {
    // The named cases begin at 2, so rarity 3 gives `uncommon` and 5 gives `epic`. The values 0,
    // 1, 6 and negative ones all give `basic`. A sixth rarity would therefore look like the lowest
    // until it gets a case of its own.
    switch (rarityValue) {
    case 2: return common;
    case 3: return uncommon;
    case 4: return rare;
    case 5: return epic;
    default: return basic; // Rarity 1, and unknown ones.
    }
}

void ColorAssetContainer::ResourceInfoColor::Describe(Fields<ResourceInfoColor>& fields) {
    // The strings are the names by which data refers to the members. A member can be renamed
    // without touching the data, as long as its string stays the same.
    fields.Add("safeCapColor", &ResourceInfoColor::safeCapColor)
        .Add("warningCapColor", &ResourceInfoColor::warningCapColor)
        .Add("overCapColor", &ResourceInfoColor::overCapColor)
        .Add("insufficientColor", &ResourceInfoColor::insufficientColor)
        .Add("sufficientColor", &ResourceInfoColor::sufficientColor);
}

void ColorAssetContainer::ClanColor::Describe(Fields<ClanColor>& fields) {
    // These names apply inside the container's "clan" entry, so they can't collide with names in
    // the container itself.
    fields.Add("memberName", &ClanColor::memberName).Add("memberRole", &ClanColor::memberRole);
}

void ColorAssetContainer::GradientColor::Describe(Fields<GradientColor>& fields) {
    // `ChatColor` uses this pair for `ruleRealmTopicColors`. The container's own gradients, such
    // as `blueGradient`, have the engine's type `Gradient` instead.
    fields.Add("top", &GradientColor::top).Add("bottom", &GradientColor::bottom);
}

void ColorAssetContainer::ChatColor::Describe(Fields<ChatColor>& fields) {
    // All entries are single colours except the last, which is a group with a "top" and a "bottom"
    // one level deeper.
    fields.Add("chatCellColorClanTag", &ChatColor::chatCellColorClanTag)
        .Add("chatCellColorUsername", &ChatColor::chatCellColorUsername)
        .Add("chatCellColorTimestampOwn", &ChatColor::chatCellColorTimestampOwn)
        .Add("chatCellColorTimestampOther", &ChatColor::chatCellColorTimestampOther)
        .Add("chatCellColorMessageOwn", &ChatColor::chatCellColorMessageOwn)
        .Add("chatCellColorMessageOther", &ChatColor::chatCellColorMessageOther)
        .Add("chatCellColorSystemOk", &ChatColor::chatCellColorSystemOk)
        .Add("chatCellColorSystemWarning", &ChatColor::chatCellColorSystemWarning)
        .Add("chatTopicTitle", &ChatColor::chatTopicTitle)
        .Add("chatCostAvailable", &ChatColor::chatCostAvailable)
        .Add("chatCostUnavailable", &ChatColor::chatCostUnavailable)
        .Add("ruleRealmTopicColors", &ChatColor::ruleRealmTopicColors);
}

void ColorAssetContainer::RarityColor::Describe(Fields<RarityColor>& fields) {
    // The rarity numbers don't appear here; only `RarityColor::GetColor` links them to these
    // names. The description serves both `rarity` and `rarityLight`, so a colour added here
    // becomes available in both sets.
    fields.Add("basic", &RarityColor::basic)
        .Add("common", &RarityColor::common)
        .Add("uncommon", &RarityColor::uncommon)
        .Add("rare", &RarityColor::rare)
        .Add("epic", &RarityColor::epic);
}

void ColorAssetContainer::Describe(Fields<ColorAssetContainer>& fields) {
    // Lists all public data members. `colorAssetMappings` is left out because `GetColor` derives
    // it from them. A member that is missing here can't be set by name. Note the spelling
    // "textTextboxDisabledV_5", which differs from the "V1_5" of its neighbours: data has to use
    // it exactly as it stands.
    fields.Add("blueGradient", &ColorAssetContainer::blueGradient)
        .Add("goldGradient", &ColorAssetContainer::goldGradient)
        .Add("purpleGradient", &ColorAssetContainer::purpleGradient)
        .Add("redGradient", &ColorAssetContainer::redGradient)
        .Add("greenGradient", &ColorAssetContainer::greenGradient)
        .Add("rewardOwned", &ColorAssetContainer::rewardOwned)
        .Add("rewardStar", &ColorAssetContainer::rewardStar)
        .Add("titleNormal", &ColorAssetContainer::titleNormal)
        .Add("titleMinor", &ColorAssetContainer::titleMinor)
        .Add("titleClan", &ColorAssetContainer::titleClan)
        .Add("titleOther", &ColorAssetContainer::titleOther)
        .Add("usernameOther", &ColorAssetContainer::usernameOther)
        .Add("textNormal", &ColorAssetContainer::textNormal)
        .Add("textMinor", &ColorAssetContainer::textMinor)
        .Add("textMeta", &ColorAssetContainer::textMeta)
        .Add("textWarning", &ColorAssetContainer::textWarning)
        .Add("textBenefit", &ColorAssetContainer::textBenefit)
        .Add("outOfEnergyText", &ColorAssetContainer::outOfEnergyText)
        .Add("textNormalV1_5", &ColorAssetContainer::textNormalV1_5)
        .Add("textBenefitV1_5", &ColorAssetContainer::textBenefitV1_5)
        .Add("textBenefitLight", &ColorAssetContainer::textBenefitLight)
        .Add("textWarningV1_5", &ColorAssetContainer::textWarningV1_5)
        .Add("textTextboxNormalV1_5", &ColorAssetContainer::textTextboxNormalV1_5)
        .Add("textTextboxDisabledV_5", &ColorAssetContainer::textTextboxDisabledV_5)
        .Add("textTextboxPlaceholderV1_5", &ColorAssetContainer::textTextboxPlaceholderV1_5)
        .Add("textClan", &ColorAssetContainer::textClan)
        .Add("textClanLightBG", &ColorAssetContainer::textClanLightBG)
        .Add("textOther", &ColorAssetContainer::textOther)
        .Add("textPublicClan", &ColorAssetContainer::textPublicClan)
        .Add("textCurrentRank", &ColorAssetContainer::textCurrentRank)
        .Add("textChatAnnouncement", &ColorAssetContainer::textChatAnnouncement)
        .Add("troopClan", &ColorAssetContainer::troopClan)
        .Add("troopEnemy", &ColorAssetContainer::troopEnemy)
        .Add("troopOther", &ColorAssetContainer::troopOther)
        .Add("outlinedTextOffensive", &ColorAssetContainer::outlinedTextOffensive)
        .Add("outlinedTextDefensive", &ColorAssetContainer::outlinedTextDefensive)
        .Add("allyInfoStatNameText", &ColorAssetContainer::allyInfoStatNameText)
        .Add("allyInfoStatNameTextOutline", &ColorAssetContainer::allyInfoStatNameTextOutline)
        .Add("allyInfoStatValueBonusText", &ColorAssetContainer::allyInfoStatValueBonusText)
        .Add("allyInfoStatValueBonusTextOutline", &ColorAssetContainer::allyInfoStatValueBonusTextOutline)
        .Add("statNameText", &ColorAssetContainer::statNameText)
        .Add("statValueAbsoluteText", &ColorAssetContainer::statValueAbsoluteText)
        .Add("statValueBonusText", &ColorAssetContainer::statValueBonusText)
        .Add("buttonTextNormal", &ColorAssetContainer::buttonTextNormal)
        .Add("resourceNotMet", &ColorAssetContainer::resourceNotMet)
        .Add("activeTabText", &ColorAssetContainer::activeTabText)
        .Add("inactiveTabText", &ColorAssetContainer::inactiveTabText)
        .Add("leaderboardUsername", &ColorAssetContainer::leaderboardUsername)
        .Add("resourceInfoColor", &ColorAssetContainer::resourceInfoColor)
        .Add("clan", &ColorAssetContainer::clan)
        .Add("chat", &ColorAssetContainer::chat)
        .Add("rarity", &ColorAssetContainer::rarity)
        .Add("rarityLight", &ColorAssetContainer::rarityLight);
}

void UIConfiguration::Describe(Fields<UIConfiguration>& fields) {
    // Names only the reference to the palette. The colours themselves belong to the asset.
    fields.Add("colorAsset", &UIConfiguration::colorAsset);
}

const Registration colorAssetContainer([](TypeRegistry& types) {
    // The nested groups aren't registered here, since they occur only as members of the container.
    types.Add<ColorAssetContainer>().Add<UIConfiguration>();
});

} // namespace Pellory
