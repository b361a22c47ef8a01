/*
 * Shows a tool in one of a figure's hands for as long as the animator reports healing. OnEnable
 * makes the tool once and hides it, an event from a clip puts it in a hand and shows it, and the
 * late update hides it when the animator's value turns negative. The tool is kept between uses and
 * destroyed with the component.
 */
#include "battle/stage/visuals/CharacterMultitoolPresentationController.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

using Controller = CharacterMultitoolPresentationController;

void Controller::Describe(engine::TypeBuilder<Controller>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kLateUpdate);
  t.Field("_animator", &Controller::_animator);
  t.Field("_healingBodyPartIdPropertyName", &Controller::_healingBodyPartIdPropertyName);
  t.Field("_multitoolTemplate", &Controller::_multitoolTemplate);
  t.Field("_handHolders", &Controller::_handHolders);
  t.Method("OnHealAnimationEvent", &Controller::OnHealAnimationEvent);
}

void Controller::OnEnable() {
  // Enabling again keeps the tool made before. Without a template there is no tool, and
  // SetMultitoolHandHolder does nothing.
  if (_multitoolPresentation || !_multitoolTemplate) return;
  _multitoolPresentation = engine::Instantiate(*_multitoolTemplate);
  _multitoolPresentation->SetActive(false);
  _healingBodyPartIdProperty = engine::AnimHash(_healingBodyPartIdPropertyName);
}

void Controller::OnDestroy() {
  engine::Destroy(_multitoolPresentation.Get());
}

engine::Transform* Controller::GetHolderTransform(HolderType type) const {
  const auto place = static_cast<size_t>(type);
  // A negative id turns into a huge unsigned number, so this one test rejects it too. The caller
  // then gets null, which hides the tool.
  return place < _handHolders.size() ? _handHolders[place].Get() : nullptr;
}

void Controller::OnHealAnimationEvent(int32_t handId) {
  if (IsEnabled()) SetMultitoolHandHolder(GetHolderTransform(static_cast<HolderType>(handId)));
}

void Controller::OnLateUpdate() {
  const bool isShown = _multitoolPresentation && _multitoolPresentation->IsActiveSelf();
  // 0 still counts as healing; only values from -1 down hide the tool.
  if (isShown && _animator && _animator->GetInt(_healingBodyPartIdProperty) < 0) SetMultitoolHandHolder(nullptr);
}

void Controller::SetMultitoolHandHolder(engine::Transform* holder) {
  engine::SceneObject* tool = _multitoolPresentation.Get();
  if (!tool) return;
  if (holder) {
    tool->SetParent(&holder->Object());
    tool->GetTransform().SetLocalPose({}, {});
    tool->GetTransform().SetLocalScale({1, 1, 1});
  }
  tool->SetActive(holder != nullptr);
}

}  // namespace battle
