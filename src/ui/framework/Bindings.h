#pragma once

#include <string>

#include "engine/locale/LocalizedString.h"
#include "engine/math/Color.h"
#include "engine/scene/Ref.h"
#include "ui/framework/Property.h"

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

class BaseView;
class ButtonController;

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

 private:
  engine::Subscription _changes;
};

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

class ButtonNameBinding final : public PropertyBinding<ButtonNameBinding, engine::LocalizedString> {
 public:
  ENGINE_RECORD(ButtonNameBinding)
  void SetValue(const engine::LocalizedString& value) const;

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
