#pragma once

#include <memory>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/base/Event.h"
#include "engine/ui/Font.h"

namespace engine {

class FrameHost;
class LayoutQueue;
class PointerInput;

// Runs the user interface: pointer events in step 2, layout and canvases in step 12. There is one, made after the scene
// host; a dedicated server has none.
class UiHost {
 public:
  // The newest one. Throws when there is none.
  static UiHost& Current();

  explicit UiHost(FrameHost& frames);
  UiHost(const UiHost&) = delete;
  UiHost& operator=(const UiHost&) = delete;
  ~UiHost();

  // Where the devices tell what the player does.
  PointerInput& Pointers() { return *_pointers; }
  LayoutQueue& Layouts() { return *_layouts; }
  // Blocks when it is asked for the first time.
  const AssetRef<Font>& DefaultFont();

 private:
  std::unique_ptr<PointerInput> _pointers;
  std::unique_ptr<LayoutQueue> _layouts;
  AssetHandle<Font> _defaultFont;
  AssetRef<Font> _font;
  std::vector<Subscription> _steps;
  UiHost* _previous;
};

}  // namespace engine
