#pragma once

#include <cstdint>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "engine/math/Color.h"
#include "engine/scene/Ref.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/data/Property.h"
#include "ui/framework/data/PropertyValues.h"

namespace engine {
class Image;
class Label;
class LocalizedText;
class TextField;
}  // namespace engine

// Bindings connect a property of the view data with a widget, from Bind to Clear. They are fields of a view, whose
// template names the widgets; a binding without a widget does nothing.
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

// The base of bindings that show a value: calls the binding's SetValue with the current value and with each later one.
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

// Binds several widgets to one property, in the order of the list. Don't add to the list while its bindings are bound:
// a binding is identified by its address.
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

// Binds a part of the view data to the nested view that shows it.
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

// --- The look of widgets. See also UiStyleBinding.h.

class AbstractSwitcherBinding {
 public:
  ENGINE_RECORD(AbstractSwitcherBinding)

 protected:
  void SetState(bool normal) const;
  void SetState(int32_t id) const;

 private:
  engine::Ref<AbstractSwitcher> _switcher;
};
// For a flag, whose normal state is true, or for an enumeration, whose numbers are the states of the switcher.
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
  void Clear();  // also releases the sprite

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

// Each value starts a countdown from that number of seconds.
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

// Each write of the property scrolls the list back to its start.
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

// Shows on a button whether its operation is still running.
class OperationInProgressBinding final : public PropertyBinding<OperationInProgressBinding, bool> {
 public:
  ENGINE_RECORD(OperationInProgressBinding)
  void SetValue(bool value) const;

 private:
  engine::Ref<ButtonController> _view;
  bool _invert = false;
};

// Each click sends the property's command.
class ButtonBinding final {
 public:
  ENGINE_RECORD(ButtonBinding)
  void Bind(Property<Unit>& command);
  void Clear();

 private:
  engine::Ref<ButtonController> _buttonController;
};

// A button whose view data is only the command.
class ButtonView final : public BoundView<Property<Unit>> {
 public:
  ENGINE_TYPE(ButtonView)

 private:
  void Initialize(Property<Unit>& viewData) override { _buttonBinding.Bind(viewData); }
  void Cleanup(Property<Unit>&) override { _buttonBinding.Clear(); }

  ButtonBinding _buttonBinding;
};

// --- Input

// The text that the player types, updated with every character.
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
