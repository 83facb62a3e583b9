#pragma once

#include "runtime/ref.h"

#include <vector>

namespace Engine {

class SceneNode;

/// A set of root nodes that are loaded and unloaded together. `SceneManager` owns the scene. Handles to it become null
/// when it is unloaded.
class Scene final : public Object {
public:
    Scene(std::string name, int index);
    ~Scene() override;

    const std::string& Name() const { return name; }
    /// Returns the number by which the scene can be loaded, or -1 if it has none.
    int Index() const { return index; }
    const std::vector<Ref<SceneNode>>& Roots() const { return roots; }

    std::string ToString() const override { return name; }

private:
    friend class SceneManager;
    friend class SceneNode;

    void DestroyAll();

    std::string name;
    int index;
    std::vector<Ref<SceneNode>> roots;
};

} // namespace Engine
