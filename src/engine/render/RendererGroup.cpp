/*
 * Finds the group that a mesh belongs to and links each group to the next one around it. Enabling
 * a group makes the objects below it look again, while disabling it hands its members to the group
 * around it, so that no pointer to a disabled group stays in use.
 */
#include "engine/render/RendererGroup.h"

#include "engine/render/RenderLists.h"
#include "engine/render/Renderers.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void RendererGroup::Describe(TypeBuilder<RendererGroup>& t) {
  t.Base<Component>().Implements<ISeen>();
  t.Field("center", &RendererGroup::_center);
  t.Field("radius", &RendererGroup::_radius);
}

RendererGroup* RendererGroup::Of(const SceneObject& object) {
  if (RenderLists::Get().rendererGroups.empty()) return nullptr;
  for (const SceneObject* above = &object; above; above = above->Parent())
    if (auto* group = above->Find<RendererGroup>(); group && group->IsActiveAndEnabled()) return group;
  return nullptr;
}

void RendererGroup::OnEnable() {
  // This comes first, because Of returns null at once while the list is empty.
  RenderLists::Get().rendererGroups.push_back(this);
  for (RendererGroup* group : Object().FindAllBelow<RendererGroup>()) group->OnParentChanged();
  for (MeshRenderer* mesh : Object().FindAllBelow<MeshRenderer>()) mesh->OnParentChanged();
}

void RendererGroup::OnDisable() {
  std::erase(RenderLists::Get().rendererGroups, this);
  // If group A is around group B, disabling B gives its meshes and inner groups to A, or null if
  // there is no A.
  for (Renderer* renderer : RenderLists::Get().Renderers())
    if (renderer->_group == this) renderer->_group = _around;
  for (RendererGroup* group : RenderLists::Get().rendererGroups)
    if (group->_around == this) group->_around = _around;
}

void RendererGroup::OnParentChanged() {
  // The search starts at the parent, as the group would otherwise find itself.
  const SceneObject* parent = Object().Parent();
  _around = parent ? Of(*parent) : nullptr;
}

void RendererGroup::MarkSeen() {
  for (RendererGroup* group = this; group; group = group->_around) group->_lastSeen.Mark();
}

}  // namespace engine
