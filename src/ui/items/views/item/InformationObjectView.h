#pragma once

#include <cstdint>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/locale/LocalizedString.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class Image;
class LocalizedText;
class Sprite;
}  // namespace engine

namespace ui {

// Shows an object that the player can use in a raid: its name, an icon for its kind, and a line about its state.
class InformationObjectView final : public BaseView {
 public:
  ENGINE_TYPE(InformationObjectView)

  enum class State : int32_t {
    Other = 0,
    UnknownObject = 1,
    LootBody = 2,
    QuestItem = 3,
    Container = 4,
    UninspectedContainer = 5,
    Door = 6,
    Ladder = 7,
    PlaceItem = 8,
    StartProcess = 9
  };

  // Without a status, or with an empty one, the second line is hidden.
  void InitializeFrom(const engine::LocalizedString& localizedName, State state,
                      const engine::LocalizedString& localizedStatusName = {});
  void SetIconEnabled(bool value) const;

 private:
  struct SpriteDescription {
    ENGINE_RECORD(SpriteDescription)
    InformationObjectView::State State = InformationObjectView::State::Other;
    engine::AssetRef<engine::Sprite> Sprite;
  };

  engine::Ref<engine::Image> _icon;
  bool _setNativeSize = false;  // the icon gets the size of its sprite
  engine::AssetRef<engine::Sprite> _defaultSprite;
  std::vector<SpriteDescription> _sprites;
  engine::Ref<engine::LocalizedText> _nameStringEvent;
  engine::Ref<engine::LocalizedText> _statusStringEvent;
  engine::Ref<BaseView> _statusString;
};
void Describe(engine::TypeBuilder<InformationObjectView::State>& t);

}  // namespace ui
