#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "ui/framework/BaseView.h"

namespace ui {

// The views that belong to a state of the view that has this as a field: a flag or an enumeration of its own. A view
// with several entries is shown while one of them selects it. The source that describes the field includes
// GenericSwitcherType.h.
//
//   "_stateSwitcher": {"_objects": [{"Id": "Locked", "View": {"ref": "lock"}},
//                                   {"Id": "Locked", "Inverted": true, "View": {"ref": "content"}}]}
template <class T>
class GenericSwitcher {
 public:
  ENGINE_RECORD(GenericSwitcher)

  struct Entry {
    ENGINE_RECORD(Entry)
    std::string _alias;  // for those who read the template
    T Id{};
    bool Inverted = false;  // selects the view in all other states
    engine::Ref<BaseView> View;
  };

  // Until the first call everything is as the template has it.
  void SetState(const T& id) {
    _cachedActiveStates.clear();
    for (const Entry& entry : _objects)
      if (entry.View && (entry.Id == id) != entry.Inverted) _cachedActiveStates.push_back(entry.View);
    for (const Entry& entry : _objects)
      if (BaseView* view = entry.View.Get())
        view->SetVisible(std::ranges::find(_cachedActiveStates, entry.View) != _cachedActiveStates.end());
  }

 private:
  std::vector<Entry> _objects;
  std::vector<engine::Ref<BaseView>> _cachedActiveStates;  // kept for its memory
};

}  // namespace ui
