#pragma once

#include "game/common/cheats/abstract_cheat_provider.h"

namespace Pellory {

/// Provides the argument handlers that the cheats of all features can use: "EnterInt" and "EnterString".
class CoreCheatProvider final : public AbstractCheatProvider {
public:
    CoreCheatProvider();

    int SortOrder() const override { return sortOrder; }

    static void Describe(Fields<CoreCheatProvider>& fields);

private:
    using OnUpdated = Completion<void(const std::string&)>;

    void EnterInt(const std::string& command, const std::string& argument, OnUpdated onCommandUpdated);
    void EnterString(const std::string& command, const std::string& argument, OnUpdated onCommandUpdated);

    int sortOrder = 0;
};

class ArtifactCheatProvider final : public AbstractCheatProvider {
public:
    int SortOrder() const override { return 500; }
};

} // namespace Pellory
