/*
 * Queues layouts that are out of date and recomputes them, widths before heights. Marking flags an
 * object with its parents and queues the topmost group in charge; rebuilding gathers the objects
 * below, measures them and then sets sizes and places. The flag `_isLayoutMarked` links both
 * steps: marking sets it, gathering clears it, and branches without it are skipped unless their
 * size turns out to have changed.
 */
#include "engine/ui/LayoutQueue.h"

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/scene/ComponentLife.h"
#include "engine/scene/SceneHost.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Layout.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Ui");

template <class T>
bool HasEnabled(const SceneObject& object) {
  return std::ranges::any_of(object.Components(),
                             [](const auto& component) { return component->IsEnabled() && As<T>(component.get()); });
}

}  // namespace

// The objects that take part in a layout, parents first.
class LayoutQueue::Members {
 public:
  // Takes all objects, or leaves out those that haven't changed since their last layout.
  Members(const SceneObject& root, bool isWhole) {
    root.Visit([&](SceneObject& object) {
      if (!object.IsActiveInHierarchy()) return false;
      if (RectTransform* rect = RectTransform::Of(object)) {
        // The exchange stands first, so that the flag is also cleared in whole rebuilds and for
        // the root, which is taken even without a flag.
        if (!std::exchange(rect->_isLayoutMarked, false) && !isWhole && &object != &root) {
          _settled.emplace_back(rect, rect->Size());
          return false;
        }
      }
      Add(object);
      return true;
    });
  }

  // Returns the rectangles that were left out, but have got another size now.
  std::vector<RectTransform*> Resized() const {
    std::vector<RectTransform*> resized;
    for (const auto& [rect, size] : _settled)
      if (rect->Size() != size) resized.push_back(rect);
    return resized;
  }

  void Arrange(Axis axis) const {
    // Backwards, so that children are measured before their parents. The sizers below run
    // forwards, because a parent has to size its children before they place their own.
    for (size_t i = _elements.size(); i-- > 0;) {
      const auto& [component, element] = _elements[i];
      ComponentLife::Call(*component, "Measure", [&] { element->Measure(axis); });
    }
    for (const Sizer& sizer : _sizers) {
      if (sizer.fitter) ComponentLife::Call(*sizer.component, "FitSelf", [&] { sizer.fitter->FitSelf(axis); });
      if (sizer.group)
        ComponentLife::Call(*sizer.component, "PlaceChildren", [&] { sizer.group->PlaceChildren(axis); });
    }
  }

 private:
  // Holds either a fitter or a group.
  struct Sizer {
    Component* component;
    ILayoutFitter* fitter;
    ILayoutGroup* group;
  };

  void Add(const SceneObject& object) {
    // An index, because iterators don't survive the growth of the vector. A group G followed by
    // fitters F1 and F2 ends up as F2, F1, G.
    const auto first = static_cast<ptrdiff_t>(_sizers.size());
    for (const auto& owned : object.Components()) {
      Component* component = owned.get();
      if (!component->IsEnabled()) continue;
      if (auto* element = As<ILayoutElement>(component)) _elements.emplace_back(component, element);
      if (auto* group = As<ILayoutGroup>(component)) _sizers.push_back({component, nullptr, group});
      // Fitters size the object itself, so they come before its groups.
      if (auto* fitter = As<ILayoutFitter>(component))
        _sizers.insert(_sizers.begin() + first, {component, fitter, nullptr});
    }
  }

  std::vector<std::pair<Component*, ILayoutElement*>> _elements;
  std::vector<Sizer> _sizers;
  std::vector<std::pair<RectTransform*, Vec2>> _settled;
};

void LayoutQueue::MarkStale(const SceneObject& object) {
  // The whole path is flagged, because gathering stops at an unflagged rectangle and wouldn't
  // reach a flagged one below it.
  for (const SceneObject* above = &object; above; above = above->Parent())
    if (RectTransform* rect = RectTransform::Of(*above)) rect->_isLayoutMarked = true;
}

void LayoutQueue::Mark(const SceneObject& object) {
  if (!object.IsActiveInHierarchy()) return;
  MarkStale(object);
  // A label in a row in a list, both of them groups, queues the list. The first parent without an
  // enabled group ends the climb.
  const SceneObject* top = HasEnabled<ILayoutGroup>(object) || HasEnabled<ILayoutFitter>(object) ? &object : nullptr;
  for (const SceneObject* above = object.Parent(); above && HasEnabled<ILayoutGroup>(*above); above = above->Parent())
    top = above;
  RectTransform* rect = top ? RectTransform::Of(*top) : nullptr;
  // Only the last entry is compared. Run skips other repeats, because the first rebuild has
  // cleared their flag.
  if (rect && (_marked.empty() || _marked.back().Get() != rect)) _marked.emplace_back(rect);
}

void LayoutQueue::Rebuild(RectTransform& root, bool isWhole) {
  if (!root.Object().IsActiveInHierarchy()) return;
  // A count instead of a bool, because Rebuild calls itself for resized rectangles.
  ++_rebuilding;
  const ScopeGuard end([this] { --_rebuilding; });
  // Runs as a callback, so that nothing is freed before the whole layout is done.
  Component* const roots[] = {&root};
  SceneHost::Current().Life().CallAll(roots, "Layout", [&](Component& component) {
    const Members members(component.Object(), isWhole);
    // The restart after a changed width leaves nothing out, so Resized is empty then and the
    // recursion ends.
    members.Arrange(Axis::X);
    // Heights can follow from widths, so widths are settled first.
    if (!members.Resized().empty()) return Rebuild(root, true);
    members.Arrange(Axis::Y);
    for (RectTransform* resized : members.Resized()) Rebuild(*resized, true);
  });
}

void LayoutQueue::Run() {
  // The list is taken first: layouts marked during the loop wait for the next call.
  for (const Ref<RectTransform>& marked : std::exchange(_marked, {})) {
    RectTransform* rect = marked.Get();
    if (rect && rect->_isLayoutMarked) Rebuild(*rect, false);
  }
}

void LayoutQueue::FindRestless() {
  constexpr int kFrames = 10;
  std::map<int32_t, int> restless;
  for (const Ref<RectTransform>& marked : _marked) {
    const RectTransform* rect = marked.Get();
    if (!rect) continue;
    const SceneObject& object = rect->Object();
    // An object that isn't marked in this frame is missing from the new map, so it starts at 1
    // again later.
    const int frames = _restless[object.InstanceId()] + 1;
    restless[object.InstanceId()] = frames;
    if (frames == kFrames) kLog.Warn("The layout of {Object} changes itself and never comes to rest", object.Path());
  }
  _restless = std::move(restless);
}

}  // namespace engine
