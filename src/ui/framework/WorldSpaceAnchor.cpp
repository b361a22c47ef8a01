#include "ui/framework/WorldSpaceAnchor.h"

#include "engine/render/Camera.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"

namespace ui {

void WorldSpaceAnchor::Describe(engine::TypeBuilder<WorldSpaceAnchor>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kLateUpdate);
}

void WorldSpaceAnchor::OnLateUpdate() {
  const engine::Camera* camera = engine::Camera::Main();
  const engine::Canvas* canvas = engine::RootCanvas(Object());
  if (!camera || !canvas) return;
  const engine::Vec3 seenAt = camera->WorldToViewport(_anchorPosition);
  const engine::Vec2 fromCentre = engine::Vec2{seenAt.x, seenAt.y} - engine::Vec2{0.5f, 0.5f};
  engine::RectTransform::Of(Object())->SetAnchoredPosition(fromCentre * canvas->GetRect().Size());
}

}  // namespace ui
