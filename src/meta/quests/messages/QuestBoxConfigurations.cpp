/*
 * Registers the quest box configurations with the type system, pairing each field with a name
 * given as a string. The records do this in member functions, while the two enums of the hint box
 * need free functions because an enum can't have members. The message box configuration leads to
 * the button events through a shared pointer.
 */
#include "meta/quests/messages/QuestBoxConfigurations.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void ButtonScriptingEventsConfiguration::Describe(engine::TypeBuilder<ButtonScriptingEventsConfiguration>& t) {
  // The registered names keep the leading underscore of the fields, and this record gets no
  // TypeId, unlike the two box configurations below.
  t.Field("_onConfirm", &ButtonScriptingEventsConfiguration::_onConfirm);
  t.Field("_onCancel", &ButtonScriptingEventsConfiguration::_onCancel);
  t.Field("_onClose", &ButtonScriptingEventsConfiguration::_onClose);
}

void Describe(engine::TypeBuilder<QuestHintBoxConfiguration::FontSize>& t) {
  using FontSize = QuestHintBoxConfiguration::FontSize;
  // The list isn't derived from the enum, so a new font size needs its own Value call here.
  t.Value("Small", FontSize::Small).Value("Medium", FontSize::Medium).Value("Large", FontSize::Large);
}

void Describe(engine::TypeBuilder<QuestHintBoxConfiguration::HideAnimationType>& t) {
  using Type = QuestHintBoxConfiguration::HideAnimationType;
  t.Value("Default", Type::Default).Value("MoveToPosition", Type::MoveToPosition);
}

void QuestHintBoxConfiguration::Describe(engine::TypeBuilder<QuestHintBoxConfiguration>& t) {
  t.TypeId("QuestHintBoxConfiguration");
  t.Field("IsEmpty", &QuestHintBoxConfiguration::IsEmpty);
  t.Field("Font", &QuestHintBoxConfiguration::Font);
  t.Field("Duration", &QuestHintBoxConfiguration::Duration);
  t.Field("BackgroundOpacity", &QuestHintBoxConfiguration::BackgroundOpacity);
  t.Field("CloseAnimation", &QuestHintBoxConfiguration::CloseAnimation);
  t.Field("ShowButton", &QuestHintBoxConfiguration::ShowButton);
  t.Field("ButtonText", &QuestHintBoxConfiguration::ButtonText);
}

void QuestMessageBoxConfiguration::Describe(engine::TypeBuilder<QuestMessageBoxConfiguration>& t) {
  t.TypeId("QuestMessageBoxConfiguration");
  t.Field("MakeTextNormal", &QuestMessageBoxConfiguration::MakeTextNormal);
  t.Field("SpriteAtlasName", &QuestMessageBoxConfiguration::SpriteAtlasName);
  t.Field("SpriteName", &QuestMessageBoxConfiguration::SpriteName);
  // The flag is registered apart from the value because BackgroundOpacity is 0 by default, and 0
  // alone couldn't tell a wanted opacity from an unset one. The confirm and cancel buttons have
  // such flags too.
  t.Field("OverrideBackgroundOpacity", &QuestMessageBoxConfiguration::OverrideBackgroundOpacity);
  t.Field("BackgroundOpacity", &QuestMessageBoxConfiguration::BackgroundOpacity);
  t.Field("OverrideConfirmButton", &QuestMessageBoxConfiguration::OverrideConfirmButton);
  t.Field("ConfirmButton", &QuestMessageBoxConfiguration::ConfirmButton);
  t.Field("GuideConfirmButton", &QuestMessageBoxConfiguration::GuideConfirmButton);
  t.Field("ShowCancelButton", &QuestMessageBoxConfiguration::ShowCancelButton);
  t.Field("OverrideCancelButton", &QuestMessageBoxConfiguration::OverrideCancelButton);
  t.Field("CancelButton", &QuestMessageBoxConfiguration::CancelButton);
  t.Field("ShowCloseButton", &QuestMessageBoxConfiguration::ShowCloseButton);
  t.Field("ConfirmButtonStyleId", &QuestMessageBoxConfiguration::ConfirmButtonStyleId);
  t.Field("CancelButtonStyleId", &QuestMessageBoxConfiguration::CancelButtonStyleId);
  // The pointer is null by default, so a box without button events carries no event record at all.
  t.Field("OnButtonClickEvents", &QuestMessageBoxConfiguration::OnButtonClickEvents);
  t.Field("DisableClosingByConfirmOrCancelClick", &QuestMessageBoxConfiguration::DisableClosingByConfirmOrCancelClick);
}

}  // namespace meta
