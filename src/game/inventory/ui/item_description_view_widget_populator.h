#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// A small popup with an item's name and description.
class ItemDescriptionViewWidgetPopulator final : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(const std::string& name, const std::string& description) { return {name, description}; }

protected:
    void RuntimeSetup(const ValueList& args) override;
};

} // namespace Pellory
