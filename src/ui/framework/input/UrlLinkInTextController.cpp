#include "ui/framework/input/UrlLinkInTextController.h"

#include "engine/platform/Platform.h"
#include "engine/render/Camera.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"

namespace ui {

void UrlLinkInTextController::Describe(engine::TypeBuilder<UrlLinkInTextController>& t) {
  t.Base<engine::Component>().Implements<engine::IPointerHandler>();
  t.Field("_textWithUrlLink", &UrlLinkInTextController::_textWithUrlLink);
}

void UrlLinkInTextController::OnPointer(engine::PointerKind, engine::PointerEvent& e) {
  const engine::Label& label = *_textWithUrlLink;
  const std::optional<engine::Vec2> point = label.GetRect().ScreenToLocal(e.position, e.pressCamera.Get());
  if (!point) return;
  const std::string_view link = label.LinkAt(*point);
  if (link.starts_with("https://")) engine::OpenAddress(std::string(link));
}

}  // namespace ui
