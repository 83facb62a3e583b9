/*
 * Checks that a type is found by its class name whatever module is given, and that a binder holds
 * on to a failed lookup.
 */
#include "engine/data/type_registry.h"
#include "engine/scene/component.h"
#include "game/core/util/type_binder.h"

#include <gtest/gtest.h>

namespace Pellory {
namespace {

class LateComer final : public Component {};

TEST(TypeBinder, IgnoresTheModuleAndRemembersAFailure) {
    TypeBinder binder;
    EXPECT_EQ(binder.BindToType("Game, Version=1", "LateComer"), nullptr);
    TypeRegistry::Instance().Add<LateComer>();
    // The type is registered by now and the module text differs, but this binder remembers the
    // name as not found. Only a new binder sees it.
    EXPECT_EQ(binder.BindToType("Game, Version=2", "LateComer"), nullptr);

    const TypeInfo* found = TypeBinder().BindToType("Another", "LateComer");
    ASSERT_NE(found, nullptr);
    EXPECT_EQ(*found->type, typeid(LateComer));
}

} // namespace
} // namespace Pellory
