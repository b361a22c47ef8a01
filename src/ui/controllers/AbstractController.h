#pragma once

#include <functional>
#include <span>

#include "core/utils/CheckUtils.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/EntryPoints.h"
#include "ui/framework/BaseView.h"

namespace ui {

struct Widget;
class WidgetPooledFactory;

// A screen or a part of one: fills its view, and shows it. It is open exactly while its view is visible. The state that
// loads it gives it its services by InjectScreen.
class AbstractController : public engine::Component, public engine::IInjectable {
 public:
  ENGINE_TYPE(AbstractController)

  // Derived classes that need services call this one, too.
  void InjectFrom(engine::Scope& scope) override;

  virtual BaseView& View() const = 0;
  bool IsVisible() const { return View().IsVisible(); }

  // Opens or closes it; one that is so already takes no step.
  virtual void SetVisible(bool value);
  // Calls back once it has happened: controllers that ask the player first may never do so.
  virtual void SetVisible(bool value, const std::function<void()>& successCallback);
  // False while the player has something to do here.
  virtual bool CanBecomeInvisible() const { return true; }

 protected:
  // The steps of opening and closing, before and after the view follows: what is subscribed and bound in the one is let
  // go of in the other.
  virtual void OnBeforeOpen() {}
  virtual void OnAfterOpen() {}
  virtual void OnBeforeClose() {}
  virtual void OnAfterClose() {}
  // Shows or hides the view in between, for controllers that do so in a way of their own.
  virtual void SetViewEnabled(bool value) { View().SetVisible(value); }
  // Between OnBeforeOpen and OnAfterClose they have an instance. OnAfterOpen finds it inactive, and shows it.
  virtual std::span<Widget> Widgets() { return {}; }

 private:
  void CreateWidgets();
  void DestroyWidgets();

  WidgetPooledFactory* _widgetsFactory = nullptr;
};

// A controller of one kind of view, which templates name. Describe the field with the others:
//
//   t.Base<AbstractController>();
//   t.Field("_view", &LobbyUiController::_view);
template <class TView>
class GenericController : public AbstractController {
 public:
  TView& View() const override {
    core::CheckUtils::ReferenceExistOrThrow(_view, "_view", Object().Name());
    return *_view.Get();
  }

 protected:
  engine::Ref<TView> _view;
};

}  // namespace ui
