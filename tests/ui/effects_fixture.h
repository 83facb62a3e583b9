#pragma once

#include "engine/canvas/graphic.h"
#include "engine/data/type_registry.h"
#include "tests/engine/canvas_fixture.h"
#include "tests/engine/input_driver.h"
#include "ui/ui_registration.h"

namespace Nuvo {

/// A canvas that can show the components of `src/ui/`. There are two pictures to draw: "test_pill", of 128 by 64, and
/// "test_square", of 64 by 64.
class EffectsTest : public CanvasTest {
protected:
    EffectsTest() {
        RegisterUiTypes(TypeRegistry::Instance());
        WriteData("art/test_pill.svg", R"(<svg width="128" height="64" data-border="32 0 32 0">
            <rect width="128" height="64" rx="32" fill="#fff"/></svg>)");
        WriteData("art/test_square.svg", R"(<svg width="64" height="64"><rect width="64" height="64" fill="#38BDF8"/>
            <circle cx="32" cy="70" r="36" fill="#16A34A"/><circle cx="44" cy="18" r="8" fill="#FDE047"/></svg>)");
    }

    /// Shows a node "it" with these components, and returns the mesh of its graphic.
    const MeshBuilder& MeshOf(const std::string& content, const std::string& rect = "size='200 100'") {
        Show("<Canvas/><Node name='it'><RectTransform " + rect + "/>" + content + "</Node>");
        return Get<Graphic>("it").Mesh();
    }

    InputDriver input{[this] { RunFrames(); }};
};

} // namespace Nuvo
