#include "game/core/tables/accessible_tech_tree.h"

#include "game/core/tables/tech_tree.h"
#include "game/core/tables/tech_tree_table.h"
#include "runtime/format.h"

namespace Pellory {

AccessibleTechTree::AccessibleTechTree(Ref<TechTree> techTree) : techTree(std::move(techTree)) {
    for (const TechTreeTable& table : TechTreeTable::All())
        table.MakeView(*this->techTree, *this);
}

AccessibleTechTree::~AccessibleTechTree() = default;

int AccessibleTechTree::Version() const {
    return techTree->version;
}

int AccessibleTechTree::DataModelVersion() const {
    return techTree->dataModelVersion;
}

bool AccessibleTechTree::IsPartial() const {
    return techTree->isPartial;
}

const std::optional<std::string>& AccessibleTechTree::TechTreeLanguage() const {
    return techTree->techTreeLanguage;
}

std::string AccessibleTechTree::ToString() const {
    std::string text = "TECH TREE CONTENTS";
    for (const TechTreeTable& table : TechTreeTable::All())
        text += Format("\n{0}: {1}", table.Name(), table.Count(*techTree));
    return text;
}

} // namespace Pellory
