/*
 * Watches the player's character and shows what is wrong with it, through marks on the canvas and
 * popup messages. CharacterStatusEffectController finds the effect controllers below its object,
 * hands them the data provider and has them look at it at an interval. Each remembers the state of
 * its last look, refreshes its marks every time and sends or withdraws a message only when that
 * state changes. InitializeFrom has to come before UpdateStatus, which uses the provider without a
 * check.
 */
#include "ui/hud/StatusEffects.h"

#include <algorithm>
#include <cmath>

#include "battle/raid/hud/IHudDataProvider.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "items/attributes/IAttributesDataProvider.h"
#include "items/damage/IHealthDataProvider.h"
#include "ui/repair/StatusEffectViews.h"
#include "ui/voices/NpcMessageController.h"

namespace ui {

using items::BodyPartStatus;

namespace {

template <class T>
std::vector<engine::Ref<T>> FindAllBelow(const engine::Component& component) {
  const std::vector<T*> found = component.Object().FindAllBelow<T>();
  return {found.begin(), found.end()};
}

// Finds all marks of a type on this client's canvas, where they may stand anywhere.
template <class T>
std::vector<engine::Ref<T>> FindMarks(const engine::Component& component) {
  const auto* canvas = component.Object().FindAbove<engine::Canvas>();
  // Without a canvas above it, the search covers just what lies below the component.
  return FindAllBelow<T>(canvas ? static_cast<const engine::Component&>(*canvas) : component);
}

}  // namespace

// --- All status effects

void AbstractStatusEffectController::Describe(engine::TypeBuilder<AbstractStatusEffectController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &AbstractStatusEffectController::_view);
}

void AbstractStatusEffectController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  // Tell and TakeBack use this pointer unchecked, so injection has to be done before the first
  // UpdateStatus.
  scope.Get(_popupNotificationController);
}

void AbstractStatusEffectController::Tell(const std::string& atlas, const std::string& icon,
                                          const engine::LocalizedString& text) const {
  constexpr float kDuration = 3;  // seconds
  _popupNotificationController->ShowMessage({atlas, icon}, text, {}, kDuration, 0);
}

// The message is found by its text alone, so the caller has to build the same text that it gave to
// Tell.
void AbstractStatusEffectController::TakeBack(const engine::LocalizedString& text) const {
  _popupNotificationController->Withdraw(text);
}

void CharacterStatusEffectController::Describe(engine::TypeBuilder<CharacterStatusEffectController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &CharacterStatusEffectController::_view);
  t.Field("_updatingDelay", &CharacterStatusEffectController::_updatingDelay);
}

void CharacterStatusEffectController::InitializeFrom(battle::IHudDataProvider& dataProvider) {
  _dataProvider = &dataProvider;
  _statusEffectControllers = FindAllBelow<AbstractStatusEffectController>(*this);
  for (const auto& controller : _statusEffectControllers) controller->InitializeFrom(dataProvider);
  // Zero makes the next OnUpdate look at once instead of after a whole delay.
  _time = 0;
  SetVisible(true);
}

void CharacterStatusEffectController::Shutdown() {
  for (const auto& controller : _statusEffectControllers) controller->Shutdown();
  _dataProvider = nullptr;
}

void CharacterStatusEffectController::OnUpdate() {
  if (!_dataProvider) return;
  if (_dataProvider->IsDead() || _dataProvider->IsEscaped()) {
    // Being hidden is the sign that the work below is done, so it isn't repeated in each frame
    // after death or escape.
    if (!IsVisible()) return;
    SetVisible(false);
    // The marks may stand anywhere on the canvas, not just below this object, so hiding the object
    // isn't enough.
    for (const auto& controller : _statusEffectControllers) controller->HideMarks();
    return;
  }
  _time -= engine::FrameClock::Get().Delta();
  if (_time > 0) return;
  // Starts a whole delay again and drops what went below zero. With frames of 0.1 seconds the time
  // runs 0.25, 0.15, 0.05, -0.05, so the looks are 0.3 seconds apart.
  _time = _updatingDelay;
  for (const auto& controller : _statusEffectControllers) controller->UpdateStatus();
}

// --- Body parts

void BodyPartStatusEffectController::Notifications::Describe(engine::TypeBuilder<Notifications>& t) {
  t.Field("Atlas", &Notifications::Atlas);
  t.Field("Image", &Notifications::Image);
  t.Field("Status", &Notifications::Status);
  t.Field("LocalizedString", &Notifications::LocalizedString);
}

void BodyPartStatusEffectController::Describe(engine::TypeBuilder<BodyPartStatusEffectController>& t) {
  t.Base<AbstractStatusEffectController>();
  t.Field("_ignoredBodyPartIds", &BodyPartStatusEffectController::_ignoredBodyPartIds);
  t.Field("_notifications", &BodyPartStatusEffectController::_notifications);
  t.Field("_bodyPartDisabledPrefix", &BodyPartStatusEffectController::_bodyPartDisabledPrefix);
  t.Field("_bodyPartVariable", &BodyPartStatusEffectController::_bodyPartVariable);
}

void BodyPartStatusEffectController::InitializeFrom(battle::IHudDataProvider& dataProvider) {
  _dataProvider = &dataProvider;
  // With no known states the next look only records what it finds, so a character that starts out
  // hurt brings no messages.
  _bodyPartStates.clear();
  _bodyPartStatusEffectViews = FindMarks<BodyPartStatusEffectElementView>(*this);
  HideMarks();
}

void BodyPartStatusEffectController::HideMarks() {
  for (const auto& view : _bodyPartStatusEffectViews) view->SetVisible(false);
}

bool BodyPartStatusEffectController::IsIgnored(int32_t bodyPartId) const {
  return std::ranges::find(_ignoredBodyPartIds, bodyPartId) != _ignoredBodyPartIds.end();
}

// False for a body part that hasn't been seen yet. Ignored parts are recorded like the others, so
// this answers for them, while the overload without arguments skips them.
bool BodyPartStatusEffectController::HasStatus(int32_t bodyPartId, BodyPartStatus status) const {
  const auto state = _bodyPartStates.find(bodyPartId);
  return state != _bodyPartStates.end() && items::HasStatus(state->second, status);
}

// A status counts only if a notification is set up for it.
bool BodyPartStatusEffectController::HasStatus() const {
  return std::ranges::any_of(_bodyPartStates, [this](const auto& state) {
    return !IsIgnored(state.first) && std::ranges::any_of(_notifications, [&](const Notifications& notification) {
      return items::HasStatus(state.second, notification.Status);
    });
  });
}

void BodyPartStatusEffectController::UpdateStatus() {
  const items::IHealthDataProvider& health = _dataProvider->GetPlayerHealthDataProvider();
  const std::vector<int32_t>& bodyPartIds = _bodyPartIds.Get(health);
  for (const int32_t bodyPartId : bodyPartIds) {
    const auto state = health.TryGetBodyPartState(bodyPartId);
    // A body part that has no state now keeps the status recorded earlier.
    if (!state) continue;
    // An entry that exists is left alone, so it still holds the status of the last look for the
    // comparison. A part seen for the first time is stored without a message.
    const auto [known, isNew] = _bodyPartStates.try_emplace(bodyPartId, state->Status);
    if (isNew || known->second == state->Status) continue;
    OnStatusChanged(bodyPartId, std::exchange(known->second, state->Status), state->Status);
  }
  for (const auto& view : _bodyPartStatusEffectViews) {
    view->UpdateTimer(0);
    view->UpdateView(health, bodyPartIds);
  }
}

void BodyPartStatusEffectController::OnStatusChanged(int32_t bodyPartId, BodyPartStatus before,
                                                     BodyPartStatus now) const {
  if (IsIgnored(bodyPartId)) return;
  // The exclusive or leaves the bits that differ. From 5 to 6 it gives 3: bit 1 has ended and its
  // text is taken back, bit 2 has begun and is told, bit 4 is in both and brings nothing.
  const auto changed = static_cast<BodyPartStatus>(static_cast<int32_t>(before) ^ static_cast<int32_t>(now));
  for (const Notifications& notification : _notifications) {
    if (!items::HasStatus(changed, notification.Status)) continue;
    // A copy, since one notification serves all body parts. With the default prefix, part 3 gets
    // the entry BODY_PART_3. The name is filled in before the branch because TakeBack needs the
    // same text as Tell.
    engine::LocalizedString text = notification.LocalizedString;
    text.Variables().Set(
        "body-part",
        std::make_shared<engine::LocalizedString>(
            _bodyPartVariable.Table(), engine::EntryReference(_bodyPartDisabledPrefix + std::to_string(bodyPartId))));
    if (items::HasStatus(now, notification.Status))
      Tell(notification.Atlas, notification.Image, text);
    else
      TakeBack(text);
  }
}

// --- Overweight

void OverloadStatusEffectController::OverloadStatusImage::Describe(engine::TypeBuilder<OverloadStatusImage>& t) {
  t.Field("Level", &OverloadStatusImage::Level);
  t.Field("AtlasName", &OverloadStatusImage::AtlasName);
  t.Field("IconName", &OverloadStatusImage::IconName);
}

void OverloadStatusEffectController::Describe(engine::TypeBuilder<OverloadStatusEffectController>& t) {
  t.Base<AbstractStatusEffectController>();
  t.Field("_localizationTable", &OverloadStatusEffectController::_localizationTable);
  t.Field("_overweightPrefix", &OverloadStatusEffectController::_overweightPrefix);
  t.Field("_images", &OverloadStatusEffectController::_images);
}

void OverloadStatusEffectController::InitializeFrom(battle::IHudDataProvider& dataProvider) {
  _dataProvider = &dataProvider;
  _elements = FindMarks<OverloadStatusEffectElementView>(*this);
  for (const auto& element : _elements) element->SetVisible(false);
}

void OverloadStatusEffectController::Shutdown() {
  // The elements have to be shut down while the list still holds them; InitializeFrom looks them
  // up again.
  for (const auto& element : _elements) element->Shutdown();
  _elements.clear();
  _dataProvider = nullptr;
}

void OverloadStatusEffectController::UpdateStatus() {
  const items::IAttributesDataProvider& attributes = _dataProvider->GetPlayerAttributesDataProvider();
  const int32_t level = attributes.GetOverweightLevel();
  // The loadout's screen shows tenths: 52.04 is 52 there, and here, too.
  const auto roundUp = [](float value) { return static_cast<int32_t>(std::ceil(std::round(value * 10) / 10)); };
  // Done on every look, as the weight can change within one level. A weight of 52.06 is rounded to
  // 52.1 and then up to 53, and the limit is treated alike.
  for (const auto& element : _elements)
    element->UpdateView(roundUp(attributes.GetCarryingWeight()), roundUp(attributes.GetCarryingWeightLimit()), level);
  // HasStatus reads the level stored here. It starts at 0, so a character that is overweight at
  // the first look is told at once, unlike with body parts.
  const auto lastLevel = std::exchange(_lastOverweightLevel, level);
  if (lastLevel == level) return;
  const auto textOf = [this](int32_t l) {
    return engine::LocalizedString(_localizationTable, engine::EntryReference(_overweightPrefix + std::to_string(l)));
  };
  // From level 1 to 2 this withdraws the text of OVERWEIGHT_1 and then shows that of OVERWEIGHT_2.
  // A level without an entry in _images gets no message, but the old one is withdrawn all the
  // same.
  TakeBack(textOf(lastLevel));
  const auto image = std::ranges::find(_images, level, &OverloadStatusImage::Level);
  if (image != _images.end()) Tell(image->AtlasName, image->IconName, textOf(level));
}

}  // namespace ui
