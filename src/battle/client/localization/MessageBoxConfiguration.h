#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/Time.h"
#include "engine/locale/LocalizedString.h"
#include "engine/types/TypeInfo.h"

namespace items {
class Item;
}
namespace meta {
struct ButtonScriptingEventsConfiguration;
}

namespace battle {

// What a message box says and which buttons it has. Copies may be changed freely, but for the variables of their
// texts, which they share.
struct MessageBoxConfiguration {
  ENGINE_RECORD(MessageBoxConfiguration)
  engine::LocalizedString Message;
  bool MakeTextNormal = false;  // rather than in the style of the box
  std::string SpriteAtlasName;  // the picture, if it has a name
  std::string SpriteName;
  std::shared_ptr<const items::Item> Item;  // set by code: its icon is shown instead
  bool OverrideBackgroundOpacity = false;
  float BackgroundOpacity = 0;
  bool OverrideConfirmButton = false;
  engine::LocalizedString ConfirmButton;
  bool GuideConfirmButton = false;  // shows the player where to press
  bool ShowCancelButton = false;
  bool OverrideCancelButton = false;
  engine::LocalizedString CancelButton;
  bool ShowCloseButton = false;
  int32_t ConfirmButtonStyleId = 0;
  int32_t CancelButtonStyleId = 0;
  bool OpenUrlOnConfirmClick = false;
  std::string OpenUrlOnConfirm;
  bool OpenUrlOnCancelClick = false;
  std::string OpenUrlOnCancel;
  bool DisableClosingByConfirmOrCancelClick = false;  // whoever shows it closes it
  std::shared_ptr<const meta::ButtonScriptingEventsConfiguration> OnButtonClickEvents;
  std::optional<engine::UtcTime> AutoCloseAt;  // set by code: the box goes by itself, and calls nobody

  bool IsEmpty() const { return Message.IsEmpty(); }
};

}  // namespace battle
