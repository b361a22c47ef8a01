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

// The text and the buttons of a message box. Copies can be changed independently, except for the variables of their
// texts, which all copies share.
struct MessageBoxConfiguration {
  ENGINE_RECORD(MessageBoxConfiguration)
  engine::LocalizedString Message;
  bool MakeTextNormal = false;  // instead of the box's own text style
  std::string SpriteAtlasName;  // the picture; empty: none
  std::string SpriteName;
  std::shared_ptr<const items::Item> Item;  // set by code: the box shows the item's icon
  bool OverrideBackgroundOpacity = false;
  float BackgroundOpacity = 0;
  bool OverrideConfirmButton = false;
  engine::LocalizedString ConfirmButton;
  bool GuideConfirmButton = false;   // a guideline marks the button
  bool ConfirmByButtonOnly = false;  // Escape doesn't confirm: the player has to mean it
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
  bool DisableClosingByConfirmOrCancelClick = false;  // the code that shows the box closes it
  std::shared_ptr<const meta::ButtonScriptingEventsConfiguration> OnButtonClickEvents;
  std::optional<engine::UtcTime> AutoCloseAt;  // set by code: the box closes without a callback

  bool IsEmpty() const { return Message.IsEmpty(); }
};

}  // namespace battle
