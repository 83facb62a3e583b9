/*
 * Turns the enabled renderers, the canvas item lists and the debug lines into draw lists, one for
 * each base camera with a render texture and one for the screen. `Compose` runs one `Pass` for
 * each camera and a last one without a camera. A pass culls and sorts what it shows, then appends
 * it to its list. Canvas items are the part that is kept between rebuilds: their drawings move
 * from `formerDrawings` back to `drawings` if nothing they depend on has changed, while renderers
 * are meshed again each time.
 */
#include "engine/render/composer.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_content.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/grayscale_effect.h"
#include "engine/frame/frame_loop.h"
#include "engine/render/debug_lines.h"
#include "engine/render/line_renderer.h"
#include "engine/render/material.h"
#include "engine/render/screen.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Engine {
namespace {

/// The finished draw list of one `CanvasItemList`. It can be reused if the item list, the camera's view and the
/// transform of the canvas are still the same.
struct Drawing {
    CanvasContent::ItemList itemList;
    DrawStyle view;
    Affine canvasToWorld;
    DrawList list;
};

// `Compose` returns a reference to this vector, so its contents only last until the next rebuild
// or `ClearDrawings`.
std::vector<DrawList> lists;
uint64_t listsVersion = 0;
/// The drawings in the current draw lists. While new lists are made, `formerDrawings` contains the drawings of the
/// previous lists, so that unchanged ones can be reused.
std::vector<Drawing> drawings;
std::vector<Drawing> formerDrawings;

// Emptying `lists` also forces the next `Compose` to rebuild, even if the picture version is the
// same.
void ClearDrawings() {
    lists.clear();
    drawings.clear();
}

// A material that has the property decides its own tint. Otherwise, or without a material, the
// global scene tint applies.
Color SceneTintOf(const Material* material) {
    static const std::string property = Material::sceneTintProperty;
    return material && material->HasProperty(property) ? material->GetColor(property) : Material::SceneTint();
}

/// Draws everything that one camera sees. Without a camera, it draws the overlay canvases.
class Pass {
public:
    Pass(DrawList& list, Handle<Camera> viewer) : list(list), camera(std::move(viewer)) {
        view.clip = list.Area();
        if (camera) {
            view = {camera->WorldToView(), camera->ViewToScreen(), camera->NearClipPlane(), camera->FarClipPlane(),
                    camera->PixelRect()};
            // The visible height is linear in the distance, so two samples describe it. Heights of
            // 0 at distance 0 and 1.2 at distance 1 give a growth of 1.2, and thus a height of 12
            // at distance 10.
            nearestHeight = camera->ViewHeightAt(0);
            heightGrowth = camera->ViewHeightAt(1) - nearestHeight;
        }
    }

    void DrawScene(const std::vector<CanvasContent::ItemList>& itemLists) {
        const bool isBase = camera && camera->RenderType() == CameraRenderType::Base;
        if (isBase)
            DrawBackground();
        // The order of the entries is the order of drawing, so later ones cover earlier ones. An
        // entry has either an item list or a renderer, and is skipped if its renderer has become
        // null.
        for (const Entry& entry : SortedEntries(itemLists)) {
            if (entry.itemList)
                list.Add(DrawingOf(entry.itemList).list);
            else if (entry.renderer)
                RunAndLogErrors(entry.renderer.Get(), [&] { DrawRenderer(*entry.renderer); });
        }
        if (isBase && DebugLines::isShown)
            DrawDebugLines();
    }

private:
    struct Entry {
        SortKey key;
        CanvasContent::ItemList itemList;
        Handle<Renderer> renderer;
    };

    std::vector<Entry> SortedEntries(const std::vector<CanvasContent::ItemList>& itemLists) const {
        std::vector<Entry> entries;
        for (const Handle<Renderer>& renderer : Renderer::AllEnabled()) {
            // The camera must be tested first, because `Shows` uses it without a check for
            // renderers.
            if (camera && Shows(*renderer)) {
                const float distance = view.toView.MapPoint(renderer->Node().Position()).z;
                // The distance is negated so that farther renderers have smaller keys: 10 becomes
                // -10, which is less than -3 for a nearer one.
                entries.push_back({{renderer->SortingLayer(), renderer->SortingOrder(), -distance}, nullptr, renderer});
            }
        }
        for (const CanvasContent::ItemList& itemList : itemLists) {
            if (itemList->canvas && !itemList->items.empty() && Shows(*itemList))
                entries.push_back({itemList->canvas->SortKeyFor(camera), itemList, nullptr});
        }
        SortBy(entries, &Entry::key);
        return entries;
    }

    bool Shows(const CanvasItemList& itemList) const {
        const Canvas& canvas = *itemList.canvas;
        // A canvas that isn't in the world belongs to exactly the pass of its viewing camera. If
        // it has none, both sides are null in the pass without a camera, and it is drawn there.
        if (canvas.GetRenderMode() != RenderMode::World)
            return canvas.ViewingCamera() == camera.Get();
        if (!camera || !camera->Sees(canvas.Node()))
            return false;
        const Affine& toWorld = canvas.RootCanvas().Node().LocalToWorld();
        // The radius of a sphere around the area is estimated from the lengths of the axes. For
        // 200 by 100 units and axes of length 0.01, it is 1 + 0.5 = 1.5. The exact value for
        // perpendicular axes is about 1.12, so the estimate errs towards drawing.
        const Vector2 reach = itemList.area.Size() / 2;
        return MaySee(toWorld.MapPoint(Vector3::FromXY(itemList.area.Center())),
                      toWorld.xAxis.Magnitude() * reach.x + toWorld.yAxis.Magnitude() * reach.y);
    }

    bool Shows(const Renderer& renderer) const {
        if (!camera->Sees(renderer.Node()))
            return false;
        // Without bounds there is nothing to cull by, so the renderer counts as visible.
        if (!renderer.LocalBounds())
            return true;
        const Bounds bounds = renderer.WorldBounds();
        return MaySee(bounds.center, bounds.extents.Magnitude());
    }

    /// Whether the camera may see a part of this sphere in the world.
    bool MaySee(Vector3 worldCenter, float radius) const {
        const Vector3 center = view.toView.MapPoint(worldCenter);
        // Uses the height at the far side of the sphere, where a perspective view is larger, so
        // that a partly visible sphere isn't dropped. With a growth of 1 from 0, a depth of 10 and
        // a radius of 2, half the height is 6, and a center at y = 7.5 still passes.
        const float halfHeight = (nearestHeight + heightGrowth * (center.z + radius)) / 2;
        return std::abs(center.y) - radius <= halfHeight &&
               std::abs(center.x) - radius <= halfHeight * view.clip.width / view.clip.height;
    }

    /// Returns an area of the screen that contains the visible part of a rectangle, in pixels. `toWorld` converts from
    /// the rectangle's space to the world.
    Rect ScreenAreaOf(const Rect& rect, const Affine& toWorld) const {
        Vector2 min{INFINITY, INFINITY};
        Vector2 max = -min;
        // All four corners are needed, because the rectangle can be rotated on the screen.
        for (const Vector2 corner : {rect.Min(), rect.Max(), {rect.x, rect.YMax()}, {rect.XMax(), rect.y}}) {
            const Vector3 point = (view.viewToScreen * view.toView * toWorld).MapPoint(Vector3::FromXY(corner));
            // A corner that isn't in front of the camera can't be projected by the division below,
            // so the result falls back to the whole visible area.
            if (point.z <= 0)
                return view.clip;
            min = Vector2::Min(min, point.XY() / point.z);
            max = Vector2::Max(max, point.XY() / point.z);
        }
        return view.clip.Intersection(Rect::FromMinMax(min, max));
    }

    // Starts from the camera's view, including its clip area, and puts the node's transform in
    // front, so that meshes can stay in the node's space.
    DrawStyle StyleOf(const SceneNode& node, const Material* material) const {
        DrawStyle style = view;
        style.toView = view.toView * node.LocalToWorld();
        if (material) {
            style.tint = material->Tint();
            style.grayscale = material->GetFloat(Material::grayscaleProperty);
            style.uvOffset = material->GetTextureOffset();
        }
        return style;
    }

    void DrawBackground() {
        scratch.Reset();
        scratch.AddQuad(view.clip, Color32::From(Color::White()));
        // This style has no camera transform, because the quad is already in pixels.
        // `DrawList::Add` ignores a tint without alpha, so a fully transparent background adds
        // nothing.
        list.Add(scratch, {.clip = view.clip, .snapsToPixels = true, .tint = camera->BackgroundColor()});
    }

    // The result refers to an element of `drawings`, which the next call can relocate. Use it
    // before calling this again, as `DrawScene` does.
    const Drawing& DrawingOf(const CanvasContent::ItemList& itemList) const {
        const Affine canvasToWorld = itemList->canvas->RootCanvas().Node().LocalToWorld();
        const auto former = std::ranges::find_if(formerDrawings, [&](const Drawing& drawing) {
            return drawing.itemList == itemList && drawing.view == view && drawing.canvasToWorld == canvasToWorld;
        });
        if (former != formerDrawings.end())
            return drawings.emplace_back(std::move(*former));
        Drawing& drawing = drawings.emplace_back(itemList, view, canvasToWorld, DrawList(list.Target()));
        Draw(*itemList, canvasToWorld, drawing.list);
        return drawing;
    }

    void Draw(const CanvasItemList& itemList, const Affine& canvasToWorld, DrawList& output) const {
        const bool isOnScreen = itemList.canvas->GetRenderMode() != RenderMode::World;
        std::optional<Rect> clip;
        // Matches the empty `clip`, so items before the first clip rectangle need no conversion.
        Rect clipOnScreen = view.clip;
        for (const CanvasItem& item : itemList.items) {
            Graphic* graphic = item.graphic.Get();
            if (!graphic || item.alpha <= 0)
                continue;
            // Most items have the same clip rectangle as the one before, so it is only converted when it changes.
            if (clip != item.clip) {
                clip = item.clip;
                clipOnScreen = clip ? ScreenAreaOf(*clip, canvasToWorld) : view.clip;
            }
            DrawStyle style = StyleOf(graphic->Node(), graphic->GetMaterial().Get());
            style.clip = clipOnScreen;
            // The alphas multiply: 0.5 from the graphic and 0.5 from the item give 0.25 with an
            // opaque material.
            style.tint = style.tint * graphic->Tint() * Color::White().WithAlpha(item.alpha);
            // The effect can only raise the material's grayscale, never lower it.
            if (const IGrayscaleEffect* effect = graphic->GetRectTransform().ComponentsByRole().grayscale)
                style.grayscale = std::max(style.grayscale, effect->GrayscaleAmount());
            // Positions on screen canvases are rounded to whole pixels, except for a graphic that is rotated or scaled
            // within its canvas. Such a graphic is probably moving, and rounding would make it jitter.
            const Affine& toWorld = graphic->Node().LocalToWorld();
            style.snapsToPixels =
                isOnScreen && toWorld.xAxis == canvasToWorld.xAxis && toWorld.yAxis == canvasToWorld.yAxis;
            RunAndLogErrors(graphic, [&] { output.Add(graphic->Mesh(), style); });
        }
    }

    void DrawRenderer(Renderer& renderer) {
        Ref<Material> material = renderer.SharedMaterial();
        // Without a shared material, the property block itself serves as the material.
        if (const Ref<Material>& overrides = renderer.PropertyBlock())
            material = material ? material->WithOverrides(*overrides) : overrides;
        DrawStyle style = StyleOf(renderer.Node(), material.Get());
        style.tint = style.tint * SceneTintOf(material.Get());
        if (material && material->IsKeywordEnabled(Material::clipKeyword)) {
            const Vector4 corners = material->GetVector(Material::clipRectProperty);
            // The corners are x and y coordinates in the world, so this transform only adds the
            // depth of the node.
            const Affine atItsDepth{.origin = {0, 0, renderer.Node().Position().z}};
            style.clip = ScreenAreaOf(Rect::FromMinMax({corners.x, corners.y}, {corners.z, corners.w}), atItsDepth);
        }
        scratch.Reset(material ? material->GetTexture() : nullptr);
        renderer.FillMesh(scratch, *camera);
        list.Add(scratch, style);
    }

    void DrawDebugLines() {
        constexpr float widthInPixels = 2;
        scratch.Reset();
        for (const DebugLine& line : DebugLines::Current()) {
            // If 12 units are visible at this depth on 600 pixels, a pixel is 0.02 units and the
            // line is 0.04 wide. The depth of `from` sets the width of the whole line.
            const float unitsPerPixel = camera->ViewHeightAt(view.toView.MapPoint(line.from).z) / view.clip.height;
            LineRenderer::AddSegment(scratch, *camera, line.from, line.to, widthInPixels * unitsPerPixel, line.color);
        }
        list.Add(scratch, view);
    }

    DrawList& list;
    Handle<Camera> camera;
    DrawStyle view;
    /// At the distance `d` from the camera, the visible area is `nearestHeight + heightGrowth * d` high, in world
    /// units.
    float nearestHeight = 0;
    float heightGrowth = 0;
    // Shared by the background, the renderers and the debug lines. Each resets it first, and
    // `DrawList::Add` has taken over the triangles when it returns.
    MeshBuilder scratch;
};

} // namespace

const std::vector<DrawList>& Composer::Compose() {
    if (listsVersion == Screen::PictureVersion() && !lists.empty())
        return lists;
    FrameLoop::OnShutdown().Add(&ClearDrawings);
    CanvasContent::BuildMeshes();
    const std::vector<CanvasContent::ItemList> itemLists = CanvasContent::ItemLists();
    // This comes after `BuildMeshes`, which can change the version.
    listsVersion = Screen::PictureVersion();

    lists.clear();
    // `Pass` fills `drawings` again. It takes unchanged drawings from `formerDrawings`.
    formerDrawings = std::exchange(drawings, {});
    DrawList screen(/*target=*/nullptr);
    DrawList* list = &screen;
    for (const Handle<Camera>& camera : Camera::DrawOrder()) {
        // A base camera selects the list, and the cameras after it draw into the same one until
        // the next base camera. `emplace_back` can relocate older lists, but `list` is replaced in
        // the same step, and `screen` isn't in the vector.
        if (camera->RenderType() == CameraRenderType::Base)
            list = camera->TargetTexture() ? &lists.emplace_back(camera->TargetTexture(), camera->BackgroundColor())
                                           : &screen;
        Pass(*list, camera).DrawScene(itemLists);
    }
    // Comes after all cameras, so that overlay canvases cover what these drew on the screen.
    Pass(screen, /*viewer=*/nullptr).DrawScene(itemLists);
    // What is left here was not reused.
    formerDrawings.clear();
    lists.push_back(std::move(screen));
    return lists;
}

} // namespace Engine
