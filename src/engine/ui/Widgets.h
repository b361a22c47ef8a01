#pragma once

#include <string>

#include "engine/scene/EventList.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/PointerEvents.h"

namespace engine {

class Label;

// What the player can operate. Being pressed makes it the selected object.
class Selectable : public Component {
 public:
  ENGINE_TYPE(Selectable)

  // Its own flag; IsInteractable also asks all groups above.
  void SetInteractable(bool interactable) { _interactable = interactable; }
  bool IsInteractable() const;

 private:
  bool _interactable = true;
};

// Raises its event when it is clicked. Not being interactable, it keeps still, but other components of its object get
// the pointer's events all the same.
class Button final : public Selectable, public IPointerHandler {
 public:
  ENGINE_TYPE(Button)

  EventList& OnClick() { return _onClick; }
  // As if the player did.
  void Click();

  PointerKinds Handles() const override { return Pointer::Click; }
  void OnPointer(PointerKind kind, PointerEvent& e) override;

 private:
  EventList _onClick;
};

// On or off.
class Toggle final : public Selectable, public IPointerHandler {
 public:
  ENGINE_TYPE(Toggle)

  bool IsOn() const { return _isOn; }
  void SetOn(bool on);
  // Gives the new value.
  EventList& OnChanged() { return _onChanged; }

  PointerKinds Handles() const override { return Pointer::Click; }
  void OnPointer(PointerKind kind, PointerEvent& e) override;
  void OnEnable() override { ShowState(); }
  void OnAnimated() override { ShowState(); }

 private:
  void ShowState() const;

  bool _isOn = false;
  Ref<Graphic> _checkMark;  // shown while it is on
  EventList _onChanged;
};

// A number within limits, from left to right. The rectangles of fill and handle are moved by their anchors, so these
// two belong below one that spans the slider's way.
class Slider final : public Selectable, public IPointerHandler {
 public:
  ENGINE_TYPE(Slider)

  // All three clamp the value, and raise the event when that changes it.
  float Value() const { return _value; }
  void SetValue(float value);
  float Min() const { return _min; }
  void SetMin(float min);
  float Max() const { return _max; }
  void SetMax(float max);
  // Where the value lies between the limits, 0 to 1.
  float NormalizedValue() const;
  // Gives the new value.
  EventList& OnChanged() { return _onChanged; }

  PointerKinds Handles() const override;
  void OnPointer(PointerKind kind, PointerEvent& e) override;
  void OnFieldsSet() override { _value = Clamped(_value); }
  void OnEnable() override { ShowValue(); }
  void OnAnimated() override { ShowValue(); }

 private:
  float Clamped(float value) const { return value > _max ? _max : value < _min ? _min : value; }
  void ShowValue() const;

  float _min = 0;
  float _max = 1;
  float _value = 0;
  Ref<RectTransform> _fill;
  Ref<RectTransform> _handle;
  EventList _onChanged;
};

// The keys that mean something to a text field.
enum class TextKey : uint8_t { Backspace, Delete, Left, Right, Home, End, Enter, Escape, Paste };

// A line of text that the player can change: with keys or, on devices that have one, with the screen's keyboard. At
// most one is active at a time, from a click on it until Enter, Escape or a press elsewhere.
class TextField final : public Selectable, public IPointerHandler {
 public:
  ENGINE_TYPE(TextField)

  const std::string& Text() const { return _text; }
  // Raises the changed event when the text is another one.
  void SetText(std::string text);
  void SetTextSilently(std::string text);
  // In characters; 0 for no limit.
  int CharacterLimit() const { return _characterLimit; }
  void SetCharacterLimit(int limit) { _characterLimit = limit; }

  // Gives the whole text, on every edit and when the editing has ended.
  EventList& OnChanged() { return _onChanged; }
  EventList& OnEndEdit() { return _onEndEdit; }

  static TextField* Active();  // null when none is
  bool IsActive() const { return Active() == this; }
  void Activate();
  void Deactivate();

  // What is typed while it is active; the back end passes it on to Active().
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
  Ref<SceneObject> _placeholder;  // shown while the text is empty
  Ref<RectTransform> _caret;      // shown while it is active
  EventList _onChanged;
  EventList _onEndEdit;
  size_t _caretPlace = 0;
};

}  // namespace engine
