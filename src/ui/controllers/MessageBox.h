#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Time.h"
#include "engine/locale/LocalizedString.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/ButtonScriptingEvents.h"

namespace battle {
class IPhotoStudio;
struct MessageBoxConfiguration;
}  // namespace battle
namespace core {
class EventManager;
}
namespace engine {
class CanvasGroup;
}
namespace items {
class Item;
}

namespace ui {

// A message with a button to confirm it and, if wanted, a picture and buttons to refuse it or to close it. UiManager
// shows them, and uses each again and again.
class MessageBox final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(MessageBox)
  using Callback = std::function<void()>;

  // That of the pressed button is called once the box has faded away, just before it is gone.
  struct Callbacks {
    Callback Confirm;
    bool ShowCancelButton = false;
    Callback Cancel;
    bool ShowCloseButton = false;
    Callback Close;
    int32_t ConfirmButtonStyle = 0;  // as the template has them
    int32_t CancelButtonStyle = 0;
    Callback OnMessageClose;  // however it went
  };

  void InjectFrom(engine::Scope& scope) override;

  // Only a text: all else is as usual.
  void SetMessage(const std::string& message);
  void SetMessage(const engine::LocalizedString& message);
  // Without a message it keeps its text.
  void SetMessage(const battle::MessageBoxConfiguration& configuration);
  void SetCallbacks(Callbacks callbacks);
  void SetAdditionalCallbacks(ButtonScriptingEvents::Configuration onButtonClickEvents);
  // Addresses that the buttons lead to; none when empty.
  void SetOpenUrlOnClick(std::string openUrlOnConfirm, std::string openUrlOnCancel);
  // An empty text stands for the usual one.
  void SetConfirmButtonText(const engine::LocalizedString& text) const;
  void SetCancelButtonText(const engine::LocalizedString& text) const;
  // Without a name there is no picture.
  void SetSprite(const std::string& spriteName, const std::string& atlasName) const;
  void SetOperationInProgressOnConfirmButton(bool inProgress) const;

  // Goes by itself then, and calls no button's callback.
  MessageBox& AutoCloseAt(engine::UtcTime time);
  // For boxes that confirming and refusing leaves open; nothing for others.
  void CloseManually();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  ButtonController& ConfirmButton() const { return *_confirmButton.Get(); }
  ButtonController& CancelButton() const { return *_cancelButton.Get(); }
  ButtonController& CloseButton() const { return *_closeButton.Get(); }

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

 private:
  engine::Label& MessageLabel() const { return *_message.Get()->Find<engine::Label>(); }
  void Reset();
  void SetButtonStyles(int32_t confirm, int32_t cancel) const;
  void SetItem(const items::Item* item) const;
  void OnClick(const std::string& openUrl, const Callback& callback);
  void Close(Callback callback);
  void DisableShowAnimation();
  std::vector<engine::CanvasGroup*> CanvasGroups() const;

  engine::Ref<engine::LocalizedText> _message;
  engine::Ref<ButtonController> _confirmButton;
  engine::Ref<ButtonController> _cancelButton;
  engine::Ref<ButtonController> _closeButton;
  UiStyleConfig<int32_t, ColorButtonStylePresetAsset> _confirmButtonStyle;
  UiStyleConfig<int32_t, ColorButtonStylePresetAsset> _cancelButtonStyle;
  engine::LocalizedString _confirmButtonText;  // the usual ones
  engine::LocalizedString _cancelButtonText;
  engine::Ref<AssetImageController> _assetImageController;
  engine::Ref<BaseView> _itemView;  // takes the icon of an item
  bool _disableAutoAlignment = false;
  engine::Ref<engine::ClipPlayer> _animator;  // plays while the box is shown
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  std::vector<engine::Ref<engine::CanvasGroup>> _nestedCanvasGroups;  // those that it doesn't reach by itself
  float _closeAnimationTime = 0.3f;                                   // seconds
  float _closeAnimationDelayTime = 0.1f;
  engine::Ease _closeAnimationEase = engine::Ease::OutSine;

  core::EventManager* _eventManager = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  Callbacks _callbacks;
  ButtonScriptingEvents::Configuration _onButtonClickEvents;
  std::string _openUrlOnConfirm;
  std::string _openUrlOnCancel;
  bool _guideConfirmButton = false;
  bool _disableClosingByConfirmOrCancelClick = false;
  std::optional<engine::UtcTime> _autoCloseTime;
  std::optional<engine::FontStyle> _fontStyle;  // the label's own
  int _cachedTextLineCount = -1;
  engine::Tween _closeSequence;
  bool _isClosing = false;
};

}  // namespace ui
