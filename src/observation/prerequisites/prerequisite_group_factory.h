#pragma once

#include "observation/prerequisites/basic_prerequisite.h"
#include "runtime/value.h"

namespace Nuvo {

/// Evaluates and describes the rules of one group. A factory stays registered across restarts, so
/// it reaches its store through `Instance()` and keeps no reference to it.
class IPrerequisiteGroupFactory {
public:
    virtual ~IPrerequisiteGroupFactory() = default;

    virtual std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const = 0;
    /// The current value behind the leaf's id.
    virtual int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const = 0;
    virtual std::string GetPrerequisiteValueString(const BasicPrerequisite& leaf) const = 0;
    virtual std::string GetPrerequisiteGroupName(const BasicPrerequisite& leaf) const = 0;
    /// The icon that shows the leaf, or empty.
    virtual std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const = 0;
    /// The parameters of the view that helps the player meet the leaf.
    virtual std::optional<ValueList> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const = 0;
    /// The parameters of the view that explains why the leaf isn't met.
    virtual std::optional<ValueList> GetPrerequisiteNotMetErrorParams(const BasicPrerequisite& leaf) const = 0;

    /// Usually one line: `return rule.EvalById([](int id) { return ...; });`
    virtual PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const = 0;
};

/// Base of the factories. Override the functions that the group supports. By default there are no icon and no view
/// parameters, and the functions for names and values throw `NotImplementedError`.
class AbstractPrerequisiteGroupFactory : public Object, public IPrerequisiteGroupFactory {
public:
    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteValueString(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    std::optional<ValueList> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;
    std::optional<ValueList> GetPrerequisiteNotMetErrorParams(const BasicPrerequisite& leaf) const override;

    /// The progress towards an unmet leaf is shown as the display value out of the display operand, as in "3/5".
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
