#pragma once

#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

struct Hero;
struct UserHero;

/// Base of the factories for prerequisites about heroes. The id in a condition is a hero type. A condition without an
/// id or an operand has no name, icon or action.
class AbstractHeroPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;

private:
    /// Returns the hero's value that the conditions compare, such as the level. `hero` is null if the `HeroStore`
    /// doesn't contain the hero.
    virtual int64_t ValueOf(const Ref<UserHero>& hero) const = 0;
    virtual std::string NameOf(const Ref<Hero>& hero, int operand) const = 0;
    virtual std::optional<ListRef> NotMetActionParams(int /*heroType*/) const { return std::nullopt; }
};

class HeroLevelsPrerequisiteGroupFactory : public AbstractHeroPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "hero_levels";

    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "hero level"; }

private:
    int64_t ValueOf(const Ref<UserHero>& hero) const override;
    std::string NameOf(const Ref<Hero>& hero, int operand) const override;
    std::optional<ListRef> NotMetActionParams(int heroType) const override;
};

class HeroRanksPrerequisiteGroupFactory : public AbstractHeroPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "hero_ranks";

    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "hero rank"; }

private:
    int64_t ValueOf(const Ref<UserHero>& hero) const override;
    std::string NameOf(const Ref<Hero>& hero, int operand) const override;
    std::optional<ListRef> NotMetActionParams(int heroType) const override;
};

class HeroTiersPrerequisiteGroupFactory : public AbstractHeroPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "hero_tiers";

    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "hero tier"; }

private:
    int64_t ValueOf(const Ref<UserHero>& hero) const override;
    std::string NameOf(const Ref<Hero>& hero, int operand) const override;
    std::optional<ListRef> NotMetActionParams(int heroType) const override;
};

class HeroShardsPrerequisiteGroupFactory : public AbstractHeroPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "hero_shards";

    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "hero shard"; }

private:
    int64_t ValueOf(const Ref<UserHero>& hero) const override;
    std::string NameOf(const Ref<Hero>& hero, int operand) const override;
    std::optional<ListRef> NotMetActionParams(int heroType) const override;
};

/// Evaluates conditions on the land id of the hero's room. It is 0 for a hero without a room.
class HeroPostPrerequisiteGroupFactory : public AbstractHeroPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "hero_post";

    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "hero post"; }
    bool DisplayPrerequisiteProgress(const BasicPrerequisite&) const override { return false; }
    /// Returns the parameters of an action that helps the player to meet the condition. If the player has the hero or
    /// can get the hero now, the action shows the room that the condition names, or else any room for heroes.
    /// Otherwise, it opens the shop if the shop sells the hero, or else the hero's page.
    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;

private:
    int64_t ValueOf(const Ref<UserHero>& hero) const override;
    std::string NameOf(const Ref<Hero>& hero, int operand) const override;
};

/// Evaluates conditions on the health of a hero who has a room. The value is -1 for a hero without a room.
class AssignedHeroHealthPrerequisiteGroupFactory : public AbstractHeroPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "assigned_hero_health";

    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "hero health"; }

private:
    int64_t ValueOf(const Ref<UserHero>& hero) const override;
    std::string NameOf(const Ref<Hero>& hero, int operand) const override;
    std::optional<ListRef> NotMetActionParams(int heroType) const override;
};

} // namespace Pellory
