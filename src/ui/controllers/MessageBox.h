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
#include "ui/framework/input/ButtonScriptingEvents.h"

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

// A message with a button to confirm it and, optionally, a picture and buttons to refuse or close the message.
// UiManager shows message boxes, and reuses them.
class MessageBox final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(MessageBox)
  using Callback = std::function<void()>;

  // The callback of the pressed button is called after the box has faded out, just before it closes.
  struct Callbacks {
    Callback Confirm;
    bool ShowCancelButton = false;
    Callback Cancel;
    bool ShowCloseButton = false;
    Callback Close;
    int32_t ConfirmButtonStyle = 0;  // one of the styles in the template
    int32_t CancelButtonStyle = 0;
    Callback OnMessageClose;  // called whichever button closes the box
  };

  void InjectFrom(engine::Scope& scope) override;

  // Shows only a text, and resets everything else to its usual state.
  void SetMessage(const std::string& message);
  void SetMessage(const engine::LocalizedString& message);
  // If the configuration has no message, the box keeps its text.
  void SetMessage(const battle::MessageBoxConfiguration& configuration);
  void SetCallbacks(Callbacks callbacks);
  void SetAdditionalCallbacks(ButtonScriptingEvents::Configuration onButtonClickEvents);
  // Addresses that the buttons open. An empty address opens nothing.
  void SetOpenUrlOnClick(std::string openUrlOnConfirm, std::string openUrlOnCancel);
  // An empty text restores the usual one.
  void SetConfirmButtonText(const engine::LocalizedString& text) const;
  void SetCancelButtonText(const engine::LocalizedString& text) const;
  // Without a sprite name, the box shows no picture.
  void SetSprite(const std::string& spriteName, const std::string& atlasName) const;
  void SetOperationInProgressOnConfirmButton(bool inProgress) const;

  // The box closes by itself at that time, without calling a button's callback.
  MessageBox& AutoCloseAt(engine::UtcTime time);
  // For boxes that stay open after a button was pressed. Does nothing for other boxes.
  void CloseManually();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  ButtonController& ConfirmButton() const { return *_confirmButton; }
  ButtonController& CancelButton() const { return *_cancelButton; }
  ButtonController& CloseButton() const { return *_closeButton; }

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

 private:
  engine::Label& MessageLabel() const { return *_message->Find<engine::Label>(); }
  void Reset();
  void AlignText();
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
  engine::Ref<engine::Component> _confirmOnClose;  // Escape presses the confirm button
  engine::LocalizedString _confirmButtonText;      // the buttons' usual texts
  engine::LocalizedString _cancelButtonText;
  engine::Ref<AssetImageController> _assetImageController;
  engine::Ref<BaseView> _itemView;  // shows the icon of an item
  bool _disableAutoAlignment = false;
  engine::Ref<engine::ClipPlayer> _animator;  // plays while the box is shown
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  std::vector<engine::Ref<engine::CanvasGroup>> _nestedCanvasGroups;  // further groups that fade with the box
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
  std::optional<engine::FontStyle> _fontStyle;  // the label's original style
  int _cachedTextLineCount = -1;
  engine::Tween _closeSequence;
  bool _isClosing = false;
};

}  // namespace ui
