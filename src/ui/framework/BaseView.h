#pragma once

#include "engine/scene/Component.h"

namespace ui {

// What a screen, or a part of one, looks like. It decides nothing: its controller or its view data tell it what to
// show. Whether it is visible is the flag of its own object, whatever is above that.
class BaseView : public engine::Component {
 public:
  ENGINE_TYPE(BaseView)

  virtual bool IsVisible() const;
  virtual void SetVisible(bool value);
};

// A view of one object of view data, whose owner keeps it until Clear.
template <class T>
class BoundView : public BaseView {
 public:
  // Lets go of the former data first, also when it is the same.
  void Bind(T& viewData) {
    Clear();
    _viewData = &viewData;
    Initialize(viewData);
  }
  virtual void Clear() {
    if (_viewData) Cleanup(*_viewData);
    _viewData = nullptr;
  }

 protected:
  T* ViewData() const { return _viewData; }  // null while it is unbound

  // Attaches itself to the data and shows it as it is now.
  virtual void Initialize(T& viewData) = 0;
  // Undoes exactly that.
  virtual void Cleanup(T& viewData) = 0;

 private:
  T* _viewData = nullptr;
};

}  // namespace ui
