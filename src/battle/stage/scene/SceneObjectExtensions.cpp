/*
 * Walks the tree of scene objects to measure, search and count what belongs to an object. The
 * walks downwards go through Visit, whose callback returns false to leave out the branch below the
 * current object. Both bounds functions rest on one template and differ in the kind of renderer
 * and in the treatment of rotation.
 */
#include "battle/stage/scene/SceneObjectExtensions.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/math/Vector.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/Renderers.h"
#include "engine/ui/Canvas.h"

namespace battle {

namespace SceneObjectExtensions {

namespace {

constexpr std::string_view kEditorOnly = "EditorOnly";

engine::Aabb Around(const engine::Aabb& a, const engine::Aabb& b) {
  return {engine::Min(a.min, b.min), engine::Max(a.max, b.max)};
}

// The box starts as a point at the object's position, so without active renderers the result has
// no size but still lies at the object. With the object at x = 5 and a renderer from 7 to 9, it
// reaches from 5 to 9.
template <class T>
engine::Aabb BoundsOf(const engine::SceneObject& object) {
  engine::Aabb bounds{object.Position(), object.Position()};
  for (const T* renderer : object.FindAllBelow<T>(engine::Search::Active))
    bounds = Around(bounds, renderer->WorldBounds());
  return bounds;
}

template <class Count>
void VisitCounted(const engine::SceneObject& root, bool skipEditorOnly, Count count) {
  root.Visit([&](engine::SceneObject& object) {
    if (skipEditorOnly && object.Tag() == kEditorOnly) return false;
    count(object);
    return true;
  });
}

// The counts include inactive objects, since VisitCounted doesn't filter them; only this check,
// which also covers inactive parents, keeps them out of the enabled counts.
bool IsCountedAsEnabled(const engine::SceneObject& object, const engine::Component& component) {
  return object.IsActiveInHierarchy() && component.IsEnabled();
}

}  // namespace

engine::Aabb CalculateRenderBounds(const engine::SceneObject& object) {
  return BoundsOf<engine::Renderer>(object);
}

engine::Aabb CalculateRenderLocalBounds(engine::SceneObject& object) {
  engine::Transform& transform = object.GetTransform();
  // The guard holds the old rotation by value and sets it back on each way out, after the result
  // has been calculated. It has to be made before the rotation is changed.
  engine::ScopeGuard turnBack([&, rotation = transform.Rotation()] { transform.SetRotation(rotation); });
  transform.SetRotation({});
  const engine::Aabb bounds = BoundsOf<engine::MeshRenderer>(object);
  return {bounds.min - object.Position(), bounds.max - object.Position()};
}

bool AnyLayerIsEmptyRecursively(const engine::SceneObject& object) {
  bool isEmpty = false;
  // Once isEmpty is true it stays true, so every further callback returns false as well and the
  // walk goes no deeper.
  object.Visit([&](const engine::SceneObject& each) { return !(isEmpty |= each.Layer() == 0); });
  return isEmpty;
}

engine::SceneObject* FindRootCanvas(const engine::SceneObject& object) {
  engine::SceneObject* root = nullptr;
  // Starts at the parent, so a canvas on the object itself doesn't count. The loop goes on after a
  // match, so the last one found is the topmost.
  for (engine::SceneObject* above = object.Parent(); above; above = above->Parent())
    if (above->Find<engine::Canvas>()) root = above;
  return root;
}

void VisitParts(engine::SceneObject& object, const engine::TypeInfo& type, const SearchSettings& settings,
                const std::function<void(void*)>& visit) {
  object.Visit([&](const engine::SceneObject& each) {
    if (settings.SkipEditorOnly && each.Tag() == kEditorOnly) return false;
    // Checking the object's own flag is enough within the tree, because an inactive parent has
    // already cut off its branch. Parents above the starting object aren't looked at.
    if (!settings.IncludeInactive && !each.IsActiveSelf()) return false;
    each.ForParts(type, visit);
    return true;
  });
}

ComponentCount CountComponentRecursively(const engine::SceneObject& root, const engine::TypeInfo& type,
                                         bool skipEditorOnly) {
  ComponentCount count;
  VisitCounted(root, skipEditorOnly, [&](const engine::SceneObject& object) {
    // An object counts once, however many matching components it has, and the first one decides
    // whether it is enabled. With a disabled one before an enabled one, Count grows by 1 and
    // EnabledCount by 0.
    const auto component =
        std::ranges::find_if(object.Components(), [&](const auto& c) { return c->GetType().IsA(type); });
    if (component == object.Components().end()) return;
    ++count.Count;
    if (IsCountedAsEnabled(object, **component)) ++count.EnabledCount;
  });
  return count;
}

ComponentCount CountLodGroupRecursively(const engine::SceneObject& root, bool skipEditorOnly) {
  ComponentCount count;
  VisitCounted(root, skipEditorOnly, [&](const engine::SceneObject& object) {
    const auto* group = object.Find<engine::DetailGroup>();
    if (!group) return;
    ++count.Count;
    if (!IsCountedAsEnabled(object, *group)) return;
    ++count.EnabledCount;
    // Enabled groups with 3 and 2 levels and a disabled one with 4 give Count 3, EnabledCount 2
    // and EnabledLodsCount 5.
    count.EnabledLodsCount += static_cast<int>(group->Levels().size());
  });
  return count;
}

}  // namespace SceneObjectExtensions

bool RendererExtensions::HasTransparentMaterial(const engine::Renderer* renderer) {
  // Empty material slots are passed over.
  return renderer && std::ranges::any_of(renderer->SharedMaterials(),
                                         [](const auto& material) { return material && material->IsTransparent(); });
}

}  // namespace battle
