/*
 * Passes health data to the views of each body part, and finds the body part that belongs to a
 * view under the pointer. Show, UpdateView and the hover search walk the same list of parts, while
 * the animation methods look up a single part by its id. Of a part's views, the first detailed one
 * also gets the status and the animations; the others only get numbers.
 */
#include "ui/repair/CharacterHealthView.h"

#include <algorithm>
#include <utility>

#include "engine/types/TypeBuilder.h"
#include "items/damage/IHealthDataProvider.h"
#include "ui/repair/BodyPartHealthView.h"

namespace ui {

void CharacterHealthView::Describe(engine::TypeBuilder<CharacterHealthView>& t) {
  t.Base<AbstractHealthView>();
  t.Field("_bodyPartHealthViews", &CharacterHealthView::_bodyPartHealthViews);
}

void CharacterHealthView::BodyPartHealthView::Describe(engine::TypeBuilder<BodyPartHealthView>& t) {
  t.Field("Id", &BodyPartHealthView::Id);
  t.Field("Views", &BodyPartHealthView::Views);
}

// The pointer leads into the vector, so it is valid only until the vector changes. If an id occurs
// twice, the first entry wins.
const CharacterHealthView::BodyPartHealthView* CharacterHealthView::FindPart(int32_t partId) const {
  const auto part = std::ranges::find(_bodyPartHealthViews, partId, &BodyPartHealthView::Id);
  return part == _bodyPartHealthViews.end() ? nullptr : &*part;
}

// Inside this class, the plain name BodyPartHealthView means the nested record, so the view class
// needs the prefix ui::. The cast gives null for other kinds of views, and the search goes on
// until one fits.
ui::BodyPartHealthView* CharacterHealthView::FindDetailedView(int32_t partId) const {
  if (const BodyPartHealthView* part = FindPart(partId))
    for (const auto& view : part->Views)
      if (auto* detailed = engine::As<ui::BodyPartHealthView>(view.Get())) return detailed;
  return nullptr;
}

void CharacterHealthView::Show(const items::IHealthDataProvider& health) {
  for (const BodyPartHealthView& part : _bodyPartHealthViews) {
    const auto state = health.TryGetBodyPartState(part.Id);
    // A part that the provider doesn't know keeps what its views showed before.
    if (!state) continue;
    for (const auto& view : part.Views) {
      view->SetMaxHealth(state->MaxHealth);
      view->SetHealth(state->Health);
    }
    if (ui::BodyPartHealthView* detailed = FindDetailedView(part.Id)) detailed->SetStatus(state->Status);
  }
}

void CharacterHealthView::UpdateView() {
  for (const BodyPartHealthView& part : _bodyPartHealthViews)
    for (const auto& view : part.Views) view->UpdateView();
}

// Only showing is passed on to the views of the parts; hiding goes through the base class alone.
void CharacterHealthView::SetVisible(bool value) {
  if (value)
    for (const BodyPartHealthView& part : _bodyPartHealthViews)
      for (const auto& view : part.Views) view->SetVisible(true);
  AbstractHealthView::SetVisible(value);
}

// The order of the parts decides, not the order of the hit objects: if views of two parts are hit,
// the part listed first is returned.
int32_t CharacterHealthView::GetHoveredBodyPartViewId(std::span<engine::SceneObject* const> hovered) const {
  for (const BodyPartHealthView& part : _bodyPartHealthViews)
    for (const auto& view : part.Views)
      if (std::ranges::find(hovered, &view->Object()) != hovered.end()) return part.Id;
  return -1;
}

void CharacterHealthView::PlayFakeAnimation(int32_t bodyPartId, float time, std::function<void()> callback) const {
  if (ui::BodyPartHealthView* view = FindDetailedView(bodyPartId)) view->PlayFakeAnimation(time, std::move(callback));
}

void CharacterHealthView::StopFakeAnimation(int32_t bodyPartId) const {
  if (ui::BodyPartHealthView* view = FindDetailedView(bodyPartId)) view->StopFakeAnimation();
}

}  // namespace ui
