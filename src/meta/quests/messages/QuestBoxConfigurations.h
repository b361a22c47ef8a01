#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/values/LocalizedReference.h"

namespace meta {

// Events for the buttons of a message box, published when it is confirmed, cancelled or closed.
struct ButtonScriptingEventsConfiguration {
  ENGINE_RECORD(ButtonScriptingEventsConfiguration)
  using Events = std::vector<std::shared_ptr<const core::ScriptingGameEventArgs>>;

  Events _onConfirm;
  Events _onCancel;
  Events _onClose;
};

// How a quest's hint is shown.
struct QuestHintBoxConfiguration {
  ENGINE_RECORD(QuestHintBoxConfiguration)
  enum class FontSize : int32_t { Small = 0, Medium = 1, Large = 2 };
  enum class HideAnimationType : int32_t { Default = 0, MoveToPosition = 1 };

  bool IsEmpty = false;
  FontSize Font = FontSize::Small;
  float Duration = 0;  // seconds
  float BackgroundOpacity = 0;
  HideAnimationType CloseAnimation = HideAnimationType::Default;
  bool ShowButton = false;
  core::LocalizedReference ButtonText;
};
void Describe(engine::TypeBuilder<QuestHintBoxConfiguration::FontSize>& t);
void Describe(engine::TypeBuilder<QuestHintBoxConfiguration::HideAnimationType>& t);

// How a quest's message is shown.
struct QuestMessageBoxConfiguration {
  ENGINE_RECORD(QuestMessageBoxConfiguration)
  bool MakeTextNormal = false;  // normal instead of emphasised
  std::string SpriteAtlasName;
  std::string SpriteName;
  bool OverrideBackgroundOpacity = false;
  float BackgroundOpacity = 0;
  bool OverrideConfirmButton = false;
  core::LocalizedReference ConfirmButton;
  bool GuideConfirmButton = false;  // a guideline marks the button
  bool ShowCancelButton = false;
  bool OverrideCancelButton = false;
  core::LocalizedReference CancelButton;
  bool ShowCloseButton = false;
  int32_t ConfirmButtonStyleId = 0;
  int32_t CancelButtonStyleId = 0;
  std::shared_ptr<const ButtonScriptingEventsConfiguration> OnButtonClickEvents;
  bool DisableClosingByConfirmOrCancelClick = false;
};

}  // namespace meta
