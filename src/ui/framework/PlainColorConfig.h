#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Ref.h"

namespace engine {
class Graphic;
}

namespace ui {

// The colour of a graphic by a state of what it belongs to: an enumeration of the view, a rarity, a level. Views have
// lists of them as fields, one for each graphic:
//
//   "_rarityStyle": [{"_targetGraphic": {"ref": "frame"}, "_defaultValue": "#8FA0B0FF",
//                     "_settings": [{"Key": 2, "Value": "#5FC08AFF"}]}]
class PlainColorConfig {
 public:
  ENGINE_RECORD(PlainColorConfig)

  struct Data {
    ENGINE_RECORD(Data)
    int32_t Key = 0;
    engine::Color Value;
  };

  void SetValue(int32_t key) const;

 private:
  engine::Ref<engine::Graphic> _targetGraphic;
  engine::Color _defaultValue;
  std::vector<Data> _settings;
};

template <class TKey>
void SetStyle(std::span<const PlainColorConfig> style, TKey key) {
  for (const PlainColorConfig& config : style) config.SetValue(static_cast<int32_t>(key));
}

}  // namespace ui
