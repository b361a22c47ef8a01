#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Color.h"
#include "engine/ui/Canvas.h"
#include "ui/framework/BaseView.h"

namespace engine {
class Graphic;
}

namespace ui {

// Shows one of several alternatives. Templates may call Switch, SetNormalState, SetAltState, and SetState with a flag.
// A state that was set before the component is created stays.
class AbstractSwitcher : public engine::Component {
 public:
  ENGINE_TYPE(AbstractSwitcher)

  // On to the next state.
  virtual void Switch() = 0;
  virtual void SetState(bool normal) = 0;
  // By number; enumerations come as theirs.
  virtual void SetState(int32_t id) = 0;
  void SetNormalState() { SetState(true); }
  void SetAltState() { SetState(false); }
};

// One of two objects. 0 is the normal one.
class Switcher final : public AbstractSwitcher {
 public:
  ENGINE_TYPE(Switcher)

  void Switch() override;
  void SetState(bool normal) override;
  void SetState(int32_t id) override { SetState(id == 0); }
  void OnCreate() override;

 private:
  engine::Ref<engine::SceneObject> _normal;
  engine::Ref<engine::SceneObject> _alternative;
  engine::Ref<engine::SceneObject> _active;
};

// One of two views. 0 is the normal one.
class SwitcherBaseView final : public AbstractSwitcher {
 public:
  ENGINE_TYPE(SwitcherBaseView)

  void Switch() override;
  void SetState(bool normal) override;
  void SetState(int32_t id) override { SetState(id == 0); }
  void OnCreate() override;

 private:
  engine::Ref<BaseView> _normal;
  engine::Ref<BaseView> _alternative;
  engine::Ref<BaseView> _active;
};

// What switchers with numbered entries have in common. An unknown number shows the default entry; without that, what
// is shown stays.
class NumberedSwitcher : public AbstractSwitcher {
 public:
  ENGINE_TYPE(NumberedSwitcher)

  void Switch() override;
  void SetState(bool normal) override { SetState(normal ? _normalStateId : _alternativeStateId); }
  void SetState(int32_t id) override;
  bool IsActive(int32_t id) const;
  void OnCreate() override;

 protected:
  // Entries by their place in the list.
  virtual size_t EntryCount() const = 0;
  virtual int32_t IdOf(size_t entry) const = 0;
  virtual void SetActive(size_t entry, bool active) = 0;

  static constexpr size_t kNone = SIZE_MAX;
  size_t FindEntry(int32_t id) const;  // the first with that number

  size_t _activeEntry = kNone;

 private:
  int32_t _defaultActiveId = -1;
  int32_t _normalStateId = -1;
  int32_t _alternativeStateId = -1;
};

// One of a list of objects.
class MultiSwitcher final : public NumberedSwitcher {
 public:
  ENGINE_TYPE(MultiSwitcher)

  struct Entry {
    ENGINE_RECORD(Entry)
    int32_t Id = 0;
    engine::Ref<engine::SceneObject> Object;  // may be none: then this number shows nothing
  };

  const Entry* FindObject(int32_t id) const;
  // Shows nothing until the next state.
  void Disable();

 private:
  size_t EntryCount() const override { return _objects.size(); }
  int32_t IdOf(size_t entry) const override { return _objects[entry].Id; }
  void SetActive(size_t entry, bool active) override;

  std::vector<Entry> _objects;
};

// One of a list of canvas groups, by their opacity: the others keep their place in the layout.
class CanvasGroupMultiSwitcher final : public NumberedSwitcher {
 public:
  ENGINE_TYPE(CanvasGroupMultiSwitcher)

  struct Entry {
    ENGINE_RECORD(Entry)
    int32_t Id = 0;
    engine::Ref<engine::CanvasGroup> Target;
  };

 private:
  size_t EntryCount() const override { return _objects.size(); }
  int32_t IdOf(size_t entry) const override { return _objects[entry].Id; }
  void SetActive(size_t entry, bool active) override;

  std::vector<Entry> _objects;
};

// One of two colours on a set of graphics. 1 is the normal one.
class ColorSwitcher final : public AbstractSwitcher {
 public:
  ENGINE_TYPE(ColorSwitcher)

  void Switch() override { SetState(!_normalState); }
  void SetState(bool normal) override;
  void SetState(int32_t id) override { SetState(id == 1); }
  void OnCreate() override { Apply(); }

 private:
  void Apply() const;

  std::vector<engine::Ref<engine::Graphic>> _graphics;
  engine::Color _normalColor;
  engine::Color _altColor = {0.5f, 0.5f, 0.5f, 1};
  bool _preserveAlpha = true;  // each graphic keeps its own
  bool _normalState = true;
};

// Passes every state on to a list of switchers.
class SwitchersCollection final : public AbstractSwitcher {
 public:
  ENGINE_TYPE(SwitchersCollection)

  void Switch() override;
  void SetState(bool normal) override;
  void SetState(int32_t id) override;

 private:
  std::vector<engine::Ref<AbstractSwitcher>> _switchers;
};

// For events of templates: shows and hides a view.
class ChangeVisibility final : public engine::Component {
 public:
  ENGINE_TYPE(ChangeVisibility)

  void Show() { _view.Get()->SetVisible(true); }
  void Hide() { _view.Get()->SetVisible(false); }

 private:
  engine::Ref<BaseView> _view;
};

}  // namespace ui
