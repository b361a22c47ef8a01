#pragma once

#include <functional>
#include <optional>

#include "engine/base/Time.h"
#include "engine/locale/LocalizedString.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"

namespace battle {
struct MessageBoxConfiguration;
}
namespace engine {
class CanvasGroup;
}

namespace ui {

// A message with a button to confirm it and, if wanted, others to refuse it or to close it. UiManager shows them.
class MessageBox final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(MessageBox)
  using Callback = std::function<void()>;

  // The box fades away before it calls.
  struct Callbacks {
    Callback Confirm;
    bool ShowCancelButton = false;
    Callback Cancel;
    bool ShowCloseButton = false;
    Callback Close;
    Callback OnMessageClose;  // whichever button has closed it
  };

  // Both before it is shown.
  void SetMessage(const battle::MessageBoxConfiguration& configuration);
  void SetCallbacks(Callbacks callbacks);
  // For boxes that confirming and refusing leaves open; nothing for others.
  void CloseManually();

  ButtonController& ConfirmButton() const { return *_confirmButton.Get(); }
  ButtonController& CancelButton() const { return *_cancelButton.Get(); }
  ButtonController& CloseButton() const { return *_closeButton.Get(); }

  void OnCreate() override;
  void OnUpdate() override;

 private:
  void OnClick(Callback callback);
  void Close(Callback callback);

  engine::Ref<engine::LocalizedText> _message;
  engine::Ref<ButtonController> _confirmButton;
  engine::Ref<ButtonController> _cancelButton;
  engine::Ref<ButtonController> _closeButton;
  engine::LocalizedString _confirmButtonText;  // where the configuration has none
  engine::LocalizedString _cancelButtonText;
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  float _closeAnimationTime = 0.3f;  // seconds
  float _closeAnimationDelayTime = 0.1f;

  Callbacks _callbacks;
  bool _disableClosingByConfirmOrCancelClick = false;
  std::optional<engine::UtcTime> _autoCloseAt;
  std::optional<engine::FontStyle> _fontStyle;  // the label's own
};

}  // namespace ui
