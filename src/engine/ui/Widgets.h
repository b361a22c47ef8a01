#pragma once

#include <string>

#include "engine/scene/EventList.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/PointerEvents.h"

namespace engine {

class Label;

// A widget that the player can use. When it is pressed, it becomes the selected object.
class Selectable : public Component {
 public:
  ENGINE_TYPE(Selectable)

  // The widget's own setting. IsInteractable also checks all groups above.
  void SetInteractable(bool interactable) { _interactable = interactable; }
  bool IsInteractable() const;

 private:
  bool _interactable = true;
};

// Raises its event when it is clicked. When it isn't interactable, it ignores clicks, but other components of its
// object still get the pointer's events.
class Button final : public Selectable, public IPointerHandler {
 public:
  ENGINE_TYPE(Button)

  EventList& OnClick() { return _onClick; }
  // Simulates a click by the player.
  void Click();

  PointerKinds Handles() const override { return Pointer::Click; }
  void OnPointer(PointerKind kind, PointerEvent& e) override;

 private:
  EventList _onClick;
};

// A switch with the states on and off.
class Toggle final : public Selectable, public IPointerHandler {
 public:
  ENGINE_TYPE(Toggle)

  bool IsOn() const { return _isOn; }
  void SetOn(bool on);
  // Raised with the new value.
  EventList& OnChanged() { return _onChanged; }

  PointerKinds Handles() const override { return Pointer::Click; }
  void OnPointer(PointerKind kind, PointerEvent& e) override;
  void OnEnable() override { ShowState(); }
  void OnAnimated() override { ShowState(); }

 private:
  void ShowState() const;

  bool _isOn = false;
  Ref<Graphic> _checkMark;  // visible while the toggle is on
  EventList _onChanged;
};

// A number between two limits, from left to right. The rectangles of fill and handle are moved by their anchors, so
// their parent has to cover the whole range of the slider.
class Slider final : public Selectable, public IPointerHandler {
 public:
  ENGINE_TYPE(Slider)

  // These setters limit the value, and raise OnChanged if that changes the value.
  float Value() const { return _value; }
  void SetValue(float value);
  float Min() const { return _min; }
  void SetMin(float min);
  float Max() const { return _max; }
  void SetMax(float max);
  // The value is a multiple of the step, unless that is 0.
  void SetStep(float step);
  // The position of the value between the limits, 0 to 1.
  float NormalizedValue() const;
  // Raised with the new value.
  EventList& OnChanged() { return _onChanged; }

  PointerKinds Handles() const override;
  void OnPointer(PointerKind kind, PointerEvent& e) override;
  void OnFieldsSet() override { _value = Clamped(_value); }
  void OnEnable() override { ShowValue(); }
  void OnAnimated() override { ShowValue(); }

 private:
  float Clamped(float value) const;
  void ShowValue() const;

  float _min = 0;
  float _max = 1;
  float _step = 0;
  float _value = 0;
  Ref<RectTransform> _fill;
  Ref<RectTransform> _handle;
  EventList _onChanged;
};

// The keys that a text field handles.
enum class TextKey : uint8_t { Backspace, Delete, Left, Right, Home, End, Enter, Escape, Paste };

// A line of text that the player can edit: with a keyboard or, on some devices, with the screen keyboard. At most one
// text field is active, from a click on it until Enter, Escape or a press elsewhere.
class TextField final : public Selectable, public IPointerHandler {
 public:
  ENGINE_TYPE(TextField)

  const std::string& Text() const { return _text; }
  // Raises OnChanged when the text is different.
  void SetText(std::string text);
  void SetTextSilently(std::string text);
  // In characters; 0 for no limit.
  int CharacterLimit() const { return _characterLimit; }
  void SetCharacterLimit(int limit) { _characterLimit = limit; }

  // Raised with the whole text: OnChanged at every edit, OnEndEdit at the end of editing.
  EventList& OnChanged() { return _onChanged; }
  EventList& OnEndEdit() { return _onEndEdit; }

  static TextField* Active();  // null when no text field is active
  bool IsActive() const { return Active() == this; }
  void Activate();
  void Deactivate();

  // Handle the input while the text field is active; the backend calls these functions of Active().
  void Type(std::string_view text);
  void Press(TextKey key);

  PointerKinds Handles() const override { return Pointer::Click; }
  void OnPointer(PointerKind kind, PointerEvent& e) override;
  void OnEnable() override { Show(); }
  void OnUpdate() override;
  void OnDisable() override { Deactivate(); }

 private:
  void Edit(std::u32string text, size_t caret);
  void Show() const;

  std::string _text;
  int _characterLimit = 0;
  Ref<Label> _label;
  Ref<SceneObject> _placeholder;  // visible while the text is empty
  Ref<RectTransform> _caret;      // visible while the text field is active
  EventList _onChanged;
  EventList _onEndEdit;
  size_t _caretPlace = 0;
};

}  // namespace engine
