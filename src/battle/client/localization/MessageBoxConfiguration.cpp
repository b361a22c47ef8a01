/*
 * Registers the fields of a message box's configuration by name, so that the engine's type
 * description covers its text, picture, background, buttons, links and click events.
 */
#include "battle/client/localization/MessageBoxConfiguration.h"

#include "engine/types/TypeBuilder.h"
#include "meta/quests/messages/QuestBoxConfigurations.h"

namespace battle {

// Name and member pointer are joined by hand, and several neighbours share a type, such as the two
// button style ids. A mix-up between those would still compile, so check both halves of a line
// when changing it.
void MessageBoxConfiguration::Describe(engine::TypeBuilder<MessageBoxConfiguration>& t) {
  t.Field("Message", &MessageBoxConfiguration::Message);
  t.Field("MakeTextNormal", &MessageBoxConfiguration::MakeTextNormal);
  t.Field("SpriteAtlasName", &MessageBoxConfiguration::SpriteAtlasName);
  t.Field("SpriteName", &MessageBoxConfiguration::SpriteName);
  // A flag and the value that goes with it are two independent fields. Registering one doesn't
  // bring in the other, so such a pair needs both lines.
  t.Field("OverrideBackgroundOpacity", &MessageBoxConfiguration::OverrideBackgroundOpacity);
  t.Field("BackgroundOpacity", &MessageBoxConfiguration::BackgroundOpacity);
  t.Field("OverrideConfirmButton", &MessageBoxConfiguration::OverrideConfirmButton);
  t.Field("ConfirmButton", &MessageBoxConfiguration::ConfirmButton);
  t.Field("GuideConfirmButton", &MessageBoxConfiguration::GuideConfirmButton);
  t.Field("ConfirmByButtonOnly", &MessageBoxConfiguration::ConfirmByButtonOnly);
  t.Field("ShowCancelButton", &MessageBoxConfiguration::ShowCancelButton);
  t.Field("OverrideCancelButton", &MessageBoxConfiguration::OverrideCancelButton);
  t.Field("CancelButton", &MessageBoxConfiguration::CancelButton);
  t.Field("ShowCloseButton", &MessageBoxConfiguration::ShowCloseButton);
  t.Field("ConfirmButtonStyleId", &MessageBoxConfiguration::ConfirmButtonStyleId);
  t.Field("CancelButtonStyleId", &MessageBoxConfiguration::CancelButtonStyleId);
  t.Field("OpenUrlOnConfirmClick", &MessageBoxConfiguration::OpenUrlOnConfirmClick);
  t.Field("OpenUrlOnConfirm", &MessageBoxConfiguration::OpenUrlOnConfirm);
  t.Field("OpenUrlOnCancelClick", &MessageBoxConfiguration::OpenUrlOnCancelClick);
  t.Field("OpenUrlOnCancel", &MessageBoxConfiguration::OpenUrlOnCancel);
  t.Field("DisableClosingByConfirmOrCancelClick", &MessageBoxConfiguration::DisableClosingByConfirmOrCancelClick);
  t.Field("OnButtonClickEvents", &MessageBoxConfiguration::OnButtonClickEvents);
}

}  // namespace battle
