#pragma once

#include "observation/prerequisites/basic_prerequisite.h"
#include "runtime/value.h"

namespace Nuvo {

/// Evaluates and describes the prerequisites of one group, such as "hero_levels". A factory must not keep a reference
/// to a store: when the game restarts within its process, the stores are replaced, but the factory stays.
class IPrerequisiteGroupFactory {
public:
    virtual ~IPrerequisiteGroupFactory() = default;

    virtual std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const = 0;
    /// Returns the current value that the condition compares with its operand.
    virtual int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const = 0;
    virtual std::string GetPrerequisiteValueString(const BasicPrerequisite& leaf) const = 0;
    virtual std::string GetPrerequisiteGroupName(const BasicPrerequisite& leaf) const = 0;
    /// Returns the name of the condition's icon. Empty if there is none.
    virtual std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const = 0;
    /// Returns the parameters for opening a view that helps the player to meet the condition.
    virtual std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const = 0;
    /// Returns the parameters for opening a view that explains why the condition isn't met.
    virtual std::optional<ListRef> GetPrerequisiteNotMetErrorParams(const BasicPrerequisite& leaf) const = 0;

    /// Evaluates a prerequisite of this group. Usually, this only calls `prerequisite.EvalById`.
    virtual PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& prerequisite) const = 0;
};

/// Base of the factories. Override the functions that the group supports. By default, conditions have no icon and no
/// view parameters, and the functions for names and values throw `NotImplementedError`.
class AbstractPrerequisiteGroupFactory : public Object, public IPrerequisiteGroupFactory {
public:
    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteValueString(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;
    std::optional<ListRef> GetPrerequisiteNotMetErrorParams(const BasicPrerequisite& leaf) const override;

    /// The progress towards an unmet condition is shown as in "3/5": 3 is the display value, and 5 is the display
    /// operand.
    virtual int64_t GetPrerequisiteDisplayValue(const BasicPrerequisite& leaf) const;
    virtual int32_t GetPrerequisiteDisplayOperand(const BasicPrerequisite& leaf) const;
    virtual bool DisplayPrerequisiteProgress(const BasicPrerequisite& leaf) const;

protected:
    [[noreturn]] void ThrowCannotAnswer(std::string_view operation) const;
};

class PrerequisiteGroupType {
public:
    /// Whether the group's values are texts rather than numbers.
    static bool HasStringOperand(std::string_view prerequisiteGroupType);
};

} // namespace Nuvo
