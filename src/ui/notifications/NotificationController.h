#pragma once

#include <memory>
#include <optional>
#include <string>

#include "items/model/Item.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace battle {
class IPhotoStudio;
class PlaySoundEvent;
}  // namespace battle
namespace core {
class INotificationData;
}
namespace engine {
class CanvasGroup;
class Label;
class RectTransform;
}  // namespace engine

namespace ui {

class ButtonController;
class ItemView;
class ToggleView;

// One piece of news for the player: a line of text with a tick or an item.
class NotificationController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(NotificationController)
  enum class State : int32_t { Green = 0, Yellow = 1, Red = 2 };

  // Two records are equal when all fields are; the notification and the item count as objects, not by their content.
  struct Data {
    std::shared_ptr<const core::INotificationData> NotificationData;  // the reason; may be null
    NotificationController::State State = State::Green;
    std::optional<NotificationController::State> ToggleState;  // the colour of the box; usually that of the note
    std::string Title;                                         // what it is about; not shown
    std::string Description;
    items::ItemPtr Item;           // shown instead of a box without a tick; may be null
    std::optional<bool> IsToggle;  // a box, ticked or not; absent: no box
    int32_t Priority = 0;

    bool operator==(const Data&) const = default;
    // Whether the player sees the same text, box and colours.
    bool IsCompareView(const Data& other) const;
  };

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    // The player has tapped a note with that reason.
    virtual void OnClick(const std::shared_ptr<const core::INotificationData>& notificationData) = 0;
  };

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const Data& data);
  void SetEventsHandler(IEventsHandler* handler) { _eventsHandler = handler; }

  const std::optional<Data>& GetData() const { return _data; }  // absent until InitializeFrom
  // Changes only the reason.
  void SetNotificationData(std::shared_ptr<const core::INotificationData> notificationData);

  // The part that animations move and fade; it rests at (0, 0).
  engine::RectTransform& ContentRect() const;
  engine::CanvasGroup& ContentRoot() const;
  void PlaySound() const;

  void OnCreate() override;

 private:
  void OnClick() const;

  engine::Ref<engine::CanvasGroup> _contentRoot;
  engine::Ref<ButtonController> _selectButton;  // may be null
  engine::Ref<engine::Label> _titleLabel;
  engine::Ref<BaseView> _toggleRoot;
  engine::Ref<ToggleView> _toggleView;
  engine::Ref<battle::PlaySoundEvent> _notificationSoundEvent;  // may be null
  engine::Ref<BaseView> _itemRoot;                              // null for notes without items
  engine::Ref<ItemView> _itemView;
  UiStyleConfig<State, PanelStylePresetAsset> _panelStyleConfig;
  UiStyleConfig<State, ToggleStylePresetAsset> _toggleStyleConfig;
  UiStyleConfig<State, ColorButtonStylePresetAsset> _buttonStyleConfig;

  battle::IPhotoStudio* _photoStudioManager = nullptr;
  std::optional<Data> _data;
  IEventsHandler* _eventsHandler = nullptr;
};
void Describe(engine::TypeBuilder<NotificationController::State>& t);

}  // namespace ui
