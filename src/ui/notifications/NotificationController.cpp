/*
 * Fills one note's view from a Data record and reports taps on it. InitializeFrom keeps its own
 * copy of the record, and OnClick later takes the reason from that copy, so a tap does nothing
 * before the first record or when the record has no reason. InjectFrom has to run before a record
 * with an item arrives, because the icon comes from the photo studio.
 */
#include "ui/notifications/NotificationController.h"

#include <tuple>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "battle/stage/sound/PlaySoundEvent.h"
#include "engine/scope/Scope.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/framework/style/ToggleView.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

void Describe(engine::TypeBuilder<NotificationController::State>& t) {
  using enum NotificationController::State;
  t.Value("Green", Green).Value("Yellow", Yellow).Value("Red", Red);
}

void NotificationController::Describe(engine::TypeBuilder<NotificationController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &NotificationController::_view);
  t.Field("_contentRoot", &NotificationController::_contentRoot);
  t.Field("_selectButton", &NotificationController::_selectButton);
  t.Field("_titleLabel", &NotificationController::_titleLabel);
  t.Field("_toggleRoot", &NotificationController::_toggleRoot);
  t.Field("_toggleView", &NotificationController::_toggleView);
  t.Field("_notificationSoundEvent", &NotificationController::_notificationSoundEvent);
  t.Field("_itemRoot", &NotificationController::_itemRoot);
  t.Field("_itemView", &NotificationController::_itemView);
  t.Field("_panelStyleConfig", &NotificationController::_panelStyleConfig);
  t.Field("_toggleStyleConfig", &NotificationController::_toggleStyleConfig);
  t.Field("_buttonStyleConfig", &NotificationController::_buttonStyleConfig);
}

// Ties references to the five compared fields, so no strings are copied. The reason, the item and
// the priority are left out: records that differ only in these count as the same.
bool NotificationController::Data::IsCompareView(const Data& other) const {
  const auto look = [](const Data& data) {
    return std::tie(data.State, data.ToggleState, data.Title, data.Description, data.IsToggle);
  };
  return look(*this) == look(other);
}

void NotificationController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_photoStudioManager);
}

void NotificationController::OnCreate() {
  if (_selectButton) _selectButton->OnClick().Add(this, [this] { OnClick(); });
}

void NotificationController::OnClick() const {
  if (_eventsHandler && _data && _data->NotificationData) _eventsHandler->OnClick(_data->NotificationData);
}

void NotificationController::InitializeFrom(const Data& data) {
  _data = data;
  _titleLabel->SetText(data.Description);
  _toggleView->SetVisible(data.IsToggle.has_value());
  _toggleView->SetOn(data.IsToggle.value_or(false));
  // An item gives way only to a ticked box. With an item, IsToggle false or absent shows the item,
  // while true shows the box. Without an item root this is false, so the box's root stays visible.
  const bool showsItem = _itemRoot && data.Item && !data.IsToggle.value_or(false);
  if (showsItem) {
    _itemView->InitializeFrom(data.Item.get(), false, false);
    _photoStudioManager->SetItemIcon(data.Item.get(), *_itemView, true);
  }
  if (_itemRoot) _itemRoot->SetVisible(showsItem);
  _toggleRoot->SetVisible(!showsItem);
  _panelStyleConfig.SetValue(data.State);
  _buttonStyleConfig.SetValue(data.State);
  // Without a colour of its own, the box takes that of the note.
  _toggleStyleConfig.SetValue(data.ToggleState.value_or(data.State));
}

// Leaves the view as it is, so a later tap reports the new reason. Before the first InitializeFrom
// there is no record to change, and the call has no effect.
void NotificationController::SetNotificationData(std::shared_ptr<const core::INotificationData> notificationData) {
  if (_data) _data->NotificationData = std::move(notificationData);
}

engine::CanvasGroup& NotificationController::ContentRoot() const {
  return *_contentRoot;
}

engine::RectTransform& NotificationController::ContentRect() const {
  return *engine::RectTransform::Of(_contentRoot->Object());
}

void NotificationController::PlaySound() const {
  if (_notificationSoundEvent) _notificationSoundEvent->Play();
}

}  // namespace ui
