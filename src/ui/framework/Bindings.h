#pragma once

#include <cstdint>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "engine/math/Color.h"
#include "engine/scene/Ref.h"
#include "ui/framework/BaseView.h"
#include "ui/framework/Property.h"
#include "ui/framework/PropertyValues.h"

namespace engine {
class Image;
class Label;
class LocalizedText;
class TextField;
}  // namespace engine

// Connect a property of the view data with a widget, from Bind to Clear. They are fields of a view, whose template
// names the widgets; without one they do nothing.
//
//   class ShopView final : public BoundView<ShopViewData> {
//     void Initialize(ShopViewData& data) override { _price.Bind(data.Price); }
//     void Cleanup(ShopViewData&) override { _price.Clear(); }
//     TextBinding _price;                              // in a template: "_price": {"_label": {"ref": "price"}}
//   };
namespace ui {

class AbstractSwitcher;
class AssetImageController;
class ButtonController;
class CountdownTimerController;
class CountdownWithProgressController;
class ProgressBarController;
class ScrollViewAutoScrollTo;
enum class UiStyle;

// What shows a value: the binding's SetValue is called with the present one and with each that follows.
template <class TBinding, class T>
class PropertyBinding {
 public:
  void Bind(Property<T>& property) {
    auto& binding = static_cast<TBinding&>(*this);
    _changes = property.Subscribe([&binding](const T& value) { binding.SetValue(value); });
    binding.SetValue(property.Value());
  }
  void Clear() { _changes.End(); }

 protected:
  bool IsBound() const { return _changes.IsActive(); }

 private:
  engine::Subscription _changes;
};

// Several widgets for one property, in their order. While they are bound the list must not grow: a binding is known by
// its place in memory.
namespace BindingExtensions {
template <class TBinding, class T>
void Bind(std::vector<TBinding>& bindings, Property<T>& property) {
  for (TBinding& binding : bindings) binding.Bind(property);
}
template <class TBinding>
void Clear(std::vector<TBinding>& bindings) {
  for (TBinding& binding : bindings) binding.Clear();
}
}  // namespace BindingExtensions

class TextBinding final : public PropertyBinding<TextBinding, std::string> {
 public:
  ENGINE_RECORD(TextBinding)
  void SetValue(const std::string& value) const;

 private:
  engine::Ref<engine::Label> _label;
};

class LocalizedTextBinding final : public PropertyBinding<LocalizedTextBinding, engine::LocalizedString> {
 public:
  ENGINE_RECORD(LocalizedTextBinding)
  void SetValue(const engine::LocalizedString& value) const;

 private:
  engine::Ref<engine::LocalizedText> _text;
};

class ColorBinding final : public PropertyBinding<ColorBinding, engine::Color> {
 public:
  ENGINE_RECORD(ColorBinding)
  void SetValue(const engine::Color& value) const;

 private:
  engine::Ref<engine::Image> _image;
};

// Shows or hides a view.
class BaseViewBinding final : public PropertyBinding<BaseViewBinding, bool> {
 public:
  ENGINE_RECORD(BaseViewBinding)
  void SetValue(bool value) const;

 private:
  engine::Ref<BaseView> _view;
  bool _invert = false;
};

// Hands a part of the view data to the view below that shows it.
class AbstractNestedViewBinding {
 public:
  ENGINE_RECORD(AbstractNestedViewBinding)

 protected:
  engine::Ref<BaseView> _view;
};
template <class T>
class NestedViewBinding final : public AbstractNestedViewBinding {
 public:
  void Bind(T& viewData) {
    if (auto* view = View()) view->Bind(viewData);
  }
  void Clear() {
    if (auto* view = View()) view->Clear();
  }

 private:
  BoundView<T>* View() const { return dynamic_cast<BoundView<T>*>(_view.Get()); }
};

// --- Looks. See also UiStyleBinding.h.

class AbstractSwitcherBinding {
 public:
  ENGINE_RECORD(AbstractSwitcherBinding)

 protected:
  void SetState(bool normal) const;
  void SetState(int32_t id) const;

 private:
  engine::Ref<AbstractSwitcher> _switcher;
};
// A flag, of which true is the normal state, or an enumeration, whose numbers are those of the switcher.
template <class T = bool>
class SwitcherBinding final : public AbstractSwitcherBinding, public PropertyBinding<SwitcherBinding<T>, T> {
 public:
  void SetValue(T value) const {
    if constexpr (std::is_same_v<T, bool>) {
      SetState(value);
    } else {
      SetState(static_cast<int32_t>(value));
    }
  }
};

class SpriteBinding final : public PropertyBinding<SpriteBinding, SpriteData> {
 public:
  ENGINE_RECORD(SpriteBinding)
  void SetValue(const SpriteData& value) const;
  void Clear();  // lets go of the sprite, too

 private:
  engine::Ref<AssetImageController> _imageController;
};

class ProgressBarBinding final : public PropertyBinding<ProgressBarBinding, float> {
 public:
  ENGINE_RECORD(ProgressBarBinding)
  void SetValue(float value) const;

 private:
  engine::Ref<ProgressBarController> _progressBar;
};

// Counts down from every value, in seconds.
class TimeLeftBinding final : public PropertyBinding<TimeLeftBinding, float> {
 public:
  ENGINE_RECORD(TimeLeftBinding)
  void SetValue(float value) const;

 private:
  engine::Ref<CountdownTimerController> _countdownTimerController;
};

class TimerBinding final : public PropertyBinding<TimerBinding, TimerValue> {
 public:
  ENGINE_RECORD(TimerBinding)
  void SetValue(const TimerValue& value) const;

 private:
  engine::Ref<CountdownWithProgressController> _countdownTimerController;
};

// Every value, whatever it is, returns the list to its start.
class AbstractResetScrollBinding {
 public:
  ENGINE_RECORD(AbstractResetScrollBinding)

 protected:
  void ResetScroll() const;

 private:
  engine::Ref<ScrollViewAutoScrollTo> _scroll;
};
template <class T = Unit>
class ResetScrollBinding final : public AbstractResetScrollBinding, public PropertyBinding<ResetScrollBinding<T>, T> {
 public:
  void SetValue(const T&) const { ResetScroll(); }
};

// --- Buttons

class ButtonStyleBinding final : public PropertyBinding<ButtonStyleBinding, UiStyle> {
 public:
  ENGINE_RECORD(ButtonStyleBinding)
  void SetValue(UiStyle value) const;

 private:
  engine::Ref<ButtonController> _view;
};

class ButtonNameBinding final : public PropertyBinding<ButtonNameBinding, ButtonName> {
 public:
  ENGINE_RECORD(ButtonNameBinding)
  void SetValue(const ButtonName& value) const;

 private:
  engine::Ref<ButtonController> _buttonController;
};

// Whether what the button has begun still runs.
class OperationInProgressBinding final : public PropertyBinding<OperationInProgressBinding, bool> {
 public:
  ENGINE_RECORD(OperationInProgressBinding)
  void SetValue(bool value) const;

 private:
  engine::Ref<ButtonController> _view;
  bool _invert = false;
};

// Every click gives the command.
class ButtonBinding final {
 public:
  ENGINE_RECORD(ButtonBinding)
  void Bind(Property<Unit>& command);
  void Clear();

 private:
  engine::Ref<ButtonController> _buttonController;
};

// A button whose view data is nothing but its command.
class ButtonView final : public BoundView<Property<Unit>> {
 public:
  ENGINE_TYPE(ButtonView)

 private:
  void Initialize(Property<Unit>& viewData) override { _buttonBinding.Bind(viewData); }
  void Cleanup(Property<Unit>&) override { _buttonBinding.Clear(); }

  ButtonBinding _buttonBinding;
};

// --- Input

// What the player types, with every character.
class TextInputBinding final : public PropertyBinding<TextInputBinding, std::string> {
 public:
  ENGINE_RECORD(TextInputBinding)
  void Bind(Property<std::string>& property);
  void Clear();
  void SetValue(const std::string& value) const;

 private:
  engine::Ref<engine::TextField> _inputField;
};

}  // namespace ui
